/*
 * Answers the lobby request and two small ones about owned goods and a protection switch. The
 * lobby first brings the player's stored state up to date, then copies it and puts the red dots
 * and other news into the copy. Features add their dots through redDot, whose functions run at
 * each lobby request.
 */
#include <sstream>

#include "devserver/growth.h"
#include "devserver/lineups.h"
#include "devserver/menus/mail.h"
#include "devserver/menus/seasons.h"
#include "devserver/menus/shop.h"
#include "devserver/menus/tasks.h"

using json = nlohmann::json;

// "surface:item" or "surface:item:count".
static json countOwned(const json& request, const Player& player) {
	// For "2:15:4" this reads surface 2 and item 15 and leaves the count unread. A part that can't
	// be read stays 0.
	int surface = 0, item = 0;
	char colon;
	std::istringstream(textOf(request, "formtype")) >> surface >> colon >> item;
	return {{"num", player.owned(surface, item)}};
}

// The tutorial leads to a duel that pays once, like any other.
static bool isFirstDuelAhead(const Player& player) {
	// Missing fields count as 0, so a fresh login still has the duel ahead.
	constexpr int skipped = 1, firstDuel = 10;
	return player.login.value("isguide", 0) != skipped && player.login.value("guide", 0) <= firstDuel;
}

// What the lobby shows. Features know what waits behind their red dots.
static json lobby(DevServer& servers, Player& player) {
	keepLineups(player);
	keepGrowth(player);
	// This may send the season's letter, so it comes before bringMail.
	endSeason(servers.players, player);
	bringMail(player);
	// From here on only the copy changes; dots written to player.state would be stored with it.
	json answer = player.state;
	for (auto& [name, waiting] : answer["redlabel"].items()) waiting = 0;
	answer["userData"]["iswinFst"] = int(player.timesToday("win.1") > 0 || isFirstDuelAhead(player));
	addGiftNews(player, answer);
	addTaskNews(player, answer);
	for (auto& tell : servers.players.lobbyNews) tell(answer, player);
	return answer;
}

void redDot(DevServer& servers, std::string name, std::function<int(Player&)> waiting) {
	servers.players.lobbyNews.push_back(
	    [name = std::move(name), waiting = std::move(waiting)](json& answer, Player& player) {
		    // Adds instead of setting, so several features can share one dot.
		    json& dot = answer["redlabel"][name];
		    dot = (dot.is_number() ? dot.get<int>() : 0) + waiting(player);
	    });
}

void addPlayerRoutes(DevServer& servers) {
	auto& server = servers.http;
	server.route("/getdata", [&](const json&, Player* player) { return lobby(servers, *player); });
	server.route("/publictip", [](const json& request, Player* player) { return countOwned(request, *player); });
	server.route("/protect", [](const json& request, Player* player) {
		constexpr int off = 1, on = 2;
		// Anything but 2 is stored as off.
		player->state["userData"]["isprotect"] = numberOf(request, "isclose", off) == on ? on : off;
		return json::object();
	});
}
