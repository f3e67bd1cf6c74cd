#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "devserver/devserver.h"
#include "engine/classes.h"
#include "engine/platform/device.h"
#include "engine/platform/paths.h"
#include "engine/platform/preferences.h"
#include "engine/platform/settings.h"
#include "framework/framework.h"
#include "startup/start_cs.h"
#include "startup/startup.h"
#include "startup/updatatable_scene_controller.h"
#include "tests/picture.h"

// The whole client as the program starts it, on a device of its own, with the local servers beside it.
class StartupTest : public testing::Test {
protected:
	StartupTest() {
		Clock::useManual(1'800'000'000'000);
		std::filesystem::remove_all(device);
		Paths::setPersistentData(device);
		Preferences::reload();
		Settings::set("api.base", server.http.apiBase());
		Settings::set("update.base", server.http.updateBase());
		Device::setReachability(Device::Network::Local);
		registerEngineClasses();
		registerFramework();
		registerStartup();
	}
	~StartupTest() override {
		end();
		Clock::useSystem();
		Paths::setPersistentData(before);
		Paths::setShippedBundles(shipped);
		Preferences::reload();
		std::filesystem::remove_all(device);
	}

	void launch() {
		end();
		app = std::make_unique<App>();
		screen = std::make_unique<Screen>(Screen::Options());
		start = &StartCS::Launch();
	}
	void end() {  // at any moment, as when the system ends the program
		if (!app) return;
		screen = nullptr;
		app = nullptr;
		resetFramework();
	}

	// Runs frames until it holds. Game time flies; only the servers take real time.
	template <class F>
	bool waitFor(F holds, double limit = 20) {
		auto last = std::chrono::steady_clock::now() + std::chrono::duration<double>(limit);
		while (!holds()) {
			if (std::chrono::steady_clock::now() > last) return false;
			std::this_thread::sleep_for(std::chrono::microseconds(100));
			app->step(1 / 60.0);
		}
		return true;
	}
	bool waitForScene(const char* root) {
		return waitFor([&] { return start->object().at(root).childCount() > 0; });
	}
	bool isShown(std::string_view path) {
		Object* object = find(path);
		return object && object->isActiveInTree();
	}
	Object* find(std::string_view path) { return start->object().find(path); }
	std::string textAt(std::string_view path) { return start->object().at<Text>(path).text(); }
	// For looking at: every page ends up in the build folder.
	void save(const std::string& name) { EXPECT_TRUE(savePage(*screen, name)); }

	const std::string before = Paths::persistentData(), device = before + "/device-of-test";
	const std::string shipped = Paths::shippedBundles();
	DevServer server;
	std::unique_ptr<App> app;
	std::unique_ptr<Screen> screen;
	StartCS* start = nullptr;
};
