#pragma once

#include "engine/platform/preferences.h"
#include "framework/utils/time_utils.h"
#include "profile/profile.h"
#include "quests/daily_task.h"
#include "quests/quests.h"
#include "tests/rooms/room_fixture.h"

// The quest pages of a player who is connected to all servers, with others beside.
class QuestsTest : public RoomTest {
protected:
	QuestsTest() {
		// The lobby has nothing to say today.
		Preferences::setInt("Stronger_" + SavedData::s_instance->m_user.m_uid, TimeUtils::dayOfMonth());
		registerProfile();
		registerQuests();
		app->run(.1);
		if (auto* advice = UIPage::registered("MainUIUPQuest")) advice->Hide();
	}

	int owned(int item) {
		return onServer([&](Player& player) { return player.owned(1, item); });
	}

	// Shows a tab of the quest page and waits until it is filled.
	void openTab(int tab) {
		UIPage::ShowPage<DailyTask>(tab);
		if (tab != DailyTask::Chat) answered(quests().at<Text>("awaken_ban_zong/common_ban_huobi (7)/shengbei"));
		app->run(.3);
	}
	// Waits until the answer to what the page has just asked fills that text.
	void answered(Text& text) {
		text.setText("?");
		EXPECT_TRUE(wait([&] { return text.text() != "?"; }));
	}
	Object& quests() { return canvas.at("Home/QuestUIMain(Clone)"); }
	bool sees(std::string_view path) { return quests().at(path).isActiveInTree(); }
	std::string read(std::string_view path) { return quests().at<Text>(path).text(); }
	void tap(std::string_view path) { EXPECT_TRUE(screen.tap("Home/QuestUIMain(Clone)/" + std::string(path))) << path; }
	// What the player just got, in the pop-up over everything; it is closed then.
	bool gotReward() {
		Object* page = nullptr;
		bool shown = wait([&] {
			page = canvas.find("PopupRoot/PublicUIRewardPage(Clone)");
			return page && page->isActiveInTree();
		});
		if (shown) UIPage::registered("PublicUIRewardPage")->Hide();
		return shown;
	}
	// Toasts and prompts that are still to be read.
	std::string told() {
		std::vector<Text*> texts;
		canvas.collect(texts);
		std::string all;
		for (auto* text : texts)
			if (text->object().name() == "tx_toast" && text->object().isActiveInTree()) all += text->text() + "|";
		return all;
	}

	static constexpr int coins = 100043, luckyCat = 100859, tarotCard = 100860;
};
