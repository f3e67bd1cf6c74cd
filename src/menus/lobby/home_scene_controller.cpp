/*
 * Sets up the lobby on each way in and counts down the seconds to the online reward.
 */
#include "lobby/home_scene_controller.h"

#include "framework/framework.h"
#include "framework/pages/page_main.h"
#include "match_state/map_data_content.h"
#include "net/push_listener.h"

void HomeSceneController::LoadMain() {
	PATCHABLE(HomeSceneController::LoadMain, this);
	MapDataContent::isGuide = false;  // a lesson has ended: requests go out again, those of a reconnection too
	if (!PushListener::AddListener) object().parent()->at("Login").add("ListenLooperPlane");
	if (PushListener::AddListener) PushListener::AddListener();
	object().getOrAdd<PageMain>().Init();
	MusicPlay::login();

	// Without this, a second way in would leave two loops running and take two seconds off every
	// second.
	stopRoutine("TimesGoons");
	start(TimesGoons(), "TimesGoons");
	// Taken once: -1 is left behind, so the next way in keeps the running count.
	if (int left = std::exchange(GlobalVariables::timeLt, -1); left >= 0) times = left;
}

Routine HomeSceneController::TimesGoons() {
	PATCHABLE_ROUTINE(HomeSceneController::TimesGoons, this);
	for (;; co_await seconds(1))
		if (times > 0) --times;
}
