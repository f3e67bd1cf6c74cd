#include "tutorial/guide_jump_controller.h"

#include "engine/canvas/pointer.h"
#include "engine/canvas/screen.h"
#include "widgets/home_guide.h"

void GuideJumpController::Update() {
	constexpr float patience = 10;
	if (GlobalVariables::guide != HomeGuide::Heroes || InputHold::active()) return;
	auto* screen = Screen::current();
	cd = screen && screen->wentDown() ? 0 : cd + App::instance().deltaTime();
	if (cd <= patience) return;
	cd = 0;  // a report that fails is made again after another while
	auto* guide = object().getInParents<HomeGuide>();
	if (!guide) return;
	guide->StopExplaining();
	guide->Guide();
	UIPage::ShowPage("MainUIPage");
}
