/*
 * Works out who stands behind a uid and who follows whom. A uid is looked up among the neighbours,
 * the players and the classmates, in that order, and otherwise gets a made-up stranger that can't
 * be followed. Following is kept in two places: the player's follows set, and his "friends" notes
 * with made-up fans, former follows and the fan count he last saw. followsOf fills both on first
 * use, so the helpers that read those notes call it first. Whatever changes a follow ends with
 * countFriends, which renews the numbers in userData.
 */
#include "devserver/menus/people.h"

#include <strings.h>

#include <algorithm>

#include "devserver/clock.h"
#include "devserver/match/match.h"
#include "devserver/rooms/neighbours.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

constexpr int firstClassmate = 8001, howManyClassmates = 64;
constexpr int64_t untilTheyFollowBack = 60'000;

// The binary search needs classmates() in string order. Counting up gives that as long as all uids
// have the same number of digits, as 8001 to 8064 do.
bool isClassmate(const std::string& uid) {
	return std::ranges::binary_search(classmates(), uid);
}

// Everything derives from the distance to the first uid, so nothing has to be stored. For "8003"
// the seed is 2: mmr is 180 + (116 + 1226) % 2900 = 1522, level 4 + 11 = 15, with 138 + 2 wins and
// 108 + 2 losses.
Person classmate(const std::string& uid) {
	auto& names = designTable("val_name");
	auto seed = size_t(std::stoi(uid) - firstClassmate);
	auto part = [&](const char* key, size_t from) {
		// Rows may lack the key, so this walks on from the wanted row, round the end of the table,
		// to the next that has it. At least one row must have it, or the loop doesn't end.
		for (;; ++from)
			if (auto& row = names[from % names.size()]; row.contains(key)) return row.value(key, "");
	};
	Mage mage;
	mage.uid = uid;
	mage.nickname = part("familyName", seed * 11 + seed / 8) + part(seed % 2 ? "boy" : "girl", seed * 5);
	mage.head = 1 + int(seed * 7 % 12);
	mage.headframe = 1 + int(seed % 4);
	mage.mmr = 180 + int(seed * seed * 29 + seed * 613) % 2900;
	mage.level = 4 + mage.mmr / 130;
	return {mage, mage.mmr / 11 + int(seed % 9), mage.mmr / 14 + int(seed % 13)};
}

// When each of the made-up people began to follow him, or will: {"8003": ms}.
json& admirers(Player& player) {
	followsOf(player);
	return player.notes("friends")["fans"];
}

// Whom he doesn't follow any more: it is no deed to follow them again.
json& formerFriends(Player& player) {
	followsOf(player);
	return player.notes("friends")["former"];
}
// Only a follow that was really there becomes a former one.
void forget(Player& player, const std::string& uid) {
	if (followsOf(player).erase(uid)) formerFriends(player)[uid] = true;
}

}  // namespace

const std::vector<std::string>& classmates() {
	static const std::vector<std::string> all = [] {
		std::vector<std::string> uids;
		for (int i = 0; i < howManyClassmates; ++i) uids.push_back(std::to_string(firstClassmate + i));
		return uids;
	}();
	return all;
}

