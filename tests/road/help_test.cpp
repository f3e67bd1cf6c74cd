/*
 * Opens page after page, lays its help over it and clicks through the steps, checking that the
 * note in view has something to light and that its words fit their boxes. The table pairs a help
 * with the page it belongs to and the data that page is shown with.
 */
#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"
#include "framework/state/hero_choice.h"
#include "tests/road/road_fixture.h"
#include "widgets/help_ui_panel.h"

namespace {

// Every help over its page: each step lights something that is there, and its words can be read beside it.
TEST_F(WholeRoadTest, EveryHelpPointsAtWhatItIsAbout) {
	enterLobby();
	HeroChoice::str_list = {"1"};
	struct Case {
		const char* help;
		const char* page;
		PageData data;
	};
	for (auto& [name, pageName, data] : {Case {"main", "", {}},
	                                     {"fight", "RoomUIPrepare", 1},
	                                     {"fight", "RoomUIPrepare", 25},  // the first duel: no rank to protect
	                                     {"hero", "PackageUIPage", {}},
	                                     {"awaken", "AwakenUIPage", 0},
	                                     {"genius", "DowerUIPage", {}},
	                                     {"horoscope", "AstrologyUIPage2", {}},
	                                     {"friends", "FriendUIPage", {}},
	                                     {"store", "StoreUIPage", {}},
	                                     {"quest", "DailyTask", 2},
	                                     {"info", "InfoUIPage", {}}}) {
		// An empty page name means the lobby itself, whose help is laid over Home; nothing is
		// opened or closed for it.
		Object* page = find("Home");
		if (*pageName) {
			UIPage::ShowPage(pageName, data);
			page = UIPage::registered(pageName)->gameObject.get();
		}
		client->app.run(1);
		HelpUIPanel* panel = HelpUIPanel::over(*page, name);
		ASSERT_TRUE(panel) << name;
		Object& help = panel->object();
		// The click at the end of the round leads to the next step. After the last one the help
		// turns inactive, which ends the loop.
		for (int step = 1; help.isActive(); ++step) {
			SCOPED_TRACE(fmt::format("{} {}", name, step));
			save(fmt::format("help_{}_{}", name, step));
			std::vector<HelpNote*> notes;
			help.collect(notes);
			// The notes of other steps are collected too, so the hidden ones are dropped; exactly
			// one may remain.
			std::erase_if(notes, [](auto* note) { return !note->object().isActiveInTree(); });
			ASSERT_EQ(notes.size(), 1u);
			EXPECT_TRUE(notes[0]->light->isActive()) << "nothing at " << notes[0]->target;
			std::vector<Text*> words;
			notes[0]->ban->collect(words);
			// The height the text would like is held against the height it has: more would run out
			// of its box.
			for (auto* text : words) EXPECT_LE(text->preferredSize().y, text->object().size().y) << text->text();
			help.at<Button>("button").click();
		}
		if (*pageName) UIPage::ClosePage();
	}
}

}  // namespace
