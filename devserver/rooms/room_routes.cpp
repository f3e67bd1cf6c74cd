/*
 * Answers what the pages ask about other people, their records and statistics, and sells outfits
 * and small goods. Most answers about somebody start from recordOf(), which knows neighbours and
 * players and makes up a stranger for any other uid, so these pages are never empty. Purchases
 * change the state of the asking player directly, and a refusal is an answer with a "code".
 * Nothing here takes the players' lock, so it must be held while a handler runs.
 */
#include <algorithm>
#include <cstdlib>
#include <ctime>

#include "devserver/rooms/neighbours.h"
#include "devserver/rooms/rooms.h"

using json = nlohmann::json;

// Rows of the game's code table.
enum : int { TooFewPieces = 1019, NoCoins = 1020, NoStones = 1021 };

namespace {

struct Record {
	Mage mage;
	int win = 0, lose = 0;
};

// Whoever there is by that uid. The same one has the same record every time.
Record recordOf(Players& players, const std::string& uid) {
	if (auto* friendly = neighbour(uid)) return {friendly->mage, friendly->win, friendly->lose};
	if (auto* player = players.byUid(uid)) return {Mage::of(*player), 24, 19};
	// Everything is worked out from the uid: "12" gets a rank of 12 * 37 = 444, 10 + 84 % 80 = 14
	// won and 8 + 60 % 70 = 68 lost. Text that is no number counts as 0.
	int seed = std::abs(std::atoi(uid.c_str()));
	Mage stranger;
	stranger.uid = uid;
	stranger.nickname = "Mage " + uid;
	stranger.mmr = seed * 37 % 1800;
	return {stranger, 10 + seed * 7 % 80, 8 + seed * 5 % 70};
}

json friends(const json& request, Players& players, const Player& asking, const Rooms& rooms) {
	constexpr int whoIsFree = 4;
	json list = json::array();
	for (auto& [uid, status] : rooms.whereabouts()) {
		if (uid == asking.uid || (request.value("type", 1) == whoIsFree && status != Neighbour::Free)) continue;
		auto [mage, win, lose] = recordOf(players, uid);
		// winPre is a whole percentage: 126 won and 84 lost give 12600 / 210 = 60. The 1 keeps
		// somebody without duels from a division by zero.
		list.push_back({{"uid", uid},
		                {"head", mage.head},
		                {"headframe", mage.headframe},
		                {"nickname", mage.nickname},
		                {"section", mage.mmr},
		                {"level", mage.level},
		                {"status", status},
		                {"win", win},
		                {"lose", lose},
		                {"winPre", win * 100 / std::max(1, win + lose)},
		                {"follow", 1}});
	}
	auto isCloser = [](const json& a, const json& b) { return a["status"] < b["status"]; };
	// Free has the lowest status number and comes first. The sort is stable, so those of equal
	// status stay in the order in which whereabouts() gave them.
	std::stable_sort(list.begin(), list.end(), isCloser);
	return {{"friends", list}, {"type", request.value("type", 1)}};
}

json profile(const json& request, Players& players) {
	auto [mage, win, lose] = recordOf(players, request.value("uid", ""));
	// Neighbours and strangers have no experience of their own, so it follows from the level: 14 *
	// 365 = 5110. For a player the saved number replaces it.
	int exp = mage.level * 365;
	if (auto* player = players.byUid(mage.uid)) exp = player->state["userData"].value("exp", 0);
	// Most counts are fractions of the wins, rounded down: 126 wins make 42 fans, 31 for kill3, 14
	// for kill4 and 5 for kill5.
	return {{"friendInfo",
	         {{"head", mage.head},
	          {"headframe", mage.headframe},
	          {"nickname", mage.nickname},
	          {"signature", mage.signature},
	          {"follow", 7},
	          {"fans", win / 3},
	          {"thumb", win / 2},
	          {"section", mage.mmr},
	          {"maxSection", mage.mmr + 140},
	          {"kill3", win / 4},
	          {"kill4", win / 9},
	          {"kill5", win / 24},
	          {"superStar", win / 15},
	          {"gender", 0},
	          {"isfollow", neighbour(mage.uid) ? 1 : 0},
	          {"exp", exp}}}};
}

// The best season so far. The local servers have only known this one.
json season(const Player& player) {
	std::time_t now = std::time(nullptr);
	// Year and month take 7 characters and the closing zero, so 16 are enough.
	char date[16];
	std::strftime(date, sizeof date, "%Y-%m", std::localtime(&now));
	return json::array({{{"sectionMax", player.state.value("maxSection", 0)}, {"createDate", date}}});
}

// What a player has really done, in the mode of that request.
json statistics(int type, const Player& player) {
	enum { League = 1, Practice = 2, LastLight = 4, Seasons = 7 };
	auto in = [&](int gameType) {
		// Somebody who never played the mode gets a record of zeros. The player is const, and
		// looking at his page adds nothing to his fights.
		auto found = player.fights.find(gameType);
		return found == player.fights.end() ? FightRecord() : found->second;
	};
	// There is only one season to tell of, so the list and the best are the same.
	if (type == Seasons) return {{"lsdw", season(player)}, {"maxlsdw", season(player)}};
	if (type == LastLight) {
		// The page asks for this mode as 4, but its fights are recorded under 33. The types that
		// reach the end of the function are used as game types unchanged.
		constexpr int lastLight = 33;
		auto record = in(lastLight);
		return {{"catcher",
		         {{"total", record.total},
		          {"score", record.score},
		          {"keepTimeMax", record.keepTimeMax},
		          {"keepTimeMin", record.keepTimeMin},
		          {"kill", record.mostKills},
		          {"totalKill", record.kills},
		          {"dayTimes", record.todayTimes}}}};
	}
	auto record = in(type);
	json mode {{"total", record.total},     {"kills", record.kills}, {"keepKills", record.keepKills},
	           {"keepWin", record.keepWin}, {"firstTime", record.firstTime}, {"score", record.score},
	           {"win", record.win}};
	return {{type == Practice ? "rydj" : "mfls", mode}};
}

json statistics(const json& request, Players& players) {
	// Real fights for a player. For the others the numbers below are made from wins and losses: 14
	// won and 68 lost give 56 kills, keepKills of 3 + 5 = 8 and a firstTime of 14 * 47 + 68 = 726.
	if (auto* player = players.byUid(request.value("uid", ""))) return statistics(request.value("type", 1), *player);
	auto [mage, win, lose] = recordOf(players, request.value("uid", ""));
	json mode {{"total", win + lose},         {"kills", win * 4},   {"keepKills", 3 + win % 9}, {"keepWin", 1 + win % 7},
	           {"firstTime", win * 47 + lose}, {"score", mage.mmr}, {"win", win}};
	// The requested type isn't looked at for them, so the same numbers stand under every key a
	// page may read.
	return {{"mfls", mode}, {"rydj", mode}, {"catcher", mode}};
}

// Uses the same formulas as the made-up statistics above. Change both together, or the two pages
// contradict each other about a neighbour.
json matchStatistics(const json& request, Players& players) {
	auto [mage, win, lose] = recordOf(players, request.value("uid", ""));
	return {{"data1",
	         {{"uid", mage.uid},
	          {"win", win},
	          {"lose", lose},
	          {"kills", win * 4},
	          {"keepWin", 1 + win % 7},
	          {"firstTime", win * 47 + lose}}}};
}

// An outfit from its pieces, which have their numbers 300 above.
json sew(const json& request, Player& player) {
	constexpr int pieces = 2, collection = 4, needed = 30, price = 500;
	int piece = request.value("gsid", 0);
	json& user = player.state["userData"];
	// Both checks come before the first change, so a refusal costs nothing.
	if (player.owned(pieces, piece) < needed) return {{"code", TooFewPieces}};
	if (user.value("gold", 0) < price) return {{"code", NoCoins}};
	user["gold"] = user.value("gold", 0) - price;
	user["exp"] = user.value("exp", 0) + 60;
	// The row of pieces stays even when nothing is left in it: 30 become 0, 35 become 5.
	for (auto& item : player.state["fragment"])
		if (item["gsid"] == piece && item["surface"] == pieces) item["num"] = item["num"].get<int>() - needed;
	// Piece 305 becomes outfit 5. It gets a row of its own even if he has one already; owned()
	// adds the rows up.
	player.state["fragment"].push_back({{"surface", collection}, {"gsid", piece - 300}, {"num", 1}});
	return {{"exp", user["exp"]}, {"sid", piece - 300}, {"gold", user["gold"]}};
}

// The counter in the corner of other pages.
json quickShop(const json& request, Player& player) {
	struct Goods {
		int id;
		const char *currency, *item;
		int price;
	};
	static constexpr Goods all[] = {{1, "stone", "protect", 20}, {2, "stone", "TarotCard", 5}};
	json& user = player.state["userData"];
	int num = request.value("num", 0);
	for (auto& goods : all) {
		// Without the check a negative num would lower the goods and pay out stones. Such a
		// request, like an unknown id, ends at the code 500 below.
		if (goods.id != request.value("goodsID", 0) || num < 1) continue;
		// Three of the second kind cost 15, so 47 stones become 32. What is left is computed first
		// and stored only if it isn't negative.
		int left = user.value(goods.currency, 0) - goods.price * num;
		if (left < 0) return {{"code", NoStones}};
		user[goods.currency] = left;
		user[goods.item] = user.value(goods.item, 0) + num;
		return json::object();
	}
	return {{"code", 500}};
}

}  // namespace

