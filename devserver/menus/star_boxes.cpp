/*
 * Takes boxes from the bag, lets them open over time, gives out what they hold, and hands out
 * chests for the points they bring. unbox picks the way: a chest, the win box, a slot or a card.
 * In a slot or on a card the first request pays the box and notes when it began; later ones may
 * pay to end the wait, and the last, accepted only once isDue holds, removes the note and calls
 * giveOut. Openings, slots and the week's points share the player's notes under "starBoxes"; the
 * win box keeps its counts elsewhere.
 */
#include <algorithm>
#include <numeric>
#include <ranges>

#include "devserver/clock.h"
#include "devserver/dice.h"
#include "devserver/ledger.h"
#include "devserver/match/rules.h"
#include "devserver/menus/menus.h"
#include "devserver/menus/tasks.h"
#include "devserver/tables.h"

using json = nlohmann::json;

// Star boxes open by this clock. A box leaves the bag when it begins to open, and stays until what it held has been
// given out: whoever loses the connection in between finds it ready.

namespace {

constexpr int winBox = 100181, lampPass = 1;
enum { StillOpening = 1060, NoBox = 2035, AllBusy = 2036, BusyWithoutPass = 2076 };
enum Start { Begin = 1, PayNow };
enum Stage { InSlot, First, Last, Chest };
enum { One = 1, Five };

json& notes(Player& player) {
	json& all = player.notes("starBoxes");
	if (!all.is_object()) all = json::object();
	return all;
}

// The win box is the last row, and has rules of its own.
const json* boxKind(int box) {
	for (auto& row : designTable("val_astrology"))
		if (row.value("sid", 0) == box && box != winBox) return &row;
	return nullptr;
}

// --- time ---

int boxesIn(const json& opening) {
	return opening.value("mode", int(One)) == Five ? 5 : 1;
}
// In milliseconds: a num of 30 and five boxes make 30 * 60'000 * 5 = 9'000'000, two and a half
// hours. Widened first, so that the product isn't worked out as an int.
int64_t length(const json& kind, const json& opening) {
	return int64_t(kind.value("num", 0)) * 60'000 * boxesIn(opening);
}
// Kept between 0 and the full length, so a clock that was set back makes nobody wait longer than a
// fresh opening does.
int64_t left(const json& kind, const json& opening) {
	return std::clamp<int64_t>(opening.value("since", int64_t()) + length(kind, opening) - ServerClock::now(), 0,
	                           length(kind, opening));
}
bool isDue(const json& kind, const json& opening) {
	// A client whose clock runs up to a second and a half ahead asks a little early, and still
	// gets its box.
	constexpr int64_t clocksDiffer = 1500;
	return left(kind, opening) <= clocksDiffer;
}

// As the page shows it. The price falls and rises a little within a minute, so what was shown just now holds.
int speedUpPrice(const json& kind, const json& opening) {
	int least = std::numeric_limits<int>::max(), first = 0, second = 0;
	std::sscanf(kind.value("expedite", "").c_str(), "%d;%d", &first, &second);
	int each = boxesIn(opening) == 1 ? first : second, minutes = std::max(1, kind.value("value_time", 1));
	for (int64_t ago = 0; ago < 3; ++ago) {
		// Tries the seconds left now, rounded up, and those left one and two seconds ago. With
		// each 2, minutes 10 and 659 seconds left, these are 659, 660 and 661 and cost 4, 2 and 4,
		// because only a begun minute adds one; so the price is 2.
		int64_t seconds = (left(kind, opening) + 999) / 1000 + ago;
		least = std::min(least, each * int(seconds / 60 / minutes + (seconds % 60 != 0)));
	}
	return least;
}

// Nothing is left to wait for, once it is paid.
int speedUp(Player& player, const json& kind, json& opening) {
	enum { magicCoins = 1, magicStones, grails };
	// Indexed by the clamped type, which starts at 1, so the first entry only fills the place.
	constexpr int payTypes[] = {0, 2, 1, 3};  // the ledger counts the currencies in another order
	if (!isDue(kind, opening)) {
		int type = std::clamp(kind.value("type", int(magicCoins)), int(magicCoins), int(grails));
		int cost = speedUpPrice(kind, opening);
		// The price can come out as 0 at a full minute, and then there is nothing to pay.
		int code = cost > 0 ? pay(player, {price(payTypes[type], cost)}) : int(Traded);
		if (code != Traded) return code;
	}
	// Moves the beginning back by the whole length, so that left gives 0 and isDue holds from now
	// on. A failed payment has returned before this and leaves the opening as it was.
	opening["since"] = ServerClock::now() - length(kind, opening);
	return Traded;
}

// --- what is inside ---

struct Find : Goods {
	bool isExtra = false;
};

int between(int least, int most) {
	// Both ends can come up. The distribution must not get an upper end below the lower one, hence
	// the max.
	return std::uniform_int_distribution(least, std::max(least, most))(dice());
}

// The first thing on its list is in every box, with two others. Whoever tapped well finds more: what the last box
// doesn't hold, so that nobody gets more of a thing than the list says.
std::vector<Find> unpack(int box, int boxes, int score) {
	constexpr int others = 2, bar = 100, mostBars = 3;
	std::vector<std::array<int, 4>> list;
	for (auto& row : designTable("val_str"))
		if (row.value("key", "") == std::to_string(box))
			for (size_t from = 0; from < row.value("num", "").size();) {
				std::string text = row.value("num", "");
				std::array<int, 4> one {};
				if (std::sscanf(text.c_str() + from, "%d:%d:%d:%d", &one[0], &one[1], &one[2], &one[3]) == 4)
					list.push_back(one);
				// Goes on behind the next semicolon. After the last entry find gives npos, which
				// min turns into the last index, so from becomes the size and the loop ends.
				from = std::min(text.find(';', from), text.size() - 1) + 1;
			}
	std::vector<Find> prizes;
	auto add = [&](size_t entry, bool isExtra) {
		auto [category, id, least, most] = list[entry];
		int count = between(least, most);
		// Several boxes can hold the same thing, which then is one prize with the counts added up.
		// Extras stay apart, because giveOut marks them differently.
		for (auto& prize : prizes)
			if (prize.category == category && prize.id == id && prize.isExtra == isExtra)
				return void(prize.count += count);
		prizes.push_back({{category, id, count}, isExtra});
	};
	// The shuffle below begins at the second entry, so there has to be a first.
	if (list.empty()) return prizes;
	std::vector<size_t> order(list.size());
	std::iota(order.begin(), order.end(), 0);
	size_t sure = std::min(order.size(), size_t(1 + others));
	// Each full 100 of the score brings one more, up to three: a list of 8 and a score of 250 give
	// sure 3 and all 5, so places 3 and 4 of the last shuffled order are the extras.
	size_t all = std::min(order.size(), sure + size_t(std::clamp(score / bar, 0, mostBars)));
	for (int opened = 0; opened < boxes; ++opened) {
		std::shuffle(order.begin() + 1, order.end(), dice());
		for (size_t i = 0; i < sure; ++i) add(order[i], false);
	}
	for (size_t i = sure; i < all; ++i) add(order[i], true);
	return prizes;
}

// --- points ---

// They are this week's, and so are the chests.
json& thisWeek(Player& player) {
	int64_t monday = ServerClock::dayNumber() - (ServerClock::weekday() - 1);
	json& all = notes(player)["week"];
	// A new Monday replaces the whole object, so the points and the list of emptied chests go
	// together. On day 20003 with weekday 4, monday is 20000.
	if (!all.is_object() || all.value("monday", int64_t()) != monday) all = {{"monday", monday}, {"points", 0}};
	return all;
}

int chestState(Player& player, const json& chest) {
	json& now = thisWeek(player);
	// Asked first, since the points would still be enough for a chest that is already emptied.
	if (isNoted(now["emptied"], chest["id"])) return Claimed;
	return now.value("points", 0) >= chest.value("score", 0) ? Ready : Locked;
}
std::string chestStates(Player& player) {
	std::string states;
	for (auto& chest : designTable("val_astrology_box"))
		states += (states.empty() ? "" : ":") + std::to_string(chestState(player, chest));
	return states;
}

json openChest(const json& request, Player& player) {
	auto* chest = designRow("val_astrology_box", numberOf(request, "box_num"));
	if (!chest) return {{"code", BadRequest}};
	if (chestState(player, *chest) != Ready) return {{"code", int(NotYet)}};
	note(thisWeek(player)["emptied"], (*chest)["id"]);
	return {{"fragment", goodsText(receive(player, goodsOf(chest->value("reward", ""))))}};
}

// --- opening ---

json giveOut(Player& player, const json& kind, int boxes, int score) {
	int box = kind["sid"];
	json list = json::array();
	for (auto& prize : unpack(box, boxes, score))
		for (auto& goods : receive(player, {prize}))
			list.push_back({{"surface", goods.category},
			                {"gsid", goods.id},
			                {"num", goods.count},
			                {"type", prize.isExtra ? 2 : 1}});
	json& now = thisWeek(player);
	now["points"] = now.value("points", 0) + kind.value("score", 0) * boxes;
	player.did("box", boxes);
	return {{"fragment", list.dump()}};
}

// On the cards: every kind opens on its own, up to five at once. The last request of an opening says how well the
// player tapped.
json onCard(const json& request, Player& player, const json& kind) {
	json& openings = notes(player)["openings"];
	std::string box = std::to_string(kind.value("sid", 0));
	bool isOpening = openings.is_object() && openings.contains(box);
	if (numberOf(request, "start") == Begin) {
		bool hasPass = player.owned(Goods::Privileges, lampPass) > 0;
		size_t atOnce = hasPass ? 3 : 2;
		int mode = numberOf(request, "position") == Five ? Five : One;
		if (isOpening || numberOf(request, "stage") != First) return {{"code", BadRequest}};
		// Counts kinds, not boxes: five of one kind take one place.
		if (openings.size() >= atOnce)
			return {{"code", int(hasPass || !RealMoney::isFree ? AllBusy : BusyWithoutPass)}};
		json opening = {{"mode", mode}, {"since", ServerClock::now()}};
		int code = pay(player, {{Goods::Items, kind["sid"], boxesIn(opening)}});
		// Noted only when the boxes are paid, so a failed payment leaves no opening behind.
		if (code == Traded) openings[box] = opening;
		return {{"code", code}};
	}
	if (!isOpening) return {{"code", BadRequest}};
	json& opening = openings[box];
	if (numberOf(request, "stage") == First && numberOf(request, "start") == PayNow)
		return {{"code", speedUp(player, kind, opening)}};
	if (!isDue(kind, opening)) return {{"code", int(StillOpening)}};
	// At the first stage this only tells that the box is ready. It stays noted until a request
	// with another stage collects it.
	if (numberOf(request, "stage") == First) return json::object();
	// Read before the erase, which destroys what opening refers to.
	int boxes = boxesIn(opening);
	openings.erase(box);
	return giveOut(player, kind, boxes, numberOf(request, "fraction"));
}

// The older page puts single boxes into one of two slots.
json inSlot(const json& request, Player& player, const json& kind) {
	int slot = numberOf(request, "position");
	if (slot != 1 && slot != 2) return {{"code", BadRequest}};
	json& slots = notes(player)["slots"];
	std::string name = std::to_string(slot);
	bool isTaken = slots.is_object() && slots.contains(name);
	if (numberOf(request, "start") == Begin) {
		if (isTaken) return {{"code", BadRequest}};
		int code = pay(player, {{Goods::Items, kind["sid"], 1}});
		if (code == Traded) slots[name] = {{"sid", kind["sid"]}, {"since", ServerClock::now()}};
		return {{"code", code}};
	}
	// The slot must hold the very kind that was asked for, since the kind decides the length and
	// the contents.
	if (!isTaken || slots[name]["sid"] != kind["sid"]) return {{"code", BadRequest}};
	// Unlike on a card, one request both pays and collects here: once paid, the box is due and the
	// code goes on to giveOut.
	if (numberOf(request, "start") == PayNow)
		if (int code = speedUp(player, kind, slots[name]); code != Traded) return {{"code", code}};
	if (!isDue(kind, slots[name])) return {{"code", int(StillOpening)}};
	slots.erase(name);
	return giveOut(player, kind, 1, 0);
}

// So many win boxes a day, as the level table has it.
int winBoxesLeft(Player& player) {
	constexpr int winsEach = 3;
	auto* level = designRow("val_lev", player.state["userData"].value("level", 1));
	json& opened = player.today("winBoxes");
	// A 10 in the level's row makes 10 / 3 = 3 a day, and after one opened 2 are left. An entry of
	// the day that is no number yet counts as 0.
	return std::max(0, (level ? level->value("box", 0) / winsEach : 0) - (opened.is_number() ? opened.get<int>() : 0));
}

// The box for three won duels.
json openWinBox(Player& player) {
	constexpr int stars = 3, gold = 300;
	json& box = player.state["mflsbox"][0];
	if (winBoxesLeft(player) < 1 || box.value("boxnum", 0) < stars) return {{"code", int(NoBox)}};
	json& opened = player.today("winBoxes");
	opened = (opened.is_number() ? opened.get<int>() : 0) + 1;
	// Stars beyond the three are kept: 5 leave 2 for the next box.
	box["boxnum"] = box.value("boxnum", 0) - stars;
	std::vector<Goods> prize {{Goods::Items, magicCoins, gold}};
	receive(player, prize);
	return {{"fragment", goodsText(prize)}};
}

json unbox(const json& request, Player& player) {
	int stage = numberOf(request, "stage"), box = numberOf(request, "sid");
	if (stage == Chest) return openChest(request, player);
	// Has to come before boxKind, which doesn't find the win box.
	if (box == winBox) return openWinBox(player);
	auto* kind = boxKind(box);
	if (!kind) return {{"code", BadRequest}};
	return stage == InSlot ? inSlot(request, player, *kind) : onCard(request, player, *kind);
}

json boxes(Player& player) {
	// Only openings is a reference. It stays valid while "slots" is added beside it, as json keeps
	// its objects in a std::map.
	json &openings = notes(player)["openings"], list = json::array(), inSlots = json::array();
	for (auto& [slot, box] : notes(player)["slots"].items())
		inSlots.push_back({{"type", std::stoi(slot)},
		                   {"sid", box["sid"]},
		                   {"openTime", std::to_string(box["since"].get<int64_t>())}});
	for (auto& kind : designTable("val_astrology")) {
		int box = kind.value("sid", 0), count = player.owned(Goods::Items, box);
		std::string name = std::to_string(box);
		bool isOpening = openings.is_object() && openings.contains(name);
		// Boxes that are opening have left the bag, so their kind is listed even with a count of
		// 0.
		if (box == winBox || (!count && !isOpening)) continue;
		json opening = isOpening ? openings[name] : json {{"mode", 0}, {"since", 0}};
		list.push_back({{"surface", Goods::Items},
		                {"sid", box},
		                {"num", count},
		                {"mode", opening["mode"]},
		                {"openTime", std::to_string(opening["since"].get<int64_t>())}});
	}
	return {{"box", list},
	        {"openbox", inSlots},
	        {"integral", thisWeek(player)["points"]},
	        {"Receive", chestStates(player)}};
}

// Whether a star box is ready, or none is opening though he has some.
void addNews(json& state, Player& player) {
	enum News { None, SomethingMoves, NothingInside };
	json& openings = notes(player)["openings"];
	// Looks for the digit of a ready chest in the text, so it depends on the numbers of the
	// states.
	bool isReady = chestStates(player).find('1') != std::string::npos, hasBoxes = false;
	for (auto& kind : designTable("val_astrology")) {
		std::string box = std::to_string(kind.value("sid", 0));
		hasBoxes |= player.owned(Goods::Items, kind.value("sid", 0)) > 0;
		if (openings.is_object() && openings.contains(box)) isReady |= isDue(kind, openings[box]);
	}
	// A ready box or chest goes before everything else. NothingInside needs boxes in the bag and
	// no opening on the cards; the slots don't count here.
	state["redlabel"]["astrology"] = isReady ? SomethingMoves : openings.empty() && hasBoxes ? NothingInside : None;
	state["mflsbox"][0]["Surplus"] = winBoxesLeft(player);
}

}  // namespace

void addStarBoxRoutes(DevServer& servers) {
	servers.players.lobbyNews.push_back(addNews);
	servers.http.route("/astrology", [](auto&, auto* player) { return boxes(*player); });
	servers.http.route("/unbox", [](auto& request, auto* player) { return unbox(request, *player); });
}
