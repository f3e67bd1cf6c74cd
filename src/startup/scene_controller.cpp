/*
 * Lets a scene controller empty its root, reach StartCS above it and build templates beneath it; a
 * template that can't be made is logged and gives null.
 */
#include "startup/scene_controller.h"

#include "framework/framework.h"
#include "startup/start_cs.h"

void SceneController::Destory() {
	PATCHABLE(SceneController::Destory, this);
	object().destroyChildren();
}

StartCS& SceneController::startCS() const { return *object().getInParents<StartCS>(); }

Object* SceneController::place(std::string_view resourcePath) {
	PATCHABLE(SceneController::place, this, resourcePath);
	Object* made = ResourceMgr::Instance().CreateGameObject(resourcePath, object());
	if (!made) logError("no template \"{}\"", resourcePath);
	return made;
}
