/*
 * Opens asset bundles by name and keeps them in NameToAB, so that later requests get the same one.
 * LoadMainAsset has to run first: it reads the manifest from which LoadAB learns what a bundle
 * needs.
 */
#include "framework/resources/ab_manager.h"

#include "engine/core/log.h"
#include "engine/platform/paths.h"
#include "framework/resources/bundle_files.h"

namespace {
constexpr std::string_view manifestBundle = "StreamingAssets";
}

void ABManager::LoadMainAsset() {
	LocalAddress = BundleFiles::folder() + "/";
	auto bundle = NameToAB[std::string(manifestBundle)] = open(manifestBundle);
	manifest = bundle ? bundle->dependencies() : decltype(manifest)();
	if (!bundle) logError("the bundle manifest is missing: no bundle will find what it depends on");
}

ABManager::BundlePtr ABManager::LoadAB(std::string_view AssetName) {
	if (auto known = NameToAB.find(AssetName); known != NameToAB.end()) return known->second;
	// A failed open is stored too, so the name keeps giving null until it is unloaded. Of the
	// dependencies only those listed for this bundle are opened, not theirs in turn.
	BundlePtr bundle = NameToAB[std::string(AssetName)] = open(AssetName);
	if (auto needs = manifest.find(std::string(AssetName)); needs != manifest.end())
		for (auto& name : needs->second)
			if (!NameToAB.contains(name)) NameToAB[name] = open(name);
	return bundle;
}

ABManager::BundlePtr ABManager::open(std::string_view name) {
	if (!Paths::isPlainName(name)) return nullptr;
	std::string folder = LocalAddress.empty() ? BundleFiles::folder() + "/" : LocalAddress;
	return Assets::openBundle(folder + std::string(name));
}

void ABManager::UnloadABFalse(std::string_view name) {
	// Takes the bundle out of the map only; the next LoadAB opens it anew.
	if (auto known = NameToAB.find(name); known != NameToAB.end()) NameToAB.erase(known);
}

void ABManager::UnloadABTrue(std::string_view name) {
	UnloadABFalse(name);
}
