/*
 * Writes small JSON tables into the data folder and checks how the page cache loads, shares and
 * drops them, and how number pairs are parsed from text. A page has to mark a file before it may
 * read it in page scope, while a read out of page scope needs no mark. Collection spares what is
 * marked, and the byte count shows what is loaded. The fixture registers the tables before a test
 * reads them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "framework/framework.h"
#include "tables/rows/quests_rows.h"
#include "tables/tables.h"
#include "tables/val_global.h"

namespace {

struct TableFiles : testing::Test {
	App app;
	std::string folder;

	TableFiles() {
		Clock::useManual(1'700'000'000'000);
		registerTables();
		SavedContext::setup("drelk");
		folder = SavedContext::getExternalPath("data/");
		std::filesystem::create_directories(folder);
		// Id 7 stands here twice: a lookup gives the first row, "star", while the list keeps all
		// 3.
		write("val_global.json", R"([{"id":7,"sid":3,"icon":"star"},{"id":7,"icon":"later"},{"id":8,"icon":"moon"}])");
		write("val_lev.json", R"([{"id":1,"exp":50}])");
	}
	~TableFiles() override {
		resetFramework();
		std::filesystem::remove_all(folder);
	}
	void write(const std::string& name, const char* text) const { std::ofstream(folder + name) << text; }
};

TEST_F(TableFiles, AreReadForThePagesThatMarkThem) {
	auto& cache = *UIPage::getValTableCache();
	val_global items;
	EXPECT_EQ(items.getIcon(7), "star");
	EXPECT_EQ(items.getIcon(9), "");

	// An unmarked read is the caller's mistake and throws another type than bad data does.
	EXPECT_THROW(cache.getValListInPageScopeOrThrow<ValGlobal>("p1", "val_global.json"), std::invalid_argument);
	cache.markPageUseOrThrow<ValGlobal>("p1", "val_global.json");
	EXPECT_EQ(cache.getValListInPageScopeOrThrow<ValGlobal>("p1", "val_global.json")->size(), 3u);
	EXPECT_EQ(cache.getValBySidInPageScopeOrThrow<ValGlobal>("p1", "val_global.json", 8).icon, "moon");
	EXPECT_THROW(cache.getValBySidInPageScopeOrThrow<ValGlobal>("p1", "val_global.json", 9), DataCorruptException);

	write("broken.json", "{}");
	for (auto file : {"broken.json", "none.json"})
		EXPECT_THROW(cache.markPageUseOrThrow<ValLev>("p1", file), DataCorruptException);
}

TEST_F(TableFiles, GoWhenNoPageNeedsThem) {
	auto& cache = *UIPage::getValTableCache();
	auto& loader = *SavedContext::s_valLoader;
	cache.markPageUseOrThrow<ValGlobal>("p1", "val_global.json");
	auto levels = cache.getValListOutPageScopeOrThrow<ValLev>("val_lev.json");
	auto both = cache.core().m_nowBytes;
	// With a limit of one byte, what is loaded is already too much for quickGc.
	cache.core().m_gcBytes = 1;
	cache.quickGc();
	EXPECT_TRUE(loader.isLoaded("val_global.json"));
	EXPECT_FALSE(loader.isLoaded("val_lev.json"));
	EXPECT_EQ(levels->find(1)->exp, 50) << "whoever still holds it may go on";

	// 60 is as long as 50, so the byte count must come back to the same sum.
	write("val_lev.json", R"([{"id":1,"exp":60}])");
	EXPECT_EQ(cache.getValListOutPageScopeOrThrow<ValLev>("val_lev.json")->find(1)->exp, 60);
	EXPECT_EQ(cache.core().m_nowBytes, both);
	cache.unmarkPageUse("p1", "val_global.json");
	cache.fullGc();
	EXPECT_EQ(cache.core().m_nowBytes, 0);
}

TEST(ValUtils, ReadsPairsOfNumbers) {
	std::set<int> known {12};
	// Without a set of known numbers, repeats aren't looked for.
	EXPECT_EQ(ValUtils::parsePair(nullptr, "12:34"), std::pair(12, 34));
	struct Case {
		const char *text, *complaint;
	};
	for (auto [text, complaint] :
	     {Case {"12:3:4", "12:3:4 can't parse int"}, {"1234", "1234 contains no pair"}, {"12:5", "sid repeated: 12"}})
		EXPECT_THAT(([&, text = text] { ValUtils::parsePair(&known, text); }),
		            testing::ThrowsMessage<DataCorruptException>(complaint));
}

}  // namespace