// The handlers keep references to the players and rooms, so both must live as long as the server
// answers.
void addRoomRoutes(HttpServer& server, Players& players, const Rooms& rooms) {
	server.route("/friend", [&](auto& request, auto* player) { return friends(request, players, *player, rooms); });
	server.route("/friendinfo", [&](auto& request, auto*) { return profile(request, players); });
	server.route("/userinfo", [&](auto& request, auto*) { return statistics(request, players); });
	server.route("/getinfo", [&](auto& request, auto*) { return matchStatistics(request, players); });
	server.route("/addfriends", [](auto&, auto*) { return json::object(); });
	server.route("/protect", [](auto& request, auto* player) {
		// Kept as it was sent, and 1 if the request doesn't say.
		player->state["userData"]["isprotect"] = request.value("isclose", 1);
		return json::object();
	});
	server.route("/collect", [](auto&, auto* player) {
		auto& user = player->state["userData"];
		// The whole of "fragment" goes out, pieces and finished outfits alike; "surface" tells
		// them apart.
		return json {{"data", player->state["fragment"]}, {"gold", user["gold"]}, {"stone", user["stone"]}};
	});
	server.route("/synthetize", [](auto& request, auto* player) { return sew(request, *player); });
	server.route("/quickshop", [](auto& request, auto* player) { return quickShop(request, *player); });
}
