/*
 * Checks the chat tab and its shared cats from both ends: the player's page, and other clients
 * made by mate that talk to the same dev server. A line goes by talk into the town's book and
 * comes back to the readers as a push, while the page also fetches the history through /talk and
 * has to join the two without doubles. A shared cat is a line too; a reader claims it with meet,
 * plays a timed game, and the result is paid through /dailyreward. The players and the book are
 * shared with the server, so the tests take its lock around their direct changes.
 */
#include "devserver/menus/chat.h"

#include <filesystem>
#include <fstream>

#include "devserver/clock.h"
#include "engine/platform/paths.h"
#include "framework/utils/text.h"
#include "pushes/listen_data_content.h"
#include "tests/quests/quests_fixture.h"
#include "tests/work_time.h"

namespace {

const std::string chat = "QuestUIMainHudong/", lines = chat + "plane/kuangplane", cat = "QuestUIMainZhaocaimao";
// Type 4 in talk is a line of words and type 5 shares a cat; meet claims such a cat by its talkID.
const std::string talk = "chat.chatHandler.talk", meet = "chat.chatHandler.redPacket";

struct ChatTest : QuestsTest {
	// The book belongs to the town and not to a player, so without this the lines of one test
	// would show up in the next and spoil the counts.
	ChatTest() {
		std::lock_guard hold(servers().players.lock);
		servers().players.town("chat") = nullptr;
	}
	// Done here and not at the end of a test, because a failed ASSERT leaves the test early and
	// the clock would stay ahead.
	~ChatTest() override { ServerClock::setAhead(0); }
	// Needs at least one line, or the index runs below zero. lastWords asks for the count first,
	// so it can be polled while the chat is still empty.
	Object& last() { return *quests().at(lines).child(quests().at(lines).childCount() - 1); }
	std::string lastWords() { return quests().at(lines).childCount() ? last().at<Text>("chat/text_wenzi").text() : ""; }
	InputField& input() { return quests().at<InputField>(chat + "room_ban_dialog/InputField"); }
	void say(const std::string& words) {
		input().setText(words);
		tap(chat + "room_ban_dialog/btn_message");
	}
	// Goes straight into the page's queue and past the server, so the book never holds the line
	// and the server's limits don't apply to it.
	void push(const std::string& words) {
		ListenDataContent::testList.push(
		    {.uid = "77", .nickname = "Crowd", .content = words, .time = "12-25 18:30", .type = "4"});
	}
};

TEST_F(ChatTest, EverybodyReadsWhatSomebodySaysAsItWasTyped) {
	// Both the name and the words carry colour tags, one of them never closed, to show that a
	// player can't colour or break the lines of others.
	auto other = mate("<color=#FF0000>Mo");
	openTab(3);
	const std::string words = "Tea? <color=#00FF00>Now</color>";
	ASSERT_EQ(other->code(talk, {{"type", 4}, {"content", words}}), 200);
	ASSERT_TRUE(wait([&] { return lastWords() == words; }));
	Object& line = last();
	EXPECT_NE(line.name().find("Com"), line.name().npos);
	for (auto text : {"chat/text_wenzi", "chat/text_name"}) {
		// The tags take room like any other letters.
		auto& shown = line.at<Text>(text);
		// Plain text draws the tags as letters, so it must be wider than the same text with its
		// tags obeyed. If the tags were swallowed, both widths would be equal.
		float plain = shown.preferredSize().x;
		shown.setPlain(false);
		EXPECT_GT(plain, shown.preferredSize().x) << text;
		shown.setPlain(true);
	}
	say("Always.");
	// The speaker gets his own line back like any reader, so it has to be taken off the queue
	// before the answer to it.
	EXPECT_EQ(other->next("chat").value("content", ""), words);
	EXPECT_EQ(other->next("chat").value("content", ""), "Always.");
	ASSERT_TRUE(wait([&] { return lastWords() == "Always."; }));
	EXPECT_NE(last().name().find("My"), std::string::npos);
	EXPECT_EQ(input().text(), "");

	quests().at(lines).child(0)->at<Button>("chat/ChangeFrameIcon").click();
	EXPECT_TRUE(wait([&] { return canvas.find("Home/HomeUIPage(Clone)"); }));
}

TEST_F(ChatTest, ALineSaidWhileTheHistoryIsFetchedIsReadOnce) {
	auto other = mate("Mo");
	auto count = [&] { return quests().at(lines).childCount(); };
	// The history is held back for .3 seconds, so the first line comes as a push while the request
	// is still under way, and both ways can then bring the same line.
	server().script("/talk", {.delay = .3, .times = 1});
	openTab(3);
	ASSERT_EQ(other->code(talk, {{"type", 4}, {"content", "Is it open?"}}), 200);
	ASSERT_TRUE(wait([&] { return count() == 1; })) << "nobody waits for the history";
	ASSERT_EQ(other->code(talk, {{"type", 4}, {"content", "It is."}}), 200);
	ASSERT_TRUE(wait([&] { return count() == 2; }));
	settle();
	ASSERT_EQ(count(), 2u);
	EXPECT_EQ(quests().at(lines).child(0)->at<Text>("chat/text_wenzi").text(), "Is it open?");
	EXPECT_EQ(lastWords(), "It is.");
	// This push has the id of the first line, which the page shows already, so the count must stay
	// at 2.
	ListenDataContent::testList.push({.uid = "77", .nickname = "Late", .content = "Is it open?", .type = "4", .id = 1});
	app->run(.1);
	EXPECT_EQ(count(), 2u) << "the push was slower than the history";

	// Of the 1000 letters 200 stay, followed by an ellipsis; the line breaks at the end are gone.
	push(std::string(1000, 'x') + "\n\n");
	ASSERT_TRUE(wait([&] { return count() == 3; }));
	EXPECT_EQ(lastWords(), std::string(200, 'x') + "…") << "it stays in its place";
}

TEST_F(ChatTest, ALineThatNobodyReadComesBack) {
	openTab(3);
	// Five lines in quick succession pass and the sixth is refused with 1012. The refused words
	// return to the input, so nothing typed is lost.
	for (int i = 0; i < 5; ++i) {
		say(fmt::format("line {}", i));
		ASSERT_TRUE(wait([&] { return lastWords() == fmt::format("line {}", i); }));
	}
	say("one too many");
	ASSERT_TRUE(wait([&] { return input().text() == "one too many"; }));
	app->run(.05);
	EXPECT_NE(told().find(codeText(1012)), std::string::npos) << told();

	servers().sockets.fail(talk, {.drop = true});
	input().setText("");
	say("into the void");
	// Typed while the dropped line is still unanswered. When that line comes back it is put in
	// front with a space, and the newer words are kept.
	input().setText("and more");
	EXPECT_TRUE(wait([&] { return input().text() == "into the void and more"; }));
	servers().sockets.behave();
}

TEST_F(ChatTest, ABanSaysHowLongItLasts) {
	// The five extra seconds cover the time that passes until refusalOf reads the clock; without
	// them 3 days would already be a little less and count as 2.
	auto inDays = [](double days) {
		auto end = ServerClock::now() + int64_t(days * double(ServerClock::day)) + (days > 0 ? 5000 : 0);
		return refusalOf(2045, ServerClock::text(end));
	};
	auto expected = [](const char* days) { return fillIn(codeText(2045), {days}); };
	// Whole days are shown, cut down and kept from 1 to 9999: 0 becomes 1 and 20000 becomes 9999.
	// An end in the past counts by its distance, so -2.5 gives 2.
	EXPECT_EQ(inDays(0), expected("1"));
	EXPECT_EQ(inDays(-2.5), expected("2"));
	EXPECT_EQ(inDays(3), expected("3"));
	EXPECT_EQ(inDays(20000), expected("9999"));
	EXPECT_EQ(refusalOf(1012, ""), codeText(1012));
}

TEST_F(ChatTest, ASharedCatIsGivenAwayPlayedWithAndPaidByTheTap) {
	auto giver = mate("Hazel");
	auto cats = [&] {
		std::lock_guard hold(servers().players.lock);
		return servers().players.byUid(giver->uid)->owned(1, luckyCat);
	};
	ASSERT_EQ(cats(), 1);
	openTab(3);
	ASSERT_EQ(giver->code(talk, {{"type", 5}, {"content", "Sir Biscuit!"}}), 200);
	EXPECT_EQ(cats(), 0);
	// A new player starts with one cat and sharing has taken it, so the second try is refused.
	EXPECT_EQ(giver->code(talk, {{"type", 5}, {"content", "Another?"}}), 2043);
	ASSERT_TRUE(wait([&] { return lastWords() == "Sir Biscuit!"; }));
	save("quest_chat_cat");

	int before = owned(coins), asked = server().count("/dailyreward");
	last().at<Button>("chat/text_hongbaobtn").click();
	ASSERT_TRUE(wait([&] { return sees(cat); }));
	EXPECT_EQ(read(cat + "/text_time"), "00:15");
	app->run(.5);
	savePage(screen, "quest_cat_counts");
	tap(cat);  // too early
	app->run(2);
	constexpr int taps = 20;
	for (int i = 0; i < taps; ++i) {
		tap(cat);
		app->run(.1);
	}
	savePage(screen, "quest_cat");
	// Each tap in the game throws two coins, so 20 taps leave 40; the early tap has added none.
	EXPECT_EQ(quests().at(cat + "/JinBiP").childCount(), taps * 2u);
	EXPECT_EQ(server().count("/dailyreward"), asked) << "not over yet";
	// At least 4.5 seconds have gone by; 14 more lead past both the countdown and the 15 seconds
	// of the game.
	app->run(14);
	EXPECT_TRUE(gotReward());
	// The page reports 21 for the 20 taps in the game, and each is worth 5 coins, so 105 are paid.
	EXPECT_EQ(server().lastRequest("/dailyreward")["number"], taps + 1);
	EXPECT_EQ(owned(coins), before + 5 * (taps + 1));
	app->run(2);
	EXPECT_FALSE(sees(cat));

	// One game a reader, and none without a cat.
	last().at<Button>("chat/text_hongbaobtn").click();
	ASSERT_TRUE(wait([&] { return !told().empty(); }));
	EXPECT_NE(told().find(codeText(1038)), std::string::npos);
	// Calls the end of a game directly, with no claimed cat behind it. The server goes by its own
	// notes and not by the number sent, so no coins come.
	UIPage::registered<DailyTask>()->CatGame(100);
	app->run(.2);
	EXPECT_EQ(owned(coins), before + 5 * (taps + 1));
}

TEST_F(ChatTest, TwoClaimedCatsWaitForEachOtherAndALeftGameIsOver) {
	auto giver = mate("Hazel");
	{
		std::lock_guard hold(servers().players.lock);
		servers().players.byUid(giver->uid)->give(1, luckyCat, 1);
	}
	openTab(3);
	// Both cats are claimed before the first game has ended, so the second has to wait for its
	// turn on the page.
	for (auto words : {"first", "second"}) {
		ASSERT_EQ(giver->code(talk, {{"type", 5}, {"content", words}}), 200);
		ASSERT_TRUE(wait([&] { return lastWords() == words; }));
		last().at<Button>("chat/text_hongbaobtn").click();
	}
	auto claimed = [&] { return onServer([](Player& player) { return player.notes("catGames").size() == 2; }); };
	ASSERT_TRUE(wait(claimed));
	ASSERT_TRUE(wait([&] { return sees(cat) && quests().at<DailyTaskHD>(chat).isShow == 1; }));
	int played = server().count("/dailyreward");
	app->run(17);  // the first game, and its end is still to be seen
	ASSERT_TRUE(wait([&] { return server().count("/dailyreward") == played + 1; }));
	// Leaves while the end of the first game is still on show. Whatever was left to run of it must
	// not reach into the second game, which starts with its full time when the tab opens again.
	UIPage::registered<DailyTask>()->Hide();
	EXPECT_FALSE(quests().at(cat).isActive());
	openTab(3);
	app->run(.1);
	EXPECT_TRUE(sees(cat)) << "the second one";
	EXPECT_EQ(read(cat + "/text_time"), "00:15");
	app->run(3);
	EXPECT_TRUE(sees(cat)) << "the end of the last game doesn't end this one";
}

TEST_F(ChatTest, ThereAreAFewCatsADayAndTheyDontWaitForEver) {
	auto giver = mate("Hazel"), reader = mate("Mo");
	{
		std::lock_guard hold(servers().players.lock);
		servers().players.byUid(giver->uid)->give(1, luckyCat, 4);
	}
	std::vector<std::string> cats;
	// The giver owns five cats now, one from the start and four given. The reader takes each line
	// as it comes, so cats[i] is the talkID of the i-th one shared.
	for (int i = 0; i < 5; ++i) {
		ASSERT_EQ(giver->code(talk, {{"type", 5}, {"content", "Sir Biscuit!"}}), 200);
		cats.push_back(reader->next("chat").value("talkID", ""));
	}
	auto meets = [&](size_t i) { return reader->code(meet, {{"talkID", cats[i]}}); };
	auto plays = [&] {
		std::lock_guard hold(servers().players.lock);
		// An answer without a code is a success, so it is counted as 200 to compare it like the
		// others.
		return endCatGame(*servers().players.byUid(reader->uid), 20).value("code", 200);
	};
	EXPECT_EQ(meets(0), 200);
	EXPECT_EQ(meets(0), 200) << "the game was never played";
	EXPECT_EQ(plays(), 200);
	// The game is used up by the first report, so a second one finds nothing to pay.
	EXPECT_EQ(plays(), 1039);
	EXPECT_EQ(meets(0), 1038);
	ASSERT_EQ(reader->code(talk, {{"type", 5}, {"content", "Sir Biscuit!"}}), 200);
	EXPECT_EQ(reader->code(meet, {{"talkID", reader->next("chat").value("talkID", "")}}), 200);
	EXPECT_EQ(plays(), 200);
	EXPECT_EQ(meets(1), 200) << "the one that he has called himself doesn't count";
	EXPECT_EQ(meets(2), 200);
	// Cats 0, 1 and 2 make three from others, which is the limit of a day; the reader's own cat in
	// between isn't counted, and a claim counts even before it is played.
	EXPECT_EQ(meets(3), 2046);
	{
		std::lock_guard hold(servers().players.lock);
		// An older day in these notes makes the server start them afresh, which lifts the daily
		// limit without moving the clock. Which cats were played is kept elsewhere, so cat 0 stays
		// refused.
		servers().players.byUid(reader->uid)->keptToday = {{"day", "yesterday"}};
	}
	EXPECT_EQ(meets(0), 1038) << "midnight makes no new cat of it";
	EXPECT_EQ(meets(3), 200);
	// Cat 4 was never claimed, so 2043 comes from its age alone: more than a day has passed.
	ServerClock::setAhead(25 * ServerClock::hour);
	EXPECT_EQ(meets(4), 2043);
	openTab(3);
	ASSERT_TRUE(wait([&] { return lastWords() == "Sir Biscuit!"; }));
	EXPECT_FALSE(last().at("chat/text_hongbaobtn").isActive());
}

TEST_F(ChatTest, SharingCountsEveryCatAndLeavesTheInputAlone) {
	change({{"userData", {{"cat", 3}}}});
	// The page has its own copy of the count, so it is set along with the server's.
	SavedData::s_instance->m_user.fortuneCat = 3;
	openTab(3);
	input().setText("half a sent");
	// Two clicks without a frame between them must both count, so 3 cats become 1.
	for (int i = 0; i < 2; ++i) quests().at<Button>(chat + "room_ban_dialog/btn_hongbao").click();
	ASSERT_TRUE(wait([&] { return read(chat + "room_ban_dialog/btn_hongbao/Text") == "x1"; }));
	EXPECT_EQ(owned(luckyCat), 1);
	EXPECT_EQ(input().text(), "half a sent");
	// 99 is the last number shown exactly; from 100 on it reads x99+.
	for (auto [cats, text] : {std::pair(0, "x0"), {99, "x99"}, {100, "x99+"}}) {
		SavedData::s_instance->m_user.fortuneCat = cats;
		UIPage::registered<DailyTask>()->ShowCats();
		EXPECT_EQ(read(chat + "room_ban_dialog/btn_hongbao/Text"), text);
		EXPECT_EQ(sees("btn_main/btn_hudong/xiaohongdian"), cats > 0);
	}
}

TEST_F(ChatTest, AThousandLinesPassSmoothlyAndABadOneBlocksNobody) {
	openTab(3);
	// An empty line and an entry with no fields at all come first. They must be dropped without
	// holding up the thousand behind them.
	push("");
	ListenDataContent::testList.push({});
	for (int i = 0; i < 1000; ++i) push(fmt::format("line {} of a very long evening", i));
	double before = workedMs();
	// 1010 frames for 1002 entries leave little slack, so the page has to take about one in each
	// frame. At most 50 lines are kept, with one more allowed while the oldest makes room.
	for (int frame = 0; frame < 1010; ++frame) {
		app->step(1 / 60.0);
		ASSERT_LE(quests().at(lines).childCount(), 51u);
	}
	EXPECT_LT((workedMs() - before) / 1010, 8) << "ms a frame";
	EXPECT_EQ(lastWords(), "line 999 of a very long evening");
	EXPECT_EQ(quests().at(lines).childCount(), 50u);
	app->run(.2);
	// A position of 0 is the bottom of the list, where the newest line stands; 1 is the top.
	EXPECT_LT(std::abs(quests().at<ScrollView>(chat + "plane").position().y), .01) << "the newest can be seen";
}

TEST_F(ChatTest, OlderLinesComeWithASwipeAndOutliveARestart) {
	std::string file = Paths::persistentData() + "/town.json";
	{
		auto other = mate("Mo");
		std::lock_guard hold(servers().players.lock);
		auto& book = servers().players.town("chat");
		// The book is written directly, as 30 spoken lines would run into the limit on talking.
		// next is the id that the following line will get, so it has to be one past the last.
		book = {{"next", 31}, {"lines", nlohmann::json::array()}};
		for (int i = 1; i <= 30; ++i)
			book["lines"].push_back({{"id", i},
			                         {"uid", other->uid},
			                         {"nickname", "Mo"},
			                         {"head", 1},
			                         {"headframe", 1},
			                         {"content", fmt::format("line {}", i)},
			                         {"type", 4},
			                         {"talkID", ""},
			                         {"time", "12-25 18:30"}});
	}
	// A second, empty store stands for the restarted server: what it knows after load can only
	// come from the file.
	Players kept;
	std::filesystem::create_directories(Paths::persistentData());
	servers().players.save(file);
	kept.load(file);
	std::filesystem::remove(file);
	EXPECT_EQ(kept.town("chat")["lines"].size(), 30u);
	EXPECT_TRUE(kept.byUid(SavedData::s_instance->m_user.m_uid));

	openTab(3);
	ASSERT_TRUE(wait([&] { return quests().at(lines).childCount() == 20; }));
	EXPECT_EQ(lastWords(), "line 30");
	app->run(.2);
	save("quest_chat");
	auto swipe = [&](float by) {
		screen.press({0, 0});
		for (int i = 1; i <= 10; ++i) {
			screen.moveTo({0, by * float(i) / 10});
			app->step(.02);
		}
		screen.release({0, by});
		app->run(.5);
	};
	int asked = server().count("/talk");
	quests().at<ScrollView>(chat + "plane").setPosition({0, 1});
	// From the top of the list, a pull of 60 is too short to ask for more and one of 200 is
	// enough.
	swipe(-60);
	EXPECT_EQ(server().count("/talk"), asked) << "only a little";
	swipe(-200);
	ASSERT_TRUE(wait([&] { return quests().at(lines).childCount() == 30; }));
	EXPECT_EQ(quests().at(lines).child(0)->at<Text>("chat/text_wenzi").text(), "line 1");
	EXPECT_EQ(lastWords(), "line 30");
}

TEST_F(ChatTest, NobodySaysTooMuch) {
	auto other = mate("Mo");
	struct Case {
		std::string words;
		int type, code;
	};
	// Spaces, line breaks and invisible characters count as saying nothing. 100 letters are the
	// most that passes, 101 are refused, and so is type 3.
	for (auto& [words, type, code] : {Case {"", 4, 500},
	                                  {" \n\t ", 4, 500},
	                                  {"\u200b \u3164\u200d", 4, 500},
	                                  {std::string(101, 'a'), 4, 2044},
	                                  {"hello", 3, 500},
	                                  {std::string(100, 'a'), 4, 200}})
		EXPECT_EQ(other->code(talk, {{"type", type}, {"content", words}}), code) << words;
	EXPECT_EQ(other->code(talk), 500);
	EXPECT_EQ(other->code(meet, {{"talkID", "cat9999"}}), 2043);
	ASSERT_EQ(other->code(talk, {{"type", 4}, {"content", " two\nlines "}}), 200);
	// Takes off the 100 letters, the one line of the cases that was accepted; the refused ones
	// were sent to nobody.
	other->next("chat");
	EXPECT_EQ(other->next("chat").value("content", ""), "two lines");
}

}  // namespace
