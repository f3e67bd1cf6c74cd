#pragma once

#include "devserver/clock.h"
#include "devserver/menus/calendar.h"
#include "events/events.h"
#include "profile/profile.h"
#include "tests/lobby/lobby_fixture.h"
#include "tests/picture.h"
#include "tutorial/tutorial.h"
#include "widgets/home_guide.h"
#include "widgets/public_ui_reward_page.h"

// A signed-in player before the pages of events, on a day that the test may move on.
class EventsTest : public LobbyTest {
protected:
	static constexpr int64_t day = 24 * 60 * 60 * 1000;

	EventsTest() {
		registerEvents();
		user().Stronger = 1;  // the day's advice would lie over the page
		change({{"userData", {{"isStrong", 1}}}});
	}
	~EventsTest() override {
		ServerClock::setAhead(0);
		GlobalVariables::guide = 0;
	}

	User& user() { return SavedData::s_instance->m_user; }
	template <class Change>
	void player(Change change) {
		std::lock_guard hold(servers().players.lock);
		change(*servers().players.byUid(user().m_uid));
	}
	int owned(int category, int id) {
		int count = 0;
		player([&](Player& player) { count = player.owned(category, id); });
		return count;
	}
	int gold() { return owned(1, 100043); }

	Object& popup(std::string_view name) { return canvas.at(fmt::format("PopupRoot/{}(Clone)", name)); }
	// Waits for what was won, and closes it.
	bool isRewarded() {
		auto shown = [] {
			auto* page = UIPage::registered("PublicUIRewardPage");
			return page && page->isActive() && page->gameObject;
		};
		if (!wait(shown)) return false;
		UIPage::registered("PublicUIRewardPage")->Hide();
		app->run(0.05);
		return true;
	}
	// The tutorial has led the player up to here.
	void beginLesson(int stage) {
		registerTutorial();
		GlobalVariables::guidetype = 0;
		GlobalVariables::guide = stage;
		HomeGuide::on(canvas.at("Home"));
	}
	static std::string lit() {
		auto* light = Spotlight::current();
		return light && light->target() ? light->target()->name() : "";
	}
	void save(const std::string& name) {
		app->run(0.5);
		savePage(screen, "events_" + name);
	}
};
