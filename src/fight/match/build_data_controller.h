#pragma once

#include "engine/core/component.h"
#include "tables/rows/map_rows.h"

// Tells which placement of the map a building, box, trap or patch of grass is.
class BuildDataController : public Component {
public:
	void SetData(const BuildMapEntity& placement, const BuildEntity& type) {
		buildMapEntity = placement;
		buildEntity = type;
	}
	const BuildMapEntity& GetData() const { return buildMapEntity; }
	const BuildEntity& GetType() const { return buildEntity; }

private:
	BuildMapEntity buildMapEntity;
	BuildEntity buildEntity;
};
