/*
 * Counts the days on which a player signs in, pays out the goods of each day and the extra rewards
 * for totals, and tells the lobby how he stands. Every step works on the same notes under "signin"
 * through a Register; signIn and takeReward write to them. The week and the day in it are worked
 * out from the one count of days, so there is no second number to keep in step.
 */
#include <algorithm>

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "devserver/menus/menus.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

constexpr int week = 7;

// The days on which he signed in, all together. A skipped one loses nothing: the week just takes longer.
struct Register {
	explicit Register(Player& player) : notes(player.notes("signin")) {
		if (!notes.is_object()) notes = {{"days", 0}, {"last", ""}, {"taken", json::array()}};
	}
	int days() const { return notes["days"]; }
	bool isSignedToday() const { return notes["last"] == ServerClock::today(); }
	bool hasTaken(int day) const {
		return std::ranges::any_of(notes["taken"], [&](auto& taken) { return taken == day; });
	}
	// The one that today belongs to: a full one stays until the next day.
	int weeksBefore() const { return (days() - isSignedToday()) / week; }

	json& notes;
};

// The weeks go round: with 4 rows, weeksBefore 5 takes row 1. A column that isn't there gives an
// empty text.
std::string rewardOfDay(int weeksBefore, int day) {
	auto& weeks = designTable("val_signin7");
	return weeks[size_t(weeksBefore) % weeks.size()].value("day" + std::to_string(day), "");
}

json signIn(Player& player) {
	Register seen(player);
	if (seen.isSignedToday()) return {{"code", HaveItAlready}};
	// Has to come before the count and the date change, as both go into the choice: 9 days so far
	// make week 9 / 7 = 1 and day 9 % 7 + 1 = 3.
	receive(player, goodsOf(rewardOfDay(seen.weeksBefore(), seen.days() % week + 1)));
	seen.notes["days"] = seen.days() + 1;
	seen.notes["last"] = ServerClock::today();
	player.did("signin");
	return json::object();
}

// A reward for so many days.
json takeReward(Player& player, int day) {
	Register seen(player);
	for (auto& row : designTable("val_signinadd")) {
		if (row["day"] != day) continue;
		if (seen.hasTaken(day)) return {{"code", HaveItAlready}};
		if (seen.days() < day) return {{"code", NotYet}};
		receive(player, goodsOf(row["reward"].get<std::string>()));
		seen.notes["taken"].push_back(day);
		return json::object();
	}
	return {{"code", BadRequest}};
}

json signInData(Player& player) {
	Register seen(player);
	// From 0 to 7: on the day of the seventh sign-in it is 7 - 0 * 7 = 7, on the next day 7 - 1 *
	// 7 = 0.
	auto inThisWeek = size_t(seen.days() - seen.weeksBefore() * week);
	std::string taken;
	for (auto& day : seen.notes["taken"]) taken += (taken.empty() ? "" : ",") + day.dump();
	return {{"signIn7", std::string(inThisWeek, '1') + std::string(week - inThisWeek, '0')},
	        {"signInAdd", seen.days()},
	        {"signInAddIndex", taken},
	        {"reward", seen.weeksBefore() % int(designTable("val_signin7").size())},
	        {"isSignIn", int(seen.isSignedToday())}};
}

int waitingSignIn(Player& player) {
	Register seen(player);
	auto& rows = designTable("val_signinadd");
	// One for today's sign-in if it is still to do, and one for each reward that is reached but
	// not taken.
	return !seen.isSignedToday() + int(std::ranges::count_if(rows, [&](auto& row) {
		return row["day"] <= seen.days() && !seen.hasTaken(row["day"]);
	}));
}

}  // namespace

void addSignInRoutes(DevServer& servers) {
	redDot(servers, "isSignIn", waitingSignIn);
	servers.players.lobbyNews.push_back(
	    [](json& answer, Player& player) { answer["signInData"] = signInData(player); });
	servers.http.route("/signin", [](auto&, auto* player) { return signIn(*player); });
	servers.http.route("/signinadd",
	                   [](auto& request, auto* player) { return takeReward(*player, numberOf(request, "day")); });
}
