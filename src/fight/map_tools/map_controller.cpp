/*
 * Runs the map editor: it shows a chosen map, lets the user place and remove buildings and floor
 * cells, and writes them back as tables. Open must come before a map is loaded, since it brings
 * the files and the tables of kinds. A click on the map sets selectPos, the cell that AddBuild,
 * AddFloor and Remove work on. The lists builds and floors pair each table row with the object
 * that shows it, and isFloorBar decides which of the two is seen, edited and saved.
 */
#include "map_tools/map_controller.h"

#include <algorithm>

#include "engine/canvas/screen.h"
#include "framework/resources/ab_manager.h"
#include "framework/resources/resource_mgr.h"
#include "framework/utils/text.h"
#include "tables/global_configure_table.h"

namespace {

const std::string& words(const char* key) {
	return GlobalConfigureTable::GetLanguageValue(key);
}

// The result points into the table itself and is null when nothing fits. Of several rows with the
// same value the first wins.
template <class Rows, class Value, class Field>
auto* firstWith(const Rows& rows, const Value& value, Field field) {
	auto found = std::ranges::find(rows, value, field);
	return found == rows.end() ? nullptr : &*found;
}

std::string labelOf(const Object& button) {
	auto* label = button.getInChildren<Text>();
	return label ? label->text() : "";
}

void setLabel(const Object& button, const std::string& text) {
	if (auto* label = button.getInChildren<Text>()) label->setText(text);
}

// "build_wall" of "build_wall(Clone)" and "build_wall (2)".
std::string_view typeName(std::string_view name) {
	// A name with neither character is kept whole, because substr takes "not found" as "up to the
	// end".
	return name.substr(0, name.find_first_of(" ("));
}

template <class Layer>
auto inCell(Layer& layer, MapController::Cell cell) {
	return std::ranges::find_if(layer, [&](auto& placed) { return placed.row.x == cell.x && placed.row.y == cell.y; });
}

}  // namespace

void MapController::Awake() {
	clearBtn->onClick(this, &MapController::Remove);
	saveBtn->onClick(this, &MapController::Save);
	floorBtn->onClick(this, &MapController::FloorBar);
	sideBtn->onClick(this, &MapController::Side);
	sideSaveBtn->onClick(this, &MapController::SideSave);
	// The label is read at the click, not here. It serves as the map's name, from which LoadMapBtn
	// forms the names of the tables and the floor.
	for (Object* button : createBtnPanel->children())
		button->getOrAdd<Button>().onClick([this, button] { LoadMapBtn(labelOf(*button)); });
}

void MapController::Open(MapFiles tables) {
	files = std::move(tables);
	mapEntities = files->read<MapEntity>("val_map");
	buildEntities = files->read<BuildEntity>("val_builddate");
	wallEntities = files->read<WallEntity>("val_wall");
	for (auto& type : buildEntities) {
		// The first kind takes over the button that is already there; each further one gets a copy
		// beside it.
		Object& button = &type == &buildEntities[0] ? *buildBtn : instantiate(*buildBtn, buildBtn->parent());
		setLabel(button, type.name_ch);
		button.getOrAdd<Button>().onClick([this, label = type.name_ch] { AddBuild(label); });
	}
	ShowMode();
}

void MapController::Update() {
	Screen& screen = *Screen::current();
	if (screen.isKeyDown("Backspace")) Remove();
	if (!screen.wentDown()) return;
	// Climbs from what lies under the pointer through its parents. A press anywhere on the ui
	// panel isn't meant for the map, so the chosen cell survives a click on a button there.
	for (Object* under = screen.hit(screen.pointer()); under; under = under->parent())
		if (ui == under) return;
	selectPos = GetMatrix(ui->localPosition() + screen.pointer());
	zuobiaoTxt->setText(fillIn(words("MapEditor_cell"), {std::to_string(selectPos.x), std::to_string(selectPos.y)}));
	if (isFloorBar) AddFloor();
}

MapController::Cell MapController::GetMatrix(Vec2 point) {
	// Has to be tested before the division: the conversion to int cuts towards zero and would
	// count a point just left of the map as column 0. With a size of 100, the point (250, 30)
	// would lie in cell (2, 0).
	if (point.x < 0 || point.y < 0) return {};
	return {int(point.x) / size, int(point.y) / size};
}

// --- a map ---

