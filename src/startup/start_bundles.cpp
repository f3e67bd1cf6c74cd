/*
 * Opens the early bundles directly from their files, and after an update drops them and loads them
 * again through ABManager.
 */
#include "startup/start_bundles.h"

#include "engine/core/log.h"
#include "engine/platform/paths.h"
#include "framework/resources/ab_manager.h"
#include "framework/resources/bundle_files.h"
#include "tables/global_configure_table.h"

namespace {
constexpr const char* names[] = {"data", "loading", "audio-function"};
}

void StartBundles::Open() {
	for (std::string name : names) {
		auto& bundle = ABManager::NameToAB[name];
		if (bundle) continue;
		std::string updated = BundleFiles::pathOf(name);
		// An updated copy counts only if it is whole; otherwise the shipped one is opened.
		bundle = Assets::openBundle(BundleFiles::isWhole(updated) ? updated : Paths::shippedBundles() + "/" + name);
	}
	guarded("texts of the start", [] { GlobalConfigureTable::InitTexts(); });
}

void StartBundles::Reopen() {
	// All are unloaded before the main asset is loaded anew, and only then are they loaded again.
	for (auto name : names) ABManager::UnloadABTrue(name);
	ABManager::LoadMainAsset();
	for (auto name : names) ABManager::LoadAB(name);
}
