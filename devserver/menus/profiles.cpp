/*
 * Shows how somebody stands: his profile card, his records by mode and his past seasons. Each
 * answer starts from a uid. For players the numbers come from what is stored; for others they are
 * worked out from the wins, losses and mmr that personOf gives, so they agree from one request to
 * the next.
 */
#include <algorithm>

#include "devserver/match/match.h"
#include "devserver/menus/menus.h"
#include "devserver/menus/people.h"

using json = nlohmann::json;

namespace {

// The card is first filled with made-up numbers for everybody. Someone with 140 wins at level 15
// follows 7 + 20 = 27, has 46 fans, 35 kill3, 15 kill4 and 5 kill5, and his exp is 30 * 15 * 14 +
// 300 = 6600.
json profile(const json& request, Players& players, Player& asking) {
	auto [mage, win, lose, exists] = personOf(players, textOf(request, "uid"));
	json card {{"head", mage.head},
	           {"headframe", mage.headframe},
	           {"nickname", mage.nickname},
	           {"signature", mage.signature},
	           {"follow", 7 + win % 40},
	           {"fans", win / 3},
	           {"thumb", win / 2},
	           {"section", mage.mmr},
	           {"maxSection", mage.mmr + 140},
	           {"kill3", win / 4},
	           {"kill4", win / 9},
	           {"kill5", win / 24},
	           {"superStar", win / 15},
	           {"gender", 0},
	           {"isfollow", int(followsOf(asking).contains(mage.uid))},
	           {"exp", 30 * mage.level * (mage.level - 1) + 20 * mage.level}};  // a third of the way to the next level
	// Real numbers replace the made-up ones with the same key. Keys that aren't listed here, such
	// as "thumb", keep the value derived from the wins.
	if (auto* player = players.byUid(mage.uid))
		card.update({{"follow", followsOf(*player).size()},
		             {"fans", fansOf(players, mage.uid).size()},
		             {"maxSection", std::max(mage.mmr, player->state.value("maxSection", 0))},
		             {"kill3", player->kill3},
		             {"kill4", player->kill4},
		             {"kill5", player->kill5},
		             {"superStar", player->superStar},
		             {"exp", player->state["userData"].value("exp", 0)}});
	return {{"friendInfo", card}};
}

// What players did is known; of others it is made up.
FightRecord fightsOf(Players& players, const std::string& uid, int gameType) {
	if (auto* player = players.byUid(uid)) return player->fights[gameType];
	// The mode plays no part here, so a made-up person has the same record in each. 140 wins and
	// 110 losses give 250 fights, 560 kills, keepWin 1 + 0 and keepKills 3 + 5. Fields that aren't
	// named keep their defaults.
	auto [mage, win, lose, exists] = personOf(players, uid);
	return {.total = win + lose,
	        .win = win,
	        .lose = lose,
	        .kills = win * 4,
	        .keepWin = 1 + win % 7,
	        .keepKills = 3 + win % 9,
	        .firstTime = win * 47 + lose,
	        .score = mage.mmr};
}

json duels(const FightRecord& record) {
	return {{"total", record.total},     {"kills", record.kills}, {"keepKills", record.keepKills},
	        {"keepWin", record.keepWin}, {"win", record.win},     {"firstTime", record.firstTime},
	        {"score", record.score}};
}

// The keys differ from those of duels: "kill" is the most in one fight and "totalKill" the sum,
// which is called "kills" there.
json survival(const FightRecord& record) {
	return {{"total", record.total},
	        {"score", record.score},
	        {"keepTimeMax", record.keepTimeMax},
	        {"keepTimeMin", record.keepTimeMin},
	        {"kill", record.mostKills},
	        {"totalKill", record.kills},
	        {"dayTimes", record.todayTimes}};
}

// The newest first. The running one counts from its first day, fights or not.
json seasons(Players& players, const std::string& uid) {
	auto* player = players.byUid(uid);
	if (!player) return json::object();
	// A copy, because the running month is added below. Stored, it would later look to endSeason
	// like a month in which he fought, just because somebody opened his profile.
	auto all = player->seasons;
	int& running = all[thisSeason()];
	running = std::max(running, player->state["userData"].value("section", 0));
	json list = json::array(), best;
	for (auto& [season, score] : all) {
		// The month gets no leading zero: 202612 becomes "2026-12", but 202603 becomes "2026-3".
		json entry {{"sectionMax", score},
		            {"createDate", std::to_string(season / 100) + "-" + std::to_string(season % 100)}};
		// Months come in rising order, so of equal scores the earliest stays the best, and putting
		// each in front leaves the newest first.
		if (best.is_null() || best["sectionMax"] < score) best = entry;
		list.insert(list.begin(), entry);
	}
	return {{"lsdw", list}, {"maxlsdw", {best}}};
}

// Profiles ask for one's own record, rooms for those of others in the mode at hand.
json statistics(const json& request, Players& players, const Player& asking) {
	// Shares one switch with the duel types, so it must differ from those used there.
	constexpr int history = 7;
	std::string uid = textOf(request, "uid");
	switch (numberOf(request, "type")) {
		case duel::League:
			return {{"mfls", duels(fightsOf(players, uid, duel::League))}};
		case duel::Practice:  // the friends page asks for both with it
			return {{"rydj", duels(fightsOf(players, uid, duel::Practice))},
			        {"mfls", duels(fightsOf(players, uid, duel::League))}};
		case duel::GhostCabin:
			// The same type means two things: one's own page gets the survival record of
			// LastLight, while somebody else's uid gets the duels of GhostCabin. Both go under
			// "catcher", with different keys inside.
			if (uid == asking.uid) return {{"catcher", survival(fightsOf(players, uid, duel::LastLight))}};
			return {{"catcher", duels(fightsOf(players, uid, duel::GhostCabin))}};
		case history:
			return seasons(players, uid);
		default:
			return json::object();
	}
}

json matchStatistics(const json& request, Players& players) {
	std::string uid = textOf(request, "uid");
	json record = duels(fightsOf(players, uid, duel::League));
	// duels leaves out the losses, so they are added here.
	record.update({{"uid", uid}, {"lose", fightsOf(players, uid, duel::League).lose}});
	return {{"data1", record}};
}

}  // namespace

void addProfileRoutes(DevServer& servers) {
	// The handlers keep this reference, so the players must outlive the routes.
	auto& players = servers.players;
	auto& http = servers.http;
	http.route("/friendinfo", [&](auto& request, auto* player) { return profile(request, players, *player); });
	http.route("/userinfo", [&](auto& request, auto* player) { return statistics(request, players, *player); });
	http.route("/getinfo", [&](auto& request, auto*) { return matchStatistics(request, players); });
}
