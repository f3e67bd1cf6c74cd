/*
 * Opens the hero pages for tests and reads back what they show, by the names on the cells of the
 * grid, next to the line-ups the server has stored. The guide is global, so it is set back after
 * each test.
 */
#pragma once

#include "heroes/heroes.h"
#include "tests/rooms/room_fixture.h"

// The player on the pages about heroes.
class HeroesTest : public RoomTest {
protected:
	HeroesTest() {
		registerHeroes();
		GlobalVariables::guide = 18;  // past all lessons
	}
	~HeroesTest() override { GlobalVariables::guide = 0; }

	// Only PackageUIPage is waited for until it has asked /mage; the count is taken before the
	// page is shown, so a quick request isn't missed.
	Object& show(std::string_view page, std::string_view look, PageData data = {}) {
		int before = server().count("/mage");
		UIPage::ShowPage(page, std::move(data));
		app->run(0.1);
		if (page == "PackageUIPage") wait([&] { return server().count("/mage") > before; });
		app->run(0.2);
		return canvas.at("Home").at(std::string(look) + "(Clone)");
	}
	// Line-ups are numbered from 1, so 1 reads the first entry.
	nlohmann::json lineupOnServer(int number) {
		return onServer([&](Player& player) { return player.state["lineupData"][size_t(number - 1)]; });
	}

	static constexpr const char* grid = "ban_kuang/Scroll View/ban_heikuang_02/Content";
	static std::string nameOf(const Object& cell) { return cell.at<Text>("hero/ban_nichen/text_nichen").text(); }
	std::vector<std::string> cells(Object& page) {
		std::vector<std::string> names;
		for (auto* cell : page.at(grid).children())
			if (cell->isActive()) names.push_back(nameOf(*cell));
		return names;
	}
	Object& cell(Object& page, std::string_view name) {
		for (auto* cell : page.at(grid).children())
			if (nameOf(*cell) == name) return *cell;
		return page.at(std::string(name));  // says that it is missing
	}
	static bool isGrey(const Object& cell) { return cell.at<Image>("hero/icon").material().name == "grey"; }

	size_t levelNews() {
		std::vector<UpLevelPage*> all;
		canvas.collect(all);
		// Pages that are destroyed can still be in the tree, and don't count.
		return size_t(std::ranges::count_if(all, [](auto* news) { return !news->object().isDestroyed(); }));
	}
};
