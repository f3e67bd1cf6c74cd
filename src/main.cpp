#include <chrono>
#include <cstring>
#include <thread>

#include "engine/classes.h"
#include "engine/engine.h"
#include "engine/platform/preferences.h"
#include "engine/platform/settings.h"
#include "framework/framework.h"
#include "framework/widgets/widgets.h"
#include "lobby/lobby.h"
#include "rooms/rooms.h"
#include "startup/start_cs.h"
#include "startup/startup.h"

namespace {

// arena [--settings FILE] [name=value ...]
void readArguments(int count, char** args) {
	for (int i = 1; i < count; ++i) {
		std::string_view word = args[i];
		size_t equals = word.find('=');
		if (word == "--settings" && i + 1 < count) Settings::load(args[++i]);
		else if (equals != word.npos) Settings::set(word.substr(0, equals), std::string(word.substr(equals + 1)));
		else logWarning("argument {} is neither --settings FILE nor name=value", word);
	}
}

// Frames until the player closes the window: at most 60 a second, since some counts of the game are in frames.
void play(App& app) {
	using Time = std::chrono::steady_clock;
	constexpr auto frame = std::chrono::nanoseconds(1'000'000'000 / 60);
	constexpr double longest = 0.1;	 // after a hitch the game goes on from where it was
	auto last = Time::now(), due = last;
	while (!app.isQuitting()) {
		due = std::max(due + frame, last);	// a late frame isn't made up for
		std::this_thread::sleep_until(due);
		auto now = Time::now();
		app.step(std::min(longest, std::chrono::duration<double>(now - last).count()));
		last = now;
	}
}

}  // namespace

int main(int count, char** args) {
	readArguments(count, args);
	try {
		App app;
		Screen screen({.window = true, .title = "Wickmoor"});
		registerEngineClasses();
		registerFramework();
		registerWidgets();
		registerRooms();
		registerLobby();
		registerStartup();
		StartCS::Launch();
		play(app);
		Preferences::save();
		resetFramework();
	} catch (const std::exception& error) {
		logError("{}", error.what());
		return 1;
	}
}
