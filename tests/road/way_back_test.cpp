/*
 * Checks how pages lie over one another: that Escape takes them away from the top until the lobby
 * is back, and that two pop-ups wanting to open by themselves take turns. The first test opens its
 * pages directly by name and leaves them by key alone; the second makes the server ask for both
 * pop-ups before the player enters.
 */
#include "engine/canvas/pointer.h"
#include "framework/pages/ui_page.h"
#include "framework/state/saved_data.h"
#include "tests/road/road_fixture.h"

namespace {

// Escape leaves whatever lies on top, one thing after the other, the help of a first visit included.
TEST_F(WholeRoadTest, EscapeLeadsBackFromEveryPage) {
	enterLobby();
	// Waits for the input to be free, as a key pressed during a hold might be lost. A failed
	// assertion in here leaves the lambda, not the test.
	auto press = [&] {
		ASSERT_TRUE(waitFor([] { return !InputHold::active(); }));
		client->screen.key("Escape");
		client->app.run(0.7);
	};
	struct Case {
		const char* page;
		PageData data;
		const char* asks = "";  // what opens a question or more about something
	};
	for (auto& [name, data, asks] :
	     {Case {"FriendUIPage", {}},
	      {"RankUIPage", {}},
	      {"InfoUIPage", {}},
	      {"HomeUIPage", "1"},
	      {"AstrologyUIPage2", {}},
	      {"AwakenHomeUIPage", {}},
	      {"AchievementUIPage", {}},
	      {"LivenessUIPage", {}},
	      {"StrengthenUIPage", {}},
	      {"ProfiteerUIPage", {}, "profiteer_UI/profiteer_btn_shuaxin"},
	      {"CollectUIPage", 1, "ban_kuang/Scroll View/ban_heikuang_02/Content/ban_hero_04(Clone)/btn_xiangqing"},
	      {"StoreUIPage", 0},
	      {"StoreUIExchange", {}},
	      {"DailyTask", 2},
	      {"PackageUIPage", {}},
	      {"SevenDaysUIPage", {}},
	      {"EmailUIPage", {}},
	      {"SetingUIPage", {}},
	      {"PublicUISignInPage", {}},
	      {"PublicUIActivityPage", {}},
	      {"ItemMsgPage", "1:100042:1"},
	      {"PublicUINotice", "A word"},
	      {"StoreUIFastPage", "1:100860"},
	      {"QuanXianUIPage", {}}}) {
		SCOPED_TRACE(name);
		UIPage::ShowPage(name, data);
		client->app.run(1);
		// Held as a Ref and tested for null, so that a page that is destroyed on closing counts as
		// closed as well.
		Ref<Object> page = UIPage::registered(name)->gameObject;
		ASSERT_TRUE(page && page->isActiveInTree());
		if (*asks) {
			// The button may sit in content that is filled in later, so it is waited for.
			ASSERT_TRUE(waitFor([&page, path = asks] { return page->find(path); }));
			page->at<Button>(asks).click();
		}
		// Whatever lies over the page takes presses of its own, hence up to twelve; the loop ends
		// as soon as the page is gone.
		for (int presses = 0; presses < 12 && page && page->isActiveInTree(); ++presses) press();
		ASSERT_FALSE(page && page->isActiveInTree());
		ASSERT_TRUE(waitFor([&] { return isShown(lobby); }, 3));
	}
}

TEST_F(WholeRoadTest, WhatOpensByItselfComesOneAfterTheOther) {
	// Undoes the 1 that the fixture writes, so that the advice comes up. It has to happen before
	// the account is made from the template.
	server.players.stateTemplate["userData"]["isStrong"] = 0;
	server.players.lobbyNews.push_back([](nlohmann::json& answer, Player&) {
		answer["luckybag"] = {{{"commodityID", 1}, {"canBuy", 1}, {"Remainingtime", "86400000"}, {"show", 0}}};
	});
	enterLobby();
	const std::string advice = "PopupRoot/MainUIUpQuest(Clone)", bag = "PopupRoot/StoreUITequanlibao(Clone)";
	// Waits for the bag's data too. Without that, a missing bag would merely mean that the news
	// hadn't arrived.
	ASSERT_TRUE(waitFor([&] { return isShown(advice) && !SavedData::s_instance->luckies.empty(); }));
	client->app.run(1);
	EXPECT_FALSE(isShown(bag));
	ASSERT_TRUE(tap(advice + "/But_close"));
	ASSERT_TRUE(waitFor([&] { return isShown(bag); }));
	save("lucky_bag");
	EXPECT_FALSE(client->screen.tap(lobby + "/btn_store")) << "what lies below isn't meant";
}

}  // namespace
