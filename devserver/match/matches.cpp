/*
 * Ties the matches to the socket servers: handlers look up the match in which the sender is
 * playing and pass the message on, and one shared timer steps all matches. Impl is also the outlet
 * through which matches send and settle. Results stay by uid after their match is gone, for the
 * reward request and for whoever was offline at the end, until start clears them for the next
 * match. matches, results and missedEnd have no lock of their own, so everything has to stay on
 * the sockets' thread.
 */
#include "devserver/match/matches.h"

#include <set>

#include "devserver/clock.h"
#include "devserver/dice.h"
#include "devserver/http_server.h"
#include "devserver/match/credit.h"
#include "devserver/match/match.h"
#include "devserver/tables.h"

using Json = SocketServers::Json;

namespace {

constexpr int tick = 50;  // ms

}  // namespace

struct Matches::Impl : duel::Outlet {
	Impl(SocketServers& sockets, Players& players) : sockets(sockets), players(players) {
		sockets.onGame([this](const std::string& uid, std::string_view actions) {
			if (auto* match = matchOf(uid)) match->act(uid, actions);
		});
		using Answer = Json (*)(duel::Match&, const std::string&, const Json&);
		// Wraps a handler so that it runs with a match and an object as message; anything else is
		// answered with 500.
		auto on = [&](const char* route, Answer answer) {
			sockets.handleFor(route, [this, answer](const Json& message, const std::string& uid) {
				auto* match = matchOf(uid);
				return match && message.is_object() ? answer(*match, uid, message) : Json {{"code", 500}};
			});
		};
		on("area.playHandler.crystal",
		   [](auto& match, auto& uid, auto& message) { return match.collect(uid, message); });
		on("area.playHandler.magicStage",
		   [](auto& match, auto& uid, auto& message) { return match.takeSpell(uid, message); });
		on("area.playHandler.footprint", [](auto& match, auto& uid, auto&) { return match.paint(uid); });
		on("area.playHandler.dead", [](auto& match, auto& uid, auto&) { return match.howIDied(uid); });
		// Reads the kept result, since matchOf no longer finds a match that is over.
		sockets.handleFor("area.gloryHandler.reward", [this](const Json&, const std::string& uid) {
			auto found = results.find(uid);
			return found == results.end() ? Json {{"code", 500}}
			                              : Json {{"code", 200}, {"reward", found->second.dump()}};
		});
	}

	// Whoever has left a match counts as free here, even while the others fight on.
	duel::Match* matchOf(const std::string& uid) const {
		for (auto& match : matches)
			if (match->isPlaying(uid)) return match.get();
		return nullptr;
	}

	bool step() {
		std::erase_if(matches, [](auto& match) {
			try {
				match->step(tick);
				return match->isOver();
			} catch (const std::exception& error) {  // ends this match, not the others
				std::fprintf(stderr, "match %s: %s\n", match->plan.roomNum.c_str(), error.what());
				return true;
			}
		});
		// The same value answers the timer and tells start whether it needs to set up a new one.
		return isRunning = !matches.empty();
	}

	void game(const std::string& uid, const std::string& records) override { sockets.gameTo(uid, records); }
	void push(const std::string& uid, const std::string& route, const Json& message) override {
		if (route == "gameOver" && !sockets.isOnline(uid)) missedEnd.insert(uid);
		sockets.pushTo(uid, route, message);
	}
	void settle(const duel::Role& role, int gameType, Json& result) override {
		const std::string& uid = role.who.uid;
		// The account is changed under the players' lock. The result is kept below even if no
		// player has this uid.
		std::lock_guard hold(players.lock);
		if (Player* player = players.byUid(uid)) {
			credit(*player, gameType, result, role.who.section);
			for (auto& [deed, times] : role.deeds) player->did(deed, times);
		}
		results[uid] = result;
	}

	SocketServers& sockets;
	Players& players;
	std::vector<std::unique_ptr<duel::Match>> matches;
	std::map<std::string, Json> results;  // everybody's last
	std::set<std::string> missedEnd;      // who was offline when it came
	bool isRunning = false;
	int bots = 0;
};

Matches::Matches(SocketServers& sockets, Players& players) : impl(new Impl(sockets, players)) {}
Matches::~Matches() = default;

void Matches::start(MatchPlan plan) {
	// Otherwise a reload could still bring the end of an earlier match during or after this one.
	for (auto& fighter : plan.fighters) impl->results.erase(fighter.uid), impl->missedEnd.erase(fighter.uid);
	if (seconds) plan.seconds = seconds;
	impl->matches.push_back(std::make_unique<duel::Match>(std::move(plan), *impl, ServerClock::now(), dice()()));
	// The timer is set up by the first match; later ones join the steps that are running.
	if (std::exchange(impl->isRunning, true)) return;
	// Held weakly, so the timer doesn't keep the matches alive; once they are gone the lock yields
	// null and the answer is false.
	impl->sockets.every(tick, [impl = std::weak_ptr(impl)] {
		auto matches = impl.lock();
		return matches && matches->step();
	});
}

bool Matches::isFighting(const std::string& uid) const {
	return impl->matchOf(uid);
}

std::optional<Json> Matches::reload(const std::string& uid) {
	auto* match = impl->matchOf(uid);
	if (!match) {
		// erase tells whether there was an entry and removes it, so the end is pushed once. If the
		// player is offline again by then, push notes him anew.
		if (impl->missedEnd.erase(uid))  // behind the answer, since the client listens again from then on
			impl->sockets.later(0, [impl = impl, uid] { impl->push(uid, "gameOver", impl->results[uid]); });
		return std::nullopt;
	}
	auto* role = match->role(uid);
	return Json {{"code", 200},
	             {"utcMs", std::to_string(match->now)},
	             {"endTime", std::to_string(match->end)},
	             {"type", 3},
	             {"roomNum", match->plan.roomNum},
	             {"group", role->who.group},
	             {"gameType", match->plan.type},
	             {"fieldData", match->startMessage().dump()}};
}

bool Matches::chat(const std::string& uid, const Json& message) {
	auto* match = impl->matchOf(uid);
	if (match) match->chat(uid, textOf(message, "content"), numberOf(message, "type", 3));
	// The pointer turns into true or false: whether there was a match to chat in.
	return match;
}

Fighter Matches::bot(int group) {
	auto pick = [&](int count) { return int(dice()() % uint32_t(count)); };
	auto& names = designTable("val_name");
	auto part = [&](const char* key) {
		// Draws until a row has the key, so the table needs at least one row for each of the
		// three.
		for (;;)
			if (auto& row = names[size_t(pick(int(names.size())))]; row.contains(key)) return row.value(key, "");
	};
	int hero = 1 + pick(12);
	Fighter bot;
	// The counter runs across all matches, which keeps the uids of bots apart: "bot1", "bot2".
	bot.uid = "bot" + std::to_string(++impl->bots);
	// Odd heroes get a name from "boy", even ones from "girl".
	bot.nickname = part("familyName") + part(hero % 2 ? "boy" : "girl");
	bot.head = 1 + pick(12);
	bot.headframe = 1 + pick(4);
	bot.section = 200 + pick(1500);
	bot.skin = hero;
	bot.magicBook = 51 + pick(5);
	bot.attackSkin = 41 + pick(6);
	// pick(3) is 0 in a third of the cases, which means no pet; the others get 21 to 28.
	bot.pet = pick(3) ? 21 + pick(8) : 0;
	bot.group = group;
	bot.isBot = true;
	return bot;
}
