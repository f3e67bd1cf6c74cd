#include "client/client.h"

#include "engine/classes.h"
#include "engine/platform/preferences.h"
#include "framework/framework.h"
#include "widgets/widgets.h"
#include "hud/hud.h"
#include "lobby/lobby.h"
#include "rooms/rooms.h"
#include "startup/start_cs.h"
#include "startup/startup.h"
#include "tables/tables.h"

Client::Client(Screen::Options options) : screen(std::move(options)), start(launch()) {}

Client::~Client() {
	Preferences::save();
	resetFramework();
}

StartCS& Client::launch() {
	registerEngineClasses();
	registerFramework();
	registerTables();
	registerWidgets();
	registerStartup();
	registerRooms();
	registerLobby();
	registerHud();
	return StartCS::Launch();
}
