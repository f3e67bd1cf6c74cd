/*
 * Runs the route functions of the menu features one after the other on the same server; a function
 * declared in menus.h doesn't run from here until it is listed too.
 */
#include "devserver/menus/menus.h"

using json = nlohmann::json;

void addMenuRoutes(DevServer& servers) {
	for (auto* add : {
	         addPlayerRoutes,    addStrongerRoutes, addHeroRoutes,    addTalentRoutes,   addAwakeningRoutes,
	         addStarBoxRoutes,   addShopRoutes,     addMailRoutes,    addFriendRoutes,   addSignInRoutes,
	         addFirstWeekRoutes, addEventRoutes,    addProfileRoutes, addBoardRoutes,    addFeedbackRoutes,
	         addQuestRoutes,     addLivenessRoutes, addChatRoutes,    addTutorialRoutes,
	     })
		add(servers);
}
