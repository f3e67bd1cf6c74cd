#pragma once

#include <string>

#include "engine/canvas/graphic.h"
#include "engine/core/component.h"
#include "engine/motion/animator.h"

// Tells the opening story in three lines that are typed letter by letter. The story's animation calls the lines at
// its key points, and stops where the player is to tap.
class openning_text : public Component {
public:
	FIELDS(openning_text, Component, text, text2, text3, dakai)

private:
	void Awake() override;
	void Update() override;
	void bnfaf();
	void qwdqwd();
	void nynytn();
	void Stop5();
	Routine Type(std::string words, Ref<Text> into);

	Ref<Text> text, text2, text3;
	Ref<Object> dakai;  // shown while the story waits for a tap
	Ref<Animator> anim;
	int time = 1;  // frames; the lines share it
	bool isClick = false;
};
