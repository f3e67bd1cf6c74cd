/*
 * Ends a match for its players and works out their places, points and rewards. finish() serves
 * those who stayed to the end, leave() somebody who goes before. Both use conclude(), which has
 * resultOf() build the result, settles it through the outlet and keeps it in results under the
 * uid; from there it is sent as gameOver, after a flush(). Places belong to groups and are counted
 * differently for each kind of match, and resultOf() hands them on to the league points and to
 * rewardsOf().
 */
#include <fmt/format.h>

#include <sstream>

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "devserver/match/match.h"
#include "devserver/tables.h"

namespace duel {

namespace {

// Kills count most, help half as much, and whoever gathered a lot has not been idle.
double ratingOf(const Role& role) {
	// 4 kills, 2 assists and a score of 500 with 2 deaths: (12 + 3 + 2) / 2 = 8.5.
	double rating = (role.kills * 3 + role.assists * 1.5 + role.score / 250.0) / (1 + role.deaths * 0.5);
	return std::round(rating * 10) / 10;  // as it is shown
}

// Groups by what they gathered together; of more than three the best third is first, and so on.
std::map<int, int> placesOf(const std::vector<std::unique_ptr<Role>>& roles, bool bySpells) {
	std::map<int, std::pair<int, int>> scores;
	for (auto& role : roles) {
		auto& [score, kills] = scores[role->who.group];
		score += bySpells ? role->skillScore : role->score;
		kills += role->kills;
	}
	std::vector<std::pair<std::pair<int, int>, int>> order;
	for (auto& [group, score] : scores) order.emplace_back(score, group);
	// Highest score first, then kills. The group number settles what is still equal, so the order
	// is the same each time.
	std::ranges::sort(order, std::greater());
	std::map<int, int> places;
	// Six groups get 1, 1, 2, 2, 3, 3, and four get 1, 1, 2, 3.
	for (size_t i = 0; i < order.size(); ++i)
		places[order[i].second] = order.size() > 3 ? int(i * 3 / order.size()) + 1 : int(i) + 1;
	return places;
}

// The last lantern is first; among those that still burn, who gathered more.
std::map<int, int> placesByLight(const std::vector<std::unique_ptr<Role>>& roles) {
	std::vector<std::tuple<bool, Time, int, int>> order;
	for (auto& role : roles)
		if (role->id != Night::snuffer) order.emplace_back(!role->isGone, role->goneAt, role->score, role->who.group);
	// true sorts above false, so those who still burn lead; behind them whoever went out later is
	// ahead.
	std::ranges::sort(order, std::greater());
	std::map<int, int> places;
	// emplace() leaves a group that is already there alone, so it keeps the place of its best
	// member and uses up no further number.
	for (auto& [burns, goneAt, score, group] : order) places.emplace(group, int(places.size()) + 1);
	return places;
}

// What the lobby promises for a place in Last Light: something else each day of the week, from Sunday on.
std::vector<Goods> prizesOfToday(int place) {
	for (auto& row : designTable("val_pond_watch")) {
		if (row.value("rank", 0) != place) continue;
		std::istringstream week(row.value("reward", ""));
		std::string day;
		// Reads up to the part for today: weekday 2 ends with the third. The remainder makes 7 the
		// same as 0, and a list that is too short leaves its last part in day.
		for (int i = 0; i <= ServerClock::weekday() % 7; ++i) std::getline(week, day, ',');
		return goodsOf(day);
	}
	return {};
}

// League points after the match.
int sectionAfter(int before, int place, int groups, bool isBest) {
	int K = 30;
	// The last row that fits wins, so the table has to rise by score.
	for (auto& grade : designTable("val_ranking"))
		if (grade.value("score", 0) <= before) K = grade.value("K", K);
	// K 30 and three groups give 30, 7 and -15, though the best of all loses nothing in the last
	// place. The total never falls below 0.
	int change = place == 1 ? K : place < groups ? K / 4 : isBest ? 0 : -K / 2;
	return std::max(0, before + change);
}

Json reward(int surface, int item, int count) {
	return {{"surface", surface}, {"gsid", item}, {"num", count}};
}
constexpr int seaCrystals = 100862;

}  // namespace

void Match::finish() {
	over = true;
	for (auto& role : roles)
		if (!role->who.isBot && !role->isGone) conclude(*role);
	flush();
	for (auto& letter : mail) outlet.push(letter.uid, "gameOver", results[letter.uid]);
}

void Match::leave(Role& role) {
	// Set before conclude(), so that placesByLight() ranks him by the time he left and not among
	// those who still burn.
	role.isGone = true;
	role.goneAt = now;
	if (role.who.isBot) return;
	flush();
	conclude(role);
	outlet.push(role.who.uid, "gameOver", results[role.who.uid]);
	// Otherwise finish() would send him gameOver a second time.
	std::erase_if(mail, [&](auto& letter) { return letter.uid == role.who.uid; });
}

void Match::conclude(const Role& role) {
	Json result = resultOf(role);
	// Has to come before the move, which takes the contents out of result.
	outlet.settle(role, plan.type, result);
	results[role.who.uid] = std::move(result);
}

Json Match::resultOf(const Role& own) const {
	auto places = plan.type == LastLight ? placesByLight(roles) : placesOf(roles, plan.type == GhostCabin);
	// The highest rating wins; when equal, the better place, hence the minus, and then the score.
	// There must be at least one role, since the iterator is dereferenced at once.
	auto& best = **std::ranges::max_element(
	    roles, {}, [&](auto& role) { return std::tuple(ratingOf(*role), -places[role->who.group], scoreOf(*role)); });
	Json list = Json::array();
	for (auto& role : roles) {
		if (role->id == Night::snuffer) continue;
		int place = places[role->who.group];
		int section = plan.type == League || plan.type == FirstDuel
		                  ? sectionAfter(role->who.section, place, int(places.size()), role.get() == &best)
		                  : role->who.section;
		auto hero = rules.heroes.find(role->who.skin);
		list.push_back({
		    {"uid", role->who.uid},
		    {"score", scoreOf(*role)},
		    {"keepKill", role->bestStreak},
		    {"dead", role->deaths},
		    {"kill", role->kills},
		    {"keepTime", role->lived / 1000},
		    {"firstTime", role->leading / 1000},
		    {"KDA", fmt::format("{:.1f}", ratingOf(*role))},
		    {"head", role->who.head},
		    {"headframe", role->who.headframe},
		    {"nickname", role->who.nickname},
		    {"assists", role->assists},
		    {"gRanking", std::min(place, 3)},
		    {"pet", role->who.pet},
		    {"signature", role->who.signature},
		    {"section", section},
		    {"hero", hero == rules.heroes.end() ? 0 : hero->second},
		    {"rewardDouble", 0},
		    {"kill3", role->rushes[0]},
		    {"kill4", role->rushes[1]},
		    {"kill5", role->rushes[2]},
		    {"superStar", role->rushes[3]},
		});
	}

	int place = places[own.who.group];
	Json rewards = rewardsOf(own, place, &own == &best);
	if (plan.type != LastLight) return {{"userList", list}, {"reward", rewards}};
	return {{"userList", list},   {"kill", own.kills},      {"keepTime", own.lived / 1000},
	        {"score", own.score}, {"dMaxScore", own.score}, {"hMaxScore", own.score},
	        {"place", place},     {"rewards", rewards}};
}

Json Match::rewardsOf(const Role& own, int place, bool isBest) const {
	Json rewards = Json::array();
	if (plan.type == LastLight) {
		// A score of 500 and 2 kills make 50 + 100 + 80 = 230.
		rewards.push_back(reward(Goods::Items, magicCoins, 50 + own.score / 5 + 40 * own.kills));
		// One for each full minute, but only beyond two: 150 seconds give 2.
		if (own.lived > 120000) rewards.push_back(reward(Goods::Items, seaCrystals, own.lived / 60000));
		for (auto& prize : prizesOfToday(place)) {
			// A prize whose gsid is already listed raises that entry's num instead of appearing
			// twice.
			auto same = std::ranges::find_if(rewards, [&](auto& other) { return other["gsid"] == prize.id; });
			if (same == rewards.end())
				rewards.push_back(reward(prize.category, prize.id, prize.count));
			else
				(*same)["num"] = (*same)["num"].template get<int>() + prize.count;
		}
		return rewards;
	}
	// The end screens find the prize for the best one before those for the task, which come last.
	constexpr std::array coinsByPlace = {0, 240, 150, 90};
	bool isCabin = plan.type == GhostCabin;
	// Second place with a score of 400 gets 150 + 20 = 170. Places after the third are paid like
	// the third.
	rewards.push_back(
	    reward(Goods::Items, magicCoins, (isCabin ? 0 : coinsByPlace[size_t(std::min(place, 3))]) + own.score / 20));
	if (isCabin) {  // its treasure goes to those who know the most spells, whatever their team
		auto isAhead = [&](auto& role) { return role->skillScore > own.skillScore; };
		// One more than the number of those ahead, so equals share a rank: 9, 7, 7, 5 become 1, 2,
		// 2, 4.
		auto rank = 1 + std::ranges::count_if(roles, isAhead);
		for (auto& row : designTable("val_reward"))
			if (row.value("model", 0) == GhostCabin && row.value("rank", 0) == rank)
				for (auto& prize : goodsOf(row.value("reward", "")))
					rewards.push_back(reward(prize.category, prize.id, prize.count));
	}
	if (plan.type == League && place == 1) rewards.push_back(reward(Goods::Items, grails, 2));
	if (isBest) rewards.push_back(reward(Goods::Items, magicCoins, 100));
	for (auto& row : designTable("val_reward_task"))
		if (hasTasks() && row.value("id", 0) == own.taskReward) {
			// How many entries are earned: three when the task is done, otherwise the levels
			// before the current one, so taskLevel 2 earns the first entry only.
			int done = own.isTaskDone ? 3 : own.taskLevel - 1;
			for (auto& prize : entriesIn(row.value("reward", ""))) {
				constexpr int afterwards = 2;
				// done goes down for each entry, also for one that isn't paid here, because the
				// position in the list stands for the level.
				if (done-- > 0 && prize.size() > 3 && prize[3] == afterwards)
					rewards.push_back(reward(prize[0], prize[1], prize[2]));
			}
		}
	return rewards;
}

}  // namespace duel
