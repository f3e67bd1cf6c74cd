#include <chrono>
#include <cstring>
#include <thread>

#include "client/client.h"
#include "engine/core/log.h"
#include "engine/platform/settings.h"

namespace {

// arena [--settings FILE] [name=value ...]
void readArguments(int count, char** args) {
	for (int i = 1; i < count; ++i) {
		std::string_view word = args[i];
		size_t equals = word.find('=');
		if (word == "--settings" && i + 1 < count)
			Settings::load(args[++i]);
		else if (equals != word.npos)
			Settings::set(word.substr(0, equals), std::string(word.substr(equals + 1)));
		else
			logWarning("argument {} is neither --settings FILE nor name=value", word);
	}
}

// Frames until the player closes the window: at most 60 a second, since some counts of the game are in frames.
void play(App& app) {
	using Time = std::chrono::steady_clock;
	constexpr auto frame = std::chrono::nanoseconds(1'000'000'000 / 60);
	constexpr double longest = 0.1;  // after a hitch the game goes on from where it was
	auto last = Time::now(), due = last;
	while (!app.isQuitting()) {
		due = std::max(due + frame, last);  // a late frame isn't made up for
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
		Client client({.window = true, .title = "Wickmoor"});
		play(client.app);
	} catch (const std::exception& error) {
		logError("{}", error.what());
		return 1;
	}
}
