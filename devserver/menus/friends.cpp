/*
 * Answers the requests about friends: lists of people, proposals whom to follow, the search for a
 * name and the end of a following. The handlers find uids first and then build a card for each
 * from personOf(); lists and search add the whereabouts that the rooms report at the time of the
 * request. The player's "friends" notes hold the number for the lobby's dot and the place among
 * the classmates where the next proposals begin.
 */
#include <algorithm>

#include "devserver/clock.h"
#include "devserver/menus/menus.h"
#include "devserver/menus/people.h"
#include "devserver/rooms/neighbours.h"

using json = nlohmann::json;

namespace {

using Places = std::map<std::string, Whereabouts>;

// Somebody whom the rooms don't mention counts as offline.
Whereabouts statusOf(const Places& places, const std::string& uid) {
	auto place = places.find(uid);
	return place == places.end() ? Whereabouts::Offline : place->second;
}

// Type 1 those he follows, 2 those who follow him too, 3 his fans, 4 whoever is about and could come into a room.
json friends(const json& request, Players& players, Player& asking, const Places& places) {
	enum Type { Follows = 1, Friends, Fans, Free };
	int type = numberOf(request, "type", Follows);
	auto& follows = followsOf(asking);
	auto fans = fansOf(players, asking.uid);
	countFriends(players, asking, type == Fans);
	std::vector<std::string> uids;
	if (type == Follows) uids = {follows.begin(), follows.end()};
	// set_intersection needs both sides sorted the same way, and it leaves the uids sorted too.
	if (type == Friends) std::ranges::set_intersection(follows, fans, std::back_inserter(uids));
	if (type == Fans) uids = {fans.begin(), fans.end()};
	if (type == Free)
		for (auto& [uid, status] : places)
			if (status == Whereabouts::Free && uid != asking.uid) uids.push_back(uid);

	json list = json::array();
	for (auto& uid : uids) {
		auto [mage, win, lose, exists] = personOf(players, uid);
		// "winPre" is a whole percentage, rounded down: 3 wins and 1 defeat give 300 / 4 = 75. The
		// max() prevents a division by zero for somebody without any games, who gets 0.
		list.push_back({{"uid", uid},
		                {"head", mage.head},
		                {"headframe", mage.headframe},
		                {"nickname", mage.nickname},
		                {"section", mage.mmr},
		                {"level", mage.level},
		                {"status", statusOf(places, uid)},
		                {"win", win},
		                {"lose", lose},
		                {"winPre", win * 100 / std::max(1, win + lose)},
		                {"follow", int(follows.contains(uid))}});
	}
	// Whoever can come at once stands first, whoever is away last.
	auto order = [](const json& one) { return one["status"] == Whereabouts::Offline ? 9 : one["status"].get<int>(); };
	// The sort is stable, so people of the same status keep the order in which they were gathered
	// above.
	std::stable_sort(list.begin(), list.end(), [&](auto& a, auto& b) { return order(a) < order(b); });
	// An empty list goes out as an empty text, not as an empty array; proposals() does the same.
	return {{"friends", list.empty() ? json("") : list}, {"type", type}};
}

// Some whom he doesn't follow yet; others every time.
json proposals(Players& players, Player& asking) {
	// At most this many are proposed, and at most half of them come from the players.
	constexpr size_t most = 12;
	auto& follows = followsOf(asking);
	std::vector<std::string> uids;
	players.each([&](Player& other) {
		if (other.hasName) uids.push_back(other.uid);
	});
	std::ranges::reverse(uids);  // the newcomers first
	// This cut comes before the filter below: if he himself or somebody he follows is among these
	// six, classmates can fill the place.
	uids.resize(std::min(uids.size(), most / 2));
	// A reference into his notes, so the assignment below lasts until the next request. The first
	// time it holds no number, and the round starts at 0.
	json& shown = asking.notes("friends")["proposed"];
	size_t from = shown.is_number() ? shown.get<size_t>() : 0;
	// Once around all classmates from that place on: with 20 of them and a start at 14, numbers 14
	// to 19 come first, then 0 to 13. The next request would start at (14 + 7) % 20 = 1.
	for (size_t i = 0; i < classmates().size(); ++i) uids.push_back(classmates()[(from + i) % classmates().size()]);
	shown = (from + 7) % classmates().size();

	json list = json::array();
	for (auto& uid : uids) {
		if (uid == asking.uid || follows.contains(uid)) continue;
		Mage mage = personOf(players, uid).mage;
		list.push_back({{"uid", uid},
		                {"head", mage.head},
		                {"headframe", mage.headframe},
		                {"nickname", mage.nickname},
		                {"section", mage.mmr}});
		if (list.size() == most) break;
	}
	return {{"list", list.empty() ? json("") : list}};
}

json search(const json& request, Players& players, Player& asking, const Places& places) {
	std::string uid = uidOfName(players, textOf(request, "nickname"));
	if (uid.empty()) return {{"code", int(NobodyThere)}};
	auto [mage, win, lose, exists] = personOf(players, uid);
	return {{"uid", uid},
	        {"head", mage.head},
	        {"headframe", mage.headframe},
	        {"section", mage.mmr},
	        {"status", statusOf(places, uid)},
	        {"winPre", win * 100 / std::max(1, win + lose)},
	        {"isFollow", int(followsOf(asking).contains(uid))}};
}

json remove(const json& request, Players& players, Player& asking) {
	enum Type { Followed = 1, Fan };
	std::string uid = textOf(request, "uid");
	// Every type but 2 ends his own following; the answer is an empty object either way.
	if (numberOf(request, "type") == Fan)
		sendFanAway(players, asking, uid);
	else
		unfollow(players, asking, uid);
	return json::object();
}

}  // namespace

// The handlers hold references to members of the server, so it must live as long as its routes are
// in use.
void addFriendRoutes(DevServer& servers) {
	redDot(servers, "fans", [](Player& player) { return numberOf(player.notes("friends"), "news"); });
	auto& players = servers.players;
	auto& http = servers.http;
	auto& rooms = servers.rooms;
	http.route("/friend",
	           [&](auto& request, auto* player) { return friends(request, players, *player, rooms.whereabouts()); });
	http.route("/playerlist", [&](auto&, auto* player) { return proposals(players, *player); });
	http.route("/queryplayer",
	           [&](auto& request, auto* player) { return search(request, players, *player, rooms.whereabouts()); });
	http.route("/addfriends", [&](auto& request, auto* player) {
		return json {{"code", follow(players, *player, textOf(request, "uid"))}};
	});
	http.route("/movefriend", [&](auto& request, auto* player) { return remove(request, players, *player); });
}
