/*
 * Works out the standings of three kinds of event from what players have done in the current run,
 * and hands out their rewards. The challenge and the race mix real players with made-up progress
 * that grows with elapsed(), while the level race looks at the player's level alone. Nothing of
 * the standings is stored: every request computes them afresh into a list of states, whose
 * position plus one is the reward's id, and claimReward checks the id against that list.
 */
#include <algorithm>
#include <utility>

#include "devserver/clock.h"
#include "devserver/menus/event_notes.h"
#include "devserver/menus/people.h"
#include "devserver/rooms/neighbours.h"

using json = nlohmann::json;

// What everybody fills together, and what everybody wants to win.
namespace {

// How much of so many days has passed, from 0 to 1. The made-up people get on as it does.
double elapsed(const Event& event, int days) {
	// The run is noted as the day number it began on. At noon of the second of 4 days this gives
	// 1.5 / 4 = 0.375.
	int64_t first = event.notes["run"], begin = ServerClock::midnight(first), end = ServerClock::midnight(first + days);
	return std::clamp(double(ServerClock::now() - begin) / double(end - begin), 0., 1.);
}

bool anyReady(const std::vector<int>& states) {
	return std::ranges::count(states, Ready) > 0;
}

// --- the challenge: duels of the whole city ---

struct CityDuels {
	CityDuels(Players& players, Event& event) : own(event.sinceItBegan("fight")) {
		for (auto& row : parts(event.text("reward"), ',')) chests.push_back(std::atoi(row.c_str()));
		for (auto& entry : parts(event.text("value1"), ',')) needs.push_back(std::atoi(entry.c_str()));
		constexpr double zeal = 1.15;  // the city is done a little before the end
		// With a last chest at 1000 the made-up city has 575 duels at half time, and would reach
		// 1000 alone after 1 / 1.15, or about 87%, of the four days. Real duels are added on top.
		if (!chests.empty()) all = int(chests.back() * zeal * elapsed(event, 4));
		players.each([&](Player& player) { all += Event(player, event.row).sinceItBegan("fight"); });
		for (int i = 0; i < int(chests.size()); ++i)
			chestStates.push_back(stateOf(all >= chests[size_t(i)], event.hasClaimed(i + 1)));
		// Personal rewards share one list of claimed ids with the chests, so they are numbered on
		// from them: after 5 chests the first is 6.
		for (int i = 0; i < int(needs.size()); ++i)
			ownStates.push_back(stateOf(own >= needs[size_t(i)], event.hasClaimed(int(chests.size()) + i + 1)));
	}
	int own = 0, all = 0;
	std::vector<int> chests, needs, chestStates, ownStates;
};

json showChallenge(Players& players, Event& event) {
	CityDuels duels(players, event);
	return {{"progressbar", duels.all},
	        {"personal", duels.own},
	        {"fullService", stateList(duels.chestStates)},
	        {"IService", stateList(duels.ownStates)}};
}

// "100:1:100043:300;100:1:100042:5" without what it takes to get them.
std::string withoutNeed(const std::string& row) {
	std::string goods;
	for (auto& entry : parts(row, ';')) goods += (goods.empty() ? "" : ";") + entry.substr(entry.find(':') + 1);
	return goods;
}

// The chests count from 1, one's own rewards after them.
json claimChallenge(Players& players, Event& event, const json& request) {
	CityDuels duels(players, event);
	auto rows = parts(event.text("reward"), ',');
	// Rows must be joined in the same order as the states below, since one id picks from both.
	for (auto& entry : parts(event.text("value1"), ',')) rows.push_back(entry);
	auto states = duels.chestStates;
	states.insert(states.end(), duels.ownStates.begin(), duels.ownStates.end());
	int id = numberOf(request, "id");
	return claimReward(event, id, states, id >= 1 && id <= int(rows.size()) ? withoutNeed(rows[size_t(id - 1)]) : "");
}

bool waitsInChallenge(Players& players, Event& event) {
	CityDuels duels(players, event);
	return anyReady(duels.chestStates) || anyReady(duels.ownStates);
}

// --- the race: most duels won until the last day, which is for the prizes ---

struct Racer {
	Mage mage;
	int wins = 0;
};

std::vector<Racer> racers(Players& players, Event& event) {
	std::vector<Racer> all;
	bool isSettled = Calendar::isLastDay(event.row);
	players.each([&](Player& player) {
		// On the last day today's wins are taken off again, so the ranking stands as it was at
		// midnight.
		int wins = Event(player, event.row).sinceItBegan("win") - (isSettled ? player.timesToday("win") : 0);
		// The player himself is listed even without a win, because showRace and bracketStates use
		// his place as an index into this list.
		if (wins > 0 || &player == &event.player) all.push_back({Mage::of(player), wins});
	});
	auto join = [&](const std::string& uid) {
		Mage mage = personOf(players, uid).mage;
		// This gives 2 to 18 wins, fixed for each person. With mmr 30 and uid 10 it is 2 + 100 %
		// 17 = 17, of which 8 are won at half time.
		int zeal = 2 + (mage.mmr + std::atoi(uid.c_str()) * 7) % 17;  // duels won until the end
		all.push_back({mage, int(zeal * elapsed(event, 3))});
	};
	for (auto& pupil : neighbours()) join(pupil.mage.uid);
	for (auto& uid : classmates()) join(uid);
	// Being stable, the sort leaves equals in the order they were added: players, then pupils,
	// then classmates.
	std::ranges::stable_sort(all, std::greater {}, &Racer::wins);
	return all;
}

int placeOf(const std::vector<Racer>& all, const Player& player) {
	return int(std::ranges::find(all, player.uid, [](auto& racer) { return racer.mage.uid; }) - all.begin()) + 1;
}

// "2:2 to 10" is for the places down to 10 that the bracket before leaves, and for whoever has won something.
std::vector<int> bracketStates(const std::vector<Racer>& all, const Event& event) {
	int place = placeOf(all, event.player), better = 0;
	// Until the last day no bracket is ready, whatever the place, and without a win none ever is.
	bool isSettled = Calendar::isLastDay(event.row) && all[size_t(place - 1)].wins > 0;
	std::vector<int> states;
	for (auto& bracket : parts(event.text("task"), ',')) {
		// Takes the number after the last space or colon, so "2:2 to 10" gives 10.
		int worst = std::atoi(bracket.c_str() + bracket.find_last_of(" :") + 1);
		// The exchange has to stand first, as && could skip it and the next bracket would miss its
		// lower bound. With brackets down to 1 and 10, place 4 fails 4 <= 1, then passes 4 > 1 and
		// 4 <= 10. The brackets must be listed from best to worst.
		bool isHis = place > std::exchange(better, worst) && place <= worst;
		states.push_back(stateOf(isSettled && isHis, event.hasClaimed(int(states.size()) + 1)));
	}
	return states;
}

// A little something for taking part, every day.
int dailyState(Event& event) {
	return stateOf(event.player.timesToday("win") > 0, event.player.today("race") == true);
}

json showRace(Players& players, Event& event) {
	constexpr size_t shown = 20;
	auto all = racers(players, event);
	auto line = [&](size_t i) -> json {
		auto& mage = all[i].mage;
		return {{"head", mage.head}, {"nickname", mage.nickname}, {"section", mage.mmr}, {"rank", i + 1}};
	};
	json best = json::array();
	for (size_t i = 0; i < std::min(shown, all.size()); ++i) best.push_back(line(i));
	return {{"allRank", best},
	        {"IRank", json::array({line(size_t(placeOf(all, event.player) - 1))})},
	        {"listone", dailyState(event)},
	        {"lists", stateList(bracketStates(all, event))}};
}

json claimRace(Players& players, Event& event, const json& request) {
	// An id apart from the brackets. The daily reward is marked under today's notes instead of the
	// run's claimed list, so it bypasses claimReward.
	constexpr int daily = 100;
	int id = numberOf(request, "id");
	if (id != daily) {
		auto rows = parts(event.text("reward"), ',');
		return claimReward(event, id, bracketStates(racers(players, event), event),
		                   id >= 1 && id <= int(rows.size()) ? rows[size_t(id - 1)] : "");
	}
	if (int state = dailyState(event); state != Ready) return {{"code", state == Claimed ? HaveItAlready : NotYet}};
	event.player.today("race") = true;
	receive(event.player, goodsOf(event.text("value1")));
	return json::object();
}

bool waitsInRace(Players& players, Event& event) {
	return dailyState(event) == Ready || anyReady(bracketStates(racers(players, event), event));
}

// --- levels ---

std::vector<int> levelStates(Event& event) {
	int level = event.player.state["userData"].value("level", 1);
	std::vector<int> states;
	for (auto& task : parts(event.text("task"), ',')) {
		// The level needed follows the first colon: "1:20" asks for level 20.
		int needed = std::atoi(task.c_str() + task.find(':') + 1);
		states.push_back(stateOf(level >= needed, event.hasClaimed(int(states.size()) + 1)));
	}
	return states;
}

json showLevels(Players&, Event& event) {
	return {{"level", event.player.state["userData"].value("level", 1)}, {"upgrades", stateList(levelStates(event))}};
}

json claimLevel(Players&, Event& event, const json& request) {
	auto rows = parts(event.text("reward"), ',');
	int id = numberOf(request, "id");
	return claimReward(event, id, levelStates(event), id >= 1 && id <= int(rows.size()) ? rows[size_t(id - 1)] : "");
}

}  // namespace

const EventKind challenge {showChallenge, claimChallenge, waitsInChallenge};
const EventKind race {showRace, claimRace, waitsInRace};
const EventKind levelRace {showLevels, claimLevel, [](Players&, Event& event) { return anyReady(levelStates(event)); }};
