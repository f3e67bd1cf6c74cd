/*
 * Looks a name up in the values of this run, then the environment, then the loaded file, and the
 * first that has it wins. An empty value counts as found and hides the ones behind it. Numbers and
 * switches are parsed at each call, with a warning and the caller's default when the text doesn't
 * fit. One mutex guards both maps, and lookups hand out copies.
 */
#include "engine/platform/settings.h"

#include <charconv>
#include <cstdlib>
#include <fstream>
#include <map>
#include <mutex>
#include <optional>

#include "engine/assets/names.h"
#include "engine/core/log.h"

namespace {

using Values = std::map<std::string, std::string, std::less<>>;

// Worker threads ask for settings too.
struct State {
	std::mutex lock;
	Values ofThisRun, fromFile;
};
State& state() {
	static State s;
	return s;
}

// Different names can meet in one variable: "a.b" and "a_b" both become ARENA_A_B.
std::string environmentName(std::string_view name) {
	std::string out = "ARENA_";
	for (char c : name) out += std::isalnum(static_cast<unsigned char>(c)) ? char(std::toupper(c)) : '_';
	return out;
}

std::optional<std::string> valueOf(std::string_view name) {
	State& s = state();
	std::lock_guard hold(s.lock);
	if (auto it = s.ofThisRun.find(name); it != s.ofThisRun.end()) return it->second;
	if (const char* value = std::getenv(environmentName(name).c_str())) return value;
	if (auto it = s.fromFile.find(name); it != s.fromFile.end()) return it->second;
	return {};
}

}  // namespace

namespace Settings {

std::string get(std::string_view name, std::string_view missing) {
	auto value = valueOf(name);
	return value ? *value : std::string(missing);
}

int getInt(std::string_view name, int missing) {
	auto text = valueOf(name);
	if (!text) return missing;
	int value = 0;
	auto [end, error] = std::from_chars(text->data(), text->data() + text->size(), value);
	// Parsing must reach the end, so "12px" is refused, as are "+5" and numbers too large for an
	// int.
	if (error == std::errc() && end == text->data() + text->size()) return value;
	logWarning("setting {}: not a whole number", name);
	return missing;
}

bool getBool(std::string_view name, bool missing) {
	auto text = valueOf(name);
	if (!text) return missing;
	for (auto yes : {"1", "true", "yes", "on"})
		if (*text == yes) return true;
	// Words match in lower case only. The empty text is a no, so "name=" turns off a switch that
	// is on by default.
	for (auto no : {"0", "false", "no", "off", ""})
		if (*text == no) return false;
	logWarning("setting {}: neither yes nor no", name);
	return missing;
}

void set(std::string_view name, std::string value) {
	State& s = state();
	std::lock_guard hold(s.lock);
	s.ofThisRun[std::string(name)] = std::move(value);
}

void load(const std::string& file) {
	std::ifstream in(file);
	if (!in) return logWarning("no settings file {}", file);
	Values read;
	std::string line;
	for (int number = 1; std::getline(in, line); ++number) {
		line = trimmed(line);
		if (line.empty() || line[0] == '#') continue;
		// Splits at the first sign: "key=a=b" gives "a=b". A # further along a line stays in the
		// value.
		size_t equals = line.find('=');
		if (equals == line.npos)
			logWarning("{}:{}: not name=value", file, number);
		else
			read[std::string(trimmed(std::string_view(line).substr(0, equals)))] =
			    trimmed(std::string_view(line).substr(equals + 1));
	}
	State& s = state();
	std::lock_guard hold(s.lock);
	// Replaces what an earlier file gave instead of adding to it; the lock is not held while
	// reading.
	s.fromFile = std::move(read);
}

}  // namespace Settings
