#pragma once

#include <vector>

#include "hud/rank_item_controller.h"

// The score board: who is ahead, and where the local player stands. It also decides who looks strong on the map: the
// one in front, from a certain score on.
class RankController : public Component {
	void Awake() override;
	void OnEnable() override { start(UpdateRank()); }
	Routine UpdateRank();
	void MarkStrongest();
	void SetStrongest(const std::string& uid);

	std::vector<Ref<RankItemController>> items;
	Ref<RankItemController> selfItem;
	int PlayerData::*score = nullptr;  // what counts in this kind of match
};

// The watch mode's board is shorter. Its special role takes no line, but a place.
class RankWatchController : public Component {
	void Awake() override;
	void OnEnable() override { start(UpdateRank()); }
	Routine UpdateRank();

	std::vector<Ref<RankItemController>> items;
	Ref<RankItemController> selfItem;
};
