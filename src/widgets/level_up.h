#pragma once

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

struct ValLev;

// Says which level the player has reached, what it opens and what he gets for it. It lies over the page where the
// experience came in; several levels lie on each other, the lowest on top.
class UpLevelPage : public Component {
public:
	static void Show(Object& page, const ValLev& level);

	void SetData(const std::string& level, const std::string& tips);
	void Item(int place, std::string_view reward);  // 1 to 3: "1:100043:500"
	void Des();                                     // the player has read it

private:
	void Awake() override;
	void Update() override;
	int i = 0;
	bool click = false;  // it can be closed: not by the tap that brought it
};

// The player's level and the bar that fills up to the next one, on every page where experience comes in. Templates use
// common/exp_bar.
class CollectLvMove : public Component {
public:
	void InitExp();  // shows how things stand, at once
	// Experience that an answer brought: raises the level, shows what each new one gives, and lets the bar grow. 0 is
	// no news.
	void Gain(int exp, Object& page);
	Signal<> levelled;

	Ref<Text> lv;   // the shown level
	Ref<Image> jd;  // the bar

	FIELDS(CollectLvMove, Component, lv, jd)

private:
	void OnEnable() override { InitExp(); }
	void Update() override;
	float target() const;
	float filled = 0;  // of the bar
	int level = 0;     // up to which the bar has come
	double starts = 0;
	bool isMoving = false;
};

// Experience on its way: a spark that rises from what was just put together and flies to the bar.
class JingYanTX : public Component {
public:
	static void Fly(Object& from, Object& to);

private:
	void FixedUpdate() override;
	void Update() override { ++i; }
	Ref<Object> target;
	int i = 0;
};
