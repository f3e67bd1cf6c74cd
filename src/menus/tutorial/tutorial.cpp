/*
 * Registers the tutorial's pages and components with the framework and subscribes to scene
 * switches, so that leaving the home scene stops a running HomeGuide.
 */
#include "tutorial/tutorial.h"

#include "framework/framework.h"
#include "framework/scene_switch.h"
#include "tutorial/all_guide.h"
#include "tutorial/choose_guide_page.h"
#include "tutorial/guide_jump_controller.h"
#include "tutorial/guide_ui_page.h"
#include "tutorial/lesson_page.h"
#include "tutorial/room_ui_training.h"

void registerTutorial() {
	UIPage::registerPage<ChooseGuidePage>();
	UIPage::registerPage<GuideUIPage>();
	UIPage::registerPage<RoomUIFirstStart>();
	UIPage::registerPage<RoomUISecondStart>();
	UIPage::registerPage<RoomUITraining>();
	REGISTER_COMPONENT(AllGuide);
	REGISTER_COMPONENT(GuideJumpController);
	SceneSwitch::left.add([](int scene) {
		// The guide is null for other scenes, without a UIRoot, and when the root holds no
		// HomeGuide.
		auto* guide =
		    scene == SceneSwitch::Home && UIRoot::Instance ? UIRoot::Instance->normalRoot->get<HomeGuide>() : nullptr;
		if (guide) guide->StopExplaining();
	});
}
