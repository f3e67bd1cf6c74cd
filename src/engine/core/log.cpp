/*
 * Formats log lines, writes them to standard error and hands them to the listeners, under one lock
 * that also guards the listener list.
 */
#include "engine/core/log.h"

#include <cstdio>
#include <exception>
#include <map>
#include <mutex>

namespace {
// Recursive, because listeners are called with the lock held and may log or change the list
// themselves.
std::recursive_mutex lock;
std::map<int, LogListener>& listeners() {
	static std::map<int, LogListener> all;
	return all;
}
int nextId = 1;
}  // namespace

void writeLog(LogLevel level, std::string_view text) {
	static const char* const names[] = {"info", "warning", "error"};
	std::scoped_lock hold(lock);
	// Not fmt::print, which throws on a full disk.
	std::string line = fmt::format("[{}] {}\n", names[int(level)], text);
	std::fwrite(line.data(), 1, line.size(), stderr);
	// A copy, so that a listener may remove itself during the loop; changes count from the next
	// line on.
	auto all = listeners();
	for (auto& [id, listener] : all) listener(level, text);
}

int addLogListener(LogListener listener) {
	std::scoped_lock hold(lock);
	listeners()[nextId] = std::move(listener);
	return nextId++;
}

void removeLogListener(int id) {
	std::scoped_lock hold(lock);
	listeners().erase(id);
}

void logCaught(std::string_view where) {
	try {
		throw;
	} catch (const std::exception& e) {
		logError("{}: {}", where, e.what());
	} catch (...) {
		logError("{}: unknown error", where);
	}
}
