#pragma once

#include "lobby/main_ui_page.h"
#include "net/page_controller.h"
#include "net/records/heroes.h"

// Fetches the player's state, and opens the win box.
class MainUIPage::Controller : public PageController<MainUIPage> {
public:
	using PageController::PageController;

	void reqThirdGetData();
	void reqThirdBoxReward();

private:
	void OnData(const RespThirdGetData& answer);
	void OnBoxReward(const RespThirdBoxReward& answer);
};
