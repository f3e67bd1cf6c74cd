/*
 * Works out how far a player is with his daily tasks, the chests that their points open, and his
 * lifetime achievements, and pays the rewards. Progress isn't stored here: it is computed from the
 * counted deeds on every request, and only the ids of claimed rewards are noted. Daily claims go
 * into today(), which is empty again the next day, and those of achievements into notes(), which
 * last. Lists, lobby counts and claims share the same state functions, so a reward that shows as
 * ready can also be claimed.
 */
#include <algorithm>

#include "devserver/ledger.h"
#include "devserver/menus/menus.h"
#include "devserver/menus/tasks.h"
#include "devserver/tables.h"

using json = nlohmann::json;

// What a player does in a day, and what he has done ever.
namespace {

// Rewards as a list, which is how some pages want them.
json listOf(const std::vector<Goods>& goods) {
	json list = json::array();
	for (auto& one : goods)
		list.push_back({{"surface", one.category}, {"gsid", one.id}, {"num", one.count}, {"type", 1}});
	return list;
}

// --- the day ---

int timesOf(Player& player, const json& task) {
	// Capped at the goal for the page: five times where three are asked shows as 3.
	return std::min(player.timesToday(deedOf(task["task"])), task.value("times", 1));
}
int stateOfTask(Player& player, const json& task) {
	return stateOf(timesOf(player, task) >= task.value("times", 1),
	               isNoted(player.today("liveness")["tasks"], task["id"]));
}

// A task is worth its points as soon as it is done.
int points(Player& player) {
	constexpr int each = 15;
	int sum = 0;
	// Anything but Locked counts, so claiming a reward doesn't take its points away again. Four
	// finished tasks make 60 points, claimed or not.
	for (auto& task : designTable("val_liveness")) sum += stateOfTask(player, task) == Locked ? 0 : each;
	return sum;
}
int stateOfChest(Player& player, const json& chest) {
	// The points aren't spent: each chest compares its score with the full sum of the day.
	return stateOf(points(player) >= chest["score"], isNoted(player.today("liveness")["chests"], chest["id"]));
}

json liveness(Player& player) {
	json tasks = json::array();
	std::string chests;
	for (auto& task : designTable("val_liveness"))
		tasks.push_back({{"id", task["id"]}, {"times", timesOf(player, task)}, {"state", stateOfTask(player, task)}});
	// The states of the chests go out as one text, joined by colons in the order of the table.
	for (auto& chest : designTable("val_liveness_day"))
		chests += (chests.empty() ? "" : ":") + std::to_string(stateOfChest(player, chest));
	return {{"task", tasks}, {"integral", points(player)}, {"state", chests}};
}

int waitingToday(Player& player) {
	auto& tasks = designTable("val_liveness");
	auto& chests = designTable("val_liveness_day");
	// Tasks and chests add up to one number, and only what can be claimed right now is counted.
	return int(std::ranges::count_if(tasks, [&](auto& task) { return stateOfTask(player, task) == Ready; }) +
	           std::ranges::count_if(chests, [&](auto& chest) { return stateOfChest(player, chest) == Ready; }));
}

json claimToday(const json& request, Player& player) {
	// Type 1 means a task; any other type is taken for a chest.
	bool isTask = numberOf(request, "type") == 1;
	for (auto& row : designTable(isTask ? "val_liveness" : "val_liveness_day")) {
		int id = row["id"];
		if (id != numberOf(request, "id")) continue;
		int state = isTask ? stateOfTask(player, row) : stateOfChest(player, row);
		if (state != Ready) return {{"code", state == Claimed ? HaveItAlready : NotYet}};
		// Without this note the same reward would stay ready and be paid again.
		note(player.today("liveness")[isTask ? "tasks" : "chests"], id);
		// The column is called "rewards" for tasks but "reward" for chests.
		auto goods = receive(player, goodsOf(row[isTask ? "rewards" : "reward"].get<std::string>()));
		player.did("liveness");
		return {{"reward", listOf(goods)}};
	}
	return {{"code", BadRequest}};
}

// --- a lifetime ---

// Those of a line come one after the other, as the page shows them.
int stateOfAchievement(Player& player, const json& row) {
	json& claimed = player.notes("achievements");
	// The one before is found by its id, so the ids within a line must follow each other without
	// holes.
	const json* before = designRow("val_achieve", row["id"].get<int>() - 1);
	// The first of a line has no row before it, or one of another type. With 11 and 12 in one
	// line, 12 stays locked until 11 is claimed, however high the count is.
	bool isNext = !before || (*before)["type"] != row["type"] || isNoted(claimed, (*before)["id"]);
	return stateOf(isNext && player.timesDone(deedOf(row["type"])) >= row["count"], isNoted(claimed, row["id"]));
}

json achievements(Player& player) {
	// By line, as far as none was left out: the page goes on after the last one.
	std::map<int, std::string> finished;
	// Lines in which an unclaimed achievement has already come up. With 1, 2 and 4 claimed but not
	// 3, the line reads "1,2".
	std::set<int> hasGap;
	for (auto& row : designTable("val_achieve")) {
		// Creates the entry even if nothing is claimed yet, so that every line of the table gets
		// into the answer.
		auto& list = finished[row["type"]];
		if (!isNoted(player.notes("achievements"), row["id"]))
			hasGap.insert(row["type"].get<int>());
		else if (!hasGap.contains(row["type"]))
			list += (list.empty() ? "" : ",") + row["id"].dump();
	}
	json lines = json::array();
	for (auto& [type, list] : finished)
		lines.push_back({{"sid", type}, {"type", type}, {"hold", player.timesDone(deedOf(type))}, {"finish", list}});
	return {{"achieve", lines}};
}

int waitingAchievements(Player& player) {
	auto& rows = designTable("val_achieve");
	return int(std::ranges::count_if(rows, [&](auto& row) { return stateOfAchievement(player, row) == Ready; }));
}

json claimAchievement(const json& request, Player& player) {
	for (auto& row : designTable("val_achieve")) {
		// "sid" is the id of a single achievement here, while in the answer of achievements() it
		// is the type of a line.
		if (row["id"] != numberOf(request, "sid")) continue;
		int state = stateOfAchievement(player, row);
		if (state != Ready) return {{"code", state == Claimed ? HaveItAlready : NotYet}};
		note(player.notes("achievements"), row["id"]);
		receive(player, goodsOf(row["reward"].get<std::string>()));
		// Success is an empty object, without the list of goods that claimToday() sends.
		return json::object();
	}
	return {{"code", BadRequest}};
}

}  // namespace

void addTaskNews(Player& player, json& state) {
	// The same sum as in the answer of liveness(), so lobby and page agree.
	state["userData"]["integral"] = points(player);
	json& news = state["redlabel"];
	news["tasknum"] = waitingQuests(player);
	news["liveness"] = waitingToday(player);
	news["achieve"] = waitingAchievements(player);
}

void addLivenessRoutes(DevServer& servers) {
	auto& http = servers.http;
	http.route("/liveness", [](auto&, auto* player) { return liveness(*player); });
	http.route("/livenessreward", [](auto& request, auto* player) { return claimToday(request, *player); });
	http.route("/achieve", [](auto&, auto* player) { return achievements(*player); });
	http.route("/achievereward", [](auto& request, auto* player) { return claimAchievement(request, *player); });
}
