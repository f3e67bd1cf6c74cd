/*
 * Plays scripted players against a development server in the same process and checks the codes
 * they are answered and the news they are told about rooms, matches and entry costs. The fixture's
 * waitFor lies beneath them: a question or a wait for news steps the app until the answer is there
 * or five seconds have passed. News is kept per route and read in order, so a message that a test
 * leaves unread is the next one it gets on that route.
 */
#include <gmock/gmock.h>

#include <chrono>
#include <set>
#include <thread>

#include "devserver/clock.h"
#include "engine/core/app.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "tests/rooms/mate.h"

namespace {

using Json = JsonObject;

class RoomServerTest : public testing::Test {
protected:
	RoomServerTest() {
		server.rooms.setPace({.newcomer = 5, .start = 10, .friendly = 5, .patience = 60});
		for (auto* mate : {&tansy, &mo}) mate->enter(server.sockets.connectorPort());
	}
	~RoomServerTest() override { resetFramework(); }

	// Tests the condition before the first step, so something already true costs no frame. On a
	// timeout it answers false and the test goes on; Mate::next then hands out an empty object,
	// which is why loops over news assert that it isn't empty.
	bool waitFor(std::function<bool()> holds) {
		auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
		for (; !holds(); app.step(0.001)) {
			if (std::chrono::steady_clock::now() > end) return false;
			std::this_thread::sleep_for(std::chrono::microseconds(200));
		}
		return true;
	}
	// Mo comes into the room that Tansy has opened.
	std::string together(int type) {
		// Reads the roomInfo about Mo's arrival as it goes, so the next one a caller reads for
		// Tansy is about something later.
		auto room = tansy.open(type);
		EXPECT_EQ(tansy.code("invite", {{"roomNum", room}, {"uid", mo.uid}}), 200);
		auto invitation = mo.next("invite");
		EXPECT_EQ(invitation.value("nickname", ""), "Tansy");
		auto answer = mo.ask("invited", {{"roomNum", invitation["roomNum"]}, {"uid", invitation["uid"]}});
		EXPECT_EQ(answer["user"].size(), 1u);
		EXPECT_EQ(answer["user"][0]["isMaster"], 1);
		EXPECT_EQ(tansy.next("roomInfo")["info"]["uid"], mo.uid);
		return room;
	}

