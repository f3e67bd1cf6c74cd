#include "tests/match/fight_fixture.h"

namespace {

class ArenaEdges : public FightTest {
protected:
	Vec2 walk(Vec2 from, Keys::Key key) {
		auto& me = role(1).object();
		me.setLocalPosition(from);
		Keys::set(key, true);
		step(90);
		Keys::releaseAll();
		step();
		return me.localPosition();
	}
};

// A flash may land at 0 and at 20 or 50 units inside: there and no further a role can walk, and away again.
TEST_F(ArenaEdges, HoldWhereAFlashMayLand) {
	fight({mage(1, "me", 1, {230, 1030})});
	float right = float(MapDataContent::map->width) - 20, top = float(MapDataContent::map->height) - 50;
	constexpr float aStep = 7;
	EXPECT_NEAR(walk({200, 1100}, Keys::Left).x, 0, aStep);
	EXPECT_NEAR(walk({right - 200, 1100}, Keys::Right).x, right, aStep);
	EXPECT_NEAR(walk({2000, 150}, Keys::Down).y, 0, aStep);
	EXPECT_NEAR(walk({2000, top - 100}, Keys::Up).y, top, aStep);
	EXPECT_GT(walk({0, 0}, Keys::Right).x, 300);
	EXPECT_LT(walk({right, top}, Keys::Down).y, top - 300);
}

// What closes a part of the yard does so up to its edges, wherever one comes from.
TEST_F(ArenaEdges, NobodySlipsPastTheWallsOfTheYard) {
	for (auto yard : {"me002", "me003"}) {
		SCOPED_TRACE(yard);
		fight({mage(1, "me", 1, {230, 1030})}, yard);
		float right = float(MapDataContent::map->width) - 20, top = float(MapDataContent::map->height) - 50;
		float wall = yard == std::string("me002") ? 1800 : 1350;
		for (float more = 0; more < 6; ++more) {
			EXPECT_LT(walk({right, 1200 + more}, Keys::Up).y, 1350);
			EXPECT_GT(walk({right, 1600 - more}, Keys::Down).y, 1400);
			EXPECT_LT(walk({wall - 200 + more, top}, Keys::Right).x, wall);
			EXPECT_GT(walk({wall + 200 - more, top}, Keys::Left).x, wall);
		}
		leaveFight();
	}
}

}  // namespace
