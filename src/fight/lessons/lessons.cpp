/*
 * Makes both lesson controllers known to the engine under their class names.
 */
#include "lessons/lessons.h"

#include "framework/framework.h"
#include "lessons/guide_ai_controller.h"
#include "lessons/guide_ui_controller.h"

void registerLessons() {
	REGISTER_COMPONENT(GuideUIController);
	REGISTER_COMPONENT(GuideAIController);
}
