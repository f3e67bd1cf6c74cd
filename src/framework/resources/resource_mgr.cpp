/*
 * Caches built-in assets by path in one table for all kinds, which Load fills through find and
 * keep and Unload thins out.
 */
#include "framework/resources/resource_mgr.h"

#include "engine/core/patch.h"

ResourceMgr& ResourceMgr::Instance() {
	static ResourceMgr instance;
	return instance;
}

AssetPtr<Asset> ResourceMgr::find(std::string_view path) const {
	auto known = hashtable.find(std::string(path));
	return known == hashtable.end() ? nullptr : known->second;
}

// A failed load isn't stored, so the next request for that path tries again.
AssetPtr<Asset> ResourceMgr::keep(std::string_view path, AssetPtr<Asset> asset) {
	if (asset) hashtable.insert_or_assign(std::string(path), asset);
	return asset;
}

Object* ResourceMgr::CreateGameObject(std::string_view path, Object& parent) {
	auto source = Load<Template>(path);
	return source ? &instantiate(*source->root, &parent) : nullptr;
}

void ResourceMgr::Unload() {
	PATCHABLE(ResourceMgr::Unload, this);
	// Drops only the table's reference; a template still held elsewhere lives on.
	std::erase_if(hashtable, [](auto& entry) { return std::dynamic_pointer_cast<Template>(entry.second) != nullptr; });
}
