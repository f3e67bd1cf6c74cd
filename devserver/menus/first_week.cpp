/*
 * Leads a new player through seven days of tasks, each day with its own chain whose rewards are
 * claimed one after another. The table gives the tasks, and the notes keep the starting day and a
 * page per day; standingOf combines both into the progress that the page, the red dot and claim
 * all use. The seventh day has no tasks here but a gift, which firstWeekGift offers for sale.
 */
#include <algorithm>

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "devserver/menus/shop.h"

using json = nlohmann::json;

namespace {

constexpr int lastDay = 7, openFor = 14;  // days: whoever was away may catch up

// What a task counts, by the page on which it is done.
std::string deedOn(int jump) {
	static const std::map<int, std::string> deeds = {{1, "fight.1"}, {7, "box"},       {8, "buy"},     {10, "merchant"},
	                                                 {13, "follow"}, {17, "mail"},     {18, "signin"}, {28, "liveness"},
	                                                 {35, "chat"},   {36, "exchange"}, {37, "wheel"}};
	auto found = deeds.find(jump);
	return found == deeds.end() ? "" : found->second;
}

struct DayTask {
	int jump = 0, needed = 1;
	std::string reward;
};
std::vector<DayTask> tasksOf(int day) {
	std::vector<DayTask> tasks;
	for (auto& row : designTable("val_7days")) {
		if (row["id"] != day) continue;
		for (auto& reward : goodsOf(row.value("reward", ""))) tasks.push_back({.reward = goodsText({reward})});
		std::istringstream types(row.value("type", ""));
		// Each item of the reward is a task of its own, and the types are read in step with them:
		// "1:3;7:1" gives jump 1 needed 3, then jump 7 needed 1. Tasks beyond the end of the types
		// keep jump 0 and needed 1.
		for (auto& task : tasks) {
			char mark = 0;
			types >> task.jump >> mark >> task.needed >> mark;
		}
	}
	return tasks;
}

// {"since": day number, "days": {"3": {"task": 1, "from": {"fight.1": 12}, "claimed": false}}}
json& notesOf(Player& player) {
	json& notes = player.notes("firstWeek");
	// The first call starts the week, whichever request or red dot it comes from.
	if (!notes.is_object()) notes = {{"since", ServerClock::dayNumber()}, {"days", json::object()}};
	return notes;
}
int daysSince(Player& player) {
	return int(ServerClock::dayNumber() - notesOf(player)["since"].get<int64_t>());
}
int dayOf(Player& player) {
	return std::clamp(daysSince(player) + 1, 1, lastDay);
}
bool hasGift(Player& player) {
	// Whoever already owns the goods counts as having the gift, even without buying it here.
	return !player.notes("firstWeekGift").is_null() ||
	       hasAlready(player, goodsOf(designRow("val_7days", lastDay)->value("reward", "")));
}

// A day's tasks count what is done from that day on. Days that went by while he was away begin with the next one.
json& pageOf(Player& player, int day) {
	json& page = notesOf(player)["days"][std::to_string(day)];
	if (page.is_object()) return page;
	page = {{"task", 1}, {"from", json::object()}, {"claimed", false}};
	for (auto& task : tasksOf(day)) {
		auto deed = deedOn(task.jump);
		// The start is kept per deed and stays when the task advances, so tasks with the same deed
		// build on each other. From 10, a total of 13 completes a task of 3 and is already 3 of 5
		// for the next.
		page["from"][deed] = player.timesDone(deed) - player.timesToday(deed);
	}
	return page;
}

struct Standing {
	int task = 1, progress = 0;
	RewardState state = Locked;
};
Standing standingOf(Player& player, int day) {
	// Never Ready, because the gift is bought and not claimed.
	if (day == lastDay) return hasGift(player) ? Standing {1, 1, Claimed} : Standing {};
	json& page = pageOf(player, day);
	Standing now {.task = page["task"]};
	auto tasks = tasksOf(day);
	// If the table now has fewer tasks than the page has reached, the day stays Locked.
	if (now.task > int(tasks.size())) return now;
	auto& task = tasks[size_t(now.task - 1)];
	auto deed = deedOn(task.jump);
	now.progress = std::min(task.needed, player.timesDone(deed) - page["from"].value(deed, 0));
	now.state = page["claimed"] == true ? Claimed : now.progress >= task.needed ? Ready : Locked;
	return now;
}

json state(Player& player) {
	std::string tasks;
	for (int day = 1; day <= dayOf(player); ++day) {
		auto now = standingOf(player, day);
		// Day 1 at its second task with 3 done gives "1,2:3:" followed by the number of the state.
		tasks += (day > 1 ? ";" : "") + std::to_string(day) + "," + std::to_string(now.task) + ":" +
		         std::to_string(now.progress) + ":" + std::to_string(now.state);
	}
	return {{"day", dayOf(player)}, {"task", tasks}};
}

// The next task of the day begins with the reward of the last one.
json claim(Player& player, int day) {
	if (day < 1 || day >= lastDay) return {{"code", BadRequest}};
	if (day > dayOf(player)) return {{"code", NotYet}};
	auto now = standingOf(player, day);
	if (now.state != Ready) return {{"code", now.state == Claimed ? HaveItAlready : NotYet}};
	auto tasks = tasksOf(day);
	json& page = pageOf(player, day);
	// The page moves on first, but now.task is a copy and still names the finished task whose
	// reward is handed out below.
	if (now.task < int(tasks.size()))
		page["task"] = now.task + 1;
	else
		page["claimed"] = true;
	return {{"reward", goodsText(receive(player, goodsOf(tasks[size_t(now.task - 1)].reward)))}};
}

int waiting(Player& player) {
	int done = 0;
	for (int day = 1; day < lastDay && day <= dayOf(player); ++day) done += standingOf(player, day).state == Ready;
	return done;
}

bool isOver(Player& player) {
	// Day numbers start from 0 here, so the end comes on the fifteenth day. Before that, it takes
	// the gift and all six days claimed.
	if (daysSince(player) >= openFor) return true;
	if (dayOf(player) < lastDay || !hasGift(player)) return false;
	for (int day = 1; day < lastDay; ++day)
		if (standingOf(player, day).state != Claimed) return false;
	return true;
}

}  // namespace

Offer firstWeekGift(Player& player) {
	if (hasGift(player)) return {.refused = OwnedAlready};
	if (dayOf(player) < lastDay) return {.refused = NotYet};
	auto* gift = designRow("val_7days", lastDay);
	// In the seventh row the "type" column holds the price instead of tasks.
	return {.payType = MagicStones,
	        .price = std::atoi(gift->value("type", "").c_str()),
	        .goods = goodsOf(gift->value("reward", "")),
	        .sold = [&player] { player.notes("firstWeekGift") = true; }};
}

void addFirstWeekRoutes(DevServer& servers) {
	redDot(servers, "magic", waiting);
	// Despite its name, "day" is 0 while the week goes on and 1 once it is over.
	servers.players.lobbyNews.push_back([](json& answer, Player& player) { answer["day"] = int(isOver(player)); });
	servers.http.route("/magic", [](auto&, auto* player) { return state(*player); });
	servers.http.route("/magicreward",
	                   [](auto& request, auto* player) { return claim(*player, numberOf(request, "day")); });
}
