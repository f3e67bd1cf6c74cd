#pragma once

#include <fmt/core.h>

#include <functional>
#include <string>
#include <string_view>

// The client's log. Any thread may write; lines go to standard error and to every listener.
// Never hand it a token, a password, a device id or the body of a request.
enum class LogLevel { Info, Warning, Error };

void writeLog(LogLevel level, std::string_view text);

template <class... A>
void logInfo(fmt::format_string<A...> text, A&&... args) {
	writeLog(LogLevel::Info, fmt::format(text, std::forward<A>(args)...));
}
template <class... A>
void logWarning(fmt::format_string<A...> text, A&&... args) {
	writeLog(LogLevel::Warning, fmt::format(text, std::forward<A>(args)...));
}
template <class... A>
void logError(fmt::format_string<A...> text, A&&... args) {
	writeLog(LogLevel::Error, fmt::format(text, std::forward<A>(args)...));
}

using LogListener = std::function<void(LogLevel, std::string_view)>;
int addLogListener(LogListener listener);
void removeLogListener(int id);

// Logs what the current exception says; call it inside a catch block.
void logCaught(std::string_view where);

// Runs a piece of game code that something outside calls: a frame callback, a click, an answer.
// An exception is logged with where it came from, and the frame goes on.
template <class F>
void guarded(std::string_view where, F&& run) {
	try {
		run();
	} catch (...) {
		logCaught(where);
	}
}
