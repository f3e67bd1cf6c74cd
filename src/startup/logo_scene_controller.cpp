/*
 * Opens the start bundles, then places the notice page and gives it the panel that carries the
 * start-up on.
 */
#include "startup/logo_scene_controller.h"

#include "framework/framework.h"
#include "startup/load_notice_panel.h"
#include "startup/start_bundles.h"

void LogoSceneController::LoadMain() {
	PATCHABLE(LogoSceneController::LoadMain, this);
	StartBundles::Open();
	if (Object* page = place("NoHotFix/privateRes/prefabs/LoadUI/LoadNoticeUIPage2")) page->add<LoadNoticePanel>();
}
