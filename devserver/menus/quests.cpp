/*
 * Runs two kinds of tasks: steps on a road of levels and ranks, each claimed once, and three cards
 * a day with quests drawn at random. Claimed steps are kept in the "levelRewards" notes, the cards
 * in the day's "quests" notes. levelState and cardState turn these into Locked, Ready or Claimed,
 * and the claims, the red dots and the page all go by them. A card has to be flipped before it can
 * be claimed, and flipping it again replaces its quest.
 */
#include <algorithm>

#include "devserver/dice.h"
#include "devserver/ledger.h"
#include "devserver/menus/chat.h"
#include "devserver/menus/menus.h"
#include "devserver/menus/tasks.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

enum { NoTarotCards = 2042 };
constexpr int slots = 3, tarotCard = 100860, replacing = 1;  // cards that another quest costs

// --- the road of levels ---

// A step's id is its place on the road; what is remembered of it is its sid.
int levelState(Player& player, const json& step) {
	// A claim outranks everything else. Steps by level compare degree with the level; for the
	// others degree is a row of val_ranking, whose score must be reached.
	constexpr int byLevel = 1;
	int degree = step.value("degree", 0);
	if (isNoted(player.notes("levelRewards"), step["sid"])) return Claimed;
	if (step["type"] == byLevel) return player.state["userData"].value("level", 1) >= degree ? Ready : Locked;
	auto* rank = designRow("val_ranking", degree);
	// The better of the highest and the present points counts, so a step reached by maxSection
	// stays ready when a new season lowers section.
	int best = std::max(player.state.value("maxSection", 0), player.state["userData"].value("section", 0));
	return rank && best >= rank->value("score", 0) ? Ready : Locked;
}

json claimLevel(Player& player, int id) {
	auto* step = designRow("val_task_lev", id);
	if (!step) return {{"code", BadRequest}};
	if (int state = levelState(player, *step); state != Ready)
		return {{"code", state == Claimed ? HaveItAlready : NotYet}};
	note(player.notes("levelRewards"), (*step)["sid"]);
	return {{"reward", goodsText(receive(player, goodsOf((*step)["reward"].get<std::string>())))}};
}

// --- the day's cards ---

// What lies on a slot today: {"row", "from", "isClaimed"}, and "isFlipped" once the free card is gone.
json& cardOn(Player& player, int slot) {
	// The reference leads into the day's notes, so changes to the card are kept without another
	// step. An empty object lets callers use value() on a slot that was never turned.
	json& card = player.today("quests")[std::to_string(slot)];
	if (!card.is_object()) card = json::object();
	return card;
}

// The first slot is open to all, the others from a level on.
bool isOpen(const Player& player, int slot) {
	// Indexed by slot, which must be 1 to 3; place 0 is unused. A 0 means no gate, and a button
	// without a row in val_open leaves the slot open too.
	constexpr int buttons[] = {0, 0, 6, 7};
	auto* gate = buttons[slot] ? designRow("val_open", buttons[slot], "buttonId") : nullptr;
	return !gate || player.state["userData"].value("level", 1) >= gate->value("num", 0);
}

int progress(const Player& player, const json& card, const json& quest) {
	// timesDone goes on counting across quests, so the count at the draw is taken off. With "from"
	// 40 and 3 times wanted, 42 deeds make 2, and 45 still make 3.
	int done = player.timesDone(deedOf(quest.value("task", 0))) - card.value("from", 0);
	return std::clamp(done, 0, quest.value("times", 1));
}

int cardState(const Player& player, const json& card) {
	// A slot without a card asks for row 0, which stands for no quest.
	auto* quest = designRow("val_task_daily", card.value("row", 0));
	if (!quest) return Locked;
	if (card.value("isClaimed", false)) return Claimed;
	return progress(player, card, *quest) >= quest->value("times", 1) ? Ready : Locked;
}

// One that lies on no other slot, and isn't the one that goes.
int drawQuest(Player& player) {
	std::vector<int> rows;
	for (auto& quest : designTable("val_task_daily")) {
		bool isOut = false;
		// The slot to be turned is among these, which is why its present quest can't come back at
		// once.
		for (int slot = 1; slot <= slots; ++slot) isOut |= cardOn(player, slot).value("row", 0) == quest["id"];
		if (!isOut) rows.push_back(quest["id"]);
	}
	// 0 tells flip that no quest is left; it also keeps the remainder from dividing by zero.
	return rows.empty() ? 0 : rows[dice()() % rows.size()];
}

