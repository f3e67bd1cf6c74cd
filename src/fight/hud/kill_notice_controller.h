#pragma once

#include <array>

#include "engine/canvas/graphic.h"
#include "match_state/records.h"

// The kill feed: a banner for everyone who falls, one after the other. What the killer has earned decides which
// banner. The boss's arrival has one of its own, whatever else goes on.
class KillNoticeController : public Component {
public:
	void BossNotice();

private:
	void Awake() override;
	void Update() override;
	void Notice();

	std::array<Ref<Object>, 8> killTitles;  // templates: a plain kill, and the titles
	Ref<Object> bossNotice;
};

// A banner on its way: it slides in from the left, rests for half a second and leaves to the right.
class KillNoticeEffect : public Component {
public:
	void SetName(const KillNotice& notice);
	void Begin(bool letsNextStart);

private:
	void Update() override;
	void OnDestroy() override { letNextStart(); }
	void move(float worldUnits);
	void fade(float change);
	void letNextStart();

	float addV = 1;  // world units a second
	int addT = 0;    // frames at rest and after
	float alpha = .1f;
	bool holdsFeed = false;
	bool isFading = false;  // the boss's keeps its colours
};
