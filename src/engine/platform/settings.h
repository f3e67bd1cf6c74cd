#pragma once

#include <string>
#include <string_view>

// Deployment settings: server addresses, keys, switches. From the environment (ARENA_API_BASE for "api.base"),
// else from the settings file, else the given default.
namespace Settings {
std::string get(std::string_view name, std::string_view missing = {});
int getInt(std::string_view name, int missing = 0);
bool getBool(std::string_view name, bool missing = false);
void set(std::string_view name, std::string value);  // for this run: tests and the command line
void load(const std::string& file);                  // lines of name=value, # begins a comment
}  // namespace Settings
