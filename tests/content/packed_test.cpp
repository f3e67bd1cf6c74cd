/*
 * Reads back what the build shipped through the engine's own Assets and Paths calls, so a file
 * that was packed but can't be loaded fails here. The tests don't depend on one another: one walks
 * the resources folder, one starts from the lines of MD5.txt, one from the cue list in cues.h.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "engine/assets/assets.h"
#include "engine/platform/paths.h"
#include "framework/audio/cues.h"

// What the build packed, as the game finds it.
namespace {

namespace fs = std::filesystem;

TEST(Content, EveryTemplateOfTheAppLoads) {
	fs::path folder = fs::path(Assets::contentFolder()) / "resources";
	for (auto& file : fs::recursive_directory_iterator(folder)) {
		if (file.path().extension() != ".xml") continue;
		// The name is the path below resources without its ending, with forward slashes on every
		// platform: common/row.xml is loaded as common/row.
		auto name = fs::relative(file.path(), folder).replace_extension().generic_string();
		EXPECT_TRUE(Assets::loadResource(name)) << name;
	}
}

TEST(Content, TheManifestListsEveryBundleAndAllTheirAssetsLoad) {
	std::ifstream in(fs::path(Paths::shippedBundles()) / "MD5.txt", std::ios::binary);
	std::string line;
	std::getline(in, line);
	EXPECT_TRUE(line.starts_with("version:1.")) << line;
	std::set<std::string> keys, names;
	while (std::getline(in, line)) {
		ASSERT_TRUE(line.ends_with('\r'));
		size_t colon = line.find(':');
		keys.insert(line.substr(0, colon));
		// A line is key, colon, name, and the carriage return that getline leaves. For "ab:data\r"
		// the size is 8 and the colon at 2, so 8 - 2 - 2 = 4 characters remain: "data".
		names.insert(line.substr(colon + 1, line.size() - colon - 2));
	}
	// Sets drop repeats, so two bundles with the same key would leave fewer keys than names.
	EXPECT_EQ(keys.size(), names.size());
	EXPECT_TRUE(names.contains("StreamingAssets") && names.contains("data") && names.contains("audio-function"));
	for (auto& name : names) {
		auto bundle = Assets::openBundle(Paths::shippedBundles() + "/" + name);
		ASSERT_TRUE(bundle) << name;
		for (auto& asset : bundle->assetNames()) EXPECT_TRUE(bundle->loadAny(asset)) << name << "/" << asset;
		if (name != "StreamingAssets") continue;
		for (auto& [user, others] : bundle->dependencies()) {
			EXPECT_TRUE(names.contains(user)) << user;
			for (auto& other : others) EXPECT_TRUE(names.contains(other)) << other;
		}
	}
}

TEST(Content, EveryCueHasItsClipWhereItIsPlayed) {
	auto fight = Assets::openBundle(Paths::shippedBundles() + "/audio");
	auto elsewhere = Assets::openBundle(Paths::shippedBundles() + "/audio-function");
// Neighbouring literals join and the comma ends each item, so the cue list becomes an initializer
// list of clip names.
#define CUE(name, clip) "yx_" clip,
	for (auto cue : {SOUND_CUES(CUE)})
		for (auto& bundle : {fight, elsewhere}) {
			auto clip = bundle->load<AudioClip>(cue);
			ASSERT_TRUE(clip) << cue;
			EXPECT_TRUE(clip->seconds > 0.1 && clip->seconds < 4) << cue << " takes " << clip->seconds;
		}
#undef CUE
	for (auto music : {"yy_main_login", "turning_point", "yy_main_interface"})
		EXPECT_TRUE(elsewhere->load<AudioClip>(music)) << music;
	for (auto music : {"yy_fight_map1", "yy_fight_map2", "yy_fight_map3", "yy_fight_map4"}) {
		auto clip = fight->load<AudioClip>(music);
		ASSERT_TRUE(clip) << music;
		EXPECT_GT(clip->seconds, 20) << music;
	}
}

}  // namespace
