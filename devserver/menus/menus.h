#pragma once

#include "devserver/devserver.h"

// What the menus ask the API server, one file a feature. Each file has one function that adds its routes, and
// menus.cpp calls them all.
//
// How a route is made:
//
//	void addShopRoutes(DevServer& servers) {
//		servers.http.route("/store", [](const json& request, Player* player) -> json {
//			json& bought = player->today("shop");		// saved, and empty again tomorrow; notes() lasts
//			int code = trade(*player, {price(row["pay_type"], row["price"])}, goodsOf(row["sid"].get<std::string>()));
//			if (code == Traded) player->did("buy");  // quests, liveness and achievements count deeds
//			return {{"code", code}, {"gold", balances(*player)["gold"]}};
//		});
//	}
//
// Handlers run under the players' lock and always have a player: requests without a valid token get code 1000 before.
// Fields that are missing or of another kind must not matter: read them with numberOf() and textOf().
void addMenuRoutes(DevServer& servers);

// A red dot of the lobby, by its name in "redlabel": how much waits behind it, asked whenever the lobby is shown. Where
// several features share a dot their numbers add up. A dot that nobody counts for stays dark.
//
//	redDot(servers, "mail", [](Player& player) { return unreadMails(player); });
//
// For the rest of what the lobby shows of a feature ("day", "isclose", "luckybag") there is players.lobbyNews:
//
//	servers.players.lobbyNews.push_back([](json& answer, Player& player) { answer["day"] = firstWeekIsOver(player); });
void redDot(DevServer& servers, std::string name, std::function<int(Player&)> waiting);

// One a feature, called from menus.cpp only.
void addPlayerRoutes(DevServer& servers);
void addStrongerRoutes(DevServer& servers);
void addHeroRoutes(DevServer& servers);
void addTalentRoutes(DevServer& servers);
void addAwakeningRoutes(DevServer& servers);
void addStarBoxRoutes(DevServer& servers);
void addShopRoutes(DevServer& servers);
void addMailRoutes(DevServer& servers);
void addSignInRoutes(DevServer& servers);
void addFirstWeekRoutes(DevServer& servers);
void addEventRoutes(DevServer& servers);
void addFriendRoutes(DevServer& servers);
void addProfileRoutes(DevServer& servers);
void addBoardRoutes(DevServer& servers);
void addFeedbackRoutes(DevServer& servers);
void addQuestRoutes(DevServer& servers);
void addLivenessRoutes(DevServer& servers);
void addChatRoutes(DevServer& servers);
void addTutorialRoutes(DevServer& servers);
