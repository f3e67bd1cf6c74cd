/*
 * Registers the main page and its scene controller, and routes the online reward's restart to
 * MainUIPage::TimesOwer.
 */
#include "lobby/lobby.h"

#include "lobby/home_scene_controller.h"
#include "lobby/main_ui_page.h"
#include "widgets/online_reward.h"

void registerLobby() {
	UIPage::registerPage<MainUIPage>();
	REGISTER_COMPONENT(HomeSceneController);
	OnlineReward::restart = [](int seconds) { MainUIPage::TimesOwer(seconds); };
}
