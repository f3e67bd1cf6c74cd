#include "devserver/ledger.h"
#include "devserver/menus/menus.h"
#include "devserver/tables.h"

using json = nlohmann::json;

// Notes a finished step of the tutorial, or that the player skips it. The last lesson of a set has a reward, once.
static json guide(const json& request, Player& player) {
	int step = numberOf(request, "guide"), extra = numberOf(request, "openguide");
	if (extra > 0)
		player.login["menuguide"] = player.login.value("menuguide", "") + std::to_string(extra) + ",";
	else
		player.login["isguide"] = numberOf(request, "type");
	if (step > 0) {
		if (player.guides.insert(step).second)
			for (auto& row : designTable("val_guide"))
				if (row.value("guide", 0) == step) receive(player, goodsOf(row.value("reward", "")));
		player.login["guide"] = std::max(step, player.login.value("guide", 0));
	}
	return {{"guide", player.guideList()}};
}

// The boxes of the Chalk Yard: one for the first four lessons, one for all eight.
static json boxAward(const json& request, Player& player) {
	constexpr int notYet = 2096;
	int box = numberOf(request, "type");
	std::string opened = player.state.value("boxData", "");
	if (box < 1 || box > 2 || opened.find(char('0' + box)) != opened.npos) return {{"code", notYet}};
	for (int lesson : {2, 3, 4, 5, 7, 8, 9, 10})
		if ((lesson < 6 || box == 2) && !player.guides.contains(lesson)) return {{"code", notYet}};
	constexpr int rewards[] = {15, 16};
	player.state["boxData"] = opened + (opened.empty() ? "" : ",") + std::to_string(box);
	return {{"reward", goodsText(receive(player, goodsOf(designRow("val_str", rewards[box - 1])->value("num", ""))))}};
}

void addTutorialRoutes(DevServer& servers) {
	servers.http.route("/guide", [](const json& request, Player* player) { return guide(request, *player); });
	servers.http.route("/boxaward", [](const json& request, Player* player) { return boxAward(request, *player); });
}
