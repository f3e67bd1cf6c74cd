#pragma once

#include <map>

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "map_tools/map_files.h"
#include "tables/rows/map_rows.h"

// The map preview: lays out one arena with its buildings just as a match does, so that a designer can look at it
// without starting one.
class MapFightController : public Component {
public:
	static constexpr int size = 90;  // map units of a cell

	// Throws when the map's tables can't be read; an unknown map stays empty, with a line in the log.
	void Show(const std::string& mapId, const MapFiles& files);

	FIELDS(MapFightController, Component, floorPanel, staticBuildPanel, buildPanel)

private:
	bool FloorClone(const std::string& mapName);
	void BuildClone(const BuildMapEntity& placement);
	const BuildEntity* GetBuildDaraById(int id) const;

	Ref<Object> floorPanel;
	Ref<Object> staticBuildPanel;  // what stands in nobody's way
	Ref<Object> buildPanel;
	std::vector<BuildEntity> buildEntities;
	std::map<std::string, Ref<Object>> builds;  // by cell, "x:y"
};
