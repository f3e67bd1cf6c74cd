/*
 * Keeps one JSON object in memory that the getters and setters work on; the file is read at the
 * first use, on reload and when the data folder moves. A real change raises a flag that decides
 * whether a save has anything to do. save writes in the calling thread, saveSoon hands a finished
 * text to a worker thread. Only the worker's hand-over is locked, not the values.
 */
#include "engine/platform/preferences.h"

#include <future>
#include <mutex>
#include <nlohmann/json.hpp>
#include <optional>

#include "engine/core/log.h"
#include "engine/platform/paths.h"

namespace {

// Writes on a thread of its own; of several texts in short order only the last one counts.
class Writer {
public:
	void put(std::string file, std::string text) {
		std::scoped_lock hold(guard);
		// Replaces a text still waiting: if B and C arrive while A is being written, B is never
		// written.
		next = {std::move(file), std::move(text)};
		if (std::exchange(isBusy, true)) return;
		// Assigning waits for the previous thread. That can't block for long, since a worker that
		// has cleared isBusy needs the lock no more.
		task = std::async(std::launch::async, [this] { work(); });
	}
	// True when all was written.
	bool finish() {
		// After this no thread touches the fields, so hasFailed can be read without the lock.
		if (task.valid()) task.get();
		return !std::exchange(hasFailed, false);
	}

private:
	void work() {
		for (std::unique_lock hold(guard); next;) {
			auto [file, text] = *std::exchange(next, std::nullopt);
			hold.unlock();
			bool written = Paths::writeWhole(file, text, true);
			hold.lock();
			hasFailed = !written;
			// Set under the same lock as the test of `next`, so no text can slip in and be left
			// without a worker.
			isBusy = next.has_value();
		}
	}

	std::mutex guard;
	std::optional<std::pair<std::string, std::string>> next;
	bool isBusy = false, hasFailed = false;
	// Declared last to be destroyed first: its destructor waits for the thread, which still uses
	// the members above.
	std::future<void> task;
};

struct Store {
	std::string file;
	nlohmann::json values = nlohmann::json::object();
	bool changed = false;
	Writer writer;

	// A text that isn't UTF-8 is saved with its broken bytes replaced.
	std::string text() const { return values.dump(1, '\t', false, nlohmann::json::error_handler_t::replace); }
	void read() {
		// A write under way would otherwise lose its temporary file to the next line.
		writer.finish();
		Paths::removeLeftovers(file);
		changed = false;
		std::string text = Paths::readWhole(file);
		values = nlohmann::json::parse(text, nullptr, false);
		// Broken, empty and non-object texts all end up below; an empty one is not reported as
		// damage.
		if (values.is_object()) return;
		if (!text.empty()) logError("{} is damaged: starting without preferences", file);
		values = nlohmann::json::object();
	}
};

// Reads the file at the first use, and again when the data folder has moved.
Store& store() {
	static Store s;
	if (auto file = Paths::persistentData() + "/preferences.json"; file != s.file) {
		s.file = std::move(file);
		s.read();
	}
	return s;
}

const nlohmann::json* stored(std::string_view key) {
	auto& values = store().values;
	auto it = values.find(key);
	return it == values.end() ? nullptr : &*it;
}

void put(std::string_view key, nlohmann::json value) {
	Store& s = store();
	auto& old = s.values[std::string(key)];
	// The library finds 1 and 1.0 equal, but getInt and getFloat tell them apart, so the types
	// must match too.
	if (old.type() == value.type() && old == value) return;
	old = std::move(value);
	s.changed = true;
}

}  // namespace

namespace Preferences {

int getInt(std::string_view key, int missing) {
	auto* value = stored(key);
	return value && value->is_number_integer() ? value->get<int>() : missing;
}

float getFloat(std::string_view key, float missing) {
	auto* value = stored(key);
	return value && value->is_number_float() ? value->get<float>() : missing;
}

std::string getText(std::string_view key, std::string_view missing) {
	auto* value = stored(key);
	return value && value->is_string() ? value->get<std::string>() : std::string(missing);
}

void setInt(std::string_view key, int value) {
	put(key, value);
}
void setFloat(std::string_view key, float value) {
	put(key, value);
}
void setText(std::string_view key, std::string_view value) {
	put(key, std::string(value));
}
bool has(std::string_view key) {
	return stored(key) != nullptr;
}

void remove(std::string_view key) {
	Store& s = store();
	if (s.values.erase(std::string(key)) > 0) s.changed = true;
}

void removeAll() {
	Store& s = store();
	s.changed |= !s.values.empty();
	s.values = nlohmann::json::object();
}

bool save() {
	Store& s = store();
	// saveSoon lowered the flag before its write was done; a failure raises it again, and the
	// present values are written here.
	if (!s.writer.finish()) s.changed = true;
	if (!s.changed) return true;
	if (!Paths::writeWhole(s.file, s.text(), true)) return false;
	s.changed = false;
	return true;
}

void saveSoon() {
	Store& s = store();
	// The text is made on this thread, so the worker never reads the values.
	if (std::exchange(s.changed, false)) s.writer.put(s.file, s.text());
}

void reload() {
	store().read();
}

}  // namespace Preferences
