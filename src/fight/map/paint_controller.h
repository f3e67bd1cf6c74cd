#pragma once

#include "engine/core/clock.h"
#include "map/template_shelf.h"
#include "match/layers.h"

class GameController;

// The layer of what players have sprayed on the ground.
class PaintController : public Component {
public:
	void PaintClone(int footprint, Vec2 at, Milliseconds time);

private:
	void Awake() override;
	void Update() override;
	void Add();

	Ref<GameController> gameController;
	TemplateShelf sprays {"signature"};
};

// Washes a spray off when its time is up, by the server's clock.
class PaintDataController : public Component {
public:
	void SetTime(Milliseconds time);

private:
	Routine Fade(Milliseconds time);
};
