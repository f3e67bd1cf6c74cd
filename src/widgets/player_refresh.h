#pragma once

#include <optional>
#include <vector>

#include "framework/state/saved_data.h"
#include "net/records/player.h"

// The player's whole state as the server answers it. All of it is read before any of it counts, so that a broken answer
// changes nothing.
struct PlayerRefresh {
	explicit PlayerRefresh(const RespThirdGetData& answer);  // throws when a part of it can't be read
	void Apply(SavedData& saved) const;
	static ReqThirdGetData question();  // that is answered so

	std::vector<HeroData> heroes;
	std::vector<LineupData> lineups;
	std::vector<GiftCard> giftCards;
	std::vector<LuckyBags> luckyBags;
	std::vector<Fragment> items;
	std::vector<Countdown> onlineRewards;
	MflsBox winBox;
	std::optional<JsonThirdRedLabel> news;
	std::optional<JsonThirdUserData> user;
	int maxSection = 0;
	bool firstWeekIsOver = false, hasLuckyBags = false;
	bool box1 = false, box2 = false;  // of the training ground, taken
};
