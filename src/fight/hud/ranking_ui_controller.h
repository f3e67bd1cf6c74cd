#pragma once

#include <array>

#include "engine/canvas/graphic.h"
#include "engine/motion/animator.h"
#include "widgets/league_rank.h"

// A number that rises, fades and is gone: what is lost needn't stay in view.
class RankNumEffect : public Component {
	void Update() override;
};

// What a league match did to the player's rank: points run into the bar or out of it, stars light up or go out, and a
// new rank takes the place of the old one. A tap anywhere leaves the match, whatever still moves.
class RankingUIController : public Component {
private:
	void Awake() override;
	void ShowStart(const LeagueRank& standing);
	void ShowStart2();
	void ShowChange();
	void ShowBar(int points, int span);
	void LightStar(int star, bool on);
	Routine Add(int jindu, int jindu2, int fencha);
	Routine Reduce(int jindu, int jindu2, int fencha);
	Routine Change();
	Routine Stop();
	void Close();

	Ref<Image> icon1, icon2;  // the rank's shield, and the flash over it
	Ref<Text> duanwei;
	Ref<Image> jindutiao;
	std::array<Ref<Object>, 3> xing;  // covers of the stars: one pops off when its star is earned
	LeagueRank rank, rank2;           // before and after the match
	int sectionBefore = 0, section = 0;
	RoutineId moving {};
	bool isClose = false;
};
