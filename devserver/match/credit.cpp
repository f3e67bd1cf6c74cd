/*
 * Books a finished match on one player's account: fight record, league points, rewards, daily
 * deeds and experience. credit() finds the player's line in the result and hands it to the
 * helpers, which change the player and partly the result too. The order counts: story pages join
 * the rewards before these are multiplied and handed out, and the day's first win is looked up
 * before learn() counts this one. A player without a line in the result gets nothing.
 */
#include "devserver/match/credit.h"

#include <algorithm>
#include <utility>

#include "devserver/clock.h"
#include "devserver/http_server.h"
#include "devserver/ledger.h"
#include "devserver/lineups.h"
#include "devserver/match/match.h"
#include "devserver/memoir.h"
#include "devserver/tables.h"

using Json = SocketServers::Json;

namespace {

constexpr int protectionIsOn = 2;  // 1 is off

void raise(int& most, int value) {
	most = std::max(most, value);
}

void remember(FightRecord& record, const Json& own, bool isBest) {
	auto number = [&](const char* key) { return own.value(key, 0); };
	bool hasWon = number("gRanking") == 1;
	++record.total;
	++(hasWon ? record.win : record.lose);
	// A loss ends the streak. keepWin takes the longest one further down, so this has to come
	// first.
	record.winsNow = hasWon ? record.winsNow + 1 : 0;
	record.kills += number("kill");
	record.deaths += number("dead");
	record.assists += number("assists");
	record.firstTime += number("firstTime");
	record.best += isBest;
	raise(record.keepWin, record.winsNow);
	raise(record.keepKills, number("keepKill"));
	raise(record.mostKills, number("kill"));
	raise(record.score, number("score"));
	raise(record.keepTimeMax, number("keepTime"));
	// The total has already been counted up, so 1 means the first fight. That one sets the minimum
	// outright instead of being compared with the field's starting value.
	record.keepTimeMin = record.total == 1 ? number("keepTime") : std::min(record.keepTimeMin, number("keepTime"));
	// The first fight of a new day moves the old score over. dayBefore is therefore the last day
	// with a fight, not necessarily yesterday.
	if (record.today != ServerClock::today()) {
		record.dayBefore = std::exchange(record.today, ServerClock::today());
		record.dayBeforeScore = record.todayScore;
		record.todayScore = record.todayTimes = 0;
	}
	++record.todayTimes;
	raise(record.todayScore, number("score"));
}

// League points; who holds up a protection card doesn't lose any.
void rank(Player& player, Json& own, std::optional<int> pointsBefore) {
	auto& user = player.state["userData"];
	int before = user.value("section", 0), start = pointsBefore.value_or(before);
	// Only the match's gain or loss is applied to what the account holds now. Begun with 1200,
	// ended with 1225 and cut to 1000 in between gives 1000 + 1225 - 1200 = 1025.
	int after = std::max(0, before + own.value("section", start) - start);
	// A lost match uses up one card, and the result's line goes back to the points at the start.
	if (after < before && user.value("isprotect", 0) == protectionIsOn && user.value("protect", 0) > 0) {
		user["protect"] = user.value("protect", 0) - 1;
		own["section"] = start;
		after = before;
	}
	user["section"] = after;
	raise(player.seasons[thisSeason()], std::max(before, after));
	player.state["maxSection"] = std::max(after, player.state.value("maxSection", 0));
	if (own.value("gRanking", 0) != 1) return;
	auto& box = player.state["mflsbox"][0];
	constexpr int mostStars = 3;
	box["boxnum"] = std::min(mostStars, box.value("boxnum", 0) + 1);
}

// What he did, and what he learnt from it: a dozen duels, a first evening, make level 5.
void learn(Player& player, int gameType, const Json& own, bool isBest) {
	int kills = own.value("kill", 0), assists = own.value("assists", 0);
	bool hasWon = own.value("gRanking", 0) == 1;
	std::string type = "." + std::to_string(gameType);
	player.did("fight");
	player.did("fight" + type);
	if (hasWon) {
		player.did("win");
		player.did("win" + type);
	}
	player.did("kill", kills);
	player.did("assist", assists);
	if (isBest) player.did("best");
	constexpr int forFighting = 35, forWinning = 20, mostForHelping = 15;
	// A win with 4 kills and 3 assists brings 35 + 20 + 11 = 66. Helping stops counting at 15, so
	// 70 is the most.
	gainExp(player, forFighting + hasWon * forWinning + std::min(mostForHelping, 2 * kills + assists));
}

// Whom one has beaten one gets to know: winners find pages of the story of a mage who was there and isn't theirs yet,
// of the one whom they know best.
void addPages(const Player& player, Json& result) {
	constexpr int heroPieces = 1, found = 2;
	// Starts below zero so that a mage without a single page can still be chosen. On a tie the
	// earlier row stays.
	int best = 0, most = -1;
	for (auto& row : designTable("val_global_material")) {
		int hero = row.value("rel", 0), id = row.value("id", 0);
		bool isMet = std::ranges::any_of(result["userList"], [&](auto& line) { return line.value("hero", 0) == hero; });
		if (row.value("type", 0) != heroPieces || !isMet || owns(player, hero)) continue;
		if (int pages = player.owned(Goods::Materials, id); pages > most) best = id, most = pages;
	}
	auto& list = result["reward"];
	// The pages go behind the first prize, or to the front of an empty list.
	if (best)
		list.insert(list.begin() + !list.empty(),
		            Json({{"surface", int(Goods::Materials)}, {"gsid", best}, {"num", found}}));
}

}  // namespace

