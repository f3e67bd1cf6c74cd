#pragma once

#include <optional>
#include <vector>

#include "framework/state/saved_data.h"
#include "net/records/player.h"

// The player's state as the server answers it, and the one way from there to what all pages see. All of it is read
// before any of it counts, so that a broken answer changes nothing. What an answer leaves out stays as it is.
struct PlayerRefresh {
	explicit PlayerRefresh(const RespThirdGetData& answer);  // throws when a part of it can't be read
	static PlayerRefresh Take(const RespThirdGetData& answer);  // reads it and lets it count
	static ReqThirdGetData question();                          // for the whole state

	std::optional<std::vector<HeroData>> heroes;
	std::optional<std::vector<LineupData>> lineups;
	std::optional<std::vector<GiftCard>> giftCards;
	std::optional<std::vector<LuckyBags>> luckyBags;
	std::optional<std::vector<Fragment>> items;
	std::vector<Countdown> onlineRewards;
	MflsBox winBox;
	std::optional<JsonThirdRedLabel> news;
	std::optional<JsonThirdUserData> user;
	int maxSection = 0;
	bool firstWeekIsOver = false, hasLuckyBags = false;
	bool box1 = false, box2 = false;  // of the training ground, taken

private:
	void Apply(SavedData& saved) const;
};
