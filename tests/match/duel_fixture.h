#pragma once

#include "devserver/match/match.h"
#include "net/match_decoder.h"
#include "tests/match/fight_fixture.h"

// The game against the real rules: a match of the local servers, joined to the client without sockets or waiting, so
// that minutes of a fight take seconds.
class DuelTest : public FightTest {
protected:
	DuelTest() { Clock::useManual(1'800'000'000'000); }
	~DuelTest() override { Clock::useSystem(); }

	// "me", "Bot 1" to "Bot 17".
	static std::string nameOf(const std::string& uid) {
		static const char* const names[] = {
		    "Juniper", "Whistle", "Old Tallow",   "Bramble", "Nettle Pike", "Ozzy", "Marigold", "Sir Soot", "Pepper",
		    "Thimble", "Hobbs",   "Lavender Fox", "Quill",   "Ida",         "Moth", "Puddle",   "Sable",    "Yarrow"};
		return names[uid == "me" ? 0 : std::stoul(uid.substr(4)) % std::size(names)];
	}
	static Fighter fighter(const std::string& uid, int group, bool isBot = true) {
		Fighter mage;
		int kind = int(std::hash<std::string>()(uid) % 12);
		mage.uid = uid;
		mage.nickname = nameOf(uid);
		mage.group = group;
		mage.isBot = isBot;
		mage.skin = 1 + kind;
		mage.head = 1 + kind;
		mage.magicBook = 51 + kind % 5;
		mage.attackSkin = 41 + kind % 6;
		mage.pet = kind % 3 ? 21 + kind % 8 : 0;
		return mage;
	}

	// The player "me" against and among bots.
	void duel(int type, int fighters, int teams, const std::string& map, uint32_t seed = 7) {
		MatchPlan plan {"4711", type, 0, map, {}};
		for (int i = 0; i < fighters; ++i)
			plan.fighters.push_back(fighter(i ? "Bot " + std::to_string(i) : "me", 1 + i % teams, i > 0));
		plan.fighters.front().isNew = newness;
		match = std::make_unique<duel::Match>(std::move(plan), wire, Clock::utcMs(), seed);
		enter();
	}
	RoleBarController& own() { return *game->mainController; }
	void enter(bool again = false) {
		SavedData::s_instance->room.type = match->plan.type;
		enterFight(match->startMessage(), again);
	}

	// Both sides for that long; ends early when the result is there. `each` runs after every frame.
	template <class F>
	void play(double seconds, F each) {
		for (int frames = int(seconds * 60); frames > 0 && !MapDataContent::isResult; --frames) {
			step();
			each();
			talk();
			for (now += 1000 / 60.0; now >= 50; now -= 50) match->step(50);
		}
	}
	void play(double seconds) {
		play(seconds, [] {});
	}

	// What the client has said since the last time reaches the match, and the other way round.
	void talk() {
		for (auto& package : std::exchange(client().actions, {})) match->act("me", std::string_view(package).substr(4));
		for (auto& asked : std::exchange(client().asked, {})) {
			JsonObject answer;
			if (asked.route.ends_with(".crystal"))
				answer = match->collect("me", asked.message);
			else if (asked.route.ends_with(".magicStage"))
				answer = match->takeSpell("me", asked.message);
			else if (asked.route.ends_with(".footprint"))
				answer = match->paint("me");
			else if (asked.route.ends_with(".dead"))
				answer = match->howIDied("me");
			if (!answer.is_null() && asked.answer) asked.answer(answer);
		}
	}
	// Where the match speaks to its players. Only one of them has a client.
	struct Wire : duel::Outlet {
		void game(const std::string& uid, const std::string& records) override {
			if (uid == "me") arrive([=] { decodeMatch({PackageType::PKG_GAME, records}, TimeUtils::GetUtcTime()); });
		}
		void push(const std::string& uid, const std::string& route, const duel::Json& message) override {
			if (uid == "me" && route != "start")
				arrive([=] { static_cast<RecordingClient&>(*SavedContext::s_client).push(route, message); });
		}
		void settle(const duel::Role&, int, duel::Json&) override {}

		// While the line stands still, everything waits and then comes at once.
		void stand(bool still) {
			isStill = still;
			if (!still)
				for (auto& letter : std::exchange(waiting, {})) letter();
		}
		void arrive(std::function<void()> letter) {
			if (isStill)
				waiting.push_back(std::move(letter));
			else
				letter();
		}
		bool isStill = false;
		std::vector<std::function<void()>> waiting;
	} wire;
	std::unique_ptr<duel::Match> match;
	float newness = 0;  // of the player
	double now = 0;     // ms of the match's next step
};
