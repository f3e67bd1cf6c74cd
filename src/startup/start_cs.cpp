/*
 * Builds the canvas with one child for each scene root, attaches the scene controllers and starts
 * the Logo scene. The table sceneRoots ties together a root's name, its scene id, its controller
 * class and the StartCS member that holds it. Launch makes the children first, because Awake looks
 * them up by name as soon as StartCS is added. Controllers are created by class name, so this code
 * needs no headers of the lobby or of matches.
 */
#include "startup/start_cs.h"

#include "engine/assets/names.h"
#include "engine/platform/device.h"
#include "framework/framework.h"
#include "framework/pages/page_main.h"
#include "framework/scene_controller.h"
#include "framework/scene_switch.h"
#include "framework/utils/text.h"
#include "phone/analytics.h"
#include "phone/notifications.h"
#include "startup/day_tables.h"
#include "startup/load_scene_controller.h"
#include "startup/reconnect_routine.h"
#include "widgets/seting_ui_panel.h"

namespace {

// Every scene root, the id that scene switches use, and the class that runs the scene. Those of the lobby and of
// matches come from libraries above this one, so they are added by name.
struct SceneRoot {
	std::string_view name;
	int scene;
	std::string_view controller;
	Ref<Object> StartCS::*member;
};
constexpr int noScene = 0;
// A new scene needs a row here, a member in StartCS and its id in attachOrder; without the last
// its controller isn't attached.
constexpr SceneRoot sceneRoots[] = {
    {"Logo", SceneSwitch::Logo, "LogoSceneController", &StartCS::Logo},
    {"UpdateTable", SceneSwitch::UpdateTable, "UpdatatableSceneController", &StartCS::UpdateTable},
    {"Movie", SceneSwitch::Movie, "MoviesceneContorller", &StartCS::Movie},
    {"Login", SceneSwitch::Login, "LoginSceneController", &StartCS::Login},
    {"Home", SceneSwitch::Home, "HomeSceneController", &StartCS::Home},
    {"Game", SceneSwitch::Game, "GameSceneContorller", &StartCS::Game},
    {"Tuning", SceneSwitch::Tuning, "TuningSceneContorller", &StartCS::Tuning},
    {"GuideGame", SceneSwitch::GuideGame, "GuideGameSceneContorller", &StartCS::GuideGame},
    {"Loading", noScene, "LoadSceneController", &StartCS::Loading},
    {"Camera", noScene, "", &StartCS::cam},
};
// In the order in which their work at attachment relies on each other.
constexpr int attachOrder[] = {
    SceneSwitch::Logo,  noScene,           SceneSwitch::UpdateTable, SceneSwitch::Movie,    SceneSwitch::Tuning,
    SceneSwitch::Login, SceneSwitch::Home, SceneSwitch::Game,        SceneSwitch::GuideGame};

}  // namespace

StartCS& StartCS::Launch() {
	Object& canvas = App::instance().root().addChild("Canvas");
	canvas.setTag("MainCanvas");
	for (auto& root : sceneRoots) canvas.addChild(std::string(root.name)).stretch();
	return canvas.add<StartCS>();
}

void StartCS::Awake() {
	PATCHABLE(StartCS::Awake, this);
	for (auto& root : sceneRoots) this->*root.member = object().at(root.name);
	SetingUIPanel::SetQ();
	object().add<UIRoot>().InitRoot();
	attachControllers();
	object().add<ReconnectRoutine>();
	object().add<DayTables>();
	// Comes after attachControllers, which creates the controller that is asked for here. Without
	// a Logo controller the rest of the start still goes on.
	if (auto* logo = controller(SceneSwitch::Logo)) logo->LoadMain();
	object().add<PlatformManager>();
	object().add<LoadPushMsg>();
}

void StartCS::attachControllers() {
	PATCHABLE(StartCS::attachControllers, this);
	for (int scene : attachOrder)
		for (auto& root : sceneRoots) {
			// Loading and Camera share noScene, so both match that entry of attachOrder; Camera
			// has no class name and is passed over.
			if (root.scene != scene || root.controller.empty()) continue;
			Object& on = *(this->*root.member);
			if (scene == SceneSwitch::Home) on.add<PageMain>();
			// A class that isn't registered is left out without an error, and controller() then
			// gives null for its scene.
			if (ComponentClass::find(root.controller)) on.add(root.controller);
		}
	loadSceneController = Loading->get<LoadSceneController>();
}

Object* StartCS::root(int scene) const {
	for (auto& root : sceneRoots)
		if (root.scene == scene && scene != noScene) return (this->*root.member).get();
	return nullptr;
}

SceneController* StartCS::controller(int scene) const {
	Object* on = root(scene);
	return on ? on->get<SceneController>() : nullptr;
}

bool StartCS::IsPad() {
	PATCHABLE(StartCS::IsPad);
	std::string model = Device::model();
	// Trimming and lower case make " iPad13,4" match as "ipad13,4"; "iPhone14,2" becomes
	// "iphone14,2" and doesn't.
	return lowered(trimmed(model)).starts_with("ipa");
}

void StartCS::RBtn() {
	PATCHABLE(StartCS::RBtn, this);
	if (pgame) pgame->setActive(!pgame->isActive());
}
