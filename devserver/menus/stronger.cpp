#include <algorithm>
#include <numeric>

#include "devserver/ledger.h"
#include "devserver/match/match.h"
#include "devserver/menus/menus.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

// How far the player is with a step of the way to become stronger.
int progress(Player& player, int step) {
	// What counts for the steps between the first duel and the three won ones.
	static const std::map<int, std::vector<std::string>> counted = {{2, {"/changecast"}},
	                                                                {3, {"/unbox"}},
	                                                                {4, {"/signin", "/signinadd"}},
	                                                                {5, {"/dailyreward", "/livenessreward"}},
	                                                                {6, {"/genius"}}};
	if (step == 1) return player.fights[duel::League].total;
	if (step == 7) return player.fights[duel::League].win;
	auto apis = counted.find(step);
	if (apis == counted.end()) return 0;
	return std::accumulate(apis->second.begin(), apis->second.end(), 0,
	                       [&](int sum, const std::string& api) { return sum + player.done[api]; });
}

int stepOf(Player& player) {
	return numberOf(player.notes("stronger"), "step", 1);
}
bool isDone(Player& player, int step) {
	if (player.state["userData"].value("isStrong", 0) == 1) return false;
	auto& rows = designTable("val_stronger");
	return std::ranges::any_of(rows,
	                           [&](auto& row) { return row["id"] == step && progress(player, step) >= row["num"]; });
}

// Every step that is done is rewarded, up to the one that isn't. After the last one there is nothing left to show.
json strong(Player& player) {
	constexpr int last = 7;
	int step = stepOf(player);
	json& isOver = player.state["userData"]["isStrong"];
	std::string reward;
	for (auto& row : designTable("val_stronger")) {
		if (isOver == 1 || row["id"] != step || progress(player, step) < row["num"]) continue;
		std::string prize = row["reward"];
		receive(player, goodsOf(prize));
		reward += (reward.empty() ? "" : ";") + prize;
		if (step == last)
			isOver = 1;
		else
			player.notes("stronger")["step"] = ++step;
	}
	return {{"type", step}, {"num", progress(player, step)}, {"reward", reward}};
}

}  // namespace

void addStrongerRoutes(DevServer& servers) {
	redDot(servers, "stronger", [](Player& player) { return int(isDone(player, stepOf(player))); });
	servers.http.route("/strong", [](const json&, Player* player) { return strong(*player); });
}
