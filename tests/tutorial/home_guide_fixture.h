#pragma once

#include "tests/tutorial/tutorial_fixture.h"
#include "widgets/home_guide.h"

// A player who does what he is told: reads, taps what is lit, closes what he has won.
class GuidedTest : public TutorialTest {
protected:
	// What the light falls on, by its path; empty while there is none.
	std::string lit() {
		auto* light = Spotlight::current();
		Object* dark = light ? light->object().find("dark/edge") : nullptr;
		if (!dark || !dark->isActiveInTree() || !light->target()) return "";
		std::string path;
		for (Object* o = light->target(); o && o->parent(); o = o->parent()) path = "/" + o->name() + path;
		return path;
	}
	// Not while something passes over it, or when another page has just opened: only what stays there is for him.
	void tapLit(bool hasWaited) {
		Object& target = *Spotlight::current()->target();
		Object* hit = client->screen.hit(client->screen.worldToCanvas(target.toWorld(target.localRect().center())));
		while (hit && hit != &target && !hit->get<Button>()) hit = hit->parent();
		auto pageOf = [](Object* part) {
			while (part && part->parent() && part->parent()->name() != "Home") part = part->parent();
			return part;
		};
		if (hit && (hasWaited || pageOf(hit) == pageOf(&target))) tapIn(target);
	}
	bool isSpokenTo() { return isShown("PopupRoot/homeGuide(Clone)/dialog_panel"); }
	// Until it holds. False when he gets stuck.
	template <class Done>
	testing::AssertionResult followUntil(Done done, const std::string& name) {
		std::string last;
		int idle = 0;
		for (int shots = 0; idle < 100;) {
			std::this_thread::sleep_for(std::chrono::milliseconds(20));
			client->app.run(.3);
			std::string now = isSpokenTo() ? "talk " + std::to_string(HomeGuide::Step) : lit();
			++idle;
			if (now != last) {
				idle = 0;
				// Between two it may be dark for a moment.
				if (!now.empty()) seen += now.substr(now.rfind('/') + 1) + "\n";
				save(fmt::format("guide_{}_{:02}_{}", name, ++shots, window.width));
				last = now;
			}
			if (done()) return testing::AssertionSuccess();
			if (isSpokenTo())
				client->screen.tap(Vec2 {});
			else if (!now.empty() && Spotlight::current())
				tapLit(idle % 10 == 9);
			else if (idle % 10 == 9)  // nothing comes by itself
				client->screen.tap(Vec2 {-60, 345});
		}
		save("guide_stuck_" + name);
		return testing::AssertionFailure() << "stuck at " << last << " after\n" << seen;
	}
	std::string seen;
};
