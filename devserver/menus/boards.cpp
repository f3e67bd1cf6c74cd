/*
 * Answers "/rank" with the best fifty of a board, mixing players with pupils and classmates. Each
 * gets one number from valueOf(): players from what is stored of them, the others from a formula
 * of uid, rating and clock, so that nothing has to be saved for them. ranking() then drops those
 * without a score, sorts, cuts, and only for those left looks up what the page shows.
 */
#include <algorithm>

#include "devserver/clock.h"
#include "devserver/match/match.h"
#include "devserver/menus/menus.h"
#include "devserver/menus/people.h"
#include "devserver/rooms/neighbours.h"

using json = nlohmann::json;

namespace {

// The numbers come from the client and also index keys in ranking(), so both must keep the same
// order.
enum Board { MostFans = 1, MostWins, Season, LastSeason, Today, Yesterday };

// A record holds the last two days by date. Yesterday's score is therefore under today for someone
// who hasn't played since, and under dayBefore for someone who has.
int scoreOn(const FightRecord& record, const std::string& day) {
	return record.today == day ? record.todayScore : record.dayBefore == day ? record.dayBeforeScore : 0;
}

int valueOf(Players& players, Player& player, int board) {
	switch (board) {
		case MostFans:
			return int(fansOf(players, player.uid).size());
		case MostWins: {
			int wins = 0;
			for (auto& [type, record] : player.fights) wins += record.win;
			return wins;
		}
		case Season:
			return player.state["userData"].value("section", 0);
		case LastSeason: {
			// For January, 202601 - 89 gives 202512.
			int now = thisSeason(), before = now % 100 == 1 ? now - 89 : now - 1;  // January follows December
			auto found = player.seasons.find(before);
			return found == player.seasons.end() ? 0 : found->second;
		}
		case Today:
			return scoreOn(player.fights[duel::LastLight], ServerClock::today());
		case Yesterday:
			return scoreOn(player.fights[duel::LastLight], ServerClock::date(ServerClock::dayNumber() - 1));
		default:
			return 0;
	}
}

// Pupils and classmates stay about where they are. Some play every day, from some hour on.
int valueOf(const Person& person, int board) {
	// The same uid always gives the same seed: "12" gives 95028 % 1000 = 28. The uid has to be a
	// number, or stoi throws.
	int seed = std::stoi(person.mage.uid) * 7919 % 1000, mmr = person.mage.mmr;
	auto lights = [&](int64_t day, int hour) {
		// Fixed for a person and a day, so asking again changes nothing. Seed 28 on day 20000
		// gives luck 10: from ten o'clock on the score is 900 + 830 + mmr. Luck that 3 divides
		// means a day without playing.
		int luck = int((seed * 31 + day * 17) % 97);
		return luck % 3 && hour >= luck % 24 ? 900 + luck * 83 + mmr : 0;
	};
	int hour = std::stoi(ServerClock::text(ServerClock::now()).substr(11, 2));
	switch (board) {
		case MostFans:
			return 3 + mmr / 16 + seed % 60;
		case MostWins:
			return person.win;
		case Season:
			return mmr;
		case LastSeason:
			return std::max(0, mmr - 180 + seed % 300);
		case Today:
			return lights(ServerClock::dayNumber(), hour);
		case Yesterday:
			// Hour 24 is past every starting hour, so yesterday counts in full and agrees with
			// what the board for today showed at its end.
			return lights(ServerClock::dayNumber() - 1, 24);
		default:
			return 0;
	}
}

json ranking(Players& players, int board) {
	constexpr size_t most = 50;
	static constexpr const char* keys[] = {"", "fans", "win", "section", "section", "score", "score"};
	if (board < MostFans || board > Yesterday) return {{"code", 500}};
	std::vector<std::pair<int, std::string>> all;
	players.each([&](Player& player) {
		if (player.hasName) all.emplace_back(valueOf(players, player, board), player.uid);
	});
	std::vector<std::string> others = classmates();
	for (auto& pupil : neighbours()) others.push_back(pupil.mage.uid);
	for (auto& uid : others) all.emplace_back(valueOf(personOf(players, uid), board), uid);
	// Whoever has nothing to show on this board isn't ranked, even if there is room.
	std::erase_if(all, [](auto& one) { return one.first <= 0; });
	// Stable, so that equals stay in the order they were added, players ahead of the others.
	std::ranges::stable_sort(all, std::greater(), [](auto& one) { return one.first; });
	if (all.size() > most) all.resize(most);

	json list = json::array();
	for (auto& [value, uid] : all) {
		Mage mage = personOf(players, uid).mage;
		// The rank comes from the length of the list before this entry joins it, so the first is 1
		// and equals still get different ranks.
		json entry {{"uid", uid},
		            {"rank", list.size() + 1},
		            {"head", mage.head},
		            {"headframe", mage.headframe},
		            {"nickname", mage.nickname}};
		entry[keys[board]] = value;
		list.push_back(entry);
	}
	return {{"rankData", list}};
}

}  // namespace

void addBoardRoutes(DevServer& servers) {
	servers.http.route("/rank", [&players = servers.players](auto& request, auto*) {
		return ranking(players, numberOf(request, "type"));
	});
}
