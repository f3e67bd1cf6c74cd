#pragma once

#include <string>
#include <string_view>

// Folders the client may write to. Tests point them elsewhere.
namespace Paths {
const std::string& persistentData();  // bundles, logs; made when missing
const std::string& shippedBundles();  // read only, comes with the program
void setPersistentData(std::string folder);
void setShippedBundles(std::string folder);
void makeFolder(const std::string& folder);  // and those around it, unless they are there
// True for a name that stays in its folder: no separator, not "." or "..", not empty, nothing unprintable.
bool isPlainName(std::string_view name);
bool leadsNowhere(const std::string& file);  // a link to a file that isn't there, perhaps because its disk isn't
// Whatever ends the program or fills the disk meanwhile: the file is there as it was, or as it shall be. What can't be
// read is never replaced; with `ownerOnly`, neither is a link that leads nowhere. Root leaves files and folders to whom
// the one around them belongs.
bool writeWhole(const std::string& file, std::string_view bytes, bool ownerOnly = false);
bool moveWhole(const std::string& from, const std::string& file);  // the same for one written before, in that folder
void removeLeftovers(const std::string& file);                     // of a game that was killed while it wrote that file
std::string readWhole(const std::string& file);                    // empty when it can't be read
}  // namespace Paths
