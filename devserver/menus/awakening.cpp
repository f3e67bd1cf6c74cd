/*
 * Lets a hero gain, change and supplement his awakening in two steps. offer() draws a set of
 * choices, keeps it as text in the player's notes and sends it; awaken(), changeFate() and
 * meditate() then get only an index, which take() looks up in the kept text. mayChoose() guards
 * both steps, but payment happens in take() alone. What was bought is put into a copy of the
 * hero's awakening, which lasts only once setAwakening() has stored it.
 */
#include <algorithm>
#include <sstream>

#include "devserver/clock.h"
#include "devserver/dice.h"
#include "devserver/growth.h"
#include "devserver/ledger.h"
#include "devserver/match/rules.h"
#include "devserver/menus/menus.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

// Clients send these numbers as "type", and offer() checks them as a range, so they have to stay
// consecutive.
enum Choice { ABonus = 1, AFate, AMeditation };
enum { NotEnoughMaterials = 1044, FullyAwakened = 1047, TooEarlyToMeditate = 1057 };
constexpr int choices = 3;
constexpr int64_t meditationLasts = 48 * ServerClock::hour;

// From 0 to count - 1. The count must be above 0, and the unsigned modulo keeps the result from
// being negative.
int pick(int count) {
	return int(dice()() % uint32_t(count));
}

std::string join(const std::vector<std::string>& parts) {
	std::string text;
	for (auto& part : parts) text += (text.empty() ? "" : ";") + part;
	return text;
}

bool isMissing(const Player& player, int hero) {
	return std::ranges::none_of(player.state["heroData"], [&](auto& one) { return one.value("gsid", 0) == hero; });
}

// --- what a hero can choose from ---

std::string threeBonuses() {
	// Least and most, both included, at the index of the attribute they belong to: attribute 1
	// gets 10 to 20, as pick(11) adds 0 to 10.
	constexpr struct { int least, most; } amounts[AttributeCount] = {{1, 3}, {10, 20}, {1, 3}, {3, 7}};
	std::vector<std::string> all;
	for (int attribute = 0; attribute < AttributeCount; ++attribute) {
		auto [least, most] = amounts[attribute];
		all.push_back(std::to_string(attribute) + ":" + std::to_string(least + pick(most - least + 1)));
	}
	// Four are rolled and one is dropped at random, so the three that remain concern different
	// attributes, as in "0:2;2:1;3:5".
	all.erase(all.begin() + pick(AttributeCount));
	return join(all);
}

// Random ids are struck out until three remain, so none is offered twice unless the table repeats
// it. A table of three or fewer is offered whole.
std::string threeMeditations() {
	std::vector<std::string> all;
	for (auto& row : designTable("val_meditation")) all.push_back(std::to_string(row.value("id", 0)));
	while (int(all.size()) > choices) all.erase(all.begin() + pick(int(all.size())));
	return join(all);
}

// A row that the table lacks costs 0.
int priceOf(int row) {
	auto* number = designRow("val_num", row);
	return number ? number->value("num", 0) : 0;
}

// What taking one costs: materials, or stones by rows of the number table.
std::vector<Goods> costOf(const Player& player, int hero, int type) {
	// The price of changing fate moves down the table with the hero's level: at level 2 it is in
	// row 16. Meditation has one price for everybody.
	constexpr int fateRow = 14, meditationRow = 22;
	if (type == ABonus) return goodsOf(awakeningCost(player, hero));
	return {price(MagicStones, priceOf(type == AFate ? fateRow + awakeningOf(player, hero).level() : meditationRow))};
}

// Traded means that he may; nothing is taken yet. The state of the hero is looked at before the
// price, so a fully awakened one hears that and not that materials are missing.
int mayChoose(const Player& player, int hero, int type) {
	auto awakening = awakeningOf(player, hero);
	if (type == ABonus && awakening.level() >= topAwakening) return FullyAwakened;
	if (type == AFate && awakening.level() < 1) return BadRequest;
	if (type == AMeditation && awakening.level() < topAwakening) return TooEarlyToMeditate;
	if (type == AMeditation && awakening.isMeditating()) return BadRequest;
	for (auto& goods : costOf(player, hero, type))
		if (player.owned(goods.category, goods.id) < goods.count)
			return type == ABonus ? int(NotEnoughMaterials) : int(NoStones);
	return Traded;
}

// Three are offered until one of them is taken, and only that is paid for: nobody loses by a broken connection, nor
// gets better ones by asking again.
json& choicesOf(Player& player, int hero, int type) {
	// Null until something is offered. It refers into the notes, under a key such as "7.2" for
	// hero 7 and type 2, so assigning to it keeps or withdraws the offer.
	return player.notes("offers")[std::to_string(hero) + "." + std::to_string(type)];
}

json offer(const json& request, Player& player) {
	int hero = numberOf(request, "sid"), type = numberOf(request, "type");
	if (isMissing(player, hero)) return {{"code", int(NotYours)}};
	if (type < ABonus || type > AMeditation) return {{"code", BadRequest}};
	// Nobody is shown choices that he couldn't pay for at this moment.
	if (int code = mayChoose(player, hero, type); code != Traded) return {{"code", code}};
	json& offered = choicesOf(player, hero, type);
	// Only an empty place is filled. take() empties it again after a payment, and that is what
	// brings a new draw.
	if (!offered.is_string()) offered = type == AMeditation ? threeMeditations() : threeBonuses();
	return {{"choiceSkills", offered}};
}

// --- and what comes of it ---

