/*
 * Puts a single template under its own scene root through place.
 */
#include "startup/tuning_scene_contorller.h"

#include "framework/framework.h"

void TuningSceneContorller::LoadMain() {
	PATCHABLE(TuningSceneContorller::LoadMain, this);
	place("NoHotFix/privateRes/prefabs/SetingsUI/set_huazhixuanze");
}
