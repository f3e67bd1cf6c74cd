#include <sstream>

#include "devserver/growth.h"
#include "devserver/lineups.h"
#include "devserver/menus/mail.h"
#include "devserver/menus/shop.h"
#include "devserver/menus/star_boxes.h"
#include "devserver/menus/tasks.h"

using json = nlohmann::json;

// "surface:item" or "surface:item:count".
static json countOwned(const json& request, const Player& player) {
	int surface = 0, item = 0;
	char colon;
	std::istringstream(request.value("formtype", "")) >> surface >> colon >> item;
	return {{"num", player.owned(surface, item)}};
}

// Notes a finished tutorial step, or that the player skips the tutorial.
static json guide(const json& request, Player& player) {
	int step = request.value("guide", 0), extra = request.value("openguide", 0);
	if (extra > 0)
		player.login["menuguide"] = player.login.value("menuguide", "") + std::to_string(extra) + ",";
	else
		player.login["isguide"] = request.value("type", 0);
	if (step > 0) {
		player.guides.insert(step);
		player.login["guide"] = std::max(step, player.login.value("guide", 0));
	}
	return {{"guide", player.guideList()}};
}

void addPlayerRoutes(DevServer& servers) {
	auto& server = servers.http;
	server.route("/getdata", [](const json&, Player* player) {
		keepLineups(*player);
		keepGrowth(*player);
		bringMail(*player);
		json state = player->state;
		addGiftNews(*player, state);
		addTaskNews(*player, state);
		addStarBoxNews(*player, state);
		return state;
	});
	server.route("/publictip", [](const json& request, Player* player) { return countOwned(request, *player); });
	server.route("/guide", [](const json& request, Player* player) { return guide(request, *player); });
	server.route("/protect", [](const json& request, Player* player) {
		constexpr int off = 1, on = 2;
		player->state["userData"]["isprotect"] = numberOf(request, "isclose", off) == on ? on : off;
		return json::object();
	});
}
