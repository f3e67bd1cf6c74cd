#pragma once

#include "heroes/heroes.h"
#include "net/http_client.h"
#include "net/records/heroes.h"
#include "tests/rooms/room_fixture.h"

// The player on the pages about heroes.
class HeroesTest : public RoomTest {
protected:
	HeroesTest() {
		registerHeroes();
		GlobalVariables::guide = 18;  // past all lessons
	}
	~HeroesTest() override { GlobalVariables::guide = 0; }

	Object& show(std::string_view page, std::string_view look, PageData data = {}) {
		int before = server().count("/mage");
		UIPage::ShowPage(page, std::move(data));
		app->run(0.1);
		if (page == "PackageUIPage") wait([&] { return server().count("/mage") > before; });
		app->run(0.2);
		return canvas.at("Home").at(std::string(look) + "(Clone)");
	}
	// What the server knows of the player.
	template <class Look>
	auto onServer(Look look) {
		std::lock_guard hold(servers().players.lock);
		return look(*servers().players.byUid(SavedData::s_instance->m_user.m_uid));
	}
	nlohmann::json lineupOnServer(int number) {
		return onServer([&](Player& player) { return player.state["lineupData"][size_t(number - 1)]; });
	}
	// The lobby asks for what has changed.
	void hasOnServer(nlohmann::json parts) {
		change(std::move(parts));
		open();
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
	static void tap(Object& object, std::string_view button) { object.at<Button>(button).click(); }
	static bool shows(const Object& object, std::string_view part) { return object.at(part).isActiveInTree(); }
	static bool isGrey(const Object& cell) { return cell.at<Image>("hero/icon").material().name == "grey"; }

	// Asks the server past all pages.
	int codeOf(const std::string& api, nlohmann::json request) {
		request["token"] = SavedData::s_instance->m_user.m_token;
		request["checkID"] = Utils::uuid();
		int code = 0;
		run(Ask(ServerAddress::getApiUrl(api), request.dump(), code));
		return code;
	}
	static Routine Ask(std::string url, std::string request, int& code) {
		auto answer = co_await HttpClient::DoPost(RespThirdEquipment(), url, request);
		code = answer.code;
	}

	size_t levelNews() {
		std::vector<UpLevelPage*> all;
		canvas.collect(all);
		return size_t(std::ranges::count_if(all, [](auto* news) { return !news->object().isDestroyed(); }));
	}
};
