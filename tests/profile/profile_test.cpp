/*
 * Opens the player's own profile page in a lobby with a test server and works it as a player
 * would: by clicks, typed keys and long presses. Requests are answered while the app runs, so
 * after a click the tests wait for a visible sign of the answer, such as a closed panel, a button
 * that can be used again or a changed User. What the page shows is then compared with that shared
 * User.
 */
#include "profile/profile.h"

#include "engine/canvas/caret.h"
#include "framework/state/pref_val_set.h"
#include "profile/info_ui_page.h"
#include "profile/public_ui_head_edit.h"
#include "tests/lobby/lobby_fixture.h"
#include "tests/picture.h"
#include "widgets/key_taps.h"

namespace {

class ProfileTest : public LobbyTest {
protected:
	// The pages are registered before one is shown, and the player's state is set before the lobby
	// opens, since what would cover the profile is decided from it.
	ProfileTest() {
		registerProfile();
		PrefValSet::saveInfo(1);
		user().Stronger = 1;  // the day's advice would lie over the page
		change({{"userData", {{"isStrong", 1}}}});
		open();
		UIPage::ShowPage("InfoUIPage", 0);
		app->run(0.1);
	}

	Object& profile() { return canvas.at("Home/InfoUIPage(Clone)"); }
	Object& account() { return profile().at("tabcontrol/Panels/panel0"); }
	User& user() { return SavedData::s_instance->m_user; }
	std::string nameShown() { return account().at<Text>("input_name/Text").text(); }
	void click(std::string_view path) { account().at<Button>(path).click(); }
	bool isAsking(std::string_view panel) { return account().at(panel).isActive(); }
	// Fills in the panel's field and presses its confirming button, without waiting for the
	// server.
	void answer(std::string_view panel, std::string_view text) {
		account().at(panel).at<InputField>("text_info/input_uid").setText(std::string(text));
		click(fmt::format("{}/btn_goumai", panel));
	}

	// Needs the page to be registered, so call openPicker() first.
	Object& picker() { return *UIPage::registered<PublicUIHeadEdit>()->gameObject; }
	std::vector<UIHeadImgItem*> cells() {
		std::vector<UIHeadImgItem*> all;
		picker().at("content/bg_panel/panel/Content").collect(all);
		// Cells of an earlier filling can still hang in the tree though destroyed or switched off;
		// counted along, they would look like duplicates.
		std::erase_if(all, [](auto* cell) { return !cell->object().isActive() || cell->object().isDestroyed(); });
		return all;
	}
	std::vector<int> ids() {
		std::vector<int> all;
		for (auto* cell : cells()) all.push_back(cell->data);
		return all;
	}
	void openPicker() {
		click("ChangeFrameIcon");
		ASSERT_TRUE(wait([&] { return !cells().empty(); }));
	}