void MapController::LoadMapBtn(const std::string& name) {
	if (name == selectMap) return;
	Try([&] {
		auto placements = files->read<BuildMapEntity>(name);  // before anything changes: either may be broken
		auto tiles = files->read<FloorEntity>(name + "_floor");
		auto map = ABManager::LoadResSingle<Template>("perfabmaps", name);
		if (!map) throw std::runtime_error("there is no floor called " + name);
		ResetData();
		selectMap = name;
		// Buildings are made as children of this floor, so it must stand before the first
		// BuildClone. ResetData has to run earlier still, as it removes the previous floor.
		floorClone = instantiate(*map->root, floor.get());
		floorClone->setLocalPosition({0, 0});
		for (auto& placement : placements) BuildClone(placement);
		for (auto& tile : tiles) FloorClone(tile);
	});
}

// Empties both lists along with what they show, so changes that weren't saved are lost. It also
// leaves floor mode: a newly loaded map opens with its buildings.
void MapController::ResetData() {
	for (auto& build : builds)
		if (build.shown) build.shown->destroy();
	for (auto& tile : floors)
		if (tile.shown) tile.shown->destroy();
	builds.clear();
	floors.clear();
	if (floorClone) floorClone->destroy();
	side->destroyChildren();
	isFloorBar = false;
	ShowMode();
}

// --- buildings and floor cells ---

void MapController::AddBuild(const std::string& label) {
	auto* type = GetBuildDataByName(label);
	if (!floorClone || isFloorBar || !type) return;
	// A cell takes one building. The same kind again changes nothing; another kind replaces what
	// is there and gets an id of its own.
	if (auto there = inCell(builds, selectPos); there != builds.end()) {
		if (there->row.buildId == type->id) return;
		RemoveFrom(builds);
	}
	BuildMapEntity placement;
	placement.id = 2001;  // those below are for roles
	// Finds the lowest free id: with 2001 and 2003 taken, the new building gets 2002.
	auto isThis = [&](auto& build) { return build.row.id == placement.id; };
	while (std::ranges::any_of(builds, isThis)) ++placement.id;
	placement.buildId = type->id, placement.x = selectPos.x, placement.y = selectPos.y;
	BuildClone(placement);
}

// One whose kind is unknown isn't seen, but stays in the table.
void MapController::BuildClone(const BuildMapEntity& placement) {
	auto* type = GetBuildDaraById(placement.buildId);
	auto look = type ? ABManager::LoadResSingle<Template>("build", type->name_nk) : nullptr;
	builds.push_back({placement, {}});
	if (!look) return logWarning("building {}: there is no kind {}", placement.id, placement.buildId);
	Object& build = instantiate(*look->root, floorClone.get());
	build.setLocalPosition(Vec2 {float(placement.x), float(placement.y)} * size);
	build.setActive(!isFloorBar);
	builds.back().shown = build;
}

void MapController::AddFloor() {
	// Each click switches the cell: if it was marked, RemoveFrom unmarks it and reports true, and
	// nothing is added.
	if (!floorClone || RemoveFrom(floors)) return;
	FloorEntity tile;
	tile.x = selectPos.x, tile.y = selectPos.y;
	FloorClone(tile);
}

void MapController::FloorClone(const FloorEntity& tile) {
	auto look = ResourceMgr::Instance().Load<Template>("map_tools/floor_tab");
	if (!look) return;
	Object& shown = instantiate(*look->root, floor.get());
	shown.setLocalPosition(Vec2 {float(tile.x), float(tile.y)} * size);
	shown.setActive(isFloorBar);
	floors.push_back({tile, shown});
}

void MapController::Remove() {
	if (isFloorBar)
		RemoveFrom(floors);
	else
		RemoveFrom(builds);
}

// Takes the cell's entry out of the list together with its object, if it has one. The result says
// whether there was an entry.
template <class Row>
bool MapController::RemoveFrom(Layer<Row>& layer) {
	auto there = inCell(layer, selectPos);
	if (there == layer.end()) return false;
	if (there->shown) there->shown->destroy();
	layer.erase(there);
	return true;
}

void MapController::FloorBar() {
	if (selectMap.empty()) return;
	isFloorBar = !isFloorBar;
	ShowMode();
}

