/*
 * Checks how content is loaded, kept in memory and let go again. The first test runs the
 * collections of CacheCommon on dummy items. The Content tests write a small folder of their own
 * and read it through ResourceMgr and TexCache, where pages retain prefabs and atlases and give
 * them back. The last test copies bundles into the update folder and opens them with ABManager.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/platform/paths.h"
#include "framework/resources/bundle_files.h"
#include "framework/resources/tex_cache.h"
#include "stage.h"

namespace fs = std::filesystem;

namespace {

struct Thing : CacheItem {
	bool held = true;
	void releaseRetain() override { held = false; }
	// A released item no longer counts as free to go, so a later collection has no reason to pick
	// it again.
	bool noPageRetain() const override { return held && m_retainPages.empty(); }
};

TEST(CacheCommon, ReleasesWhatWasMarkedLongestAgoUntilWithinBudget) {
	Clock::useManual(1'700'000'000'000);
	CacheCommon<Thing> cache;
	// Adds an item of 6 MiB, counts it in the total and marks it as used now. The clock then moves
	// on a second, so the marks have a clear order: c, a, kept, b.
	auto add = [&](const char* key) -> Thing& {
		Thing& thing = cache.findOrAdd(key);
		cache.m_nowBytes += thing.m_memBytes = 6 << 20;
		cache.increaseMarkData(thing);
		Clock::advance(1);
		return thing;
	};
	Thing &c = add("c"), &a = add("a"), &kept = add("kept"), &b = add("b");
	kept.m_retainPages.insert("page");
	// Four items make 24 MiB. The oldest go first, but with c and a gone 12 MiB are still too
	// much, so b follows; kept is passed over for its page.
	cache.checkDoQuickGc();
	EXPECT_FALSE(c.held || a.held || b.held) << "one that is retained can fill the budget alone";
	EXPECT_TRUE(kept.held);

	// Just one second has passed since the last quick collection.
	Thing& d = add("d");
	cache.checkDoQuickGc();
	EXPECT_TRUE(d.held) << "not again within ten seconds";
	cache.m_nowBytes = cache.m_gcBytes;
	// Now eleven seconds after that collection, so the interval no longer protects d and the
	// budget alone decides.
	Clock::advance(10);
	cache.checkDoQuickGc();
	EXPECT_TRUE(d.held) << "exactly the budget is fine";
	// Asks neither for the interval nor for the budget.
	cache.fullGc();
	EXPECT_FALSE(d.held);
}

// Content of its own, in a folder that lasts as long as the test.
struct Content : testing::Test {
	// Read before the constructor body sets another folder, so that the destructor can restore it.
	std::string before = Assets::contentFolder();
	fs::path folder = fs::path(Paths::persistentData()) / "content";
	Stage stage;

	Content() {
		write("pages/store.xml", "<page/>");
		write("atlas/icons_00.sheet", "icon_600000\nicon_600001\n");
		write("atlas/icons_01.sheet", "other\n");
		// The global icons are spread over two atlases: 600000 and 600036 here, 600037 in the
		// next. 600002 is in neither.
		write("game_res/Sprites/icon_global/qz_icon_global_01.sheet", "icon_600000\nicon_600036\n");
		write("game_res/Sprites/icon_global/qz_icon_global_02.sheet", "icon_600037\n");
	}
	~Content() override {
		fs::remove_all(folder);
		Assets::setContentFolder(before);
	}
	// Creates the parent folders first, since an ofstream makes none.
	void write(const std::string& path, const std::string& text) {
		fs::path file = folder / "resources" / path;
		fs::create_directories(file.parent_path());
		std::ofstream(file) << text;
		Assets::setContentFolder(folder.string());  // looks again at what there is
	}
};

TEST_F(Content, IsReadOnceAndTemplatesAreForgottenAtASceneSwitch) {
	auto& resources = ResourceMgr::Instance();
	auto store = resources.Load<Template>("pages/store");
	ASSERT_TRUE(store);
	EXPECT_EQ(resources.Load<Template>("pages/store"), store);
	EXPECT_FALSE(resources.Load<Sprite>("pages/store")) << "known as something else";
	resources.Unload();
	EXPECT_NE(resources.Load<Template>("pages/store"), store);

	EXPECT_FALSE(resources.Load<Template>("pages/later"));
	write("pages/later.xml", "<page/>");
	EXPECT_TRUE(resources.Load<Template>("pages/later")) << "a missing one is tried again";
}

TEST_F(Content, PagesRetainTexturesAndIcons) {
	TexCache& cache = TexCache::create();
	EXPECT_TRUE(cache.markPageUsePrefab("a", "pages/store"));
	EXPECT_TRUE(cache.markPageUsePrefab("b", "pages/store"));
	EXPECT_THROW(cache.markPageUsePrefab("a", "pages/store"), std::invalid_argument);
	EXPECT_FALSE(cache.markPageUsePrefab("a", "pages/none"));
	// Page b still uses the prefab, so the full collection must leave it. Once b lets go too, the
	// object is dropped, though its entry can still be found.
	cache.unmarkPageUse("a", "pages/store");
	cache.fullGc();
	EXPECT_TRUE(cache.core().find("pages/store")->m_retainObject);
	cache.unmarkPageUse("b", "pages/store");
	cache.fullGc();
	EXPECT_FALSE(cache.core().find("pages/store")->m_retainObject);

	// Icons may be asked for only between begin and end of use by that page, and neither may be
	// called twice in a row.
	EXPECT_THROW(cache.getIconSprite("a", 600001), std::invalid_argument);
	cache.pageBeginUseIconGlobal("a");
	EXPECT_THROW(cache.pageBeginUseIconGlobal("a"), std::invalid_argument);
	EXPECT_THROW(cache.getIconSprite("a", 599999), std::invalid_argument);
	struct Case {
		int gsid;
		const char* sprite;
	};
	// 600002 lies in the allowed range but has no picture, so icon_600000 takes its place; 599999
	// above is below the range and throws.
	for (auto [gsid, sprite] : {Case {600036, "icon_600036"}, {600037, "icon_600037"}, {600002, "icon_600000"}}) {
		auto icon = cache.getIconSprite("a", gsid);
		ASSERT_TRUE(icon) << gsid;
		EXPECT_EQ(icon->name, sprite);
	}
	cache.pageEndUseIconGlobal("a");
	EXPECT_THROW(cache.pageEndUseIconGlobal("a"), std::invalid_argument);
	EXPECT_EQ(cache.core().findNoPageRetainItems().size(), 2u) << "both atlases may go";

	// Loads icons_00 and icons_01 for the page. While it retains them the number of free items
	// stays at 2; after the unmark it is 4.
	cache.markPageUseMultiPack("a", "atlas/icons_", 0);
	EXPECT_EQ(cache.core().findNoPageRetainItems().size(), 2u);
	cache.unmarkPageUseMultiPack("a", "atlas/icons_", 0);
	EXPECT_EQ(cache.core().findNoPageRetainItems().size(), 4u);
	EXPECT_THROW(cache.markPageUseMultiPack("a", "atlas", 0), std::invalid_argument);
}

TEST_F(Content, LoadsLaterForThoseWhoAreStillThere) {
	struct Asker : Trackable {
		std::string got;
		void take(TexCache&, const std::string& path, const AssetPtr<Asset>& asset) {
			got += path + (asset ? "+ " : "- ");
		}
	} asker;
	TexCache& cache = TexCache::create();
	cache.loadResAsync("pages/store", {&asker, &Asker::take});
	cache.loadResAsync("pages/none", {&asker, &Asker::take});
	{
		// Destroyed at the end of the block with its request still waiting. Its callback must then
		// be skipped, as it would run on a dead object.
		Asker gone;
		cache.loadResAsync("pages/store", {&gone, &Asker::take});
	}
	EXPECT_EQ(asker.got, "");
	stage.frames(5);
	// Answers come in the order of the requests, and a path without content is answered too, with
	// a null asset.
	EXPECT_EQ(asker.got, "pages/store+ pages/none- ");
	EXPECT_FALSE(cache.isEnabled());
}

TEST(ABManager, OpensABundleWithWhatItNeedsAndRemembersMissingOnes) {
	Stage stage;
	fs::path updated = BundleFiles::folder(), shipped = Paths::shippedBundles();
	for (auto name : {"StreamingAssets", "audio-function"})
		fs::copy_file(shipped / name, updated / name, fs::copy_options::overwrite_existing);
	ABManager::LoadMainAsset();
	auto audio = ABManager::LoadAB("audio-function");
	ASSERT_TRUE(audio);
	EXPECT_EQ(ABManager::LoadAB("audio-function"), audio);
	ABManager::UnloadABFalse("audio-function");
	EXPECT_NE(ABManager::LoadAB("audio-function"), audio);

	EXPECT_FALSE(ABManager::LoadAB("rewards"));
	// Any readable bundle will do as content. It can be opened only after UnloadABFalse() has
	// dropped the remembered failure.
	fs::copy_file(shipped / "StreamingAssets", updated / "rewards");
	EXPECT_FALSE(ABManager::LoadResSingle<Sprite>("rewards", "coin"));
	ABManager::UnloadABFalse("rewards");
	EXPECT_TRUE(ABManager::LoadAB("rewards"));
	EXPECT_FALSE(ABManager::LoadAB("../rewards"));
	// This folder isn't the test's own: a leftover "rewards" would break the first expectation
	// about it in the next run.
	for (auto name : {"StreamingAssets", "audio-function", "rewards"}) fs::remove(updated / name);
}

}  // namespace
