/*
 * Registers the component classes of the start, so that they can be created by name.
 */
#include "startup/startup.h"

#include "engine/core/component.h"
#include "startup/account/account.h"
#include "startup/bar_rider.h"
#include "startup/bg_panel.h"
#include "startup/disconnected_ui_plane.h"
#include "startup/load_scene_controller.h"
#include "startup/login_scene_controller.h"
#include "startup/logo_scene_controller.h"
#include "startup/moviescene_contorller.h"
#include "startup/openning_text.h"
#include "startup/skip_plot.h"
#include "startup/start_destroy.h"
#include "startup/tuning_scene_contorller.h"
#include "startup/tuning_ui_panel.h"
#include "startup/updatatable_scene_controller.h"

// Has to run before StartCS::Launch: attachControllers looks classes up by name and leaves out
// those it doesn't find. The names in sceneRoots must therefore match these classes letter for
// letter, as in MoviesceneContorller.
void registerStartup() {
	REGISTER_COMPONENT(LogoSceneController);
	REGISTER_COMPONENT(LoadSceneController);
	REGISTER_COMPONENT(UpdatatableSceneController);
	REGISTER_COMPONENT(MoviesceneContorller);
	REGISTER_COMPONENT(TuningSceneContorller);
	REGISTER_COMPONENT(LoginSceneController);
	REGISTER_COMPONENT(openning_text);
	REGISTER_COMPONENT(SkipPlot);
	REGISTER_COMPONENT(TuningUIPanel);
	REGISTER_COMPONENT(BGPanel);
	REGISTER_COMPONENT(BarRider);
	REGISTER_COMPONENT(StartDestroy);
	REGISTER_COMPONENT(DisconnectedUIPlane);
	registerAccount();
}