// The first card of the day is free; another quest in its place costs a tarot card.
json flip(Player& player, int slot) {
	// drawQuest may add other slots while this reference is held. That doesn't move the card,
	// since json objects are std::map by default.
	json& card = cardOn(player, slot);
	// A finished card must be claimed first, or its reward would be lost. One that is unfinished
	// or claimed may go.
	if (!isOpen(player, slot) || cardState(player, card) == Ready) return {{"code", BadRequest}};
	// Drawn before paying, so that no card is spent when there is nothing to draw.
	int row = drawQuest(player);
	auto* quest = designRow("val_task_daily", row);
	if (!quest) return {{"code", BadRequest}};
	if (card.value("isFlipped", false) && pay(player, {{Goods::Items, tarotCard, replacing}}) != Traded)
		return {{"code", NoTarotCards}};
	// Writing the whole card drops "isClaimed" and starts the count at the present number of
	// deeds, so earlier ones don't help the new quest.
	card = {{"row", row}, {"from", player.timesDone(deedOf(quest->value("task", 0)))}, {"isFlipped", true}};
	return {{"taskid", row}};
}

json claimQuest(Player& player, int slot) {
	json& card = cardOn(player, slot);
	if (int state = cardState(player, card); state != Ready)
		return {{"code", state == Claimed ? HaveItAlready : NotYet}};
	card["isClaimed"] = true;
	// Ready implies that the row exists, so the pointer needs no check.
	std::string reward = (*designRow("val_task_daily", card["row"]))["reward"];
	reward = goodsText(receive(player, goodsOf(reward)));
	player.did("quest");
	return {{"reward", reward}, {"taskid", card["row"]}};
}

// --- all of it ---

int waitingLevels(Player& player) {
	auto& steps = designTable("val_task_lev");
	return int(std::ranges::count_if(steps, [&](auto& step) { return levelState(player, step) == Ready; }));
}

// Something to claim, or a free card to turn.
bool waits(Player& player, int slot) {
	// A closed slot doesn't wait for its free card, though "isFlipped" is false there too.
	json& card = cardOn(player, slot);
	return cardState(player, card) == Ready || (isOpen(player, slot) && !card.value("isFlipped", false));
}

int waitingCards(Player& player) {
	int count = 0;
	for (int slot = 1; slot <= slots; ++slot) count += waits(player, slot);
	return count;
}

json daily(Player& player) {
	// Both are joined by colons: the states in table order, and a 1 or 0 for each slot, such as
	// "1:0:0".
	std::string levels, flipped;
	for (auto& step : designTable("val_task_lev"))
		levels += (levels.empty() ? "" : ":") + std::to_string(levelState(player, step));
	json cards = json::array(), dots = json::array(), tabs = json::array();
	for (int slot = 1; slot <= slots; ++slot) {
		json& card = cardOn(player, slot);
		flipped += (flipped.empty() ? "" : ":") + std::to_string(card.value("isFlipped", false));
		dots.push_back(int(waits(player, slot)));
		// Slots without a quest are left out of the cards but still have their place in flipped
		// and dots, so "taskID" must name the slot.
		if (auto* quest = designRow("val_task_daily", card.value("row", 0)))
			cards.push_back({{"taskID", slot},
			                 {"id", card["row"]},
			                 {"CurrentTimes", progress(player, card, *quest)},
			                 {"status", cardState(player, card)},
			                 {"demandcard", replacing}});
	}
	if (waitingLevels(player)) tabs.push_back(1);
	if (waitingCards(player)) tabs.push_back(2);
	return {{"daily", levels},   {"isopen", flipped},
	        {"FlopTask", cards}, {"TarotCard", player.owned(Goods::Items, tarotCard)},
	        {"reddot", tabs},    {"reddaily", dots}};
}

json reward(const json& request, Player& player) {
	enum { Level = 1, Card, Cat };
	enum { Claim = 1, Flip };
	int slot = numberOf(request, "taskID"), what = numberOf(request, "Receive");
	switch (numberOf(request, "type")) {
		case Level:
			return claimLevel(player, numberOf(request, "id"));
		case Cat:
			return endCatGame(player, numberOf(request, "number"));
		case Card:
			// Checked before anything touches the slot: it is an index in isOpen, and cardOn would
			// make a card for any number. Breaking out ends in BadRequest, as does an unknown
			// "Receive".
			if (slot < 1 || slot > slots) break;
			if (what == Claim) return claimQuest(player, slot);
			if (what == Flip) return flip(player, slot);
	}
	return {{"code", BadRequest}};
}

}  // namespace

int waitingQuests(Player& player) {
	return waitingLevels(player) + waitingCards(player);
}

void addQuestRoutes(DevServer& servers) {
	servers.http.route("/daily", [](auto&, auto* player) { return daily(*player); });
	servers.http.route("/dailyreward", [](auto& request, auto* player) { return reward(request, *player); });
}
