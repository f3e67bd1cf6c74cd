#pragma once

#include <string>

#include "engine/canvas/graphic.h"
#include "engine/core/component.h"

// Small effects that pages put on their objects.

// Widens a page over its first seven frames.
class FadeInOutEffect : public Component {
	void OnEnable() override;
	void Update() override;
	float apa = 0.1f;
};

// A band of light that moves across an image. Adding it changes nothing until SetPower; switched off, it leaves the
// image as it was.
class SetFlowTexMaterial : public Component {
public:
	void SetPower(float power, Color col, float speed);

private:
	void OnEnable() override;
	void OnDisable() override;
	Material light, before;
};

// Gives every character of a text a random colour, and new ones each half second.
class Rainbow : public Component {
	void OnEnable() override { next = 0; }
	void Update() override;
	std::string plain, coloured;
	double next = 0;
};

// The turning page of the memoir book: its owner shows it, and it hides itself after 26 frames.
class FanYeAnimator : public Component {
	void Update() override;
	int i = 0;
};

// Types its characters into a text, ten a second.
class TextController : public Component {
public:
	FIELDS(TextController, Component, text, chars)

private:
	void Start() override;
	Routine Type();
	Ref<Text> text;
	std::string chars = "Long before the towers rose, the first mages learned to listen to the stones.";
};
