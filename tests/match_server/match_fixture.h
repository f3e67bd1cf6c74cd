#pragma once

#include <gtest/gtest.h>

#include "devserver/match/match.h"
#include "engine/core/app.h"
#include "engine/platform/paths.h"
#include "framework/framework.h"
#include "match/format_util.h"
#include "match_state/map_data_content.h"
#include "net/match_decoder.h"
#include "net/socket_package.h"
#include "net/socket_requests.h"
#include "tables/global_configure_table.h"

namespace duel {

// A match without sockets or clock, and a client's ears: what it is told goes through the game's own decoder.
class MatchTest : public testing::Test, public Outlet {
protected:
	MatchTest() {
		SavedData::s_instance = std::make_unique<SavedData>();
		ABManager::LocalAddress = Paths::shippedBundles() + "/";
		ABManager::LoadAB("data");
		if (GlobalConfigureTable::globals.empty()) GlobalConfigureTable::InitTable();
		SavedData::s_instance->room.roomNum = "4711";
	}
	~MatchTest() override {
		MapDataContent::InitGame();
		MapDataContent::isGame = false;
		resetFramework();
	}

	static Fighter mage(const std::string& uid, int group, bool isBot = false) {
		Fighter fighter;
		fighter.uid = fighter.nickname = uid;
		fighter.group = group;
		fighter.skin = 1;
		fighter.isBot = isBot;
		return fighter;
	}
	Match& begin(std::vector<Fighter> fighters, int type = League, const std::string& map = "me001",
	             uint32_t seed = 7) {
		match = std::make_unique<Match>(MatchPlan {"4711", type, 0, map, std::move(fighters)}, *this, 1'000'000, seed);
		return *match;
	}
	void run(double seconds) {
		for (int left = int(seconds * 1000); left > 0; left -= 50) {
			for (auto& role : match->roles)
				if (!role->who.isBot) match->act(role->who.uid, "");  // clients are never silent
			match->step(50);
		}
	}
	// Both loaded and past their invincibility, face to face in the open.
	void meet(Role& a, Role& b, float apart = 300) {
		for (auto* role : {&a, &b}) say(role->who.uid, FormatUtil::FormatInvincible(role->id));
		run(6);
		a.at = {1700, 300};
		b.at = a.at + Vec {apart, 0};
	}
	void say(const std::string& uid, std::string_view package) {
		match->act(uid, package.substr(PackageProtocol::HeadLength));
	}

	// What a client has been told since the last time, in the queues of MapDataContent; nothing else is in them.
	void hear(const std::string& uid) {
		MapDataContent::InitGame();
		MapDataContent::mapId = match->arena.name;
		MapDataContent::bossData.rId = Boss::id;
		for (auto& role : match->roles)
			MapDataContent::players.emplace_back(std::make_shared<PlayerData>())->id = role->id;
		hearMore(uid);
	}
	void hearMore(const std::string& uid) {
		for (auto& package : std::exchange(told[uid], {})) decodeMatch({PackageType::PKG_GAME, package}, 0);
	}

	void game(const std::string& uid, const std::string& records) override { told[uid].push_back(records); }
	void push(const std::string& uid, const std::string& route, const Json& message) override {
		pushed[uid][route].push_back(message);
	}
	void settle(const Role&, int, Json&) override {}

	App app;
	std::unique_ptr<Match> match;
	std::map<std::string, std::vector<std::string>> told;
	std::map<std::string, std::map<std::string, std::vector<Json>>> pushed;
};

}  // namespace duel
