/*
 * Loads the shipped tables once and checks that what one row refers to exists: items, pictures,
 * templates, texts and rows that code asks for by number. eachText() walks through the tables by
 * the field descriptions of their rows, so a new table in collections.inc is covered without a
 * change here. The tests only read the tables, which is why they can share one load. A failure
 * names the place, such as table, row and field, so that the content can be corrected.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "engine/canvas/sprite_table.h"
#include "engine/platform/paths.h"
#include "framework/resources/ab_manager.h"
#include "tables/global_configure_table.h"

// The tables that ship with the game fit each other and the code.
namespace {

using Tables = GlobalConfigureTable;

class ShippedTables : public testing::Test {
protected:
	// InitTable() reads from the bundle registered as "data", so that has to be there first.
	static void SetUpTestSuite() {
		ABManager::NameToAB["data"] = Assets::openBundle(Paths::shippedBundles() + "/data");
		Tables::InitTable();
	}
	static void TearDownTestSuite() { ABManager::NameToAB.clear(); }
};

// Rewards and item references: category, id and mostly a count joined by ":", in lists.
void expectItems(const std::string& list, const std::string& where) {
	std::istringstream entries(std::regex_replace(list, std::regex(";"), ","));
	for (std::string entry; std::getline(entries, entry, ',');) {
		int type = 0, id = 0, count = 0, end = 0;
		// Takes entries of exactly three numbers and passes over the rest. "1:7:20" sets end to 6,
		// where the string ends, and is looked up as item 7 of category 1. "1:7" yields two
		// numbers, and "1:7:20x" has something left at position 6, so both are skipped.
		if (std::sscanf(entry.c_str(), "%d:%d:%d%n", &type, &id, &count, &end) != 3 || entry[size_t(end)]) continue;
		EXPECT_TRUE(Tables::GetGlobalById(type, id)) << where << ": " << entry;
	}
}

// Calls check(text, where) for every text of every table whose field has such a name.
template <class Rows, class Check>
void eachText(const Rows& rows, const char* table, const std::regex& names, Check check) {
	for (auto& row : rows)
		for (auto& field : std::decay_t<decltype(row)>::recordType().fields) {
			// The whole name has to match: "icon" alone doesn't cover a field called buff_icon.
			if (field.kind != FieldKind::Text || !std::regex_match(std::string(field.name), names)) continue;
			// The description holds the field's offset in bytes from the start of the row. The
			// cast is valid only because the kind was checked to be Text just before.
			auto* text = reinterpret_cast<const std::string*>(reinterpret_cast<const char*>(&row) + field.offset);
			// An empty text and "0" both mean that the row refers to nothing.
			if (!text->empty() && *text != "0") check(*text, fmt::format("{} {} {}", table, row.id, field.name));
		}
}

template <class Check>
void eachText(const char* names, Check check) {
	std::regex pattern(names);
// The list of tables is included with both macros set to this call, so dictionaries and lists are
// treated alike.
#define DICTIONARY(name, asset, ...) eachText(Tables::name, asset, pattern, check);
#define LIST DICTIONARY
#include "tables/collections.inc"
#undef DICTIONARY
#undef LIST
}

TEST_F(ShippedTables, EveryRewardIsAnItem) {
	// The second pattern is "day" and one more character, as in day1.
	eachText(".*reward.*|day.", expectItems);
}

TEST_F(ShippedTables, EveryPictureIsDrawn) {
	eachText("icon|image|portrayal|bg|background|cornerIcon|corner|signName|buff_icon|button",
	         [](auto& name, auto where) { EXPECT_TRUE(SpriteTable::has(name)) << where << ": " << name; });
}

TEST_F(ShippedTables, EveryItemHasANameAndAStory) {
	for (int category = 1; category <= 8; ++category) {
		// The position gives the category, counted from 1: category 4 is the entry at index 3,
		// collects. The order has to be that of GetGlobalById.
		auto& items = *std::array {&Tables::globals,   &Tables::globalmaterials, &Tables::enchanters,
		                           &Tables::collects,  &Tables::portraits,       &Tables::PhotoFrames,
		                           &Tables::Jurisdics, &Tables::BattlefieldList}[size_t(category - 1)];
		EXPECT_FALSE(items.empty());
		for (auto& item : items) {
			EXPECT_FALSE(item.name.empty() || item.introduce.empty()) << category << ":" << item.id;
		}
	}
}

TEST_F(ShippedTables, EveryAvatarFrameHasAPlaceForTheAvatar) {
	// The suite opens just the data bundle, so the frames are opened here.
	auto frames = Assets::openBundle(Paths::shippedBundles() + "/frame");
	ASSERT_TRUE(frames);
	for (auto& frame : Tables::PhotoFrames) {
		auto model = frames->load<Template>(frame.icon);
		ASSERT_TRUE(model) << frame.icon;
		EXPECT_TRUE(model->root->find("icon")) << frame.icon;
	}
}

TEST_F(ShippedTables, HeroesShardsSkinsAndPetsKnowEachOther) {
	// Heroes with an id below 1000 need a row of the same id in collectDic.
	for (auto& hero : Tables::EnchanterDic)
		EXPECT_TRUE(hero.id >= 1000 || Tables::collectDic.find(hero.id)) << "no base look for " << hero.name;
	for (auto& item : Tables::collects) {
		// The condition concerns rows of one type; for others the first half is already true.
		EXPECT_TRUE(item.type != 44 || Tables::EnchanterDic.find(item.rel)) << item.name;
		EXPECT_TRUE(item.type != 27 || Tables::GetPetInfo(item.id)) << item.name;
	}
	// Type 1 refers to category 3 and the others to category 4, except for type 2, which isn't
	// checked. A shard of type 1 with rel 12 needs item 12 of category 3.
	for (auto& shard : Tables::globalmaterials)
		EXPECT_TRUE(shard.type == 2 || Tables::GetGlobalById(shard.type == 1 ? 3 : 4, shard.rel)) << shard.id;
	// Days are counted from 0, so a week ends with 6.
	for (int day = 0; day < 7; ++day) EXPECT_TRUE(Tables::EnchanterDic.find(Tables::TrailDic.find(day)->hero));
}

TEST_F(ShippedTables, HaveTheRowsThatCodeAsksForByNumber) {
	for (int id : {22, 26, 43, 60}) EXPECT_TRUE(Tables::NumDic.contains(id)) << "val_num " << id;
	for (int id : {3, 4, 13, 33, 34}) EXPECT_TRUE(Tables::GetOpenById(id)) << "val_open " << id;
	for (int id : {200, 1000, 1008, 1012, 2035, 2042, 2072, 2077, 2091, 2092})
		EXPECT_TRUE(Tables::GetCodeById(id)) << "val_code " << id;
	std::set<int> codes;
	// Goes through the rows themselves, since a lookup by id would give one of two equal ones and
	// hide the other.
	for (auto& code : Tables::codes) EXPECT_TRUE(codes.insert(code.id).second) << "two texts for code " << code.id;
	for (int id = 1; id <= 5; ++id) EXPECT_TRUE(Tables::LivenessDayDic.contains(id));
	EXPECT_TRUE(Tables::AdsDic.find(std::stoi(Tables::StrDic.find(24)->num)));
	EXPECT_GE(Tables::valGameTypes.size(), 33u);
	// Place and id go together: the first row has id 1, the one at index 32 has id 33.
	for (int i = 0; i < 33; ++i) EXPECT_EQ(Tables::valGameTypes[size_t(i)].id, i + 1);

	// Levels and ranks are counted up from 1, and each takes more than the one before.
	for (int i = 1; i <= int(Tables::vallevs.size()); ++i)
		EXPECT_TRUE(i == 1 || Tables::GetLevById(i)->exp > Tables::GetLevById(i - 1)->exp) << "level " << i;
	for (int i = 1; i <= int(Tables::rankingDic.size()); ++i)
		EXPECT_TRUE(i == 1 || Tables::rankingDic.find(i)->score > Tables::rankingDic.find(i - 1)->score)
		    << "rank " << i;
	for (auto& map : Tables::mapEntities) EXPECT_FALSE(Tables::MapBuildData(map.name).empty()) << map.name;
}

TEST_F(ShippedTables, EveryTextOfATemplateIsInTheLanguageTable) {
	// The space in front keeps out attributes whose names merely end in key. Keys with braces are
	// left out, since they are no finished keys. What stands between the quotes is the first
	// group.
	std::regex key("\\skey=\"([^\"{}]+)\"");
	for (auto& file : std::filesystem::recursive_directory_iterator(Assets::contentFolder() + "/resources")) {
		if (file.path().extension() != ".xml") continue;
		std::stringstream text;
		text << std::ifstream(file.path()).rdbuf();
		// The iterators below point into this string, so it needs a name and has to outlive the
		// loop.
		std::string xml = text.str();
		for (std::sregex_iterator it(xml.begin(), xml.end(), key), end; it != end; ++it)
			EXPECT_NE(Tables::GetLanguageValue((*it)[1].str()), "") << file.path().filename() << " " << (*it)[1];
	}
}

}  // namespace
