#include "match/glide.h"

#include <vector>

#include "engine/core/app.h"

namespace {

class Glides {
public:
	explicit Glides(App& app) : app(app) {
		app.onPhase(Phase::Contacts, [this] { note(); });
		app.onPhase(Phase::Animators, [this] { shift(); });
		app.onPhase(Phase::Draw, [this] { putBack(); });  // the screen has drawn by then
	}
	void add(Object& object) {
		Vec2 place = object.localPosition();
		movers.push_back({object, place, place});
	}

private:
	struct Mover {
		Ref<Object> object;
		Vec2 before, now;  // after the last two steps
		bool shifted = false;
	};

	void note() {
		stepped += App::physicsStep;
		std::erase_if(movers, [](auto& m) { return !m.object; });
		for (auto& m : movers) m.before = std::exchange(m.now, m.object->localPosition());
	}

	void shift() {
		constexpr float jump = 60;  // further than anybody walks in a step
		float left = 1 - sinceStep();
		for (auto& m : movers) {
			Vec2 way = m.now - m.before;
			if (way == Vec2 {} || way.length() > jump || !m.object || m.object->localPosition() != m.now) continue;
			m.object->setLocalPosition(m.now - way * left);
			m.shifted = true;
		}
	}

	void putBack() {
		for (auto& m : movers)
			if (std::exchange(m.shifted, false) && m.object) m.object->setLocalPosition(m.now);
	}

	// What has passed of the next step, 0 to 1. When the first one began isn't known: it is found within a few frames.
	float sinceStep() {
		double passed = app.time() - stepped;
		if (passed < 0 || passed > App::physicsStep) stepped = app.time() - (passed < 0 ? 0 : App::physicsStep);
		return float((app.time() - stepped) / App::physicsStep);
	}

	App& app;
	std::vector<Mover> movers;
	double stepped = 0;  // game time that steps have covered
};

}  // namespace

void glide(Object& object) {
	App::instance().part<Glides>().add(object);
}
