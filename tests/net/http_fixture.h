#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "devserver/devserver.h"
#include "engine/core/app.h"
#include "engine/platform/settings.h"
#include "engine/platform/web_request.h"
#include "framework/framework.h"
#include "framework/looper/main_looper.h"
#include "net/changes.h"
#include "tests/net/seasoned.h"

// The local servers, for all tests of the program. They end while all that their threads use is still there.
struct SharedServers {
	static DevServer& get() {
		if (!all) {
			all = std::make_unique<DevServer>();
			all->players.stateTemplate.merge_patch(nlohmann::json::parse(seasonedPlayer));
		}
		return *all;
	}

private:
	struct End : testing::Environment {
		void TearDown() override { all.reset(); }
	};
	static inline std::unique_ptr<DevServer> all;
	static inline auto* end = testing::AddGlobalTestEnvironment(new End);
};

// A running game with the local servers beside it, in a thread.
class HttpTest : public testing::Test {
protected:
	HttpTest() {
		resetFramework();
		app = std::make_unique<App>();
		MainLooper::checkSetup();
		SavedData::s_instance = std::make_unique<SavedData>();
		Settings::set("api.base", server().apiBase());
		Settings::set("api.timeout", "15");
		Changes::second = .02;
	}
	~HttpTest() override {
		server().clearScripts();
		app.reset();
		SavedData::s_instance.reset();
	}

	static DevServer& servers() { return SharedServers::get(); }
	static HttpServer& server() { return servers().http; }

	// Frames until something has happened; false after twenty real seconds.
	template <class Test>
	bool wait(Test happened) {
		auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
		while (!happened()) {
			if (std::chrono::steady_clock::now() > end) return false;
			std::this_thread::sleep_for(std::chrono::microseconds(50));
			app->step(0.01);
		}
		return true;
	}
	// Lets every answer that is on its way arrive, and what it brings about.
	void settle(int ms = 60) {
		auto busy = std::chrono::steady_clock::now();
		wait([&] {
			auto now = std::chrono::steady_clock::now();
			if (transfersUnderway()) busy = now;
			return now > busy + std::chrono::milliseconds(ms);
		});
	}
	// Runs a routine to its end.
	bool run(Routine routine) {
		struct Host : Component {};
		auto id = app->root().addChild("host").add<Host>().start(std::move(routine));
		return wait([&] { return !app->isRoutineRunning(id); });
	}
	// A new guest with a name, signed in: requests carry the token.
	std::string signIn() {
		std::lock_guard hold(servers().players.lock);
		Player& player = servers().players.create();
		player.hasName = true;
		auto& user = SavedData::s_instance->m_user;
		user.m_uid = player.uid;
		return user.m_token = servers().players.newToken(player);
	}

	std::unique_ptr<App> app;
};
