/*
 * Feeds packages written as hex to decodeMatch and compares what reaches the queues of
 * MapDataContent with expected text. queued turns all waiting records into lines and empties the
 * queues, so each check starts from nothing. The queues, players and tables are static, which is
 * why the fixture resets the match before and after each test. The last test goes another way in,
 * through the start message and InitData.
 */
#include <fmt/core.h>
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/core/json.h"
#include "framework/state/saved_data.h"
#include "match_state/map_data_content.h"
#include "net/match_decoder.h"
#include "tables/global_configure_table.h"

namespace {

using Json = nlohmann::ordered_json;
using Match = MapDataContent;

// Reads two digits per byte and skips spaces, which may stand anywhere: "01 F4" gives the bytes 1
// and 244. Letters must be capitals, and an odd digit at the end is dropped.
std::string bytes(std::string_view hex) {
	std::string out;
	int digits = 0, value = 0;
	for (char c : hex) {
		if (c == ' ') continue;
		value = value * 16 + (c <= '9' ? c - '0' : c - 'A' + 10);
		if (++digits % 2) continue;
		out += char(value);
		value = 0;
	}
	return out;
}

// The time of arrival matters to the records that tell the server's clock; the other tests leave
// it at 0.
void decode(std::string_view hex, Milliseconds arrived = 0) {
	std::string body = bytes(hex);
	decodeMatch({PackageType::PKG_GAME, body}, arrived);
}

// For the queues that hold plain text, such as crystalList. Being no template, it is preferred to
// the one below for strings.
std::string shown(const std::string& text) {
	return text;
}
// A record as JSON, without what is 0.
template <class Record>
std::string shown(const Record& record) {
	// The ordered kind of JSON keeps the fields in the order in which they were written, so the
	// expected text can be compared as it stands.
	Json all = Json::parse(writeJson(record)), some;
	for (auto& [key, value] : all.items())
		if (value != 0) some[key] = value;
	return some.dump();
}

template <class Queue>
void take(std::string& out, const char* name, Queue& queue) {
	while (!queue.empty()) out += fmt::format("{} {}\n", name, shown(queue.take()));
}

// Everything that waits in the queues, which are empty afterwards.
std::string queued() {
	// Lines are grouped by kind in the fixed order below, not by arrival. A test that mixes kinds
	// has to expect them in this order.
	std::string out;
	// Sorted by role, so the text doesn't depend on the order in which moveList keeps them. The
	// pointers lead to the real queues, so taking from them empties those.
	std::map<int, RecordQueue<MoveData>*> moves;
	std::map<int, RecordQueue<MountAi>*> bots;
	for (auto& [role, queue] : Match::moveList) moves[role] = &queue;
	for (auto& [role, queue] : Match::aiList) bots[role] = &queue;
	for (auto& [role, queue] : moves) take(out, "move", *queue);
	for (auto& [role, queue] : bots) take(out, "ai", *queue);
	take(out, "playerHurt", Match::playerHurtList);
	take(out, "bossHurt", Match::bossHurtList);
	take(out, "boxHurt", Match::boxHurtList);
	take(out, "bossSkill", Match::bossSkillList);
	take(out, "buffer", Match::bufferList);
	take(out, "attributes", Match::somethingDataList);
	take(out, "revive", Match::reviveList);
	take(out, "flash", Match::flashList);
	take(out, "invisible", Match::statusAttributeList);
	take(out, "notice", Match::battleDataList);
	take(out, "boss", Match::bossList);
	take(out, "invincible", Match::invincibleList);
	take(out, "passive", Match::passiveList);
	take(out, "boxNew", Match::newBoxRefreshList);
	take(out, "boxItem", Match::newBoxDownList);
	take(out, "crystal", Match::crystalList);
	take(out, "mine", Match::crystalMineList);
	return out;
}

// Players 1 to 3, the last a bot, and boss 9.
class MatchRecords : public testing::Test {
protected:
	MatchRecords() {
		SavedData::s_instance = std::make_unique<SavedData>();
		// Clears what an earlier test may have left in the static members.
		Match::InitGame();
		for (int id : {1, 2, 3}) Match::players.emplace_back(std::make_shared<PlayerData>())->id = id;
		// The index is 2, the id is 3.
		Match::players[2]->isAI = 1;
		// The decoder tells a hit on the boss from one on a player or a box by this id.
		Match::bossData.rId = 9;
		std::vector<MapEntity> maps(1);
		maps[0].name = "me002";
		// New boxes take the number before the colon as their buildId.
		maps[0].boxNum = "31:4";
		GlobalConfigureTable::mapEntities.assign(std::move(maps));
	}
	~MatchRecords() override {
		Match::InitGame();
		Match::isGame = false;
		SavedData::s_instance = nullptr;
	}
};

TEST_F(MatchRecords, ArriveInTheQueueOfTheirKind) {
	// A record is a two-byte id, a command byte and the fields of that command. Directions are a
	// sign byte and three bytes of thousandths: 00 0005DC is -1.5, 01 0000FA is 0.25. The place in
	// a move has four signed bytes of hundredths: 000004D2 is 12.34, FFFFFEC0 is -3.2. For command
	// 07 the second id chooses the queue: 2 is a player, 9 the boss, and 0123, which is 291, a
	// box.
	struct {
		std::string_view hex, expected;
	} cases[] = {
	    {"0007 01 00 0005DC 01 0000FA 000004D2 FFFFFEC0 0102",
	     R"(move {"rId":7,"dx":-1.5,"dy":0.25,"mx":12.34,"my":-3.2,"fId":258})"},
	    {"0002 02 01 000258 00 000320", R"(move {"rId":2,"dx":0.6,"dy":-0.8,"type":1,"state":2})"},
	    {"0008 02 01 000258 00 000320", ""},  // nobody's attack
	    {"0002 03 04 0003 00 0000C8 01 000064 0203 000000000101 05",
	     R"(move {"rId":2,"magicId":4,"otherId":3,"dx":-0.2,"dy":0.1,"kN":5,"overTime":257,"magicLv":5,"x":2,"y":1,"type":2,"state":2})"},
	    {"0009 03 04 0000 00 0000C8 01 000064 0000 000000000000 01",
	     R"(bossSkill {"rId":9,"magicId":4,"dx":-0.2,"dy":0.1,"magicLv":1,"x":2,"y":1,"type":2})"},
	    {"0002 04 00000064 FFFFFF9C 02", R"(flash {"rId":2,"dx":1,"dy":-1,"type":2})"},
	    {"0002 06 00000064 000000C8", R"(revive {"rId":2,"mx":100,"my":200})"},
	    {"0002 06 7FFFFFFF 80000000", R"(revive {"rId":2,"mx":1000000000,"my":-1000000000})"},
	    {"0001 07 0002 0064 03 01", R"(playerHurt {"rId":1,"otherId":2,"surHold":100,"titleId":3,"skillId":1})"},
	    {"0001 07 0009 0000 00 01", R"(bossHurt {"rId":1,"otherId":9,"skillId":1})"},
	    {"0001 07 0123 0000 00 01", R"(boxHurt {"rId":1,"otherId":291,"skillId":1})"},
	    {"0001 08 0002 05 0B 0064 000000000001 02",
	     R"(buffer {"rId":1,"magicId":5,"otherId":2,"surHold":100,"buffer":11,"overTime":1,"bufferLv":2})"},
	    {"0001 08 0002 05 0D 0064 000000000001 01 0001F4 00 0001F4 02",
	     R"(buffer {"rId":1,"magicId":5,"otherId":2,"surHold":100,"buffer":13,"overTime":1,"dx":0.5,"dy":-0.5,"bufferLv":2})"},
	    {"0001 09 03", R"(invisible {"rId":1,"invisible":3})"},
	    {"0001 0C 05 0064 01 0065 02 03 04",
	     R"(attributes {"rId":1,"speed":5,"hp":100,"isDeath":1,"maxHp":101,"spirit":2,"maxSpirit":3,"magicID":4})"},
	    {"0009 0E 00000064 000000C8 0200", R"(boss {"rId":9,"x":100,"y":200,"hp":512})"},
	    {"0003 0F 02 01 0001F4 00 0001F4 0001 05 06",
	     R"(ai {"rId":3,"magicId":5,"mx":0.5,"my":-0.5,"fId":1,"state":2,"magicLevel":6})"},
	    {"0003 0F 01 00000064 FFFFFF9C 0001 05 06",
	     R"(ai {"rId":3,"magicId":5,"mx":1,"my":-1,"fId":1,"state":1,"magicLevel":6})"},
	    {"0001 10 04 02 03 FFFFFFFFFFFF", R"(notice {"rId":1,"type":4,"taskLev":2,"taskNum":3})"},
	    {"0001 10 05 00000064 000000C8", R"(notice {"rId":1,"type":5,"mx":1,"my":2})"},
	    {"0001 10 06 0100 FFFFFFFFFFFF", R"(notice {"rId":1,"type":6,"skillScore":256})"},
	    {"0001 10 01 FFFFFFFFFFFFFFFF", R"(notice {"rId":1,"type":1})"},
	    {"0001 14 01", R"(invincible {"rId":1,"invincible":1})"},
	    {"0001 15 01 02 03 04",
	     R"(passive {"rId":1,"passiveSkill1":1,"passiveSkill2":2,"passiveSkill3":3,"passiveSkillOK":4})"},
	    {"0002 13 01 0001 0002 03 04 05 0006 0007 08",
	     R"(crystal {"rid":2,"surIntegral":1,"maxHold":2,"maxPhy":3,"speed":4,"rSeed":5,"numStart":6,"sNum":7,"putDown":8,"type":"1"})"},
	    {"0002 13 02 0011", R"(crystal {"score":"17","crystal":"","uid":2})"},
	    {"0002 13 03 0011 0064 05 06 0007 0008",
	     R"(crystal {"score":"17","maxHp":"100","maxSpirit":"5","v":"6","crystal":"7,8","uid":2})"},
	    {"0002 13 04 0011", "mine 17"},
	    {"0004 17 05 0001 02 03 0004 05 06",  // two items, each at an angle of its own
	     R"(boxItem {"rId":4,"randomLocation":5,"goodsID":2,"startID":1,"count":3,"type":1})"
	     "\n"
	     R"(boxItem {"rId":4,"randomLocation":104,"goodsID":5,"startID":4,"count":6,"type":1})"},
	    {"0002 18 0102", R"(boxItem {"rId":2,"goodsID":258,"type":2})"},
	    {"0002 18 01", ""},
	    {"0002 05 0001 09 01", R"(invisible {"rId":1,"invisible":1})"},  // an unknown command brings nothing
	};
	for (auto& c : cases) {
		// Only the record that ends in the middle of an item may throw; any other that does fails
		// on the comparison of its hex.
		try {
			decode(c.hex);
		} catch (const std::out_of_range&) {
			EXPECT_EQ(c.hex, "0002 18 01") << "a byte is left over";
		}
		// Checked after an exception too, so nothing half read may have been queued. take ends
		// each line with a break, which the expected text leaves off at its end.
		EXPECT_EQ(queued(), c.expected.empty() ? "" : std::string(c.expected) + "\n") << c.hex;
	}
}

TEST_F(MatchRecords, GoToTheBotsThatThisClientDrives) {
	SavedData::s_instance->m_user.test = 1;
	// Role 3 is marked as a bot, so its move goes to aiList, while that of role 2 goes to moveList
	// as usual.
	decode("0003 02 01 000001 01 000001 0002 02 01 000001 01 000001");
	EXPECT_EQ(Match::aiList[3].size(), 1u);
	EXPECT_EQ(Match::moveList[2].size(), 1u);
	// Called only to empty the queues before the next case.
	queued();
	SavedData::s_instance->room.type = Match::WatchRoom;
	// With no players known, a watching client still gets the records: the move of role 1 is
	// treated as a bot's while test is 1, and the hit by the unknown 5 is kept as well.
	Match::players.clear();
	decode("0001 02 01 000001 01 000001 0005 07 0001 0000 00 00");
	EXPECT_EQ(Match::aiList[1].size(), 1u);
	EXPECT_EQ(Match::playerHurtList.size(), 1u);
	SavedData::s_instance->m_user.test = 0;
	decode("0001 02 01 000001 01 000001");
	EXPECT_EQ(Match::moveList[1].size(), 1u) << "where its role looks for it";

	// The last byte puts an id on the list or takes it off. 5 comes twice and is listed once, and
	// taking off 7, which isn't there, changes nothing.
	decode("0000 11 05 01 0000 11 05 01 0000 11 06 01 0000 11 07 00");
	EXPECT_EQ(Match::AiIDList, (std::vector {5, 6}));
	decode("0000 11 05 00");
	EXPECT_FALSE(Match::GetIsAI(5));
}

// A word that comes late doesn't put the clock back; two of them do.
TEST_F(MatchRecords, TellTheServersTime) {
	// The server's word is 1000, so an arrival at 5000 means a difference of 4000. The first 8000
	// is ignored. 5100 is close enough to count, and it also makes the next 8000 a first one
	// again; only the one right after it brings 7000.
	for (auto [arrived, difference] : {std::pair(5000, 4000), {8000, 4000}, {5100, 4100}, {8000, 4100}, {8000, 7000}}) {
		decode("0000 0B 0000000003E8", arrived);
		EXPECT_EQ(Match::timeDeffer, difference) << arrived;
	}
	// A fresh match has nothing to compare with, so its first word counts at once: 9000 less 1000.
	Match::InitGame();
	decode("0000 0B 0000000003E8", 9000);
	EXPECT_EQ(Match::timeDeffer, 8000) << "in another match";
	// Static as well, so it is put back for the tests that follow.
	Match::timeDeffer = 0;
}

TEST_F(MatchRecords, ATruncatedPackageKeepsWhatWasWhole) {
	std::string whole = bytes("0001 09 03 0002 08 0002 05 0D 0064 000000000001 01 0001F4 00 0001F4 02");
	// The first record takes 4 bytes and the second 24. Lengths from 5 to 27 therefore cut the
	// second one at every possible point.
	for (size_t length = 5; length < whole.size(); ++length) {
		EXPECT_THROW(decodeMatch({PackageType::PKG_GAME, std::string_view(whole).substr(0, length)}, 0),
		             std::out_of_range);
		// The exception must not cost the record before it, and the broken one must leave no
		// trace.
		EXPECT_EQ(queued(), "invisible {\"rId\":1,\"invisible\":3}\n") << length;
	}
}

TEST_F(MatchRecords, NewBoxesTakeTheirKindFromTheMap) {
	// The hit points of a new box come from this row, where the number is kept as text.
	GlobalConfigureTable::OverlookList.assign([] {
		std::vector<ValOverLook> rows(1);
		rows[0].key = "baoXiangHP";
		rows[0].num = "500";
		return rows;
	}());
	Match::mapId = "me002";
	// One record brings two boxes, each with a two-byte id and a byte each for x and y: 0101 is
	// 257, at 2 and 3.
	decode("0000 16 0101 02 03 0102 04 05");
	EXPECT_EQ(queued(),
	          "boxNew {\"id\":257,\"buildId\":31,\"x\":2,\"y\":3,\"hp\":500}\n"
	          "boxNew {\"id\":258,\"buildId\":31,\"x\":4,\"y\":5,\"hp\":500}\n");
	// This map has no row, so there is no kind to give the box, and decoding throws.
	Match::mapId = "nowhere";
	EXPECT_ANY_THROW(decode("0000 16 0101 02 03"));
}

TEST_F(MatchRecords, TheStartMessageFillsAFreshMatch) {
	// Leaves a waiting record and a listed bot behind, so that the checks below show InitData
	// clearing both.
	decode("0001 09 03 0000 11 05 01");
	auto& saved = *SavedData::s_instance;
	saved.m_user.m_uid = "me";
	saved.room.roomNum = "12";
	// Most values are JSON inside a string and have to be parsed a second time. Places are in
	// hundredths: the x of -250 reads as -2.5.
	Json start = Json::parse(R"({
		"map": "me002", "endTime": "1700000000000", "box": "4,5",
		"playerInfo": "[{\"id\":1,\"uid\":\"you\"},{\"id\":2,\"uid\":\"me\",\"group\":3,\"x\":-250}]",
		"magicList": "[{\"id\":1,\"x\":2}]", "boxList": "[{\"id\":2}]", "magicStage": "{\"8\":3}",
		"crystal": "{\"77\":{\"x\":3,\"score\":2}}", "footprint": "[{\"uid\":\"you\",\"x\":150}]", "boss": "{}",
		"items": "{\"k\":{\"itemID\":6}}"})");
	Match::InitData(start);
	EXPECT_EQ(queued(), "");
	EXPECT_TRUE(Match::isGame && Match::AiIDList.empty());
	EXPECT_EQ(Match::box, (std::vector<std::string> {"4", "5"}));
	// One build from magicList and one from boxList.
	EXPECT_EQ(Match::mapBuilds.size(), 2u);
	EXPECT_EQ(Match::magicStage["8"], 3);
	EXPECT_EQ(Match::crystal["77"].x, 3);
	EXPECT_EQ(Match::paints.at(0).GetX(), 1.5f);
	EXPECT_EQ(Match::itemsGoods["k"].itemID, 6);
	// The fixture had set 9; an empty boss in the message replaces it.
	EXPECT_EQ(Match::bossData.rId, 0);
	EXPECT_EQ(Match::GetPlayer(2)->GetX(), -2.5f);
	// The message says nothing of it, so 1 is what a player starts with.
	EXPECT_EQ(Match::GetPlayer(2)->invisible, 1);
	// Taken from the player whose uid is the user's own.
	EXPECT_EQ(saved.room.group, 3);
	EXPECT_EQ(saved.room.roomNum, "12");
	EXPECT_EQ(saved.room.endTime, 1700000000000);
	EXPECT_EQ(Match::realMagnetRang, Match::magnetRang);

