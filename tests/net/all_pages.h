/*
 * A test fixture with a player rich enough to use many pages, and small functions that say what he
 * does on them. The constructor registers the pages, sets the global flags and fills the player's
 * data; show() then opens a page and waits until it is quiet. An Act is a stored step that gets
 * the fixture and the page only when it is run, so tables of tests can be written before there is
 * either. Acts are joined with then(), which waits between the two.
 */
#pragma once

#include <regex>

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "devserver/match/credit.h"
#include "devserver/menus/calendar.h"
#include "devserver/menus/mail.h"
#include "events/events.h"
#include "framework/state/hero_choice.h"
#include "framework/utils/utils.h"
#include "growth/growth.h"
#include "heroes/heroes.h"
#include "net/changes.h"
#include "profile/profile.h"
#include "quests/quests.h"
#include "shop/shop.h"
#include "social/social.h"
#include "tests/rooms/room_fixture.h"
#include "widgets/store_fast_panel.h"

// The player with something of everything, on whatever page there is.
class AllPages : public RoomTest {
public:
	using RoomTest::canvas, RoomTest::onServer, RoomTest::shows, RoomTest::tap, RoomTest::wait;
	static void press(Object& object, const std::string& path) {
		auto& button = object.at<Button>(path);
		// ASSERT_TRUE leaves only press(), so the caller goes on after a failure and the test is
		// marked as failed.
		ASSERT_TRUE(button.object().isActiveInTree() && button.isInteractable()) << path;
		button.click();
	}
	void run(double seconds) { app->run(seconds); }
	void settled() {
		wait([] { return !Changes::all().isWaiting(); });
		RoomTest::settle();
		app->run(.3);
	}

protected:
	AllPages() {
		registerEvents(), registerGrowth(), registerHeroes(), registerProfile(), registerQuests(), registerShop(),
		    registerSocial();
		// These flags are static and would last into the next test; the destructor puts this one,
		// guide and the server clock back.
		RealMoney::isFree = true;
		GlobalVariables::guide = 18;  // past all lessons
		HeroChoice::str_list = {"1"};
		OwnPlayer::user().Stronger = 1;
		if (auto* offered = UIPage::registered("MainUIUPQuest")) offered->Hide();
		change({{"userData",
		         {{"isStrong", 1},
		          {"level", 15},
		          {"gold", 50'000},
		          {"stone", 5'000},
		          {"talent", 50},
		          {"grail", 100},
		          {"candy", 50},
		          {"TarotCard", 5}}}});
		// Every event runs today.
		nlohmann::json rows = Calendar::activities();
		// From yesterday until two days ahead, so an event is open whatever the hour at which the
		// test runs.
		std::string from = ServerClock::text(ServerClock::now() - ServerClock::day),
		            to = ServerClock::text(ServerClock::now() + 2 * ServerClock::day);
		// The rows are a copy and go only into ActivityDic. The Calendar keeps its own dates,
		// which is why during() has to move the server's clock.
		for (auto& row : rows)
			if (row["startTime"].get<std::string>().size() > 1) row.update({{"startTime", from}, {"endTime", to}});
		GlobalConfigureTable::ActivityDic.assign(Utils::StringToT<std::vector<ValActivity>>(rows.dump()));
	}
	~AllPages() override {
		GlobalVariables::guide = 0;
		GlobalVariables::isEmail = false;
		RealMoney::isFree = false;
		ServerClock::setAhead(0);
	}

	Object& show(const std::string& name, const PageData& data) {
		UIPage::ShowPage(name, data);
		settled();
		app->run(.3);  // some ask half a second later
		settled();
		return *UIPage::registered(name)->gameObject;
	}
	static std::string withoutClocks(const std::string& text) {
		// Turns "1:02:03", "12:45" and "2.5 h" into "time", so that two looks at different moments
		// compare equal. The \b leaves words such as "3 hits" alone.
		static const std::regex clock(R"(\d+:\d\d(:\d\d)?|\d+(\.\d)? h\b)");
		return std::regex_replace(text, clock, "time");
	}
	// All that can be read and tapped.
	static std::vector<std::string> look(const Object& part) {
		// Texts come first as "name: words", then buttons as "name on" or "name off"; whatever is
		// hidden is left out.
		std::vector<std::string> all;
		std::vector<Text*> texts;
		part.collect(texts);
		for (auto* text : texts)
			if (text->object().isActiveInTree())
				all.push_back(text->object().name() + ": " + withoutClocks(text->text()));
		std::vector<Button*> buttons;
		part.collect(buttons);
		for (auto* button : buttons)
			if (button->object().isActiveInTree())
				all.push_back(button->object().name() + (button->isInteractable() ? " on" : " off"));
		return all;
	}
};

// --- what the player does there ---

using Act = std::function<void(AllPages&, Object& page)>;

inline Act press(std::string first, std::string second = "") {
	// Captured by copy, since the act runs long after the arguments are gone. Nothing is waited
	// for between the two buttons; where the second has to appear first, use the list version or
	// then().
	return [=](AllPages& test, Object& page) {
		test.press(page, first);
		if (!second.empty()) test.press(page, second);
	};
}
inline Act tab(std::string button) {
	return [=](AllPages& test, Object& page) {
		// A button that can't be pressed is passed over here, where press() would fail the test.
		if (page.at<Button>(button).isInteractable()) test.press(page, button);
	};
}
// Each of them brings the next.
inline Act press(std::vector<std::string> buttons) {
	return [=](AllPages& test, Object& page) {
		for (auto& path : buttons) test.press(page, path), test.settled(), test.run(2);
	};
}
// In a list that copies its rows.
inline Act inRow(std::string list, size_t row, std::string button = "") {
	return [=](AllPages& test, Object& page) {
		// Rows count from zero, so row 2 needs at least three children. A failed check leaves the
		// act before the row is touched.
		ASSERT_GT(page.at(list).childCount(), row);
		test.press(*page.at(list).child(row), button);
	};
}
inline Act inEvent(size_t row, std::string button = "") {
	return [=](AllPages& test, Object& page) {
		// Looks in the first child of the panel. Unlike inRow() it doesn't count the rows, so the
		// caller must name one that is there.
		test.press(*page.at("panel").child(0)->at("rewardlist/slidepanel").child(row), button);
	};
}
inline Object& besides(Object& page, const std::string& words, int up) {
	std::vector<Text*> texts;
	page.collect(texts);
	for (auto* text : texts) {
		// The whole text has to match, and the first visible one wins.
		if (!text->object().isActiveInTree() || text->text() != words) continue;
		Object* row = &text->object();
		// With up at 0 this is the text's own object, with 1 its parent; up must not go beyond the
		// root.
		for (int i = 0; i < up; ++i) row = row->parent();
		return *row;
	}
	throw std::runtime_error("nothing says " + words);
}
// In the row that says so.
inline Act besides(std::string words, std::string button, int up = 1) {
	return [=](AllPages& test, Object& page) { test.press(besides(page, words, up), button); };
}
constexpr const char* mages = "ban_kuang/Scroll View/ban_heikuang_02/Content";
// Once it is made.
inline Act choose(std::string name) {
	return [=](AllPages& test, Object& page) {
		// The name sits three levels below its cell.
		Object& cell = besides(page.at(mages), name, 3);
		if (!test.shows(cell, "btn_hecheng") && test.shows(cell, "Button")) test.tap(cell, "Button");
	};
}
inline Act then(Act first, Act second) {
	return [=](AllPages& test, Object& page) {
		first(test, page);
		test.settled();
		second(test, page);
	};
}
inline nlohmann::json things(std::initializer_list<std::pair<int, int>> list, int surface = 2) {
	// Starts as an array so that an empty list gives [] and not null. things({{501, 9}}) gives one
	// entry with surface 2, gsid 501 and num 9.
	nlohmann::json all = nlohmann::json::array();
	for (auto [id, count] : list) all.push_back({{"surface", surface}, {"gsid", id}, {"num", count}});
	return {{"fragment", all}};
}
// The servers go on to a day of its run.
inline std::function<void(Player&)> during(int event) {
	return [event](Player& player) {
		// Stops at the first of five days on which the event is open for this player, and the
		// clock stays there. If none is, it is left four days ahead.
		for (int days = 0; days < 5; ++days) {
			ServerClock::setAhead(days * ServerClock::day);
			if (Calendar::isOpen(Calendar::activity(event), player.state["userData"]["createDate"])) break;
		}
		for (auto deed : {"fight", "win"}) player.did(deed, 9);
		// Has to come after the clock is moved, so that today() is the day of the event.
		player.notes("onlineWheel") = {{"day", ServerClock::today()}, {"taken", 0}, {"until", 0}};
	};
}
inline void sendParcel(Player& player) {
	bringMail(player);
	// EmailUIPage_Letter finds the letter by this very title.
	sendMail(player, "Parcel", "Words.", goodsOf("1:100043:70"));
}
// Pip, with all that he needs to grow.
inline nlohmann::json pip(int level) {
	nlohmann::json has = things({{501, 9}, {502, 9}, {503, 9}, {504, 9}, {506, 9}, {201, 40}});
	// The outermost braces make a list of one hero; without them heroData would be the hero
	// itself.
	has["heroData"] = {{{"gsid", 1}, {"level", level}, {"skin", 0}}};
	return has;
}
inline void liveADay(Player& player) {
	SocketServers::Json result {
	    {"userList", {{{"uid", player.uid}, {"KDA", "3.0"}, {"gRanking", 1}, {"hero", 1}, {"kill3", 1}}}}};
	for (int i = 0; i < 4; ++i) credit(player, 33, result);
}
// An outfit of Pip's, but for the sewing.
inline void openOutfits(AllPages& test, Object& page) {
	// Pressed only if the outfits aren't showing yet, so the act fits pages that open with them.
	if (!test.shows(page, "HeroUIhuanfu(Clone)")) test.press(page, "btn_huanfu");
}
