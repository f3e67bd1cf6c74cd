#include <algorithm>

#include "devserver/ledger.h"
#include "devserver/menus/menus.h"
#include "devserver/menus/tasks.h"
#include "devserver/tables.h"

using json = nlohmann::json;

// The way to become stronger: one step after the other, each with a deed and a reward.
namespace {

constexpr int talentStep = 6, lastStep = 7;

// {"step": 3, "before": [2, 4]}. In earlier versions requests counted, and what somebody had done by them stays done.
// Whoever stood before the talents then gets the points for them, which the step before brings now.
json& wayOf(Player& player) {
	json& way = player.notes("stronger");
	if (way.contains("before")) return way;
	constexpr std::pair<int, const char*> requests[] = {{2, "/changecast"}, {3, "/unbox"},       {4, "/signin"},
	                                                    {4, "/signinadd"},  {5, "/dailyreward"}, {5, "/livenessreward"},
	                                                    {6, "/genius"}};
	way["before"] = json::array();
	for (auto& [step, api] : requests)
		if (player.done.contains(api)) note(way["before"], step);
	if (numberOf(way, "step") == talentStep)
		receive(player, goodsOf(designRow("val_stronger", talentStep - 1)->value("reward", "")));
	return way;
}

const json& stepOf(Player& player) {
	return *designRow("val_stronger", std::clamp(numberOf(wayOf(player), "step", 1), 1, lastStep));
}

int progress(const Player& player, const json& step) {
	return player.timesDone(deedOf(step["type"]));
}

bool isStepDone(Player& player) {
	if (player.state["userData"].value("isStrong", 0) == 1) return false;
	auto& step = stepOf(player);
	return progress(player, step) >= step["num"] || isNoted(wayOf(player)["before"], step["id"]);
}

// Every step that is done is rewarded, up to the one that isn't. After the last one there is nothing left to show.
json strong(Player& player) {
	std::string reward;
	while (isStepDone(player)) {
		auto& step = stepOf(player);
		reward += (reward.empty() ? "" : ";") + goodsText(receive(player, goodsOf(step["reward"].get<std::string>())));
		if (step["id"] == lastStep)
			player.state["userData"]["isStrong"] = 1;
		else
			wayOf(player)["step"] = step["id"].get<int>() + 1;
	}
	auto& step = stepOf(player);
	return {{"type", step["id"]}, {"num", progress(player, step)}, {"reward", reward}};
}

}  // namespace

void addStrongerRoutes(DevServer& servers) {
	redDot(servers, "stronger", [](Player& player) { return int(isStepDone(player)); });
	servers.http.route("/strong", [](const json&, Player* player) { return strong(*player); });
}
