#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/assets/assets.h"
#include "engine/core/object.h"

// Loads what is built into the game, by resource path without extension, and keeps it: a path is read once.
// A path first loaded as one kind (a template) answers none for another (a sprite).
class ResourceMgr : public Trackable {
public:
	static ResourceMgr& Instance();

	template <class T>
	AssetPtr<T> Load(std::string_view path) {
		auto known = find(path);
		if (!known) known = keep(path, Assets::resource<T>(path));
		return std::dynamic_pointer_cast<T>(known);
	}
	// A copy of the template at that path; none when there is no such template.
	Object* CreateGameObject(std::string_view path, Object& parent);

	// Forgets every template, at each scene switch. Sprites and the rest stay.
	void Unload();
	void forgetAll() { hashtable.clear(); }

private:
	AssetPtr<Asset> find(std::string_view path) const;
	AssetPtr<Asset> keep(std::string_view path, AssetPtr<Asset> asset);
	std::unordered_map<std::string, AssetPtr<Asset>> hashtable;
};