void MapController::ShowMode() {
	setLabel(floorBtn->object(), words(isFloorBar ? "MapEditor_floorOn" : "MapEditor_floorOff"));
	for (auto& build : builds)
		if (build.shown) build.shown->setActive(!isFloorBar);
	// FloorClone lists a tile only together with its object, so no test is needed here; a building
	// of unknown kind has none.
	for (auto& tile : floors) tile.shown->setActive(isFloorBar);
}

void MapController::Save() {
	if (selectMap.empty()) return;
	if (isFloorBar)
		SaveLayer(selectMap + "_floor", floors);
	else
		SaveLayer(selectMap, builds);
}

// In drawing order: from the top of the map down, and from left to right.
template <class Row>
void MapController::SaveLayer(const std::string& name, Layer<Row>& layer) {
	// This sorts the layer itself, not a copy. Cells (2, 5), (1, 3) and (0, 5) come out as (0, 5),
	// (2, 5), (1, 3).
	std::ranges::stable_sort(
	    layer, [](auto& a, auto& b) { return a.row.y != b.row.y ? a.row.y > b.row.y : a.row.x < b.row.x; });
	std::vector<Row> rows;
	for (auto& placed : layer) rows.push_back(placed.row);
	Try([&] { files->write(name, rows); });
}

// --- the map's edges ---

void MapController::Side() {
	// The map's row supplies the style of the pieces, so a map that isn't in the table gets no
	// edges.
	auto* map = GetMapByName(selectMap);
	if (!floorClone || !map) return;
	side->destroyChildren();
	auto lay = [&](const char* kind, Vec2 from, Vec2 step, float length) {
		auto name = fmt::format("prefabs/maps/build/maps_tu_zhibian_{}_style_{}", kind, map->type);
		auto piece = ResourceMgr::Instance().Load<Template>(name);
		if (!piece) return;
		// Lays one piece for each cell begun: an edge 2.5 cells long gets three, for k of 0, 1 and
		// 2.
		for (int k = 0; float(k) < length / size; ++k)
			instantiate(*piece->root, side.get()).setLocalPosition(from + step * float(k));
	};
	// The rows start 11 units outside the floor: 01 runs along the bottom, 02 along the top, 03 on
	// the left and 04 on the right.
	Vec2 edge = floorClone->size(), right {size, 0}, up {0, size};
	lay("01", {37, -11}, right, edge.x);
	lay("02", {52, edge.y + 11}, right, edge.x);
	lay("03", {-11, 53}, up, edge.y);
	lay("04", {edge.x + 11, 38}, up, edge.y);
}

// Builds the table from the objects below side, not from a list of its own. If no edges have been
// laid, an empty table is written.
void MapController::SideSave() {
	if (selectMap.empty()) return;
	std::vector<WallMapEntity> pieces;
	// A std::function, because the lambda has to call itself to reach objects at any depth.
	std::function<void(const Object&)> collect = [&](const Object& parent) {
		for (Object* o : parent.children()) {
			// An object whose name is no wall's gives no row, but its children are still searched.
			if (auto* type = GetWallByName(typeName(o->name()))) {
				WallMapEntity piece;
				piece.wallId = type->id, piece.x = o->localPosition().x, piece.y = o->localPosition().y;
				pieces.push_back(piece);
			}
			collect(*o);
		}
	};
	collect(*side);
	Try([&] { files->write(selectMap + "_wall", pieces); });
}

// Turns an exception into a log entry and a text on the screen, so that a broken file doesn't end
// the editor. Nothing is rolled back: a step should do what can fail before it changes anything,
// as LoadMapBtn does with its reading.
void MapController::Try(const std::function<void()>& step) {
	try {
		step();
	} catch (const std::exception& error) {
		logError("{}", error.what());
		zuobiaoTxt->setText(error.what());
	}
}

// --- look-ups ---

const BuildEntity* MapController::GetBuildDaraById(int id) const {
	return firstWith(buildEntities, id, &BuildEntity::id);
}

const BuildEntity* MapController::GetBuildDataByName(const std::string& name) const {
	return firstWith(buildEntities, name, &BuildEntity::name_ch);
}

const MapEntity* MapController::GetMapByName(const std::string& name) const {
	return firstWith(mapEntities, name, &MapEntity::name);
}

const WallEntity* MapController::GetWallByName(std::string_view name) const {
	return firstWith(wallEntities, name, &WallEntity::name);
}
