#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"

// An opened bundle: one zip file of assets. Look-ups ignore letter case. Asked for a sprite, any bundle answers
// each name that the sprite table knows.
class Bundle {
public:
	virtual ~Bundle() = default;
	virtual std::shared_ptr<Asset> loadAny(std::string_view asset, AssetKind kind = AssetKind::Any) = 0;
	virtual std::vector<std::string> assetNames() const = 0;

	// None when there is no such asset, or when it is of another kind.
	template <class T>
	std::shared_ptr<T> load(std::string_view asset) {
		return std::dynamic_pointer_cast<T>(loadAny(asset, T::kind));
	}
	// For every bundle the names of all that it needs; only the manifest bundle has one.
	virtual std::map<std::string, std::vector<std::string>> dependencies() = 0;
};

namespace Assets {

// Built-in resources, by resource path without extension. None when there is none. Not cached: the framework's
// ResourceMgr decides how long what is kept. Every path below an images folder gives a sprite, named by its last part.
std::shared_ptr<Asset> loadResource(std::string_view path, AssetKind kind = AssetKind::Any);
template <class T>
std::shared_ptr<T> resource(std::string_view path) {
	return std::dynamic_pointer_cast<T>(loadResource(path, T::kind));
}
// All sprites of a sheet.
std::vector<SpritePtr> spritesOf(std::string_view texturePath);

// The entry of the manifest bundle that lists what each bundle needs: a line each, the bundle's name first.
constexpr const char* dependencyList = "AssetBundleManifest";

// A bundle file; none when it is missing or damaged.
std::shared_ptr<Bundle> openBundle(const std::string& file);

// A template from XML text, for tests and tools. Throws with line and reason on a mistake.
std::shared_ptr<Template> parseTemplate(std::string_view xml, std::string name = "template");

// Where packed content lies, read only: resources/ and theme/, beside the bundles that Paths::shippedBundles tells.
// Next to the program unless told otherwise; set it before anything is loaded.
void setContentFolder(std::string folder);
const std::string& contentFolder();

}  // namespace Assets
