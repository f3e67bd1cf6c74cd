#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/assets.h"

// The asset bundles that are open. A bundle is a file of its name in the persistent data folder, where the update
// puts it; opening one opens what it depends on too. Bundles stay open until a scene switch closes them.
struct ABManager {
	using BundlePtr = std::shared_ptr<Bundle>;

	static inline std::string LocalAddress;  // folder of the bundle files, with "/"
	// By bundle name. One that couldn't be opened stays here as none, and isn't tried again until it is unloaded.
	static inline std::map<std::string, BundlePtr, std::less<>> NameToAB;

	// Reads the list of dependencies. Once a run, when the update is through.
	static void LoadMainAsset();
	static BundlePtr LoadAB(std::string_view AssetName);

	template <class T>
	static AssetPtr<T> LoadResSingle(std::string_view abName, std::string_view ResName) {
		return LoadResSingle<T>(LoadAB(abName), ResName);
	}
	template <class T>
	static AssetPtr<T> LoadResSingle(const BundlePtr& ab, std::string_view ResName) {
		return ab ? ab->load<T>(ResName) : nullptr;
	}

	// What was loaded from the bundle stays valid for as long as someone uses it, whichever way it is closed.
	static void UnloadABFalse(std::string_view name);
	static void UnloadABTrue(std::string_view name);

private:
	static BundlePtr open(std::string_view name);
	static inline std::map<std::string, std::vector<std::string>> manifest;
};
