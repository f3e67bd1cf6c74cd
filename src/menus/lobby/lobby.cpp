#include "lobby/lobby.h"

#include "framework/scene_switch.h"
#include "lobby/home_scene_controller.h"
#include "lobby/main_ui_page.h"
#include "widgets/online_reward.h"

void registerLobby() {
	UIPage::registerPage<MainUIPage>();
	REGISTER_COMPONENT(HomeSceneController);
	OnlineReward::restart = [](int seconds) { MainUIPage::TimesOwer(seconds); };
	// Whoever comes back to the lobby is guided on from where he is by then.
	SceneSwitch::left.add([](int) { HomeGuide::isLeading = false; });
}
