/*
 * Shows, closes and destroys small test pages through the static functions of UIPage and checks
 * what they were told and in which order. The pages write their calls into one shared list, which
 * take() empties as it reads, so an expectation covers just what happened since the previous
 * reading. The fixture provides a stage and a fake bundle from which the pages build their
 * objects. Besides the list, the tests look at the back stack, the pop-up root and the state of
 * single pages.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/pages/page_main.h"
#include "stage.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> seen;  // what pages were told, in order

// The letter is part of the type, so Lobby and Store are two classes although their type and mode
// agree. That lets UIPage register them apart.
template <UIType Type, UIMode Mode, char letter>
struct Page : UIPage {
	Page() : UIPage(Type, Mode, UICollider::None) {
		// Must match the bundle "test" and the asset "page" that the fixture puts in place.
		uiPath = "test/page";
		isAssetBundle = true;
	}
	void Awake(Object& go) override {
		tell("awake");
		UIPage::onClick("button", this, &Page::Press);
		(void)go;
	}
	// The data's text follows without a space: ShowPage<Help>(7) gives "H show7", a call without
	// data plain "H show".
	void Refresh() override { tell("show" + data().text()); }
	void Hide() override {
		tell("hide");
		UIPage::Hide();
	}
	void onHandleMsg(HandlerMessage&) override { tell("message"); }
	void Press() { tell("press"); }
	void tell(const std::string& what) { seen.push_back(std::string(1, letter) + " " + what); }
};
using Lobby = Page<UIType::Normal, UIMode::HideOther, 'L'>;
using Store = Page<UIType::Normal, UIMode::HideOther, 'S'>;
using Help = Page<UIType::Normal, UIMode::NeedBack, 'H'>;
using Popup = Page<UIType::PopUp, UIMode::DoNothing, 'P'>;

struct Pages : testing::Test {
	Stage stage;
	Pages() {
		auto bundle = std::make_shared<FakeBundle>();
		bundle->assets["page"] = Assets::parseTemplate(R"(<page name="page"><button name="button"/></page>)");
		// Entered under its name as if it had been loaded, so no bundle file is needed.
		ABManager::NameToAB["test"] = bundle;
		// The list is global and may still hold what an earlier test didn't read.
		seen.clear();
	}
	static std::vector<std::string> take() { return std::exchange(seen, {}); }
	// Spells the back stack from the bottom to the top. The casts also accept classes derived from
	// these pages.
	static std::string stack() {
		std::string text;
		for (auto& page : UIPage::currentPageNodes()) {
			if (dynamic_cast<Lobby*>(page.get())) text += 'L';
			if (dynamic_cast<Store*>(page.get())) text += 'S';
			if (dynamic_cast<Help*>(page.get())) text += 'H';
		}
		return text;
	}
};

TEST_F(Pages, TheBackStackLeadsBackWithoutData) {
	UIPage::ShowPage<Lobby>();
	UIPage::ShowPage<Help>(7);
	UIPage::ShowPage<Popup>("a:b");
	EXPECT_THAT(take(), ElementsAre("L awake", "L show", "H awake", "H show7", "P awake", "P showa:b"));
	EXPECT_EQ(stack(), "LH") << "pop-ups stay off it";
	UIPage::ShowPage<Store>();
	// Lobby was still visible, as Help with NeedBack hides nobody. Store is shown first, then the
	// others hide from the top down, while the pop-up is left alone.
	EXPECT_THAT(take(), ElementsAre("S awake", "S show", "H hide", "L hide"));

	UIPage::ClosePage();
	EXPECT_THAT(take(), ElementsAre("H show", "S hide"));
	UIPage::ShowPage<Lobby>();
	EXPECT_EQ(stack(), "HL") << "a page shown again moves to the top";
	take();
	// Help isn't told to hide twice but does leave the stack. Were it still there, the next
	// ClosePage() would leave H instead of L.
	UIPage::ClosePage<Help>();
	EXPECT_THAT(take(), ElementsAre()) << "hidden already";
	UIPage::ClosePage();
	EXPECT_EQ(stack(), "L") << "the last page stays";
	EXPECT_TRUE(UIPage::registered<Lobby>()->isActive());
	EXPECT_THAT(take(), ElementsAre());
	UIPage::ClosePage(UIPage::registered<Popup>());
	EXPECT_THAT(take(), ElementsAre("P hide"));
}

TEST_F(Pages, APageWhoseObjectWasDestroyedIsBuiltAgain) {
	UIPage::ShowPage<Store>();
	auto* store = UIPage::registered<Store>();
	MainLooper::instance()->sendMessage({store, &UIPage::handleMsgDispatch}, 1);
	stage.frames(1);
	EXPECT_THAT(take(), ElementsAre("S awake", "S show", "S message"));

	// Destroys the widgets but not the page, which stays registered; the pointer remains good for
	// the checks below.
	stage.canvas.at("Home").destroyChildren();
	stage.frames(1);
	EXPECT_TRUE(store->hasDestroy());
	EXPECT_FALSE(store->isActive());
	MainLooper::instance()->sendMessage({store, &UIPage::handleMsgDispatch}, 1);
	stage.frames(1);
	EXPECT_THAT(take(), ElementsAre()) << "a late answer reaches no dead widget";

	UIPage::ShowPage<Store>();
	stage.frames(1);
	EXPECT_FALSE(store->hasDestroy());
	store->gameObject->at<Button>("button").click();
	// Awake has to run again because the button it listened to went with the old object.
	EXPECT_THAT(take(), ElementsAre("S awake", "S show", "S press"));
}

TEST_F(Pages, ReturningToTheLobbyForgetsThePagesFromBefore) {
	UIPage::registerPage<Lobby>("MainUIPage");
	UIPage::registerPage<Store>("ChooseGuidePage");
	// Sits on Home itself, so destroying the children of Home leaves this reference valid.
	auto& main = stage.canvas.at("Home").add<PageMain>();
	UIPage::ShowPage<Store>();
	UIPage::ShowPage<Help>();
	GlobalVariables::guide = 17;
	stage.canvas.at("Home").destroyChildren();
	main.Init();
	EXPECT_EQ(stack(), "L");
	stage.frames(2);
	take();
	UIPage::ClosePage();
	EXPECT_THAT(take(), ElementsAre()) << "nothing from before the match comes back";
	GlobalVariables::guide = 0;
	main.Init();
	// Init() starts the stack afresh; had it added to the old one, this would be "LS".
	EXPECT_EQ(stack(), "S");
}

TEST_F(Pages, OpenByNameOrJumpIdAndSayWhenTheyArentThere) {
	UIPage::registerPage<Store>("StoreUIPage");
	JumpPage::Jump(21);
	EXPECT_EQ(stack(), "");
	JumpPage::Jump(8);
	// Id 8 hands the page the number 0, hence "show0", while "9;x" below opens the same page
	// without data.
	EXPECT_THAT(take(), ElementsAre("S awake", "S show0"));
	ValIndex::fType2PageObj("9;x");
	EXPECT_THAT(take(), ElementsAre("S show"));

	JumpPage::Jump(11);
	auto& popups = *UIRoot::Instance->popupRoot;
	ASSERT_EQ(popups.childCount(), 1u);
	EXPECT_FALSE(popups.child(0)->at<Text>("bg_toast/tx_toast").text().empty());
	// 91 frames of 1/60 second are just over one and a half seconds, by which time the toast has
	// removed itself.
	stage.frames(91);
	EXPECT_EQ(popups.childCount(), 0u);
}

TEST_F(Pages, TheInvitationListHidesForAllButLobbyAndRoom) {
	UIPage::registerPage<Popup>("PublicUIInvitePage");
	UIPage::registerPage<Help>("RoomUIPrepare");
	UIPage::ShowPage("PublicUIInvitePage");
	UIPage::ShowPage("RoomUIPrepare");
	EXPECT_TRUE(UIPage::registered("PublicUIInvitePage")->isActive());
	// The name decides here, not the mode: in the first test the same kind of pop-up stays when
	// Store is shown.
	UIPage::ShowPage<Store>();
	EXPECT_FALSE(UIPage::registered("PublicUIInvitePage")->isActive());
}

TEST_F(Pages, ARoutineOfAPageEndsWhenItHides) {
	struct Clocked : Store {
		int ticks = 0;
		Routine Tick() {
			for (;; ++ticks) co_await nextFrame();
		}
		void Refresh() override { start(Tick(), "Tick"); }
	};
	UIPage::ShowPage<Clocked>();
	auto* page = UIPage::registered<Clocked>();
	stage.frames(3);
	page->Hide();
	// Read after hiding, so a routine that went on would raise the count during the next three
	// frames.
	int ticks = page->ticks;
	EXPECT_GT(ticks, 0);
	stage.frames(3);
	EXPECT_EQ(page->ticks, ticks);
}

TEST_F(Pages, WideningTakesSevenFrames) {
	struct Wide : Store {
		Wide() { effect = true; }
	};
	UIPage::ShowPage<Wide>();
	auto& page = *UIPage::registered<Wide>()->gameObject;
	stage.frames(6);
	EXPECT_LT(page.scale().x, 1);
	stage.frames(1);
	// Exact on purpose: the seventh step has to land on 1, not merely near it.
	EXPECT_EQ(page.scale().x, 1);
}

}  // namespace
