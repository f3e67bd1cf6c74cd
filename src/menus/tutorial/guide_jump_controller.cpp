#include "tutorial/guide_jump_controller.h"

#include "engine/canvas/pointer.h"
#include "engine/canvas/screen.h"
#include "widgets/home_guide.h"
#include "widgets/level_up.h"

// A sentence, for which there is no light; what has been won; the story of a pet.
bool GuideJumpController::isReading() const {
	Object* story = object().find("HeroUIDetails");
	return !lit || object().getInChildren<UpLevelPage>() || (story && story->isActive());
}

void GuideJumpController::Update() {
	constexpr float patience = 10;
	if (GlobalVariables::guide != HomeGuide::Heroes || InputHold::active()) return;
	auto* light = Spotlight::current();
	Ref<Object> before = std::exchange(lit, Ref<Object>(light ? light->target() : nullptr));
	bool isNew = lit.get() != before.get(), isTouched = Screen::current() && Screen::current()->wentDown();
	cd = isNew || isTouched || isReading() ? 0 : cd + App::instance().deltaTime();
	if (cd <= patience) return;
	cd = 0;  // a report that fails is made again after another while
	auto* guide = object().getInParents<HomeGuide>();
	if (!guide) return;
	guide->StopExplaining();
	guide->Guide();
	UIPage::ShowPage("MainUIPage");
}
