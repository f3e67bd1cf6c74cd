#pragma once

#include <optional>

#include "engine/canvas/graphic.h"
#include "engine/canvas/widgets.h"
#include "engine/core/component.h"
#include "engine/core/object.h"
#include "map_tools/map_files.h"
#include "tables/rows/map_rows.h"

// The map editor, where designers lay out an arena on its grid: they pick a map, put buildings into cells, mark floor
// cells, lay the pieces along the map's edges, and save each of these as a table.
class MapController : public Component {
public:
	static constexpr int size = 90;  // map units of a cell

	struct Cell {
		int x = 0, y = 0;
		bool operator==(const Cell&) const = default;
	};
	static Cell GetMatrix(Vec2 point);  // the cell of a place on the map

	void Open(MapFiles tables);  // makes a button for each kind of building
	void LoadMapBtn(const std::string& name);
	void AddBuild(const std::string& label);
	void Remove();
	void FloorBar();
	void Save();
	void Side();
	void SideSave();

	FIELDS(MapController, Component, createBtnPanel, buildBtn, floor, side, ui, zuobiaoTxt, clearBtn, saveBtn, floorBtn,
	       sideBtn, sideSaveBtn)

private:
	// What stands in a cell: its row in the table and what is seen of it.
	template <class Row>
	struct Placed {
		Row row;
		Ref<Object> shown;
	};
	template <class Row>
	using Layer = std::vector<Placed<Row>>;

	void Awake() override;
	void Update() override;
	void AddFloor();
	void BuildClone(const BuildMapEntity& placement);
	void FloorClone(const FloorEntity& tile);
	void ResetData();
	void ShowMode();
	template <class Row>
	bool RemoveFrom(Layer<Row>& layer);
	template <class Row>
	void SaveLayer(const std::string& name, Layer<Row>& layer);
	void Try(const std::function<void()>& step);  // tells the designer what went wrong
	const BuildEntity* GetBuildDaraById(int id) const;
	const BuildEntity* GetBuildDataByName(const std::string& name) const;
	const MapEntity* GetMapByName(const std::string& name) const;
	const WallEntity* GetWallByName(std::string_view name) const;

	Ref<Object> createBtnPanel;  // has a button for each map, which says its name
	Ref<Object> buildBtn;        // the first kind of building; the others are made like it
	Ref<Object> floor, side;     // where the map and its edges are laid out
	Ref<Object> ui;              // everything that stays on the screen, which wanders over the map
	Ref<Text> zuobiaoTxt;        // the chosen cell, or what went wrong
	Ref<Button> clearBtn, saveBtn, floorBtn, sideBtn, sideSaveBtn;

	std::optional<MapFiles> files;
	std::vector<MapEntity> mapEntities;
	std::vector<BuildEntity> buildEntities;
	std::vector<WallEntity> wallEntities;

	std::string selectMap;
	Ref<Object> floorClone;
	Layer<BuildMapEntity> builds;
	Layer<FloorEntity> floors;
	bool isFloorBar = false;  // floor cells are shown and changed, not buildings
	Cell selectPos;
};
