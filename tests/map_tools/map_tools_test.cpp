/*
 * Works the map editor and the preview as a designer would, by taps, clicks and keys, and compares
 * the JSON tables they leave in a folder of the test's own. Each test starts with that folder
 * gone, so a file in it was written by the test or by the tools. A map must be chosen before
 * anything can be built or saved. Input takes effect with the next frame, which the helpers step
 * themselves.
 */
#include "map_tools/map_tools.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/canvas/graphic.h"
#include "engine/canvas/keys.h"
#include "engine/platform/paths.h"
#include "engine/platform/settings.h"
#include "map_tools/map_controller.h"

namespace {

// A designer's folder of tables, the tools and a mouse.
class MapToolsTest : public testing::Test {
protected:
	MapToolsTest() {
		std::filesystem::remove_all(folder);
		// The tools are built before this body runs, so the folder counts only for what they open
		// from now on.
		Settings::set("maps", folder);
	}
	// Settings outlive the test, and others must not find its folder there.
	~MapToolsTest() override { Settings::set("maps", ""); }

	void openEditor() { scene = tools.openEditor(), frame(); }
	void frame() { tools.app.step(.02); }
	void tap(const std::string& path) {
		EXPECT_TRUE(tools.screen.tap("MapEditor(Clone)/ui/" + path)) << path;
		frame();
	}
	void chooseMap(const std::string& map) { tap("maps/list/" + map); }
	// Moves the view rather than the mouse: with the view on the middle of the cell, 225, 315 for
	// cell 2, 3, a click at the screen's origin hits it. Press and release need a frame each to be
	// seen as a click.
	void clickCell(int x, int y) {
		Object& ui = scene->at("ui");
		ui.setLocalPosition({float(x) * 90 + 45, float(y) * 90 + 45});
		frame();  // the view follows
		tools.screen.press({0, 0});
		frame();
		tools.screen.release({0, 0});
		frame();
	}
	// Finds the button by its label. The return leaves after click and frame, so FAIL is reached
	// only when no label matches.
	void build(const std::string& kind) {
		for (Object* button : scene->at("ui/kinds/view/list").children())
			if (button->getInChildren<Text>()->text() == kind) return button->get<Button>()->click(), frame();
		FAIL() << "no button for " << kind;
	}
	// Gives an empty text for a table that was never saved.
	std::string saved(const std::string& table) { return Paths::readWhole(folder + "/" + table + ".json"); }
	void write(const std::string& table, const std::string& text) {
		// The constructor has removed the folder, and a stream doesn't create one.
		std::filesystem::create_directories(folder);
		std::ofstream(folder + "/" + table + ".json") << text;
	}

