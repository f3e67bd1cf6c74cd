/*
 * Runs the city's chat and the games with lucky cats that lines bring along. talk() checks and
 * charges a speaker, then say() stores the line in the town's book and pushes it to the sockets;
 * chatter() uses say() for pupils too, and history() serves older lines in pages. A cat passes
 * through three lists of its reader: meetCat() makes it wait, and endCatGame() pays for it and
 * notes it as played today and played at all. talk() gives up the players' lock before say(),
 * which takes it itself.
 */
#include "devserver/menus/chat.h"

#include <algorithm>
#include <deque>
#include <iterator>

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "devserver/menus/menus.h"
#include "devserver/outside.h"
#include "devserver/rooms/neighbours.h"
#include "devserver/tables.h"

using json = nlohmann::json;
using Json = SocketServers::Json;

namespace {

enum { SlowDown = 1012, NoCat = 2043, TooLong = 2044, EnoughCats = 2046 };
enum Type { Words = 4, Cat = 5 };
// A line's length is counted in letters, not bytes; see letters().
constexpr size_t linesKept = 200, linesAPage = 20, longest = 100;
constexpr int luckyCat = 100859;
constexpr int64_t catStays = ServerClock::hour;
constexpr int catsADay = 3;  // for each reader, and those that he calls himself

// The lines, the oldest first; {"next": the next one's id, "lines": [...], "turn": how many of the sentences below
// pupils have said}. Whoever calls holds the players' lock.
json& book(Players& players) {
	json& book = players.town("chat");
	if (!book.is_object()) book = {{"next", 1}, {"lines", json::array()}};
	return book;
}

// A line is written down and goes to everybody who is there.
void say(DevServer& servers, const Mage& who, Type type, const std::string& words) {
	// Declared outside the block, so that it can be pushed after the lock has been released.
	Json line;
	{
		std::lock_guard hold(servers.players.lock);
		json& chat = book(servers.players);
		// Ids only grow, and dropping old lines doesn't free theirs, so history() can use them to
		// find its place.
		int id = chat["next"];
		chat["next"] = id + 1;
		std::string time = ServerClock::text(ServerClock::now()).substr(5, 11);  // "12-25 18:30"
		// The talkID of a cat, say "cat17@" and the uid of who brought it, is unique through the
		// line's id, and isOwn() finds the owner at its end. Other lines have an empty one.
		line = {{"id", id},
		        {"uid", who.uid},
		        {"nickname", who.nickname},
		        {"head", who.head},
		        {"headframe", who.headframe},
		        {"content", words},
		        {"type", type},
		        {"talkID", type == Cat ? "cat" + std::to_string(id) + "@" + who.uid : ""},
		        {"time", time}};
		json& lines = chat["lines"];
		lines.push_back(json(line));
		// Only the stored copy knows when the cat leaves; the line that is pushed was copied from
		// before this and doesn't carry it.
		if (type == Cat) lines.back()["until"] = ServerClock::now() + catStays;
		if (lines.size() > linesKept) lines.erase(lines.begin());
	}
	servers.sockets.push("chat", line);
}

// A line has no breaks and begins and ends with a letter.
std::string tidy(std::string words) {
	if (isBlank(words)) return "";
	// Control characters become spaces before the ends are trimmed, so a break at the end goes as
	// well. As signed chars, the bytes of UTF-8 letters would be negative and count as less than a
	// space.
	std::ranges::replace_if(
	    words, [](unsigned char c) { return c < ' ' || c == 0x7f; }, ' ');
	size_t from = words.find_first_not_of(' ');
	return words.substr(from, words.find_last_not_of(' ') - from + 1);
}

size_t letters(const std::string& words) {
	// Bytes of the form 10xxxxxx continue a UTF-8 letter and aren't counted: "é" has two bytes but
	// is one letter.
	return size_t(std::ranges::count_if(words, [](char c) { return (c & 0xC0) != 0x80; }));
}

// Nobody talks without a pause: so many lines in so many ms.
struct Breath {
	static constexpr size_t lines = 5;
	static constexpr int64_t window = 10'000;
	std::map<std::string, std::deque<int64_t>> spoken;  // by uid

