#pragma once

#include "devserver/match/match.h"
#include "devserver/rooms/mage.h"
#include "growth/growth.h"
#include "tests/lobby/lobby_fixture.h"
#include "tests/picture.h"

// The player on the pages where his heroes grow, and in a duel with what they have grown into.
class GrowthTest : public LobbyTest, public duel::Outlet {
protected:
	using json = nlohmann::json;

	GrowthTest() {
		registerGrowth();
		GlobalVariables::guide = 18;  // past all lessons
	}
	~GrowthTest() override { GlobalVariables::guide = 0; }

	Object& show(std::string_view page, std::string_view look, std::string_view asks, PageData data = {}) {
		int before = server().count(std::string(asks));
		UIPage::ShowPage(page, std::move(data));
		wait([&] { return server().count(std::string(asks)) > before; });
		app->run(0.2);
		return canvas.at("Home").at(std::string(look) + "(Clone)");
	}
	static std::string text(const Object& object, std::string_view part) { return object.at<Text>(part).text(); }
	void save(const std::string& name) {
		app->run(1);
		savePage(screen, name);
	}

	// A duel with somebody plain. The player is role 201, the other one 202, both where they can be hurt.
	duel::Match& fight() {
		Fighter own = onServer([](Player& player) { return Mage::of(player).fighter(); });
		Fighter other {.uid = "other", .skin = 1, .group = 2};
		own.pet = own.magicBook = 0;
		match =
		    std::make_unique<duel::Match>(MatchPlan {"1", duel::League, 0, "me001", {own, other}}, *this, 1'000'000, 7);
		pass(17);
		for (auto& role : match->roles) role->at = duel::Vec {1700, 300} + duel::Vec {role->id == 201 ? 0.f : 300.f, 0};
		return *match;
	}
	void pass(double seconds) {
		for (int left = int(seconds * 1000); left > 0; left -= 50) {
			for (auto& role : match->roles) match->act(role->who.uid, "");
			match->step(50);
		}
	}
	void game(const std::string&, const std::string&) override {}
	void push(const std::string&, const std::string&, const duel::Json&) override {}
	void settle(const duel::Role&, int, duel::Json&) override {}

	std::unique_ptr<duel::Match> match;
};
