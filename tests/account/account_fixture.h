/*
 * Builds a canvas with a Login node and creates the start page under it, then lets tests tap, type
 * and read its toast by path. The constructor registers classes, opens the bundles and loads the
 * tables before there is a screen. After that open() may be called again and again, each time with
 * a new page, as if the program had been started anew. Scenes aren't really changed: the hook only
 * notes the change in `switched`.
 */
#pragma once

#include <filesystem>

#include "engine/classes.h"
#include "engine/platform/paths.h"
#include "framework/scene_switch.h"
#include "framework/state/pref_val_set.h"
#include "startup/startup.h"
#include "tables/global_configure_table.h"
#include "tests/net/http_fixture.h"
#include "tests/picture.h"

// The start page on screen, as the login scene puts it there, with the local server beside it.
class AccountTest : public HttpTest {
protected:
	static constexpr int accountBuild = 1, guestBuild = 2;

	AccountTest() {
		registerEngineClasses();
		registerFramework();
		registerStartup();
		for (std::string name : {"data", "activityui", "activity"})
			ABManager::NameToAB[name] = Assets::openBundle(Paths::shippedBundles() + "/" + name);
		GlobalConfigureTable::InitTable();
		screen = std::make_unique<Screen>(Screen::Options());
		canvas = &app->root().addChild("Canvas");
		canvas->setTag("MainCanvas");
		canvas->setScale(0.01f);
		canvas->add<Canvas>();
		canvas->addChild("Camera").add<Camera>();
		canvas->addChild("Login").stretch();
		SceneSwitch::Load = [this](int from, int to) { switched = {from, to}; };
		forget();
	}
	~AccountTest() override {
		// The hook holds `this`, so it must not outlive the fixture.
		SceneSwitch::Load = nullptr;
		app.reset();
		forget();
	}
	// As after a fresh installation.
	static void forget() {
		PrefValSet::clear();
		PrefValSet::clearUid();
		GlobalVariables::quite = GlobalVariables::loadFromSceneId = 0;
		GlobalVariables::IEMI.clear();
	}

	Object& open(int build) {
		GlobalVariables::platform = build;
		Object* login = canvas->find("Login");
		login->destroyChildren();
		// Back to {0, 0}, so that a wait for a scene change can't be satisfied by one from the
		// page before.
		switched = {};
		page = ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/LoginUI/StartUIPage", *login);
		page->add(build == guestBuild ? "StartUIPanel2" : "StartUIPanel");
		app->step(0.01);
		return *page;
	}
	bool shows(std::string_view panel) { return page->at(panel).isActiveInTree(); }
	bool press(const std::string& path) {
		// The path is relative to the page. The step after the tap lets the page react, so checks
		// may follow at once.
		bool hit = screen->tap("Login/" + page->name() + "/" + path);
		app->step(0.01);
		return hit;
	}
	void fill(const std::string& input, const std::string& text) {
		page->at<InputField>(input).setText(text);
		app->step(0.01);
	}
	// A picture for people to look at, below the build folder.
	void picture(const std::string& name) {
		app->run(0.6, 0.02);
		savePage(*screen, "account_" + name);
	}
	// What the message that rises over the page says; empty without one.
	std::string toast() {
		Object* shown = page->find("toast(Clone)");
		return shown ? shown->at<Text>("bg_toast/tx_toast").text() : "";
	}

	std::unique_ptr<Screen> screen;
	Object* canvas = nullptr;
	Object* page = nullptr;
	std::pair<int, int> switched;
};
