/*
 * Checks the end of a match from two sides. The first test plays each kind of duel with one person
 * and eight bots and reads the pushed result as a client would. The second feeds made-up results
 * to credit and follows one player's account from match to match; its steps build on each other,
 * so their order matters.
 */
#include "devserver/match/credit.h"
#include "match_fixture.h"

namespace duel {

TEST_F(MatchTest, EveryKindOfDuelEndsInAResultOfItsOwn) {
	for (int type : {1, 2, 4, 25, 29, 30, 31, 32, 33}) {
		SCOPED_TRACE(type);
		pushed.clear();
		std::vector<Fighter> fighters {mage("a", 1)};
		bool isAlone = type == LastLight;
		// Below type 29 the nine form three groups of three. From there on they form two, five
		// against four, except in Last Light, where each has a group alone.
		for (int i = 1; i < 9; ++i)
			fighters.push_back(mage("b" + std::to_string(i), isAlone ? 1 + i : 1 + i % (type < 29 ? 3 : 2), true));
		begin(fighters, type, "");
		run(10);
		EXPECT_EQ(match->role("a")->uses, type == GhostCabin ? 1 : 0) << "a spell in hand";
		if (type == GhostCabin) match->role("a")->skillScore = 9999;
		run(isAlone ? 480 : 240);
		ASSERT_EQ(pushed["a"]["gameOver"].size(), 1u);
		Json result = pushed["a"]["gameOver"][0];
		MatchResult read;
		readMessage(result, read);
		ASSERT_EQ(read.userList.size(), 9u);
		std::set<int> places;
		for (auto& line : read.userList) places.insert(line.gRanking);
		// Last Light has nine groups but gives only the rankings 1 to 3; the exact place from 1 to
		// 9 is in read.place.
		EXPECT_EQ(places, type < 29 || isAlone ? std::set({1, 2, 3}) : std::set({1, 2}));
		EXPECT_FALSE((isAlone ? read.rewards : read.reward).empty());
		if (isAlone) {
			EXPECT_GT(read.keepTime, 0);
			EXPECT_TRUE(read.place >= 1 && read.place <= 9) << read.place;
		}
		Json treasure {{"surface", 1}, {"gsid", 100862}, {"num", 30}};
		if (type == GhostCabin) {
			EXPECT_EQ(std::ranges::count(result["reward"], treasure), 1) << "as its lobby promises";
		}
	}
}

// A won league match: coins that count twice the first time of the day, points, a star for the box, the statistics.
TEST(Credit, PutsAMatchOnThePlayersAccount) {
	Player player;
	player.uid = "a";
	player.state = {{"userData", {{"gold", 100}, {"section", 300}, {"iswinFst", 0}, {"protect", 1}, {"isprotect", 2}}},
	                {"mflsbox", {{{"Surplus", 1}, {"boxnum", 0}}}},
	                {"fragment", nlohmann::json::array()},
	                {"maxSection", 310}};
	// credit changes the result in place, so what is returned shows the doubled coins and the
	// protected section.
	auto play = [&](int place, int section, std::optional<int> pointsBefore = {}) {
		Json result {
		    {"userList",
		     Json::array({{{"uid", "a"}, {"KDA", "3.0"}, {"gRanking", place}, {"section", section}, {"kill", 4}},
		                  {{"uid", "b"}, {"KDA", "2.0"}, {"gRanking", 2}, {"hero", 2}}})},
		    {"reward", Json::array({{{"surface", 1}, {"gsid", 100043}, {"num", 50}},
		                            {{"surface", 2}, {"gsid", 203}, {"num", 1}}})}};
		credit(player, League, result, pointsBefore);
		return result;
	};
	EXPECT_EQ(play(1, 336)["reward"][0]["num"], 100);
	EXPECT_EQ(play(1, 372)["reward"][0]["num"], 50);
	// 100 at the start, 100 and 50 from the two wins, and 200 for the level.
	EXPECT_EQ(player.state["userData"]["gold"], 450) << "200 of it for the new level";
	EXPECT_EQ(player.owned(2, 203), 3);
	EXPECT_EQ(player.owned(2, 202), 6) << "of the story of whom he met, twice the first time";
	EXPECT_EQ(player.timesDone("win.1"), 2);
	EXPECT_GT(player.state["userData"]["exp"], 100);
	EXPECT_EQ(player.state["userData"]["level"], 2);
	EXPECT_EQ(player.state["maxSection"], 372);
	EXPECT_EQ(player.seasons[thisSeason()], 372);
	EXPECT_EQ(player.state["mflsbox"][0]["boxnum"], 2);
	EXPECT_EQ(play(3, 352)["userList"][0]["section"], 372) << "a protection card was held up";
	play(3, 352);
	// The card was used up by the defeat before, so this one counts and the section falls from 372
	// to 352.
	EXPECT_EQ(player.state["userData"]["section"], 352);

	auto& record = player.fights[League];
	EXPECT_EQ(record.total, 4);
	EXPECT_EQ(record.win, 2);
	// Two defeats have followed the two wins, and the 2 is still there.
	EXPECT_EQ(record.keepWin, 2);
	EXPECT_EQ(record.kills, 16);

	player.state["userData"]["section"] = 317;  // a tenth fewer: the season ended during the duel
	// The match began at 352 and ended at 382. Only the gain of 30 is added to the present 317,
	// which gives 347 and not 382.
	play(1, 382, 352);
	EXPECT_EQ(player.state["userData"]["section"], 347);
}

}  // namespace duel