	App app;
	DevServer server;
	// Stands after app and server and before the players: a Mate takes its player from server and
	// copies run when it is built.
	Mate::Run run = [this](std::function<bool()> holds) { return waitFor(std::move(holds)); };
	Mate tansy {server, run, "Tansy"}, mo {server, run, "Mo"};
};

TEST_F(RoomServerTest, FriendsShareARoomAndTheHostKeepsOrder) {
	auto room = together(32);
	EXPECT_EQ(tansy.code("match", {{"roomNum", room}}), 2004) << "Mo isn't ready";
	EXPECT_EQ(mo.code("match", {{"roomNum", room}}), 2002) << "only the host begins";
	EXPECT_EQ(mo.ask("prepare", {{"roomNum", room}, {"type", 1}})["isReady"], 1);
	EXPECT_EQ(tansy.next("roomInfo")["type"], 4);

	EXPECT_EQ(mo.code("exchange", {{"roomNum", room}, {"order", "7"}}), 200);
	EXPECT_EQ(mo.code("exchange", {{"roomNum", room}, {"order", "0"}}), 2001) << "Tansy sits there";
	EXPECT_EQ(mo.code("exchange", {{"roomNum", room}, {"order", 1e300}}), 2001) << "no seat is that far";
	EXPECT_EQ(tansy.next("gloryAdd")["info"]["order"], "7");

	EXPECT_EQ(tansy.code("leaveRoom", {{"roomNum", room}, {"uid", mo.uid}}), 200);
	// Looks at the newest roomInfo but advances by reading the oldest unread one, so it ends once
	// type 7 is the latest, even with older news still unread.
	while (mo.told["roomInfo"].empty() || mo.told["roomInfo"].back()["type"] != 7)
		ASSERT_FALSE(mo.next("roomInfo").empty());
	EXPECT_EQ(tansy.next("roomInfo")["type"], 3);
	EXPECT_EQ(mo.code("prepare", {{"roomNum", room}, {"type", 1}}), 2002);

	// When the host goes, the next one is host.
	room = together(1);
	EXPECT_EQ(tansy.code("leaveRoom", {{"roomNum", room}}), 200);
	// Passes over roomInfo left unread from the first room until type 2, told when the host
	// leaves. Mo's match then gets 200, where as a guest he got 2002.
	for (Json news = mo.next("roomInfo"); news["type"] != 2; news = mo.next("roomInfo")) ASSERT_FALSE(news.empty());
	EXPECT_EQ(mo.code("match", {{"roomNum", room}}), 200);
	EXPECT_FALSE(mo.next("match").empty());
}

TEST_F(RoomServerTest, SigningInAnewFreesTheSeatAndAReconnectionKeepsIt) {
	auto room = together(1);
	ASSERT_EQ(tansy.code("exchange", {{"roomNum", room}, {"order", "2"}}), 200);
	mo.ask("area.reloadHandler.reload");
	EXPECT_EQ(mo.code("prepare", {{"roomNum", room}, {"type", 1}}), 200);
	{
		// Changes the token directly in the server's store, under its lock. The same reload that
		// kept Mo's seat above now loses it, so prepare turns from 200 to 2002.
		std::lock_guard hold(server.players.lock);
		server.players.newToken(*server.players.byUid(mo.uid));
	}
	mo.ask("area.reloadHandler.reload");
	EXPECT_EQ(mo.code("prepare", {{"roomNum", room}, {"type", 1}}), 2002);
}

TEST_F(RoomServerTest, EveryKindOfDuelIsFilledAndBegins) {
	// Rows give the kind, the number of mages and the groups that must appear. How many mages fall
	// to a group isn't compared.
	struct {
		int type;
		size_t mages;
		std::set<int> groups;
	} cases[] = {{1, 9, {1, 2, 3}}, {4, 9, {1, 2, 3}}, {29, 6, {1, 2}},
	             {30, 12, {1, 2}},  {31, 18, {1, 2}},  {32, 10, {1, 2}}};
	for (auto& mode : cases) {
		SCOPED_TRACE(mode.type);
		Mate player(server, run, "Ida");
		player.enter(server.sockets.connectorPort());
		auto room = player.open(mode.type);
		ASSERT_EQ(player.code("match", {{"roomNum", room}}), 200);
		auto match = player.next("match");
		// Counts the player himself, whom gloryAdd doesn't report: a kind with 9 mages needs 8
		// more from the news, in batches of whatever size info has.
		size_t there = 1;
		std::set<int> groups {match["group"]};
		std::set<std::string, std::less<>> words;
		while (there < mode.mages) {
			auto news = player.next("gloryAdd");
			ASSERT_EQ(news["type"], 1);
			there += news["info"].size();
			for (auto& mage : news["info"]) {
				groups.insert(mage["group"].get<int>());
				std::string name = mage["nickname"];
				// A word may appear once among the names of a match, not just a full name once:
				// Ann Reed and Ann Pike would fail on Ann.
				for (auto word : splitText(name, ' ')) EXPECT_TRUE(words.emplace(word).second) << name;
			}
		}
		EXPECT_EQ(there, mode.mages);
		EXPECT_EQ(groups, mode.groups);
		EXPECT_EQ(player.next("start")["roomNum"], match["roomNum"]);
	}
	for (int noSuchKind : {-1, 0, 7, 28, 999}) EXPECT_EQ(tansy.code("enterRoom", {{"type", noSuchKind}}), 2002);
}

TEST_F(RoomServerTest, WhoSearchesTheSameMeetsAndMayLeave) {
	server.rooms.setPace({.newcomer = 200, .start = 200});
	for (auto* mate : {&tansy, &mo}) ASSERT_EQ(mate->code("match", {{"roomNum", mate->open(1)}}), 200);
	auto hers = tansy.next("match"), his = mo.next("match");
	EXPECT_EQ(hers["roomNum"], his["roomNum"]);
	EXPECT_NE(hers["group"], his["group"]);
	EXPECT_EQ(tansy.next("gloryAdd")["info"][0]["uid"], mo.uid);
	EXPECT_EQ(mo.ask("area.reloadHandler.reload")["type"], 2) << "a reconnection finds the way back";
	EXPECT_EQ(mo.code("leaveMatchRoom", {{"roomNum", "7"}}), 2002) << "an earlier one, not this";
	EXPECT_EQ(mo.code("leaveMatchRoom", his), 200);
	Json news = tansy.next("gloryAdd");
	while (news["type"] != 2) ASSERT_FALSE((news = tansy.next("gloryAdd")).empty());
	EXPECT_EQ(news["info"]["uid"], mo.uid);
	EXPECT_EQ(mo.ask("area.reloadHandler.reload")["type"], 1);
}

TEST_F(RoomServerTest, NewcomersTakeThePlacesOfBotsUntilItBegins) {
	server.rooms.setPace({.newcomer = 5, .start = 300});
	ASSERT_EQ(tansy.code("match", {{"roomNum", tansy.open(1)}}), 200);
	auto hers = tansy.next("match");
	auto members = [&] { return tansy.ask("getRoomMembers", hers)["user"]; };
	// The condition itself asks the server, so one waitFor runs inside another. Nine members
	// before Mo searches means Tansy and eight bots; his arrival leaves the number at nine, so one
	// bot has made way.
	ASSERT_TRUE(run([&] { return members().size() == 9; }));
	ASSERT_EQ(mo.code("match", {{"roomNum", mo.open(1)}}), 200);
	EXPECT_EQ(mo.next("match")["roomNum"], hers["roomNum"]);
	EXPECT_EQ(members().size(), 9u);
	EXPECT_EQ(mo.next("start")["roomNum"], hers["roomNum"]);
}

TEST_F(RoomServerTest, AMatchWaitsALittleForWhoeverIsAboutToStart) {
	server.rooms.setPace({.newcomer = 5, .start = 100});
	auto meetAfterAWhile = [&](auto start) {
		start(tansy);
		auto hers = tansy.next("match");
		auto began = std::chrono::steady_clock::now();
		waitFor([&] { return std::chrono::steady_clock::now() - began > std::chrono::milliseconds(400); });
		start(mo);
		EXPECT_EQ(mo.next("match")["roomNum"], hers["roomNum"]);
	};
	constexpr int look = 1, enter = 2;
	for (auto* mate : {&mo, &tansy}) ASSERT_EQ(mate->code("catcher", {{"type", look}}), 200);
	meetAfterAWhile([&](Mate& mate) { ASSERT_EQ(mate.code("catcher", {{"type", enter}}), 200); });
	// The match message was already read by next, so it is taken again from told. Leaving frees
	// both for the second round, where open rooms take the place of the look.
	for (auto* mate : {&mo, &tansy}) ASSERT_EQ(mate->code("leaveMatchRoom", mate->told["match"].back()), 200);

	std::map<Mate*, std::string> rooms;
	for (auto* mate : {&mo, &tansy}) rooms[mate] = mate->open(1);
	meetAfterAWhile([&](Mate& mate) { ASSERT_EQ(mate.code("match", {{"roomNum", rooms[&mate]}}), 200); });
}

TEST_F(RoomServerTest, TheCitysPeopleComeWhenAskedAndAsk) {
	auto room = tansy.open(1);
	EXPECT_EQ(tansy.code("invite", {{"roomNum", room}, {"uid", "9001"}}), 200);
	EXPECT_EQ(tansy.next("roomInfo")["info"]["nickname"], "Tansy Pike");
	EXPECT_EQ(tansy.next("roomInfo")["info"]["isReady"], 1);
	EXPECT_EQ(tansy.code("match", {{"roomNum", room}}), 200);

	server.rooms.inviteFromFriend(mo.uid);
	auto invitation = mo.next("invite");
	EXPECT_NE(invitation["uid"], "9001") << "she has a duel";
	auto asked = std::chrono::steady_clock::now();
	// Outlasts the friend's patience, which the fixture sets to 60, so Mo accepts after the friend
	// has left the room.
	waitFor([&] { return std::chrono::steady_clock::now() - asked > std::chrono::milliseconds(150); });
	ASSERT_EQ(mo.code("invited", invitation), 200) << "the friend has gone, and comes back for him";
	EXPECT_EQ(mo.code("prepare", {{"roomNum", invitation["roomNum"]}, {"type", 1}}), 200);
	EXPECT_FALSE(mo.next("match").empty()) << "the friend has only waited for him";
}

TEST_F(RoomServerTest, SomeEntriesAreFreeThenTheyCostOnceTheMatchBegins) {
	auto player = [&](Mate& mate, auto look) {
		std::lock_guard hold(server.players.lock);
		return look(*server.players.byUid(mate.uid));
	};
	auto goldOf = [&](Mate& mate) { return player(mate, [](Player& one) { return one.owned(1, 100043); }); };
	auto gold = [&] { return goldOf(tansy); };
	auto times = [&] { return tansy.ask("ghost", {{"type", 1}})["times"]; };
	// Two entries used today are the free ones of kind 4, so the next costs 40.
	for (auto* mate : {&tansy, &mo}) player(*mate, [](Player& one) { return one.today("entries")["4"] = 2; });
	int before = gold();

	// Keeps newcomers away so that she leaves before the match begins; neither the count nor the
	// gold moves.
	server.rooms.setPace({.newcomer = 60'000});
	ASSERT_EQ(tansy.code("ghost", {{"type", 2}}), 200);
	ASSERT_EQ(tansy.code("leaveMatchRoom", tansy.next("match")), 200);
	EXPECT_EQ(times(), "2");
	EXPECT_EQ(gold(), before);

	server.rooms.setPace({.newcomer = 1, .start = 1});
	ASSERT_EQ(tansy.code("ghost", {{"type", 2}}), 200);
	tansy.next("start");
	EXPECT_EQ(times(), "3");
	EXPECT_EQ(gold(), before - 40);

	EXPECT_EQ(mo.code("enterRoom", {{"type", 33}}), 2002) << "one enters that alone";
	before = goldOf(mo);
	ASSERT_EQ(mo.code("match", {{"roomNum", mo.open(4)}}), 200);
	mo.next("start");
	EXPECT_EQ(goldOf(mo), before - 40) << "through a room as well";

	// A day in milliseconds. The offset belongs to the class, not to this server, and would
	// outlast the test if it weren't put back to 0.
	ServerClock::setAhead(24 * 60 * 60 * 1000);
	EXPECT_EQ(times(), "0") << "a new day";
	ServerClock::setAhead(0);
}

}  // namespace
