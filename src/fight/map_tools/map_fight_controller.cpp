/*
 * Builds an arena out of templates: first the floor, then one object for each placement row. A
 * placement carries only the id of its kind, so the table of kinds has to be read before the first
 * building is made. A building whose kind or template isn't found is logged and left out, and the
 * rest still appear.
 */
#include "map_tools/map_fight_controller.h"

#include <algorithm>

#include "framework/resources/ab_manager.h"

void MapFightController::Show(const std::string& mapId, const MapFiles& files) {
	if (!FloorClone(mapId)) return logWarning("there is no floor called {}", mapId);
	buildEntities = files.read<BuildEntity>("val_builddate");
	for (auto& placement : files.read<BuildMapEntity>(mapId)) BuildClone(placement);
}

bool MapFightController::FloorClone(const std::string& mapName) {
	auto floor = ABManager::LoadResSingle<Template>("perfabmaps", mapName);
	if (!floor) return false;
	instantiate(*floor->root, floorPanel.get()).setLocalPosition({0, 0});
	return true;
}

void MapFightController::BuildClone(const BuildMapEntity& placement) {
	auto* type = GetBuildDaraById(placement.buildId);
	auto look = type ? ABManager::LoadResSingle<Template>("build", type->name_nk) : nullptr;
	if (!look) return logWarning("building {}: there is no kind {}", placement.id, placement.buildId);
	static constexpr int standing[] {1, 2, 4, 21, 22, 23};
	bool stands = std::ranges::find(standing, type->typeid_) != std::end(standing);
	Object& build = instantiate(*look->root, stands ? buildPanel.get() : staticBuildPanel.get());
	// Rows count in cells: x 3, y 2 lands at (270, 180).
	build.setLocalPosition(Vec2 {float(placement.x), float(placement.y)} * size);
	builds[fmt::format("{}:{}", placement.x, placement.y)] = build;
}

const BuildEntity* MapFightController::GetBuildDaraById(int id) const {
	auto found = std::ranges::find(buildEntities, id, &BuildEntity::id);
	return found == buildEntities.end() ? nullptr : &*found;
}
