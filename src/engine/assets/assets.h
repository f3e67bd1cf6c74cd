#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"

// An opened bundle: one zip file of assets. Look-ups ignore letter case.
class Bundle {
public:
	virtual ~Bundle() = default;
	virtual std::shared_ptr<Asset> loadAny(std::string_view asset) = 0;
	virtual std::vector<std::string> assetNames() const = 0;

	// None when there is no such asset, or when it is of another kind.
	template <class T>
	std::shared_ptr<T> load(std::string_view asset) {
		return std::dynamic_pointer_cast<T>(loadAny(asset));
	}
	// For every bundle the names of all that it needs; only the manifest bundle has one.
	virtual std::map<std::string, std::vector<std::string>> dependencies() = 0;
};

namespace Assets {

// Built-in resources, by resource path without extension. None when there is none. Not cached: the framework's
// ResourceMgr decides how long what is kept.
std::shared_ptr<Asset> loadResource(std::string_view path);
template <class T>
std::shared_ptr<T> resource(std::string_view path) {
	return std::dynamic_pointer_cast<T>(loadResource(path));
}
// All sprites of a sheet.
std::vector<SpritePtr> spritesOf(std::string_view texturePath);

// A bundle file; none when it is missing or damaged.
std::shared_ptr<Bundle> openBundle(const std::string& file);

// A template from XML text, for tests and tools. Throws with line and reason on a mistake.
std::shared_ptr<Template> parseTemplate(std::string_view xml, std::string name = "template");

// Where content lies: resources and the shipped bundles (read only). Set once at start.
void setContentFolder(std::string folder);
const std::string& contentFolder();

}  // namespace Assets
