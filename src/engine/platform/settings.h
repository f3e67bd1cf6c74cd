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

// Folders the client may write to. Tests point them elsewhere.
namespace Paths {
const std::string& persistentData();  // bundles, logs; made when missing
const std::string& shippedBundles();  // read only, comes with the program
void setPersistentData(std::string folder);
void setShippedBundles(std::string folder);
// True for a name that stays in its folder: no separator, not "." or "..", not empty, nothing unprintable.
bool isPlainName(std::string_view name);
// Whatever ends the program or fills the disk meanwhile: the file is there as it was, or as it shall be. What can't be
// read is never replaced. Root leaves it to whom it belongs.
bool writeWhole(const std::string& file, std::string_view bytes, bool ownerOnly = false);
bool moveWhole(const std::string& from, const std::string& file);  // the same for one written before, in that folder
void removeLeftovers(const std::string& file);                     // of a game that was killed while it wrote that file
std::string readWhole(const std::string& file);                    // empty when it can't be read
}  // namespace Paths