// The chosen one of the three, paid for.
int take(const json& request, Player& player, int type, std::string& taken) {
	int hero = numberOf(request, "sid"), option = numberOf(request, "index");
	json& offered = choicesOf(player, hero, type);
	// The index counts from 0, and each round reads one more part, so an index beyond the last
	// part runs out of text. With nothing on offer the first read fails already.
	std::istringstream in(offered.is_string() ? offered.get<std::string>() : "");
	for (int i = 0; i <= option; ++i)
		if (!std::getline(in, taken, ';')) return BadRequest;
	// A negative index skips the loop and leaves in taken whatever the caller had there. For
	// changeFate() that is the old bonus, so checking for an empty text alone wouldn't notice.
	if (option < 0 || taken.empty() || isMissing(player, hero)) return BadRequest;
	// Checked again because goods may have been spent, or the hero changed, since the offer was
	// made.
	if (int code = mayChoose(player, hero, type); code != Traded) return code;
	if (int code = pay(player, costOf(player, hero, type)); code != Traded) return code;
	// Only after the payment, so that a failed one leaves the same three to choose from.
	offered = nullptr;
	return Traded;
}

int awaken(const json& request, Player& player) {
	int hero = numberOf(request, "sid");
	std::string bonus;
	if (int code = take(request, player, ABonus, bonus); code != Traded) return code;
	auto awakening = awakeningOf(player, hero);
	awakening.bonuses.push_back(bonus);
	setAwakening(player, hero, awakening);
	player.did("awaken");
	return Traded;
}

int changeFate(const json& request, Player& player) {
	int hero = numberOf(request, "sid"), level = numberOf(request, "lev");
	auto awakening = awakeningOf(player, hero);
	// Levels count from 1 and bonuses from 0, so this has to come before the access below.
	if (level < 1 || level > awakening.level()) return BadRequest;
	// The choice is written straight over the old bonus, but in the local copy: when take() fails,
	// the copy is dropped and the hero keeps what he had.
	if (int code = take(request, player, AFate, awakening.bonuses[size_t(level - 1)]); code != Traded) return code;
	setAwakening(player, hero, awakening);
	return Traded;
}

int meditate(const json& request, Player& player) {
	int hero = numberOf(request, "sid");
	std::string skill;
	if (int code = take(request, player, AMeditation, skill); code != Traded) return code;
	auto awakening = awakeningOf(player, hero);
	// The text is one of the ids that threeMeditations() wrote with to_string, so stoi can read
	// it.
	awakening.meditation = std::stoi(skill);
	// No running meditation is cut short by this, as mayChoose() refuses a new one until the old
	// has ended.
	awakening.until = ServerClock::now() + meditationLasts;
	setAwakening(player, hero, awakening);
	return Traded;
}

// --- the hero as his page shows him ---

// What he begins a duel with, and what talents add to that: "40:0;320:15;215:2;105:0".
std::string attributesOf(const Player& player) {
	// The talents that raise each attribute, in the same order as the values below. Rows with a
	// single talent are filled up with 0.
	constexpr int talents[AttributeCount][2] = {{1004}, {1001, 1019}, {1002}, {1003}};
	auto& first = duel::Rules::get().level(1);
	const int values[AttributeCount] = {first.atk, first.hp, first.speed, first.spirit};
	auto learnt = duel::entriesIn(talentsOf(player));
	std::vector<std::string> parts;
	for (int attribute = 0; attribute < AttributeCount; ++attribute) {
		int bonus = 0;
		// An entry starts with its talent and has the amount as its third number: one that starts
		// with 1001 or 1019 adds its amount to attribute 1. Shorter entries are passed over.
		for (auto& one : learnt)
			if (one.size() > 2 && std::ranges::count(talents[attribute], one[0])) bonus += one[2];
		parts.push_back(std::to_string(values[attribute]) + ":" + std::to_string(bonus));
	}
	return join(parts);
}

json heroCard(const json& request, Player& player) {
	int hero = numberOf(request, "sid");
	if (isMissing(player, hero)) return {{"code", int(NotYours)}};
	json items = json::array();
	for (auto& item : player.state["fragment"])
		if (item.value("surface", 0) == Goods::Materials)
			items.push_back({{"gsid", item["gsid"]}, {"num", item["num"]}});
	auto awakening = awakeningOf(player, hero);
	// Asked once, so that the time and the skill below appear or vanish together. An ended
	// meditation stays stored but is no longer shown.
	bool isOn = awakening.isMeditating();
	return {{"lev", awakening.level()},
	        {"items", items},
	        {"skills", awakening.text()},
	        {"attr", attributesOf(player)},
	        {"awakenTime", isOn ? ServerClock::text(awakening.until) : ""},
	        {"mSkills", isOn ? awakening.meditation : 0}};
}

}  // namespace

void addAwakeningRoutes(DevServer& servers) {
	auto& server = servers.http;
	server.route("/hero", [](auto& request, auto* player) { return heroCard(request, *player); });
	server.route("/choiceskills", [](auto& request, auto* player) { return offer(request, *player); });
	// The return type has to be written out here, as a lambda can't deduce one from a list in
	// braces.
	server.route("/upgrade", [](auto& request, auto* player) -> json { return {{"code", awaken(request, *player)}}; });
	server.route("/fate", [](auto& request, auto* player) -> json { return {{"code", changeFate(request, *player)}}; });
	server.route("/meditation", [](auto& request, auto* player) -> json {
		return {{"code", meditate(request, *player)}};
	});
}