	// True if he has to wait; otherwise the line is counted. Five lines at seconds 0 to 4 block a
	// sixth until second 10, when the first falls out of the window. Refused attempts aren't
	// noted, so they don't prolong the wait.
	bool isOut(const std::string& uid) {
		auto& times = spoken[uid];
		int64_t now = ServerClock::now();
		while (!times.empty() && times.front() + window <= now) times.pop_front();
		if (times.size() >= lines) return true;
		times.push_back(now);
		return false;
	}
};

Json talk(DevServer& servers, Breath& breath, const json& message, const std::string& uid) {
	std::string words = message.is_object() ? tidy(textOf(message, "content")) : "";
	int type = message.is_object() ? numberOf(message, "type") : 0;
	if (words.empty() || (type != Words && type != Cat)) return {{"code", BadRequest}};
	if (letters(words) > longest) return {{"code", TooLong}};
	// Refused before anything is paid or counted.
	if (servers.players.cantSave) return {{"code", CantSave}};
	Mage who;
	{
		std::lock_guard hold(servers.players.lock);
		Player* player = servers.players.byUid(uid);
		if (!player) return {{"code", BadRequest}};
		// Before the payment, so that nobody loses a cat to a line that isn't sent.
		if (breath.isOut(uid)) return {{"code", SlowDown}};
		if (type == Cat && pay(*player, {{Goods::Items, luckyCat, 1}}) != Traded) return {{"code", NoCat}};
		player->did("chat");
		// A copy, as the player himself may not be touched once the lock is gone.
		who = Mage::of(*player);
	}
	say(servers, who, Type(type), words);
	return {{"code", 200}};
}

bool isThere(const json& line) {
	// Lines without a cat have no "until"; they count as 0 and so are never there.
	return line.value("until", int64_t()) > ServerClock::now();
}

json& listIn(json& notes) {
	if (!notes.is_array()) notes = json::array();
	return notes;
}
// The cats with whom he may play, the last one first: a game that was never played can be claimed again.
json& catsWaitingFor(Player& player) {
	return listIn(player.notes("catGames"));
}
json& catsOfToday(Player& player) {
	return listIn(player.today("cats"));
}
// Those that were there at midnight are still known the day after.
json& catsPlayedWith(Player& player) {
	return listIn(player.notes("catsPlayed"));
}
bool has(const json& cats, const json& cat) {
	return std::find(cats.begin(), cats.end(), cat) != cats.end();
}
bool isOwn(const std::string& cat, const Player& player) {
	// The "@" keeps similar uids apart: "cat5@112" ends with "@112" but not with "@12".
	return cat.ends_with("@" + player.uid);
}
int othersIn(const json& cats, const Player& player) {
	return int(std::count_if(cats.begin(), cats.end(), [&](auto& cat) { return !isOwn(cat, player); }));
}

// A reader meets the cat of a line.
Json meetCat(Players& players, const json& message, const std::string& uid) {
	std::lock_guard hold(players.lock);
	Player* player = players.byUid(uid);
	std::string cat = message.is_object() ? textOf(message, "talkID") : "";
	if (!player || cat.empty()) return {{"code", BadRequest}};
	json played = json::array(), waiting = json::array();
	bool isFound = false;
	// One pass over the lines builds both lists anew from cats that are still there, so those that
	// have gone drop out and the notes don't grow.
	for (auto& line : book(players)["lines"]) {
		if (!isThere(line)) continue;
		if (has(catsPlayedWith(*player), line["talkID"])) played.push_back(line["talkID"]);
		// The cat asked for is kept out of the waiting ones and added at the very end:
		// endCatGame() takes the last, and asking twice doesn't count it twice.
		if (line["talkID"] == cat)
			isFound = true;
		else if (has(catsWaitingFor(*player), line["talkID"]))
			waiting.push_back(line["talkID"]);
	}
	catsPlayedWith(*player) = played;
	json& today = catsOfToday(*player);
	// Both lists are needed: today's forgets at midnight, while the other forgets a cat once it
	// has gone.
	if (has(played, cat) || has(today, cat)) return {{"code", HaveItAlready}};
	if (!isFound) return {{"code", NoCat}};
	// Waiting games use up the limit as well: two played today and one waiting leave no room for
	// another. His own cats are exempt.
	if (!isOwn(cat, *player) && othersIn(today, *player) + othersIn(waiting, *player) >= catsADay)
		return {{"code", EnoughCats}};
	waiting.push_back(cat);
	catsWaitingFor(*player) = waiting;
	return {{"code", 200}};
}

// A page of lines before that id, or the newest ones; the newest first.
json history(Players& players, int before) {
	json page = json::array();
	auto& lines = book(players)["lines"];
	for (auto line = lines.rbegin(); line != lines.rend() && page.size() < linesAPage; ++line) {
		// With the id of the oldest line on a page, the next page begins just before it. An id of
		// 0 asks for the newest.
		if (before > 0 && (*line)["id"] >= before) continue;
		json entry = *line;
		entry["createTime"] = entry["time"];
		// The entry is a copy, so the stored line remains a cat's and only the reader sees plain
		// words.
		if (entry["type"] == Cat && !isThere(entry)) entry["type"] = Words;  // the cat has gone
		for (auto key : {"time", "until"}) entry.erase(key);
		page.push_back(std::move(entry));
	}
	return {{"talkData", page}};
}

constexpr const char* smallTalk[] = {
    "Has anybody seen my thundercloud? Answers to Gerald.",
    "Lost three duels, won three cups of tea. Good evening, all in all.",
    "Professor Thistledown says the exam is easy. He said that to the last class too. Where are they?",
    "Looking for somebody for the Candle Market. Bring your own candle.",
    "The soup winked at me.",
    "Who put a moustache on the lighthouse? Asking for the lighthouse.",
    "Tip: comets land where you are standing. Stand elsewhere.",
    "Juniper Crumb gave me change in buttons again.",
    "My pet won. I was there too.",
    "If you find a brass knob, the door is mine.",
};

struct Turn {
	size_t number;
	bool isForACat;  // the last one has gone
};

// Only sentences count, and they go on where they were when the servers were last closed: so each is heard as often as
// the others.
Turn nextTurn(Players& players) {
	std::lock_guard hold(players.lock);
	json& chat = book(players);
	size_t number = chat.value("turn", size_t(0));
	auto& lines = chat["lines"];
	bool isForACat = std::none_of(lines.begin(), lines.end(), isThere);
	// A cat leaves the number as it is, so the next sentence comes from the same pupil who brought
	// the cat.
	if (!isForACat) chat["turn"] = number + 1;
	return {number, isForACat};
}

}  // namespace

