#pragma once

#include <memory>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "devserver/match/arena.h"
#include "devserver/match/boss.h"
#include "devserver/match/bots.h"
#include "devserver/match/combat.h"
#include "devserver/match/crystals.h"
#include "devserver/match/ground.h"
#include "devserver/match/growth.h"
#include "devserver/match/matches.h"
#include "devserver/match/meditation.h"
#include "devserver/match/night.h"
#include "devserver/match/role.h"
#include "devserver/match/spells.h"
#include "devserver/match/wire.h"

namespace duel {

using Json = SocketServers::Json;

// Where a match speaks to its players.
class Outlet {
public:
	virtual ~Outlet() = default;
	virtual void game(const std::string& uid, const std::string& records) = 0;
	virtual void push(const std::string& uid, const std::string& route, const Json& message) = 0;
	// The result of somebody who has played to the end, and what he did: what they mean beyond this match.
	virtual void settle(const Role& role, int gameType, Json& result) = 0;
};

enum GameType { League = 1, Practice = 2, GhostCabin = 4, FirstDuel = 25, LastLight = 33 };

// One fight from its first moment to its result, without sockets and without a clock of its own: whoever has it
// steps it on. It holds the truth; what clients say is checked. Its parts take care of a subject each and find one
// another here.
class Match {
public:
	Match(MatchPlan plan, Outlet& outlet, Time now, uint32_t seed);
	~Match();

	void step(int ms);
	bool isOver() const { return over; }

	// --- what clients send ---
	void act(const std::string& uid, std::string_view actions);
	Json collect(const std::string& uid, const Json& message);    // crystals that were touched
	Json takeSpell(const std::string& uid, const Json& message);  // from a magic stage
	Json paint(const std::string& uid);
	Json howIDied(const std::string& uid) const;
	void chat(const std::string& uid, const std::string& content, int type);

	// --- what they get ---
	Json startMessage() const;  // as the match is now
	bool isPlaying(const std::string& uid) const;

	// --- for its parts ---
	const MatchPlan plan;
	const float gentleness;  // from 0 to 1: somebody's first duels shall be fun
	const Rules& rules = Rules::get();
	Arena arena;
	Time now, begin, end;
	std::vector<std::unique_ptr<Role>> roles;
	Combat combat;
	Spells spells;
	Crystals crystals;
	Ground ground;
	Growth growth;
	Meditation meditation;
	Boss boss;
	Night night;
	Bots bots;

	Role* role(int id) const;
	Role* role(const std::string& uid) const;
	Role& join(const Fighter& fighter, int id, Vec at);
	bool hasTasks() const { return plan.type == League || plan.type == FirstDuel; }
	bool hasPlayer(int group) const;
	int standing() const;  // in Last Light, without its guest
	int scoreOf(const Role& role) const { return plan.type == GhostCabin ? role.skillScore : role.score; }
	bool areFriends(const Role& a, const Role& b) const { return a.who.group == b.who.group; }

	void tell(const Record& record, const Role* except = nullptr);  // everybody
	void tellOnly(const Role& role, const Record& record);
	void push(const std::string& route, const Json& message);
	void push(const Role& role, const std::string& route, const Json& message) {
		outlet.push(role.who.uid, route, message);
	}
	void relocate(Role& role);  // puts its client's idea of its place right
	void leave(Role& role);     // for whom it is over before the others

	Json recordOf(const Role& role) const;  // as clients keep it

	float chance() { return std::uniform_real_distribution<float>(0, 1)(dice); }
	int pick(int count) { return int(dice() % uint32_t(std::max(1, count))); }
	std::mt19937 dice;

private:
	void obey(Role& role, const Action& action);
	void move(Role& role, const Action& action);
	bool follow(Role& role, Vec at);  // to where its client says it is
	void flash(Role& role, Vec to);
	void share();  // bots among the clients
	void keepTime(int ms);
	void tellSpellScores();
	void finish();
	void conclude(const Role& role);
	void flush();
	Json resultOf(const Role& role) const;
	Json rewardsOf(const Role& role, int place, bool isBest) const;

	struct Mail {
		std::string uid, records;
	};
	Outlet& outlet;
	std::vector<Mail> mail;  // what waits to leave together
	bool over = false;
	bool hadClients = false;
	Time nextNews = 0;
	int news = 0;
	std::map<std::string, Json> results;
};

}  // namespace duel
