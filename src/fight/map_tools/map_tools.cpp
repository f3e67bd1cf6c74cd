/*
 * Starts as much of the game as the map tools need and puts their scenes on one canvas. The
 * constructor registers the component classes and loads the data bundle; opening a scene then
 * instantiates its template, finds the controller in it by path and hands it the map files. The
 * destructor resets the framework.
 */
#include "map_tools/map_tools.h"

#include "engine/assets/assets.h"
#include "engine/classes.h"
#include "engine/platform/paths.h"
#include "engine/platform/settings.h"
#include "framework/framework.h"
#include "framework/resources/ab_manager.h"
#include "map/map.h"
#include "map_tools/camera_follower.h"
#include "map_tools/map_controller.h"
#include "map_tools/map_fight_controller.h"
#include "tables/global_configure_table.h"

namespace {

MapFiles files() {
	return MapFiles(Settings::get("maps", Paths::persistentData() + "/mapData"));
}

}  // namespace

// Members are initialised in the order of their declaration, so app has to stay declared ahead of
// canvas, which is a child of its root.
MapTools::MapTools(Screen::Options options) : screen(std::move(options)), canvas(app.root().addChild("Canvas")) {
	registerEngineClasses();
	registerFramework();
	registerMap();
	REGISTER_COMPONENT(MapController);
	REGISTER_COMPONENT(MapFightController);
	REGISTER_COMPONENT(CameraFollower);
	ABManager::LocalAddress = Paths::shippedBundles() + "/";
	ABManager::LoadAB("data");
	GlobalConfigureTable::InitTexts();
	canvas.setTag("MainCanvas");
	canvas.add<Canvas>();
}

MapTools::~MapTools() {
	resetFramework();
}

Object& MapTools::openScene(const char* scene) {
	auto look = Assets::resource<Template>(scene);
	if (!look) throw std::runtime_error(fmt::format("there is no {}", scene));
	return instantiate(*look->root, &canvas);
}

Object& MapTools::openEditor() {
	Object& scene = openScene("map_tools/editor");
	scene.at<MapController>("editor").Open(files());
	return scene;
}

Object& MapTools::openPreview(const std::string& mapId) {
	Object& scene = openScene("map_tools/preview");
	scene.at<MapFightController>("map").Show(mapId, files());
	return scene;
}
