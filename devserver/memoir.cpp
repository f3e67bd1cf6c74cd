/*
 * Counts what each hero goes through in matches and pays out his diary's rewards from those
 * counts. The counters live in the player's "memoir" notes under the hero's number as text:
 * remember() adds to them after a match, the others look them up through past(), and takePage()
 * adds the claimed pages to the same object. Goals and rewards come from the hero's row in
 * val_diary. past() hands out a copy, so a change has to be written through player.notes() to
 * last.
 */
#include "devserver/memoir.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <sstream>

#include "devserver/ledger.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

constexpr int diaryPages = 6, finalReward = 99;

// Which line of the statistics a game type counts for.
const char* lineOf(int gameType) {
	switch (gameType) {
		case 1:
		case 25:
			return "mfls";
		case 3:
		case 5:
			return "lxzd";
		case 29:
		case 30:
		case 31:
		case 32:
			return "ddgpd";
		case 4:
			return "yscc";
		case 33:
			return "wysc";
		default:
			return "rydj";
	}
}

// What the kinds of diary tasks count, from 1 on.
constexpr std::array counted = {"total", "win", "score", "kill", "assists", "best"};

// "1:20", the first task of a hero's diary: its kind is that of all six.
int numberAt(const json& row, const std::string& key, size_t place) {
	// From "1:20", place 0 gives 1 and place 1 gives 20. A missing key gives 0, as atoi reads an
	// empty text as 0.
	std::istringstream text(row.value(key, ""));
	std::string number;
	for (size_t i = 0; i <= place; ++i) std::getline(text, number, ':');
	return std::atoi(number.c_str());
}

const json* diaryRow(int hero) {
	for (auto& row : designTable("val_diary"))
		if (row.value("hero", 0) == hero) return &row;
	return nullptr;
}

// A hero without any matches gets an empty object, so callers can use value() with a default
// throughout.
json past(const Player& player, int hero) {
	auto all = player.kept.value("memoir", json::object());
	return all.value(std::to_string(hero), json::object());
}

std::vector<int> taken(const json& past) {
	return past.value("taken", std::vector<int>());
}
bool has(const std::vector<int>& list, int page) {
	return std::ranges::count(list, page) > 0;
}

// Kind 4 reads the counter "kill", the fourth name in counted. A negative kind turns into a huge
// size_t, so the one upper check refuses it too and progress stays 0.
int progressOf(const json& row, const json& past) {
	size_t kind = size_t(numberAt(row, "task1", 0));
	return kind >= 1 && kind <= counted.size() ? past.value(counted[kind - 1], 0) : 0;
}

// The outfit asks only whether page 6 has been taken, not whether pages 1 to 5 were. Other pages
// compare with their own goal: a "task3" of "1:20" opens at 20.
bool isOpen(const json& row, const json& past, int page) {
	if (page == finalReward) return has(taken(past), diaryPages);
	return progressOf(row, past) >= numberAt(row, "task" + std::to_string(page), 1);
}

}  // namespace

void remember(Player& player, int hero, int gameType, const json& own) {
	if (!hero) return;
	// A reference into the notes, so everything add() does is stored at once.
	json& past = player.notes("memoir")[std::to_string(hero)];
	if (!past.is_object()) past = json::object();
	auto add = [&](const std::string& what, int times) { past[what] = past.value(what, 0) + times; };
	// As a number, 1 or 0, it can be added to a counter directly.
	int won = own.value("gRanking", 0) == 1;
	add("total", 1);
	add("win", won);
	add(lineOf(gameType), 1);
	// Wins are kept beside the games, as "mfls" and "mflsWon"; statisticsOf() builds the same
	// names to read them.
	add(lineOf(gameType) + std::string("Won"), won);
	for (auto* what : {"score", "kill", "assists", "best", "kill3", "kill4", "kill5", "superStar"})
		add(what, own.value(what, 0));
}

json statisticsOf(const Player& player, int hero) {
	// The local variable hides the function of the same name, hence the leading colons.
	json past = ::past(player, hero);
	if (past.value("total", 0) == 0) return json::array();
	// Games and the percentage won, rounded down: 2 wins in 3 games give "3:66". Without games the
	// share is 0 rather than a division by zero.
	auto line = [&](int times, int won) { return fmt::format("{}:{}", times, times ? won * 100 / times : 0); };
	json all = {{"nickname", player.state["userData"].value("nickname", "")},
	            {"total", line(past.value("total", 0), past.value("win", 0))}};
	for (std::string name : {"mfls", "rydj", "yscc", "ddgpd", "lxzd", "wysc"})
		all[name] = line(past.value(name, 0), past.value(name + "Won", 0));
	all["killData"] = fmt::format("{};{};{};{}", past.value("kill3", 0), past.value("kill4", 0), past.value("kill5", 0),
	                              past.value("superStar", 0));
	return json::array({all});
}

json diaryOf(const Player& player, int hero) {
	json past = ::past(player, hero);
	auto* row = diaryRow(hero);
	std::string finish;
	for (int page : taken(past)) finish += (finish.empty() ? "" : ",") + std::to_string(page);
	return {{"hold", row ? progressOf(*row, past) : 0}, {"finish", finish}};
}

int takePage(Player& player, int hero, int page, std::string& reward) {
	auto* row = diaryRow(hero);
	if (!row || (page != finalReward && (page < 1 || page > diaryPages))) return BadRequest;
	json past = ::past(player, hero);
	auto list = taken(past);
	// Asked before isOpen(), so a page that was claimed earlier answers HaveItAlready whatever the
	// counters say.
	if (has(list, page)) return HaveItAlready;
	if (!isOpen(*row, past, page)) return NotYet;
	if (page == finalReward)
		reward = row->value("reward", "");
	else if (auto all = goodsOf(row->value("award", "")); size_t(page) <= all.size())
		reward = goodsText({all[size_t(page) - 1]});
	// The caller is told what receive() returns, not what the table lists.
	reward = goodsText(receive(player, goodsOf(reward)));
	list.push_back(page);
	// Written last, after the reward has been handed over; from here on the page is refused.
	player.notes("memoir")[std::to_string(hero)]["taken"] = list;
	return Traded;
}

json heroesWithNews(const Player& player) {
	json heroes = json::array();
	for (auto& row : designTable("val_diary")) {
		json past = ::past(player, row.value("hero", 0));
		auto list = taken(past);
		for (int page : {1, 2, 3, 4, 5, 6, finalReward})
			if (!has(list, page) && isOpen(row, past, page)) {
				// One waiting page is enough, and leaving the loop keeps the hero from being
				// listed again for the next page.
				heroes.push_back(row["hero"]);
				break;
			}
	}
	return heroes;
}
