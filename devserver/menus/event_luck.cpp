#include <algorithm>
#include <numeric>

#include "devserver/clock.h"
#include "devserver/dice.h"
#include "devserver/menus/event_notes.h"
#include "devserver/menus/events.h"

using json = nlohmann::json;

// Gift codes, the two wheels and the lottery.
namespace {

// An entry of the wheels and the lottery says first how likely it is: "5:1:100043:300".
struct Prize {
	int weight = 0;
	Goods goods;
};
std::vector<Prize> prizesOf(const Event& event) {
	std::vector<Prize> prizes;
	for (auto& entry : parts(event.text("reward"), ',')) {
		Prize prize;
		auto& [category, id, count] = prize.goods;
		if (std::sscanf(entry.c_str(), "%d:%d:%d:%d", &prize.weight, &category, &id, &count) == 4)
			prizes.push_back(prize);
	}
	return prizes;
}
size_t drawn(const std::vector<Prize>& prizes) {
	std::vector<int> weights;
	for (auto& prize : prizes) weights.push_back(prize.weight);
	return std::discrete_distribution<size_t>(weights.begin(), weights.end())(dice());
}
int spin(Event& event) {
	auto prizes = prizesOf(event);
	size_t won = drawn(prizes);
	receive(event.player, {prizes.at(won).goods});
	event.player.did("wheel");
	return int(won) + 1;
}

// --- gift codes ---

constexpr const char* codes[] = {"LAMPLIGHT", "TEATIME", "HERRING"};

json claimCode(Players&, Event& event, const json& request) {
	std::string code;
	for (char letter : textOf(request, "cdk"))
		if (!std::isspace(static_cast<unsigned char>(letter)))
			code += char(std::toupper(static_cast<unsigned char>(letter)));
	if (std::ranges::find(codes, code) == std::end(codes)) return {{"code", UnknownCode}};
	json& used = event.notes["codes"];
	if (std::ranges::find(used, json(code)) != used.end()) return {{"code", UsedCode}};
	used.push_back(code);
	std::string rewards = event.text("reward");
	std::ranges::replace(rewards, ',', ';');
	receive(event.player, goodsOf(rewards));
	return json::object();
}

// --- the wheel for those who stay a while ---

// A new day brings new turns, but whoever is here at midnight waits as long as the lobby says, and no longer.
struct Patience {
	explicit Patience(Player& player, bool signsIn = false) : notes(player.notes("onlineWheel")) {
		for (auto& row : Calendar::activities())
			if (row["model"] == 2) waits = parts(row.value("value1", ""), ';');
		std::string today = ServerClock::today();
		if (notes.is_object() && notes["day"] == today) return;
		bool waitsAnew = notes.is_null() || signsIn;
		notes["day"] = today;
		notes["taken"] = 0;
		if (waitsAnew) wait();
	}
	int taken() const { return notes["taken"]; }
	int left() const { return int(waits.size()) - taken(); }
	int64_t remaining() const { return std::max<int64_t>(0, notes["until"].get<int64_t>() - ServerClock::now()); }
	// For the next turn; after the last one there is nothing to wait for.
	void wait() {
		notes["until"] = left() > 0 ? ServerClock::now() + 1000LL * std::atoi(waits[size_t(taken())].c_str()) : 0;
	}

	json& notes;
	std::vector<std::string> waits;  // seconds before each turn
};

json showWheel(Players&, Event& event) {
	Patience patience(event.player);
	if (patience.left() < 1) return {{"RemaTimes", 0}, {"timeslot", ""}};
	return {{"RemaTimes", patience.left()},
	        {"startTimes", patience.notes["until"].dump()},
	        {"timeslot", "0"},
	        {"Duration", "0"}};
}

json turnWheel(Players&, Event& event, const json&) {
	Patience patience(event.player);
	if (patience.left() < 1) return {{"code", WheelRests}};
	constexpr int64_t clocksDiffer = 1500;  // the page counts in whole seconds
	if (patience.remaining() > clocksDiffer) return {{"code", NotYet}};
	int won = spin(event);
	patience.notes["taken"] = patience.taken() + 1;
	patience.wait();
	return {{"randomNum", won}, {"SurplusTime", patience.remaining()}};
}

// --- what costs raffle tickets ---

// A duel brings a ticket, and there is one to begin with. The wheel and the lottery take the same.
int tickets(Player& player) {
	json& used = player.notes("raffle");
	return std::max(0, 1 + player.timesDone("fight") - (used.is_number() ? used.get<int>() : 0));
}
void useTicket(Player& player) {
	json& used = player.notes("raffle");
	used = (used.is_number() ? used.get<int>() : 0) + 1;
}
json showTickets(Players&, Event& event) {
	return {{"raffleTickets", tickets(event.player)}};
}
bool hasTicket(Players&, Event& event) {
	return tickets(event.player) > 0;
}

json turnTicketWheel(Players&, Event& event, const json&) {
	if (tickets(event.player) < 1) return {{"code", NoTickets}};
	useTicket(event.player);
	return {{"randomNum", spin(event)}};
}

// One draw, for a ticket or magic stones, or twelve for stones.
json draw(Players&, Event& event, const json& request) {
	constexpr int one = 1, many = 2, stones = 1;
	int choice = numberOf(request, "id");
	auto prices = parts(event.text("price"), ':');
	if ((choice != one && choice != many) || prices.size() < 2) return {{"code", BadRequest}};
	if (choice == one && tickets(event.player) > 0)
		useTicket(event.player);
	else if (int code = pay(event.player, {price(stones, std::atoi(prices[size_t(choice - 1)].c_str()))});
	         code != Traded)
		return {{"code", code}};
	auto prizes = prizesOf(event);
	json won = json::array();
	for (int i = 0; i < (choice == one ? 1 : 12); ++i) {
		for (auto& goods : receive(event.player, {prizes.at(drawn(prizes)).goods}))
			won.push_back({{"surface", goods.category}, {"gsid", goods.id}, {"num", goods.count}, {"type", 0}});
	}
	return {{"fragment", won}};
}

}  // namespace

json onlineReward(Player& player, bool signsIn) {
	Patience patience(player, signsIn);
	return {{"startTimes", std::to_string(ServerClock::now())},
	        {"Duration", 0},
	        {"timeslot", patience.remaining()},
	        {"taken", patience.taken()}};
}

const EventKind giftCodes {[](Players&, Event&) { return json::object(); }, claimCode,
                           [](Players&, Event&) { return false; }};
const EventKind onlineWheel {showWheel, turnWheel, [](Players&, Event& event) {
	                             Patience patience(event.player);
	                             return patience.left() > 0 && patience.remaining() == 0;
                             }};
const EventKind ticketWheel {showTickets, turnTicketWheel, hasTicket};
const EventKind lottery {showTickets, draw, hasTicket};
