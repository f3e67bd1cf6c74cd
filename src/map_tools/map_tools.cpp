/*
 * Builds a canvas with a scene template on it and lets the scene's MapFightController show one
 * arena. The scene is made first, because the controller is found inside it.
 */
#include "map_tools/map_tools.h"

#include "engine/assets/assets.h"
#include "engine/canvas/screen.h"
#include "engine/classes.h"
#include "engine/core/app.h"
#include "engine/platform/settings.h"
#include "framework/resources/ab_manager.h"
#include "map_tools/camera_follower.h"
#include "map_tools/map_fight_controller.h"

namespace {

Object& openScene(const char* scene) {
	// Both registrations come before instantiate, since the templates name their component
	// classes.
	registerEngineClasses();
	registerMapTools();
	// Set before any map is shown, so that bundles are looked for in the shipped folder.
	ABManager::LocalAddress = Paths::shippedBundles() + "/";
	Object& canvas = App::instance().root().addChild("Canvas");
	canvas.setTag("MainCanvas");
	canvas.add<Canvas>();
	return instantiate(*Assets::resource<Template>(scene)->root, &canvas);
}

}  // namespace

Object& openPreview(const std::string& mapId, const std::string& folder) {
	Object& scene = openScene("map_tools/preview");
	scene.at<MapFightController>("map").Show(mapId, MapFiles(folder));
	return scene;
}

void registerMapTools() {
	REGISTER_COMPONENT(MapFightController);
	REGISTER_COMPONENT(CameraFollower);
}