	// For looking at.
	void save(const std::string& name) {
		app->run(1);
		savePage(screen, "profile_" + name);
	}
};

TEST_F(ProfileTest, ANewNameTakesACardAndARefusedOneLeavesTheOld) {
	save("account");
	EXPECT_EQ(nameShown(), "Wisp Marlow");
	{
		// The lock is held just for this block, as the server needs the players to answer the
		// requests below.
		std::lock_guard hold(servers().players.lock);
		Player& other = servers().players.create();
		other.hasName = true;
		other.state["userData"]["nickname"] = "Taken";
	}
	click("btn_nameedit");
	ASSERT_TRUE(isAsking("InputName"));
	auto& field = account().at<InputField>("InputName/text_info/input_uid");
	// The field cuts 40 letters to 20.
	field.typed(std::string(40, 'W'));
	EXPECT_EQ(field.text(), std::string(20, 'W'));
	save("rename");
	// The server has its own limit: 21 letters sent past the field are refused by both routes.
	for (auto route : {"/createname", "/newuser"})
		EXPECT_EQ(codeOf(route, {{"type", 1}, {"name", std::string(21, 'W')}}), 1005) << route;
	// Counted before the blank name is sent. Blanks must cause no request, so the one that is
	// added belongs to "Taken".
	int asked = server().count("/newuser");
	answer("InputName", "   ");
	canvas.add<KeyTaps>();
	// What is marked gets replaced by typing, so the blanks don't stay in front of the name.
	Caret::markAll();
	screen.type("Taken");
	screen.key("Return");
	app->run(.1);
	// The button can be used again once the refusal has come.
	ASSERT_TRUE(wait([&] { return account().at<Button>("InputName/btn_goumai").isInteractable(); }));
	EXPECT_EQ(server().count("/newuser"), asked + 1);
	EXPECT_EQ(nameShown(), "Wisp Marlow");
	EXPECT_TRUE(isAsking("InputName"));

	// His own name costs nothing.
	answer("InputName", "Wisp Marlow");
	ASSERT_TRUE(wait([&] { return !isAsking("InputName"); }));
	click("btn_nameedit");

	// The signature that is sent meanwhile doesn't become the name.
	answer("InputName", " <b>Juniper</b> ");
	app->run(2.1);
	auto& change = account().at<Button>("InputAutograph/btn_goumai");
	click("btn_signature");
	EXPECT_FALSE(change.isInteractable()) << "there is nothing to change yet";
	answer("InputAutograph", "Mind the hat.");
	// Both answers have to arrive, each in its own field. The name has lost its outer blanks but
	// kept its tags, which are shown as plain text.
	ASSERT_TRUE(wait([&] { return user().m_signature == "Mind the hat." && user().m_nickname == "<b>Juniper</b>"; }));
	EXPECT_EQ(nameShown(), "<b>Juniper</b>");
	EXPECT_FALSE(isAsking("InputName"));

	// The renaming used up the card, so the same button now leads to the other panel.
	ASSERT_TRUE(wait([&] { return SavedData::s_instance->GiftCards[0].num == 0; }));
	click("btn_nameedit");
	EXPECT_TRUE(isAsking("ChangeName"));
	EXPECT_FALSE(isAsking("InputName"));
	save("no_card");
}

TEST_F(ProfileTest, TheChosenAvatarAndFrameAreWorn) {
	openPicker();
	EXPECT_EQ(ids().size(), GlobalConfigureTable::portraits.size());
	// The avatar being worn comes first in the list.
	EXPECT_EQ(cells()[0]->data, user().m_head);
	EXPECT_TRUE(cells()[0]->img_active->isActive());
	cells()[1]->object().get<Button>()->click();
	int chosen = cells()[1]->data;
	EXPECT_FALSE(cells()[0]->img_active->isActive());
	EXPECT_FALSE(UIPage::registered("ItemMsgPage")) << "the first tap only chooses";
	save("avatars");
	picker().at<Button>("content/btn_confim").click();
	ASSERT_TRUE(wait([&] { return user().m_head == chosen; }));
	EXPECT_FALSE(picker().isActive());

	// Opened twice, everything is there once. What isn't owned is refused, and the picker stays.
	openPicker();
	EXPECT_EQ(ids().size(), GlobalConfigureTable::portraits.size());
	picker().at<Button>("content/btn_main/btn_frame").click();
	EXPECT_EQ(ids().size(), GlobalConfigureTable::PhotoFrames.size());
	save("frames");
	int worn = user().m_headframe;
	auto& confirm = picker().at<Button>("content/btn_confim");
	// The last frame isn't owned. The button coming back tells that the refusal has arrived, so
	// the old frame is compared after it and not too early.
	cells().back()->object().get<Button>()->click();
	confirm.click();
	ASSERT_TRUE(wait([&] { return confirm.isInteractable(); }));
	EXPECT_EQ(user().m_headframe, worn);
	EXPECT_TRUE(picker().isActive());
	cells()[1]->object().get<Button>()->click();
	confirm.click();
	ASSERT_TRUE(wait([&] { return user().m_headframe != worn; }));
	// Changing the frame leaves the avatar chosen before as it was.
	EXPECT_EQ(user().m_head, chosen);
}

TEST_F(ProfileTest, ALongPressTellsWhatARewardIs) {
	Object& button = canvas.at("Home").addChild("btn_grail");
	Object& icon = button.addChild("img");
	icon.add<Image>();
	icon.add("DownBox");
	auto& count = button.addChild("Text").add<Text>();
	count.setText("30");
	// The text could otherwise take the press that is meant for the icon.
	count.setCatchesPointer(false);
	app->step(0.01);
	auto press = [&] { screen.press(screen.worldToCanvas(icon.worldPosition())); };
	auto release = [&] { screen.release(screen.worldToCanvas(icon.worldPosition())); };
	// Looked up anew each time, since the card comes and goes with the press.
	auto card = [&] { return button.find("RewardsOfpackage(Clone)"); };

	// Three presses of 0.3 s make 0.9 s together, more than the 0.6 s that suffice below. They
	// must not add up.
	for (int i = 0; i < 3; ++i) {
		press();
		app->run(0.3);
		release();
	}
	EXPECT_FALSE(card());
	press();
	app->run(0.6);
	ASSERT_TRUE(card());
	EXPECT_EQ(card()->child(1)->get<Text>()->text(), "<color=#ec96fe>Grails x 30</color>");
	release();
	EXPECT_FALSE(card());
}

}  // namespace
