/*
 * Makes the lobby's page and its scene component known by name.
 */
#include "lobby/lobby.h"

#include "lobby/home_scene_controller.h"
#include "lobby/main_ui_page.h"

void registerLobby() {
	UIPage::registerPage<MainUIPage>();
	REGISTER_COMPONENT(HomeSceneController);
}
