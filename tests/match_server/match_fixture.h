#pragma once

#include <gtest/gtest.h>

#include "devserver/match/match.h"

namespace duel {

// A match without sockets or clock: what it says is kept by player.
class MatchTest : public testing::Test, public Outlet {
protected:
	static Fighter mage(const std::string& uid, int group, bool isBot = false) {
		Fighter fighter;
		fighter.uid = fighter.nickname = uid;
		fighter.group = group;
		fighter.skin = 1 + int(std::hash<std::string>()(uid) % 12);
		fighter.isBot = isBot;
		return fighter;
	}
	Match& begin(std::vector<Fighter> fighters, int type = League, const std::string& map = "me001") {
		match = std::make_unique<Match>(MatchPlan {"4711", type, 0, map, std::move(fighters)}, *this, 1'000'000, 7);
		return *match;
	}
	void run(double seconds) {
		for (int left = int(seconds * 1000); left > 0; left -= 50) match->step(50);
	}

	void game(const std::string& uid, const std::string& records) override { sent[uid] += records; }
	void push(const std::string& uid, const std::string& route, const Json& message) override {
		pushes[uid][route].push_back(message);
	}
	void settle(const std::string&, int, Json&) override {}

	std::unique_ptr<Match> match;
	std::map<std::string, std::string> sent;
	std::map<std::string, std::map<std::string, std::vector<Json>>> pushes;
};

}  // namespace duel
