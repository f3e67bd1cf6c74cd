/*
 * Checks how tables are read from JSON and how rows are looked up, with small texts in place of
 * the shipped bundle. SetUp() empties the tables and registers a MemoryBundle that holds an empty
 * list for each of them. A test overwrites the assets it is about and then calls complaint(),
 * which runs the load and returns the error text. Lookups see new texts only after that load, as
 * the tables are static and keep their rows until then.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/graphic.h"
#include "framework/state/data_errors.h"
#include "tables/global_configure_table.h"
#include "tables/match_numbers.h"
#include "tables/val_utils.h"
#include "tests/tables/memory_bundle.h"

namespace {

using Tables = GlobalConfigureTable;

// Without these rows the load fails. They serve as test data, too: id 5 comes twice, and the third
// row has no id at all.
const char* const neededNumbers = R"(
	{"id":5,"key":"fenShu_SJ1","num":10}, {"id":5,"key":"fenShu_SJ2","num":30}, {"key":"fenShu_SJ3","num":80},
	{"id":7,"key":"xiaoHao_SX","num":31}, {"id":8,"key":"pengQi_xiaoHao","num":44}, {"id":9,"key":"ciXi","num":201},
	{"id":10,"key":"lingDi","num":29}, {"id":11,"key":"lianJi","num":4000})";

// Every table is there and empty; a test fills the ones it is about.
class Registry : public testing::Test {
protected:
	void SetUp() override {
// Each entry of collections.inc turns into these two statements. The tables are static, so rows
// from the test before have to be cleared here.
#define DICTIONARY(name, asset, Row, ...) \
	Tables::name.assign({});              \
	data->set(asset, "[]");
#define LIST DICTIONARY
#include "tables/collections.inc"
#undef DICTIONARY
#undef LIST
		// Has to come after the loop over the tables, which gave val_num an empty list as well.
		data->set("val_num", fmt::format("[{}]", neededNumbers));
		ABManager::NameToAB["data"] = data;
	}
	void TearDown() override {
		ABManager::NameToAB.clear();
	}

	// What the load complains about; empty when it doesn't.
	std::string complaint() {
		// Other exceptions aren't caught and make the test fail.
		try {
			Tables::InitTable();
			return "";
		} catch (const DataCorruptException& e) {
			return e.what();
		}
	}

	std::shared_ptr<MemoryBundle> data = std::make_shared<MemoryBundle>();
};

TEST_F(Registry, KeepsTheFirstRowOfAKeyInDictionariesAndAllRowsInLists) {
	// The second row repeats the id of the first, the third repeats its key. By id the rows x and
	// z remain, by key x and y.
	data->set("val_str", R"([{"id":1,"key":"a","num":"x"},{"id":1,"key":"b","num":"y"},{"id":2,"key":"a","num":"z"}])");
	data->set("val_store_currency", R"([{"id":1,"classify":2,"currency":"1;2"},{"id":2,"classify":2,"currency":"3"}])");
	data->set("val_loading", R"([{"id":9,"text":"c"},{"id":3,"text":"a"},{"id":9,"text":"no"},{"id":4,"text":"b"}])");
	ASSERT_EQ(complaint(), "");

	EXPECT_EQ(Tables::StrDic.size(), 2u);
	EXPECT_EQ(Tables::StrDic.find(1)->num, "x");
	EXPECT_EQ(Tables::StrDic2.find("b")->num, "y");
	// This dictionary goes by classify, not by id: both rows have 2, and the first one wins.
	EXPECT_EQ(Tables::StoreCurrencyDic.find(2)->currency, "1;2");
	EXPECT_EQ(Tables::NumDic.find(5)->key, "fenShu_SJ1");
	EXPECT_EQ(Tables::nums.size(), 8u);
	EXPECT_EQ(Tables::GetNum("fenShu_SJ2")->num, 30);

	// The order is that of the file, not of the ids 9, 3 and 4.
	std::string inOrder;
	for (auto& row : Tables::loadingDic) inOrder += row.text;
	EXPECT_EQ(inOrder, "cab");
	// The list keeps the second row with id 9, which the dictionary leaves out.
	EXPECT_EQ(Tables::valloading[2].text, "no");
	EXPECT_EQ(ValUtils::GetValById(Tables::valloading, 9)->text, "c");
}

TEST_F(Registry, ReadsRowsWithMissingUnknownAndWrongValues) {
	// A field that is missing, unknown or of the wrong kind doesn't stop the load. The field keeps
	// its empty value and the rest of the row is read.
	data->set("val_lev", R"([ {"exp":5, "unknown":{"a":[1,{"b":2}]}, "reward":7, "hint":null},
							  {"id":"2", "exp":1.5, "box":1e2, "hint":"fish & \"chips\" \u00e9"},
							  {"hint":"x", "id":3, "box":3000000000, "exp":-4} ])");
	data->set("val_coordinate", R"([{"id":1,"x":12,"y":3.5}])");
	ASSERT_EQ(complaint(), "");

	ASSERT_EQ(Tables::vallevs.size(), 3u);
	auto& rows = Tables::vallevs;
	// The row has no id, so it is found under 0.
	EXPECT_EQ(Tables::GetLevById(0), &rows[0]);
	EXPECT_EQ(rows[0].exp, 5);
	EXPECT_EQ(rows[0].reward + rows[0].hint, "");
	// A number in quotes, a fraction and an exponent are all read as 0, even 1e2, which would be a
	// whole number.
	EXPECT_EQ(rows[1].id + rows[1].exp + rows[1].box, 0);
	EXPECT_EQ(rows[1].hint, "fish & \"chips\" é");
	EXPECT_EQ(rows[2].exp, -4);
	// 3,000,000,000 is more than the 2,147,483,647 that an int can hold.
	EXPECT_EQ(rows[2].box, 0);

	auto places = Tables::LoadResource<ValCoordinate>("val_coordinate", "data/");
	EXPECT_EQ(places.at(0).x, 12);
	EXPECT_EQ(places.at(0).y, 0);
}

TEST_F(Registry, DerivesTheMatchNumbersAndBuffTypes) {
	data->set("val_buff", R"([{"id":4,"type":13},{"id":4,"type":1}])");
	// The 99 is replaced by the type of the buff that buffid names. Two rows have id 4, and the
	// first gives 13.
	data->set("val_buff_up", R"([{"id":1,"buffid":4,"buffType":99}])");
	ASSERT_EQ(complaint(), "");
	EXPECT_EQ(Tables::buffUps[0].buffType, 13);
	// This number comes from the row without an id, so it is found by its key.
	EXPECT_EQ(MatchNumbers::Integral[2], 80);
	EXPECT_EQ(MatchNumbers::spCost, 31);
	EXPECT_EQ(MatchNumbers::comboTime, 4000);
}

TEST_F(Registry, SaysWhichTableIsMissingOrBroken) {
	data->set("val_talent", R"([{"id":1}])");
	data->set("val_pattern", R"([{"id":1}])");
	data->set("val_gametype", R"([{"id":1}])");
	data->texts.erase("val_ads");
	EXPECT_THAT(complaint(), testing::HasSubstr("val_ads"));
	// The load stops at the missing table. Those read before it keep their rows, and those after
	// it stay empty although their assets are fine.
	EXPECT_EQ(Tables::talentDic.size(), 1u);
	EXPECT_TRUE(Tables::PatternDic.empty());
	EXPECT_TRUE(Tables::valGameTypes.empty());

	struct Case {
		const char *asset, *text;
	};
	// Cut off text, no text, an object instead of a list, a row without its key, missing numbers,
	// and a reference to a buff that doesn't exist.
	for (auto [asset, text] : {Case {"val_ads", "[{\"id\":1},"},
	                           {"val_ads", ""},
	                           {"val_ads", "{}"},
	                           {"val_language", "[{\"language\":\"no key\"}]"},
	                           {"val_num", "[]"},
	                           {"val_buff_up", "[{\"buffid\":3}]"}}) {
		// Puts back a complete set of tables, so that each case has one fault only.
		SetUp();
		data->set(asset, text);
		// Compares eight characters, so for val_buff_up a message that names val_buff is accepted
		// as well.
		EXPECT_THAT(complaint(), testing::HasSubstr(std::string(asset).substr(0, 8))) << text;
	}
	// A bundle that is registered but null has to end in a complaint, too.
	ABManager::NameToAB["data"] = nullptr;
	EXPECT_NE(complaint(), "");
}

TEST_F(Registry, LooksRowsUp) {
	// Nothing has been loaded yet: lookups in empty tables give null, 0 or an empty text.
	EXPECT_EQ(Tables::GetGlobalById(1, 1), nullptr);
	EXPECT_EQ(Tables::GetLevel(50), 0);
	EXPECT_EQ(Tables::GetLanguageValue("a"), "");

	// In the order of the categories that GetGlobalById takes, from 1 to 8.
	const char* const items[] = {"val_global",   "val_global_material", "val_enchanter",    "val_collect",
	                             "val_portrait", "val_photoframe",      "val_jurisdiction", "val_battlefield"};
	// Each table gets the number of its category as the name of item 7, so a lookup in the wrong
	// table shows. The second row with id 7 must not be found.
	for (int i = 0; i < 8; ++i)
		data->set(items[i], fmt::format(R"([{{"id":7,"name":"{}"}},{{"id":7,"name":"later"}}])", i + 1));
	data->set("val_guide", R"([{"id":1,"guide":3,"step":1},{"id":2,"guide":4,"step":2},{"id":3,"guide":3,"step":2}])");
	data->set("val_open", R"([{"id":1,"gametypeId":33,"buttonId":4,"num":8},{"id":2,"gametypeId":4,"buttonId":33}])");
	data->set("val_pet", R"([{"id":5,"sid":"5:27"},{"id":1},{"id":2,"sid":"4:x"},{"id":3,"sid":"27:5:1"}])");
	data->set("val_language", R"([{"key":"a","language":"A"},{"key":"a","language":"B"}])");
	data->set("val_link", R"([{"key":"help","link":"https://x"}])");
	ASSERT_EQ(complaint(), "");

	for (int i = 1; i <= 8; ++i) EXPECT_EQ(Tables::GetGlobalById(i, 7)->name, std::to_string(i));
	EXPECT_EQ(Tables::GetGlobalById(0, 7), nullptr);
	EXPECT_EQ(Tables::GetGlobalById(9, 7), nullptr);
	EXPECT_EQ(Tables::GetGuideStep(3), 2);
	EXPECT_EQ(Tables::GetGuideStep(5), 0);
	EXPECT_EQ(Tables::GetGuide(3, 2)->id, 3);
	// Guide 4 exists, but its one row is for step 2.
	EXPECT_EQ(Tables::GetGuide(4, 1), nullptr);
	// Searches by gametypeId, not by the row's id. The next lookup goes by buttonId, and the
	// number 33 stands in a different row for each.
	EXPECT_EQ(Tables::GetOpenById(33)->num, 8);
	EXPECT_EQ(Tables::GetOpenBybuttonId(33)->id, 2);
	// Looks for 27 and then the id in sid, so "27:5:1" fits, while "5:27", a missing sid and "4:x"
	// are passed over.
	EXPECT_EQ(Tables::GetPetInfo(5)->id, 3);
	EXPECT_EQ(Tables::GetPetInfo(0), nullptr);
	EXPECT_EQ(Tables::GetLanguageValue("a"), "A");
	EXPECT_EQ(Tables::GetLanguageValue("A"), "");
	EXPECT_EQ(languageText("a"), "A");
	EXPECT_EQ(Tables::GetLink("help"), "https://x");
}

TEST_F(Registry, FindsTheLevelOfAScore) {
	struct Case {
		const char* levels;
		int score, level;
	};
	// A level begins exactly at its res: 99 is still level 1, and 100 is level 2. Scores below the
	// first row get the first level, those beyond the last row the last.
	const char* three = R"([{"res":0,"level":1},{"res":100,"level":2},{"res":300,"level":3}])";
	// The search ends at the first res above the score. For 150 that is 300 in the second row, so
	// the 100 behind it isn't reached and the level is 1.
	const char* unsorted = R"([{"res":0,"level":1},{"res":300,"level":2},{"res":100,"level":3}])";
	for (auto [levels, score, level] : {Case {three, 0, 1},
	                                    {three, 99, 1},
	                                    {three, 100, 2},
	                                    {three, 299, 2},
	                                    {three, 300, 3},
	                                    {three, 9999, 3},
	                                    {three, -5, 1},
	                                    {unsorted, 150, 1},
	                                    {R"([{"res":0,"level":1}])", 50, 1}}) {
		data->set("val_role_battle", levels);
		ASSERT_EQ(complaint(), "");
		EXPECT_EQ(Tables::GetLevel(score), level) << levels << " " << score;
	}
}

TEST_F(Registry, HasATextForEveryCode) {
	// Even without tables the text contains the number, so that an unknown code can be told.
	EXPECT_THAT(codeText(2099), testing::HasSubstr("2099"));
	data->set("val_code", R"([{"id":1008,"text":"Closed."},{"id":1009}])");
	data->set("val_language", R"([{"key":"code_unknown","language":"Oh dear."}])");
	ASSERT_EQ(complaint(), "");
	EXPECT_EQ(codeText(1008), "Closed.");
	// The row exists but has no text, so the general one is used with the code behind it.
	EXPECT_EQ(codeText(1009), "Oh dear. (1009)");
}

}  // namespace