void credit(Player& player, int gameType, Json& result, std::optional<int> pointsBefore) {
	Json* own = nullptr;
	double best = 0;
	auto rating = [](const Json& line) { return std::atof(line.value("KDA", "0").c_str()); };
	for (auto& line : result["userList"]) {
		best = std::max(best, rating(line));
		if (line.value("uid", "") == player.uid) own = &line;
	}
	if (!own) return;
	FightRecord& record = player.fights[gameType];
	// Whoever ties with the highest rating is best too.
	bool isBest = rating(*own) >= best;
	remember(record, *own, isBest);
	// A copy, so that "best" reaches the record of past matches but not the result.
	Json lived = *own;
	lived["best"] = int(isBest);
	remember(player, own->value("hero", 0), gameType, lived);
	if (own->value("gRanking", 0) == 1 && result.contains("reward")) addPages(player, result);
	player.kill3 += own->value("kill3", 0);
	player.kill4 += own->value("kill4", 0);
	player.kill5 += own->value("kill5", 0);
	player.superStar += own->value("superStar", 0);

	int times = 1;
	if (gameType == duel::League) {
		rank(player, *own, pointsBefore);
		if (own->value("gRanking", 0) == 1 && !player.timesToday("win.1")) {  // the day's first counts twice
			(*own)["rewardDouble"] = 1;
			times = 2;
		}
	}
	for (const char* list : {"reward", "rewards"})
		if (result.contains(list))
			for (auto& prize : result[list]) {
				// Written back, so that the result names the same number that the player receives.
				prize["num"] = prize.value("num", 0) * times;
				receive(player, {{prize.value("surface", 0), prize.value("gsid", 0), prize.value("num", 0)}});
			}
	learn(player, gameType, *own, isBest);
	if (gameType == duel::LastLight) {  // last, since new keys move the lines that `own` is one of
		result["dMaxScore"] = record.todayScore;
		result["hMaxScore"] = record.score;
	}
}

void addFightRoutes(HttpServer& server) {
	server.route("/battlefield", [](const nlohmann::json& request, Player* player) {
		constexpr int worthTelling = 10;
		int hits = numberOf(request, "number");
		raise(player->fights[duel::League].bestCombo, hits);
		// Counts 1 from ten hits on, otherwise 0.
		player->did("combo", hits >= worthTelling);
		return nlohmann::json::object();
	});
}
