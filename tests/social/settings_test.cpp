/*
 * Changes settings and sends feedback through the pages, then reads the effect where it lands: the
 * device's quality, the particles' abundance, a feedback file. Pages are closed and opened again
 * to show what was kept, and refused answers show that the player's words stay.
 */
#include <fstream>

#include "devserver/menus/feedback.h"
#include "engine/motion/particles.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "framework/audio/audio2d.h"
#include "framework/audio/audio_cache.h"
#include "tests/social/social_fixture.h"

namespace {

class SettingsTest : public SocialPages<LobbyTest> {
protected:
	SettingsTest() {
		// Sound is set up before a page with its volume slider opens. The cache is stored first,
		// as part of the call that makes Audio2D from it.
		SavedContext::s_audio2D = Audio2D::create(SavedContext::s_audioCache = std::make_shared<AudioCache>());
	}
	// Quality and abundance outlive the test, so they are put back for whichever comes next.
	~SettingsTest() override {
		Device::setQualityLevel(5);
		Particles::abundance = 1;
	}
	static constexpr std::string_view options = "common_ban_haoyouliebiao/common_ban_fashineirong/";
	static bool isChosen(Object& panel, std::string_view option) {
		return panel.at(options).at<Image>(option).spriteName() == "store_btn_on";
	}
};

TEST_F(SettingsTest, AtHomeAndInAMatchTheyAreTheSameAndDoSomething) {
	// A value kept from an earlier run would hide the default that is checked below.
	Preferences::remove("pref_val_texiao");
	Object& home = show("SetingUIPage");
	EXPECT_TRUE(isChosen(home, "Text_texiao/Btn_gx")) << "many sparks until the player says otherwise";
	save("settings");

	Object& match =
	    *ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/SetingsUI/set_xitong", canvas);
	// SetData(Match) leaves But_tc and But_fk turned off; the remaining options must do what those
	// at home do.
	match.getOrAdd<SetingUIPanel>().SetData(SetingUIPanel::Match);
	EXPECT_FALSE(match.at("But_tc").isActive());
	EXPECT_FALSE(match.at("But_fk").isActive());
	match.at(options).at<Button>("Text_huazhi/Btn_pt").click();
	EXPECT_EQ(Device::qualityLevel(), 2);
	match.at(options).at<Button>("Text_texiao/Btn_close").click();
	EXPECT_EQ(Particles::abundance, 0);
	match.at(options).at<Slider>("Text_yinyue/Slider").setValue(.25f);
	save("settings_match");
	match.at<Button>("common_ban_haoyouliebiao/Button").click();
	EXPECT_FALSE(match.isActive());

	// Home was open all the while; it is closed and shown again before it has to display the
	// values chosen in the match.
	home.at<Button>("common_ban_haoyouliebiao/Button").click();
	show("SetingUIPage");
	EXPECT_TRUE(isChosen(home, "Text_huazhi/Btn_pt") && isChosen(home, "Text_texiao/Btn_close"));
	EXPECT_FALSE(isChosen(home, "Text_texiao/Btn_gx"));
	EXPECT_FLOAT_EQ(home.at(options).at<Slider>("Text_yinyue/Slider").value(), .25f);
}

TEST_F(SettingsTest, FeedbackArrivesAndIsKeptWhenItDoesNot) {
	std::string file = testing::TempDir() + "feedback.jsonl";
	std::remove(file.c_str());
	keepFeedbackIn(file);
	show("SetingUIPage");
	UIPage::registered("SetingUIPage")->gameObject->at<Button>("But_fk").click();
	app->run(.1);
	Object& page = *UIPage::registered("FeedbackUIPage")->gameObject;
	auto& words = page.at<InputField>("common_ban_haoyouliebiao/common_ban_fashineirong/InputField");
	auto& send = page.at<Button>("Button8");
	send.click();  // an empty page isn't sent
	EXPECT_EQ(server().count("/feedback"), 0);

	words.setText("The soup looked at me.");
	page.at<Button>("Button2").click();
	page.at<Button>("Button4").click();
	// Button7 is pressed twice and so is off again; the two others are what the note's "about"
	// holds in the end.
	page.at<Button>("Button7").click();
	page.at<Button>("Button7").click();
	save("feedback");
	server().script("/feedback", {.status = 404, .times = 1});
	send.click();
	ASSERT_TRUE(wait([&] { return send.isInteractable(); }));
	EXPECT_EQ(words.text(), "The soup looked at me.");
	EXPECT_TRUE(page.isActive());
	save("feedback_lost");

	server().script("/feedback", {.status = 404, .delay = .1, .times = 1});
	// The second refusal comes back to a closed page, and the words must still be there when it is
	// opened again.
	send.click();
	page.at<Button>("common_ban_haoyouliebiao/Button").click();  // closed before it comes back
	ASSERT_TRUE(wait([&] { return send.isInteractable(); }));
	EXPECT_EQ(words.text(), "The soup looked at me.");
	UIPage::ShowPage("FeedbackUIPage");
	app->run(2);

	send.click();
	ASSERT_TRUE(wait([&] { return !page.isActive(); }));
	EXPECT_EQ(words.text(), "");
	save("feedback_sent");
	std::ifstream in(file);
	std::string line;
	ASSERT_TRUE(std::getline(in, line));
	auto note = Json::parse(line);
	EXPECT_EQ(note["words"], "The soup looked at me.");
	EXPECT_EQ(note["about"], textOf("PopupRoot_youXi") + textOf("PopupRoot_chongZhi"));
	// One line in all: neither refused attempt may have been written.
	EXPECT_FALSE(std::getline(in, line));
	keepFeedbackIn("");
}

}  // namespace
