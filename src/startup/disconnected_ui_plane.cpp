/*
 * Puts a dialog over the given parent and waits for one of two answers. Show makes it from its
 * template; Awake notes whether a match result is still due and wires the buttons. Confirm quits
 * the program, Cancel leaves the server and has Goon switch to the login page. If the awaited
 * result comes first, Update closes the dialog itself, and isSettled tells OnDestroy about it.
 */
#include "startup/disconnected_ui_plane.h"

#include "engine/platform/device.h"
#include "framework/framework.h"
#include "framework/looper/main_looper.h"
#include "framework/scene_switch.h"
#include "match_state/map_data_content.h"
#include "net/server_link.h"

void DisconnectedUIPlane::Show(Object& parent) {
	PATCHABLE(DisconnectedUIPlane::Show, parent);
	if (shown) return;
	auto page = Assets::resource<Template>("NoHotFix/privateRes/prefabs/LoadUI/DisconnectedUIPage");
	if (!page) throw std::runtime_error("the disconnected dialog is missing");
	instantiate(*page->root, &parent).getOrAdd<DisconnectedUIPlane>();
}

void DisconnectedUIPlane::Awake() {
	PATCHABLE(DisconnectedUIPlane::Awake, this);
	shown = this;
	// Noted once, at creation: a dialog that opens outside a match, or after the result is in,
	// doesn't close by itself.
	missesResult = MapDataContent::isGame && !MapDataContent::isReceiveResult;
	MapDataContent::isConntctIng = true;
	object().at<Button>("content/btn_cancel").onClick(this, &DisconnectedUIPlane::Cancel);
	object().at<Button>("content/btn_confirm").onClick(this, &DisconnectedUIPlane::Confirm);
	Language();
}

void DisconnectedUIPlane::Update() {
	if (isSettled || !missesResult || !MapDataContent::isReceiveResult) return;
	// Set before the object is destroyed, so that OnDestroy returns early and doesn't call
	// Kicking.
	isSettled = true;
	object().destroy();
}

// Unanswered, it comes back over whatever the player sees next.
void DisconnectedUIPlane::OnDestroy() {
	MapDataContent::isConntctIng = false;
	if (isSettled) return;
	auto* client = SavedContext::s_client.get();
	if (client && client->netWorkState != NetWorkState::CLOSED) MainLooper::instance()->Kicking();
}

void DisconnectedUIPlane::Language() {
	PATCHABLE(DisconnectedUIPlane::Language, this);
	static constexpr Label labels[] = {
	    {"content/tx_desc", "DisconnectedUIPlane_30"},
	    {"content/tx_title", "DisconnectedUIPlane_31"},
	    {"content/btn_cancel/text_cancel", "UpdatatableSceneController_114"},
	    {"content/btn_confirm/text_confirm", "UpdatatableSceneController_115"},
	};
	fillLabels(object(), labels);
}

void DisconnectedUIPlane::Confirm() {
	PATCHABLE(DisconnectedUIPlane::Confirm, this);
	Device::quit();
}

void DisconnectedUIPlane::Cancel() {
	PATCHABLE(DisconnectedUIPlane::Cancel, this);
	ServerLink::leave();
	Goon();
	GlobalVariables::guidefirst = GlobalVariables::isTriggerEnter = false;
	GlobalVariables::boxId = 0;
}

void DisconnectedUIPlane::Goon() {
	PATCHABLE(DisconnectedUIPlane::Goon, this);
	Object* canvas = App::instance().findByTag("MainCanvas");
	auto runs = [&](const char* scene) {
		Object* root = canvas ? canvas->find(scene) : nullptr;
		return root && root->childCount();
	};
	// A scene counts as running when its root has children. Game is tested before GuideGame; with
	// no canvas, or with both roots empty, Home is taken as the scene to leave.
	int from = runs("Game") ? SceneSwitch::Game : runs("GuideGame") ? SceneSwitch::GuideGame : SceneSwitch::Home;
	SceneSwitch::Load(from, SceneSwitch::Login);
	if (!UIRoot::Instance) return;
	UIRoot::Instance->popupRoot->destroyChildren();
	UIRoot::Instance->fixedRoot->destroyChildren();
}