	std::string folder = Paths::persistentData() + "/maps_of_a_test";
	MapTools tools {{}};
	Ref<Object> scene;
};

TEST_F(MapToolsTest, BuildingsArePutReplacedDeletedAndSavedInDrawingOrder) {
	write("me001", "[]");
	openEditor();
	// Without a map neither building nor saving may do anything. A save would otherwise end up in
	// a file without a name.
	build("Hedge");  // no map yet
	tap("tools/saveBtn");
	EXPECT_FALSE(std::filesystem::exists(folder + "/.json"));

	chooseMap("me001");
	// These get the numbers 2001 to 2004 in this order. The last one, still selected, is what
	// clearBtn removes.
	for (auto [x, y] : {std::pair {1, 1}, {2, 3}, {0, 3}, {5, 5}}) {
		clickCell(x, y);
		build("Barrels");
	}
	EXPECT_EQ(scene->at<Text>("ui/tools/cell").text(), "Cell 5, 5");
	tap("tools/clearBtn");
	clickCell(2, 3);
	build("Barrels");  // stays as it is
	// Another kind in the same cell takes over the number 2002 instead of adding a building.
	build("Topiary cat");
	tap("tools/saveBtn");
	// Higher rows come first and, within a row, the cells from left to right, whatever the order
	// of building.
	EXPECT_EQ(saved("me001"),
	          "[\n{\"id\": 2003, \"buildId\": 105, \"x\": 0, \"y\": 3, \"hp\": 0},\n"
	          "{\"id\": 2002, \"buildId\": 124, \"x\": 2, \"y\": 3, \"hp\": 0},\n"
	          "{\"id\": 2001, \"buildId\": 105, \"x\": 1, \"y\": 1, \"hp\": 0}\n]\n");

	for (auto [x, y] : {std::pair {1, 1}, {2, 3}, {0, 3}}) {
		clickCell(x, y);
		tools.screen.key("Backspace");
		frame();
	}
	tap("tools/saveBtn");
	EXPECT_EQ(saved("me001"), "[\n]\n") << "the last building can be deleted too";
}

TEST_F(MapToolsTest, FloorCellsAreMarkedAndUnmarkedByClicksOnTheMap) {
	openEditor();
	chooseMap("me004");
	tap("tools/floorBtn");
	clickCell(3, 2);
	clickCell(1, 2);
	// The second click on 3, 2 takes its mark away. The cell that remains is saved with id 0
	// although it was clicked second.
	clickCell(3, 2);
	tap("tools/saveBtn");
	EXPECT_EQ(saved("me004_floor"), "[\n{\"id\": 0, \"x\": 1, \"y\": 2}\n]\n");
	EXPECT_EQ(saved("me004"), "") << "buildings are saved while they are shown";

	// 90 units make a cell and its lower edge belongs to it: 89.9 is still in cell 0, 90 in cell
	// 1. Places left of the map count as cell 0.
	for (auto [place, cell] : {std::pair {Vec2 {100, 200}, MapController::Cell {1, 2}},
	                           {{-5, 40}, {0, 0}},
	                           {{90, 0}, {1, 0}},
	                           {{89.9f, 180}, {0, 2}}})
		EXPECT_EQ(MapController::GetMatrix(place), cell) << place.x << "," << place.y;
}

TEST_F(MapToolsTest, EachSaveOfTheEdgesStartsAnew) {
	openEditor();
	chooseMap("me001");
	std::string first;
	for (int round = 0; round < 2; ++round) {
		tap("tools/sideBtn");
		tap("tools/sideSaveBtn");
		if (round == 0) first = saved("me001_wall");
	}
	// One record for each cell along the edges: 2 * 40 + 2 * 24 = 128. The second round must not
	// add to them.
	EXPECT_EQ(std::ranges::count(first, '{'), 2 * 3600 / 90 + 2 * 2160 / 90);
	EXPECT_NE(first.find("{\"id\": 0, \"wallId\": 2, \"x\": 52, \"y\": 2171}"), first.npos) << first.substr(0, 400);
	EXPECT_EQ(saved("me001_wall"), first);
	chooseMap("me002");
	tap("tools/sideSaveBtn");
	EXPECT_EQ(saved("me002_wall"), "[\n]\n") << "they went with their map";
}

TEST_F(MapToolsTest, ABrokenTableChangesNothing) {
	openEditor();
	chooseMap("me001");
	// Cut off, empty, no array, no objects in it, a text for a number and a fraction for a whole
	// number.
	for (auto broken :
	     {"[{\"id\": 1,", "", "{\"id\": 1}", "[7]", "[{\"id\": 1, \"x\": \"4\"}]", "[{\"id\": 1, \"x\": 4.5}]"}) {
		write("me002", broken);
		chooseMap("me002");
		EXPECT_NE(scene->at<Text>("ui/tools/cell").text().find("me002"), std::string::npos) << broken;
		tap("tools/saveBtn");
		// The save must not touch the table that couldn't be read.
		EXPECT_EQ(saved("me002"), broken);
	}
	// The map chosen before stayed open and took the saves. Its file exists only because of them.
	EXPECT_NE(saved("me001").find("\"buildId\": 101"), std::string::npos);
}

TEST_F(MapToolsTest, ThePreviewStandsLikeTheMatchAndMovesWithTheKeys) {
	write(
	    "me001",
	    R"([{"id":1,"buildId":101,"x":4,"y":7},{"id":2,"buildId":6,"x":1,"y":1},{"id":3,"buildId":999,"x":0,"y":0}])");
	// The typeid decides the panel: 3 stands among the static buildings, 21 among the others. 999
	// has no row here and must not keep the preview from opening.
	write("val_builddate",
	      R"([{"id":101,"name_nk":"build_stall_wax","typeid":3},{"id":6,"name_nk":"build_topiary","typeid":21}])");
	Object& preview = tools.openPreview("me001");
	frame();
	// Buildings stand at the lower left corner of their cell: 4 * 90 and 7 * 90.
	EXPECT_EQ(preview.at("map/staticBuildPanel/build_stall_wax(Clone)").localPosition(), (Vec2 {360, 630}));
	EXPECT_EQ(preview.at("map/buildPanel/build_topiary(Clone)").localPosition(), (Vec2 {90, 90}));
	EXPECT_EQ(preview.at("view").localPosition(), (Vec2 {640, 360}));
	Keys::set(Keys::Left, true);
	tools.app.run(.5);
	Keys::releaseAll();
	// Half a second makes 10 world units, which are 1000 here.
	EXPECT_NEAR(preview.at("view").localPosition().x, 640 - 1000, 40);  // 20 world units a second
}

}  // namespace
