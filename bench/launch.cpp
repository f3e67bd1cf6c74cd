// From the launch to the lobby and into a fight, drawn in a window without a graphics card. Run it twice, with an empty
// HOME at first: the second time is a returning player's, and finds what the first one kept. SDL_VIDEODRIVER=offscreen
// does without a display; give it the GLIBC_TUNABLES of ./play.
#include <benchmark/benchmark.h>
#include <time.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "client/client.h"
#include "devserver/devserver.h"
#include "engine/assets/assets.h"
#include "engine/canvas/screen.h"
#include "engine/platform/device.h"
#include "engine/platform/paths.h"
#include "engine/platform/settings.h"
#include "framework/framework.h"
#include "framework/state/pref_val_set.h"
#include "startup/start_cs.h"

namespace {

using Time = std::chrono::steady_clock;

double since(Time::time_point start) {
	return std::chrono::duration<double>(Time::now() - start).count();
}

// What this thread has worked; on a busy machine frames take longer than their work.
double worked() {
	timespec t;
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
	return double(t.tv_sec) + double(t.tv_nsec) / 1e9;
}

// Of this process, in MB; the servers in it take about ten.
double memory() {
	std::string word;
	double kilobytes = 0;
	for (std::ifstream status("/proc/self/status"); status >> word;)
		if (word == "VmRSS:") status >> kilobytes;
	return kilobytes / 1024;
}

struct Launch {
	Launch() {
		Settings::set("api.base", server.http.apiBase());
		Settings::set("update.base", server.http.updateBase());
		Settings::set("patch.public_key", Paths::readWhole(Assets::contentFolder() + "/patch_key.pub"));
		Settings::set("gate.host", "127.0.0.1");
		Settings::set("gate.port", std::to_string(server.sockets.gatePort()));
		server.players.stateTemplate["userData"]["isStrong"] = 1;
		server.players.load(players);
		client = std::make_unique<Client>(Screen::Options {.window = true, .title = "launch"});
		frameBegan = Time::now(), workBefore = worked();
	}
	~Launch() {
		client = nullptr;
		server.players.save(players);
	}
	void step() {
		client->app.step(1 / 60.);
		double took = since(frameBegan), work = worked() - workBefore;  // with the tap before it
		worst = std::max(worst, took);
		mostWork = std::max(mostWork, work);
		busy += took;
		slow += took > .05;
		if (took > .03 || work > .016) {
			auto& pages = UIPage::currentPageNodes();
			fmt::print("{:.0f} ms, {:.0f} of work, at {:.2f} s, {:.0f} MB, {}\n", took * 1000, work * 1000,
			           since(begin), memory(), pages.empty() ? "no page" : pages.back()->name);
		}
		if (took < 1 / 60.) std::this_thread::sleep_for(std::chrono::duration<double>(1 / 60. - took));
		frameBegan = Time::now(), workBefore = worked();
	}
	bool isShown(std::string_view path) {
		Object* object = client->start.object().find(path);
		return object && object->isActiveInTree();
	}
	// Taps whatever is asked, as somebody who knows the way; a new player has a few questions more to answer.
	bool play() {
		const std::string page = "Login/StartUIPage(Clone)/", last = page + "startPanel/btn_start";
		for (begin = Time::now(); since(begin) < 30;) {
			for (int i = 0; i < 20; ++i) step();
			if (isShown("Home/MainUIPage(Clone)") && !isShown("Loading/LoadingUIPage(Clone)")) return true;
			for (auto& button :
			     {std::string("Movie/openning_main_caozuo(Clone)/skip"),
			      std::string("Tuning/set_huazhixuanze(Clone)/Button"), page + "PolicyPanel/btn_uidlogin",
			      page + "createNamePanel/btn_random", page + "createNamePanel/btn_confim",
			      page + "Tourist_landingPanel/btn_register", last}) {
				if (!isShown(button) || isShown("Loading/LoadingUIPage(Clone)")) continue;
				if (button == last) atLogin = memory(), pressed = Time::now();
				client->screen.tap(button);
				for (int i = 0; i < 20 && button != last; ++i) step();
			}
			while (since(pressed) < 5 && !isShown("Home/MainUIPage(Clone)")) step();
			while (isShown("Loading/LoadingUIPage(Clone)")) step();
			if (isShown("Home/MainUIPage(Clone)")) return arrived = since(pressed), true;
		}
		return false;
	}

	// From the lobby into a duel, and its first seconds.
	bool fight() {
		for (auto button : {"Home/MainUIPage(Clone)/btn_main/btn_rongyaoduijue/main_dh_rongyaoduijue",
		                    "Home/RoomUIDaodanguiB(Clone)/awaken_dh_jinjiea"}) {
			for (auto start = Time::now(); !isShown(button) && since(start) < 5;) step();
			for (int i = 0; i < 60; ++i) step();
			if (!client->screen.tap(button)) return false;
		}
		auto inFight = [&] { return client->start.object().at("Game").childCount() > 0; };
		for (auto start = Time::now(); !inFight() || isShown("Loading/LoadingUIPage(Clone)"); step())
			if (since(start) > 60) return false;
		for (auto start = Time::now(); since(start) < 8;) step();
		return true;
	}

	const std::string players = Paths::persistentData() + "/players.json";
	DevServer server;
	std::unique_ptr<Client> client;
	Time::time_point begin = Time::now(), frameBegan;
	Time::time_point pressed;
	double workBefore = 0;
	double atLogin = 0, arrived = 0, worst = 0, mostWork = 0, busy = 0;
	int slow = 0, frames = 0;
};

void LaunchToLobby(benchmark::State& state) {
	for (auto _ : state) {
		Launch launch;
		if (!launch.play()) return state.SkipWithError("didn't arrive in the lobby");
		auto calm = Time::now();
		double busy = launch.busy;
		while (since(calm) < 2) launch.step(), ++launch.frames;
		state.counters["lobby frame, ms"] = (launch.busy - busy) / launch.frames * 1000;
		state.counters["start button to lobby, s"] = launch.arrived;
		state.counters["login, MB"] = launch.atLogin;
		state.counters["lobby, MB"] = memory();
		auto tellSlowest = [&](const std::string& where) {
			state.counters["slowest frame " + where + ", ms"] = std::exchange(launch.worst, 0) * 1000;
			state.counters["most work " + where + ", ms"] = std::exchange(launch.mostWork, 0) * 1000;
			state.counters["frames over 50 ms " + where] = std::exchange(launch.slow, 0);
		};
		tellSlowest("to lobby");
		fmt::print("now to a fight\n");
		if (!launch.fight()) return state.SkipWithError("didn't arrive in a fight");
		tellSlowest("to fight");
	}
}
BENCHMARK(LaunchToLobby)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
