/*
 * Answers three requests straight from the player's record: his whole state, how many he owns of
 * one thing, and the tutorial steps he has done, which it also notes.
 */
#include <sstream>

#include "devserver/http_server.h"

using json = nlohmann::json;

// "surface:item" or "surface:item:count".
static json countOwned(const json& request, const Player& player) {
	int surface = 0, item = 0;
	char colon;
	// What follows the item isn't read, so a count makes no difference. Without any text both
	// numbers stay 0.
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
		// Keeps the furthest step: after 5, a request for 3 leaves it at 5.
		player.login["guide"] = std::max(step, player.login.value("guide", 0));
	}
	return {{"guide", player.guideList()}};
}

void addPlayerRoutes(HttpServer& server, Players&) {
	server.route("/getdata", [](const json&, Player* player) { return player->state; });
	server.route("/publictip", [](const json& request, Player* player) { return countOwned(request, *player); });
	server.route("/guide", [](const json& request, Player* player) { return guide(request, *player); });
}
