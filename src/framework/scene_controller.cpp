/*
 * Puts copies of built-in templates below the scene's own object and clears them away again,
 * leaving that object itself in place.
 */
#include "framework/scene_controller.h"

#include "framework/framework.h"

void SceneController::Destory() {
	PATCHABLE(SceneController::Destory, this);
	object().destroyChildren();
}

Object* SceneController::place(std::string_view resourcePath) {
	PATCHABLE(SceneController::place, this, resourcePath);
	Object* made = ResourceMgr::Instance().CreateGameObject(resourcePath, object());
	if (!made) logError("no template \"{}\"", resourcePath);
	return made;
}