	// InitData sets this when it succeeds. Cleared here, it shows at the end whether a failed
	// start has set it again.
	Match::isGame = false;
	for (auto key : {"map", "endTime", "playerInfo"}) {
		Json lacking = start;
		lacking.erase(key);
		EXPECT_ANY_THROW(Match::InitData(lacking)) << key;
	}
	for (auto key :
	     {"map", "endTime", "playerInfo", "magicList", "magicStage", "crystal", "footprint", "boss", "items"}) {
		Json broken = start;
		// Broken inside the string: the message as a whole remains valid JSON, and the error comes
		// from the second parsing.
		broken[key] = "[{]";
		EXPECT_ANY_THROW(Match::InitData(broken)) << key;
	}
	// The two ends of the 64-bit range can be written as numbers but are refused as a time.
	for (auto time : {"-9223372036854775808", "9223372036854775807"}) {
		start["endTime"] = time;
		EXPECT_ANY_THROW(Match::InitData(start)) << time;
	}
	// Valid again, so that the next exception can come only from the uid that no player has.
	start["endTime"] = "1700000000000";
	saved.m_user.m_uid = "somebody else";
	EXPECT_ANY_THROW(Match::InitData(start));
	// The two players and two builds are those of the one good start. A failing message must throw
	// before it touches what is there, so InitData has to read everything first and store it
	// afterwards.
	EXPECT_TRUE(!Match::isGame && Match::players.size() == 2 && Match::mapBuilds.size() == 2) << "no match has begun";
	EXPECT_EQ(saved.room.endTime, 1700000000000);
}

}  // namespace