Person personOf(Players& players, const std::string& uid) {
	if (auto* friendly = neighbour(uid)) return {friendly->mage, friendly->win, friendly->lose};
	if (auto* player = players.byUid(uid)) {
		auto& duels = player->fights[duel::League];
		return {Mage::of(*player), duels.win, duels.lose};
	}
	if (isClassmate(uid)) return classmate(uid);
	// The remainder comes before abs, which has no answer for the smallest int. It also keeps the
	// products below small. Text that isn't a number gives seed 0.
	int seed = std::abs(std::atoi(uid.c_str()) % 100'000);
	Mage stranger;
	stranger.uid = uid;
	stranger.nickname = "Mage " + uid;
	stranger.mmr = seed * 37 % 1800;
	return {stranger, 10 + seed * 7 % 80, 8 + seed * 5 % 70, false};
}

std::string uidOfName(Players& players, const std::string& nickname) {
	std::string exact, similar;
	// The first hit of each kind stays, so players come before neighbours and those before
	// classmates. An exact match wins over one in another letter case, even if it is found later.
	auto look = [&](const std::string& uid, const std::string& name) {
		if (exact.empty() && name == nickname) exact = uid;
		if (similar.empty() && strcasecmp(name.c_str(), nickname.c_str()) == 0) similar = uid;
	};
	players.each([&](Player& player) {
		if (player.hasName) look(player.uid, player.state["userData"].value("nickname", ""));
	});
	for (auto& one : neighbours()) look(one.mage.uid, one.mage.nickname);
	for (auto& uid : classmates()) look(uid, classmate(uid).mage.nickname);
	return exact.empty() ? similar : exact;
}

std::set<std::string>& followsOf(Player& player) {
	json& notes = player.notes("friends");
	// Notes that are an object mean that the first follows were handed out already. Without this
	// check, pupils he has unfollowed would come back.
	if (notes.is_object()) return player.follows;
	constexpr int fans = 9;
	notes = {{"fans", json::object()}};
	for (auto& pupil : neighbours()) player.follows.insert(pupil.mage.uid);
	for (int i = 0; i < fans; ++i) {
		// Steps of five give nine different classmates, "8001", "8006" up to "8041". Time 0 has
		// long passed, so they count as fans at once.
		notes["fans"][classmates()[size_t(i * 5 % howManyClassmates)]] = 0;
		if (i % 2) notes["fans"][neighbours()[size_t(i) % neighbours().size()].mage.uid] = 0;
	}
	return player.follows;
}

std::set<std::string> fansOf(Players& players, const std::string& uid) {
	std::set<std::string> fans;
	players.each([&](Player& other) {
		if (other.follows.contains(uid)) fans.insert(other.uid);
	});
	// Made-up fans whose time is still to come are left out until then.
	if (Player* player = players.byUid(uid))
		for (auto& [fan, since] : admirers(*player).items())
			if (since <= ServerClock::now()) fans.insert(fan);
	return fans;
}

void countFriends(Players& players, Player& player, bool seesThem) {
	json& user = player.state["userData"];
	size_t fans = fansOf(players, player.uid).size();
	user["follow"] = followsOf(player).size();
	user["fans"] = fans;
	json& seen = player.notes("friends")["seen"];
	// Fans may also leave. Lowering seen with them keeps the unsigned difference below from
	// wrapping round: with 9 seen, 12 fans are 3 news, while 8 fans set seen to 8 and give none.
	if (seesThem || !seen.is_number() || seen > fans) seen = fans;
	player.notes("friends")["news"] = fans - seen.get<size_t>();
}

int follow(Players& players, Player& player, const std::string& uid) {
	constexpr size_t most = 2000;
	if (uid == player.uid || !personOf(players, uid).exists) return NobodyThere;
	auto& follows = followsOf(player);
	// Comes before the limit, so following somebody twice succeeds even with a full list, and
	// counts as no second deed.
	if (follows.contains(uid)) return Followed;
	if (follows.size() >= most) return FollowsTooMany;
	follows.insert(uid);
	if (!formerFriends(player).contains(uid)) player.did("follow");
	// A real player decides for himself and only gets his numbers renewed. A made-up person is
	// noted as a fan from a minute ahead; one who is in the notes already keeps his time.
	if (Player* other = players.byUid(uid))
		countFriends(players, *other);
	else if (json& fans = admirers(player); !fans.contains(uid))
		fans[uid] = ServerClock::now() + untilTheyFollowBack;
	countFriends(players, player);
	return Followed;
}

void unfollow(Players& players, Player& player, const std::string& uid) {
	forget(player, uid);
	if (Player* other = players.byUid(uid)) countFriends(players, *other);
	countFriends(players, player);
}

// A made-up fan is struck from the notes. A real one loses his own follow instead, and it becomes
// a former one, so following again is no deed for him.
void sendFanAway(Players& players, Player& player, const std::string& uid) {
	admirers(player).erase(uid);
	if (Player* other = players.byUid(uid)) {
		forget(*other, player.uid);
		countFriends(players, *other);
	}
	countFriends(players, player);
}
