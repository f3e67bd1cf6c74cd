/*
 * Registers the features and launches StartCS when a Client is made, and saves the preferences and
 * resets the framework when it goes. app and screen are declared before start, so both exist by
 * the time launch() runs.
 */
#include "client/client.h"

#include "engine/classes.h"
#include "engine/platform/preferences.h"
#include "events/events.h"
#include "framework/framework.h"
#include "growth/growth.h"
#include "heroes/heroes.h"
#include "hud/hud.h"
#include "lessons/lessons.h"
#include "lobby/lobby.h"
#include "map/map.h"
#include "match/match.h"
#include "profile/profile.h"
#include "quests/quests.h"
#include "rooms/rooms.h"
#include "shop/shop.h"
#include "social/social.h"
#include "startup/start_cs.h"
#include "startup/startup.h"
#include "tables/tables.h"
#include "tutorial/tutorial.h"
#include "widgets/widgets.h"

Client::Client(Screen::Options options) : screen(std::move(options)), start(launch()) {}

Client::~Client() {
	// The members go after this body, so app and screen still exist during the save and the reset.
	Preferences::save();
	resetFramework();
}

void registerFeatures() {
	registerEngineClasses();
	registerFramework();
	registerTables();
	registerWidgets();
	registerStartup();
	registerMatch();
	registerMap();
	registerRooms();
	registerLobby();
	registerProfile();
	registerEvents();
	registerSocial();
	registerGrowth();
	registerHeroes();
	registerQuests();
	registerShop();
	registerTutorial();
	registerHud();
	registerLessons();
}

StartCS& Client::launch() {
	registerFeatures();
	StartCS& start = StartCS::Launch();
	start.object().add<KeyTaps>();
	return start;
}
