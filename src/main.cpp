#include <unistd.h>

#include <chrono>
#include <cstring>
#include <thread>

#include "client/client.h"
#include "engine/core/log.h"
#include "engine/platform/settings.h"
#include "map_tools/map_tools.h"

namespace {

struct Wish {
	bool editor = false;
	std::string preview;  // of that map
};

// arena [--settings FILE] [name=value ...] [--editor | --preview MAP]
Wish readArguments(int count, char** args) {
	Wish wish;
	for (int i = 1; i < count; ++i) {
		std::string_view word = args[i];
		size_t equals = word.find('=');
		if (word == "--settings" && i + 1 < count)
			Settings::load(args[++i]);
		else if (word == "--editor")
			wish.editor = true;
		else if (word == "--preview" && i + 1 < count)
			wish.preview = args[++i];
		else if (equals != word.npos)
			Settings::set(word.substr(0, equals), std::string(word.substr(equals + 1)));
		else
			logWarning("argument {} isn't known, or lacks what should follow it", word);
	}
	return wish;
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
	close_range(3, ~0u, CLOSE_RANGE_CLOEXEC);  // browsers that the game opens don't keep the locks of ./play
	Wish wish = readArguments(count, args);
	try {
		if (wish.editor || !wish.preview.empty()) {
			MapTools tools({.window = true, .title = "Wickmoor, maps"});
			wish.editor ? tools.openEditor() : tools.openPreview(wish.preview);
			play(tools.app);
			return 0;
		}
		Client client({.window = true, .title = "Wickmoor"});
		play(client.app);
	} catch (const std::exception& error) {
		logError("{}", error.what());
		return 1;
	}
}
