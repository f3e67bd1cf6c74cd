#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/json.h"
#include "tables/rows/common_rows.h"
#include "tables/rows/events_rows.h"
#include "tables/rows/heroes_rows.h"
#include "tables/rows/map_rows.h"
#include "tables/rows/match_rows.h"
#include "tables/rows/quests_rows.h"
#include "tables/rows/shop_rows.h"
#include "tables/rows/tutorial_rows.h"
#include "tables/table.h"

// Keys that aren't a field of their own.
inline int64_t guideAndStep(const ValGuide& row) {
	return int64_t(row.guide) << 32 | uint32_t(row.step);
}
int secondNumber(const std::string& sid);  // of numbers joined by ":"; one that no row looks for when there is none
template <class Row>
int secondOfSid(const Row& row) {
	return secondNumber(row.sid);
}

// The categories of items, as servers and tables number them ("surface").
struct ItemKind {
	enum { Items = 1, Materials, Heroes, Collection, Portraits, Frames, Rights, Battlefields };
};

// The game's design data: every configuration table, read once from the bundle "data" after the update and only
// looked at from then on. collections.inc lists the collections; each is a static field here, such as NumDic or
// valStores. A look-up that finds nothing answers none (texts: empty, numbers: 0), also before the load.
struct GlobalConfigureTable {
	// Reads all tables. When one is missing or broken this throws a DataCorruptException that names it; what was
	// read before it stays.
	static void InitTable();
	static void InitTexts();       // only what the player sees before the update is through: texts, tips, backgrounds
	static void InitDic();         // its first half, the dictionaries
	static void InitStaticData();  // its second half, the lists and what is derived from them

	// One asset of the bundle "data", read anew each time. Throws like InitTable.
	template <class T>
	static std::vector<T> LoadResource(std::string_view fileName,
	                                   [[maybe_unused]] std::string_view parentName = "data/") {
		std::vector<T> rows;
		readAsset(fileName, &rows, *record_detail::listOf<std::vector<T>>());
		return rows;
	}
	// The buildings of an arena.
	static std::vector<BuildMapEntity> MapBuildData(const std::string& name);

	static const std::string& GetLanguageValue(std::string_view key);
	static const std::string& GetLink(std::string_view key);

	// An item by its ItemKind and id.
	static const DateVal* GetGlobalById(int type, int id);
	static const ValCode* GetCodeById(int id);
	static const ValNum* GetNum(std::string_view key);
	static const ValLev* GetLevById(int id);
	static const ValOpen* GetOpenById(int gametypeId);
	static const ValOpen* GetOpenBybuttonId(int buttonId);
	static const ValRewardInfo* GetRewardInfo(int id);
	static const ValAchieve* GetAchieveInfo(int id);
	static const ValProfiteer* GetProfiteerInfo(int id);
	static const ValPet* GetPetInfo(int id);              // by the pet's item id
	static const ValAttackSound* GetAttackSound(int id);  // by the weapon skin's item id
	static int GetLevel(int score);                       // that a mage has reached in a fight

	static int GetGuideStep(int guide);  // how many steps the guide has
	static const ValGuide* GetGuide(int guide, int step);
	static const ValGuide* GetGuideById(int id);
	static const ValGuide_dialogue* GetGuide_dialogue(int id);
	static const ValGuideIntroduce* GetGuideIntroduce(int id);

#define DICTIONARY(name, asset, Row, ...) static Dictionary<Row __VA_OPT__(, ) __VA_ARGS__> name;
#define LIST(name, asset, Row, ...) static List<Row __VA_OPT__(, ) __VA_ARGS__> name;
#include "tables/collections.inc"
#undef DICTIONARY
#undef LIST

private:
	static void loadDictionaries();
	static void loadLists();
	static void readAsset(std::string_view name, void* rows, const ListType& type);
};

// What to tell the player about a server's answer code, also about one that no table knows.
std::string codeText(int code);
