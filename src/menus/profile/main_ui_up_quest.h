#pragma once

#include <array>
#include <memory>

#include "framework/pages/ui_page.h"
#include "net/records/quests.h"
#include "profile/main_ui_up_quest_item.h"
#include "widgets/home_guide.h"

// Seven steps that make a new player stronger, each in another corner of the game. The server knows the step, counts
// and rewards; the player may look one step ahead.
class MainUIUPQuest : public UIPage {
public:
	MainUIUPQuest();
	~MainUIUPQuest() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void Hide() override;

private:
	class Controller;
	void ShowStep(const RespValStrong& answer);
	void PageAllFlase();
	void Turn(int by);  // to the step ahead, or back
	void Close();
	void ContinueGuide();
	HomeGuide* lesson() const;  // while it leads through here
	MainUIUPQuestItem* page(int step) const;

	std::array<Ref<MainUIUPQuestItem>, 7> pageGame;
	int pageId = 1;  // the shown step
	int dataId = 1;  // the player's
	std::unique_ptr<Controller> m_controller;
};
