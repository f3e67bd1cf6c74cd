#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"

// Makes an asset of a content file by its extension. None, and a log line, when it is damaged.
std::shared_ptr<Asset> decodeAsset(std::string_view file, std::string bytes);

// What a file with that extension holds; Any for one that isn't an asset.
AssetKind kindOfFile(std::string_view file);
std::string_view withoutExtension(std::string_view file);

// Tells once that something was asked for and isn't there.
void noteMissing(std::string_view what, std::string_view name);
