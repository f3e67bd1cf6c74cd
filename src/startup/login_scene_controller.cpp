/*
 * Does two independent jobs: a routine started in Awake lowers timeLt every second, and LoadMain
 * prepares and places the start page on each visit.
 */
#include "startup/login_scene_controller.h"

#include "framework/framework.h"
#include "net/push_listener.h"
#include "startup/lua_behaviour.h"

void LoginSceneController::Awake() {
	PATCHABLE(LoginSceneController::Awake, this);
	if (ComponentClass::find("ListenLooperPlane")) object().add("ListenLooperPlane");
	StartIE();
}

void LoginSceneController::StartIE() {
	PATCHABLE(LoginSceneController::StartIE, this);
	start(TimesForever(), "TimesForever");
}

Routine LoginSceneController::TimesForever() {
	PATCHABLE_ROUTINE(LoginSceneController::TimesForever, this);
	for (;;) {
		co_await seconds(1);
		// Stops at 0, so others can set a new value at any time and it runs down from there.
		if (GlobalVariables::timeLt > 0) --GlobalVariables::timeLt;
	}
}

void LoginSceneController::LoadMain() {
	PATCHABLE(LoginSceneController::LoadMain, this);
	// exchange returns the old value, so this holds on the first visit only. The script comes
	// before the page, which is then built with the patches in effect.
	if (!std::exchange(isAwake, true)) object().add<LuaBehaviour>().SetLuaCS("luatxt.lua");
	// Nobody is signed in, so invitations and chat have nobody to go to.
	if (PushListener::RemoveListener) PushListener::RemoveListener();
	constexpr int guestBuild = 2;
	Object* page = place("NoHotFix/privateRes/prefabs/LoginUI/StartUIPage");
	if (page) page->add(GlobalVariables::platform == guestBuild ? "StartUIPanel2" : "StartUIPanel");
}
