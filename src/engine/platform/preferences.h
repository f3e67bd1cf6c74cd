#pragma once

#include <string>
#include <string_view>

// Small values that outlive a run, in one file that only its owner can read. A save writes the whole file under
// a temporary name and renames it.
namespace Preferences {
int getInt(std::string_view key, int missing = 0);
float getFloat(std::string_view key, float missing = 0);
std::string getText(std::string_view key, std::string_view missing = {});
void setInt(std::string_view key, int value);
void setFloat(std::string_view key, float value);
void setText(std::string_view key, std::string_view value);
bool has(std::string_view key);
void remove(std::string_view key);
void removeAll();
bool save();
void saveSoon();  // without a wait for the disk, which may take some frames
// Reads the file again, as the next start would.
void reload();
}  // namespace Preferences