void chatter(DevServer& servers, int everyMs) {
	servers.sockets.every(everyMs, [&servers] {
		// With nobody connected the turn isn't used up, and no cat comes and goes unseen.
		if (!servers.sockets.connections()) return true;
		auto [turn, isForACat] = nextTurn(servers.players);
		// Steps of three move through the pupils while the sentences go one by one: turn 12 takes
		// sentence 2 and pupil 36, wrapped around their number.
		auto& pupil = neighbours()[turn * 3 % neighbours().size()].mage;
		if (isForACat)
			say(servers, pupil, Cat, "Sir Biscuit is in a good mood. Come and say hello.");
		else
			say(servers, pupil, Words, smallTalk[turn % std::size(smallTalk)]);
		return true;
	});
}

json endCatGame(Player& player, int taps) {
	constexpr int coinsATap = 5, tapsASecond = 12;
	json& waiting = catsWaitingFor(player);
	if (waiting.empty()) return {{"code", NotYet}};
	// Today's list counts towards the daily limit, and the other one still knows the cat after
	// midnight.
	for (auto* played : {&catsOfToday(player), &catsPlayedWith(player)}) played->push_back(waiting.back());
	// Gone from the waiting ones, so a second call finds another cat or nothing and isn't paid for
	// this one.
	waiting.erase(waiting.size() - 1);
	int seconds = 0;
	for (auto& row : designTable("val_num"))
		if (row.value("key", "") == "zhaoCai") seconds = row.value("num", 0) / 1000;
	// No more taps are paid than twelve a second allow: 10 seconds cap them at 120, worth 600
	// coins. At least one is always paid, and the inner max keeps the upper bound from falling
	// below the lower, which clamp doesn't allow.
	std::vector<Goods> reward {
	    {Goods::Items, magicCoins, coinsATap * std::clamp(taps, 1, std::max(1, seconds * tapsASecond))}};
	receive(player, reward);
	return {{"reward", goodsText(reward)}};
}

void addChatRoutes(DevServer& servers) {
	auto& players = servers.players;
	servers.http.route("/talk", [&](auto& request, auto*) { return history(players, numberOf(request, "id")); });
	// The handler owns the one Breath for all speakers, which is why it is mutable. It begins
	// empty after a restart, and talk() touches it only under the players' lock.
	servers.sockets.handleFor("chat.chatHandler.talk", [&, breath = Breath()](auto& message, auto& uid) mutable {
		return talk(servers, breath, message, uid);
	});
	servers.sockets.handleFor("chat.chatHandler.redPacket",
	                          [&](auto& message, auto& uid) { return meetCat(players, message, uid); });
}
