/*
 * Checks which contacts components hear of and what circle casts and overlaps answer. The fixture
 * puts boxes and round roles on a map; a case moves, hides or destroys them and lets step run one
 * frame. Foot writes each event it gets into the common list calls, and step hands that list over
 * and empties it, so a comparison sees what happened since the step before.
 */
#include "engine/contacts/contacts.h"

#include <gtest/gtest.h>

#include "engine/core/app.h"

namespace {

using Calls = std::vector<std::string>;
Calls calls;

struct Foot : Component, ContactListener {
	std::function<void()> onEnter;
	void note(const char* what, Collider& other) { calls.push_back(object().name() + what + other.object().name()); }
	void OnTriggerEnter(Collider& other) override {
		note(" enters ", other);
		// Runs after the note, so the event is on record even if the callback hides or destroys
		// the object.
		if (onEnter) onEnter();
	}
	void OnTriggerExit(Collider& other) override { note(" leaves ", other); }
	void OnCollisionEnter(Collider& other) override { note(" hits ", other); }
	void OnCollisionExit(Collider& other) override { note(" parts from ", other); }
};

// Places in canvas units below a canvas scaled by 0.01; the questions speak of world units.
class ContactsTest : public testing::Test {
protected:
	App app;
	Object& map = app.root().addChild("map");

	void SetUp() override {
		calls.clear();
		map.setScale(0.01f);
	}
	Object& place(const char* name, Vec2 at, Vec2 size, bool trigger = false) {
		Object& o = map.addChild(name);
		o.setPosition(at);
		o.setSize(size);
		o.add<BoxCollider>().setTrigger(trigger);
		return o;
	}
	// A role is a circle that is a trigger and listens. Two of them, or one with anything else,
	// therefore enter and leave but never hit.
	Object& placeRole(const char* name, Vec2 at) {
		Object& o = map.addChild(name);
		o.setPosition(at);
		o.add<CircleCollider>().setRadius(20);
		o.get<Collider>()->setTrigger(true);
		o.add<Foot>();
		return o;
	}
	Calls step() {
		app.step(0.02);
		return std::exchange(calls, {});
	}
};

TEST_F(ContactsTest, RolesHearWhatTheyEnterAndLeave) {
	Object& grass = place("grass", {0, 0}, {90, 90}, true);
	Object& role = placeRole("role", {100, 0});
	// The grass ends at 45 and the role begins at 100 - 20 = 80. At 60 it begins at 40, which
	// overlaps.
	EXPECT_EQ(step(), Calls());
	role.setPosition({60, 0});
	EXPECT_EQ(step(), Calls {"role enters grass"});
	EXPECT_EQ(step(), Calls());

	// Each pair first ends the contact and then restores it, so the next one starts with the role
	// on the grass again.
	struct Case {
		const char* what;
		std::function<void()> away, back;
	} cases[] {
	    {"walks off",
	     [&] {
		     role.setPosition({200, 0});
	     },
	     [&] {
		     role.setPosition({0, 0});
	     }},
	    {"grass moves",
	     [&] {
		     map.setPosition({0, 1}), grass.setPosition({0, 500});
	     },
	     [&] {
		     grass.setPosition({9, 9});
	     }},
	    {"switched off", [&] { grass.get<Collider>()->setEnabled(false); },
	     [&] { grass.get<Collider>()->setEnabled(true); }},
	    {"hidden", [&] { grass.setActive(false); }, [&] { grass.setActive(true); }},
	    {"role hidden", [&] { role.setActive(false); }, [&] { role.setActive(true); }},
	    {"shrinks",
	     [&] {
		     // The grass is at 9 by now and ends at 54. With a radius of 1 the role begins at 59,
		     // clear of it; with 30 it begins at 30, well inside.
		     role.setPosition({60, 0}), role.get<CircleCollider>()->setRadius(1);
	     },
	     [&] { role.get<CircleCollider>()->setRadius(30); }},
	};
	for (auto& c : cases) {
		c.away();
		EXPECT_EQ(step(), Calls {"role leaves grass"}) << c.what;
		EXPECT_EQ(step(), Calls()) << c.what;
		c.back();
		EXPECT_EQ(step(), Calls {"role enters grass"}) << c.what;
	}
	// Used again at once, as pooled projectiles are.
	role.setActive(false);
	// At the time of the step all looks as before, yet the pause has to be told, the leaving
	// first.
	role.setActive(true);
	EXPECT_EQ(step(), (Calls {"role leaves grass", "role enters grass"}));
	grass.destroy();
	// The role hears of it although the grass is destroyed, and Foot still reads its name then.
	EXPECT_EQ(step(), Calls {"role leaves grass"});
	EXPECT_EQ(step(), Calls());
}

TEST_F(ContactsTest, BothSidesHearAndSolidsHitEachOther) {
	placeRole("a", {0, 0});
	placeRole("b", {30, 0});
	// The centres are 30 apart and the radii add up to 40. Each role hears of the other, which
	// makes two events.
	EXPECT_EQ(step().size(), 2u);
	Object& wall = place("wall", {500, 0}, {90, 90});
	wall.setRotation(45);
	Object& stone = place("stone", {590, 0}, {40, 40});
	EXPECT_EQ(step(), Calls()) << "nobody listens";
	stone.add<Foot>();
	// Turned by 45 degrees, the wall reaches 45 * 1.414 = 63.6 from its middle at 500, while the
	// stone begins at 570. Moved to 580 it begins at 560 and they touch.
	EXPECT_EQ(step(), Calls()) << "the turned wall's corner ends at 564";
	stone.setPosition({580, 0});
	EXPECT_EQ(step(), Calls {"stone hits wall"});
	stone.remove(*stone.get<Collider>());
	// Removing a collider tells of the parting at once, so the list is read without a step.
	EXPECT_EQ(calls, Calls {"stone parts from wall"});
}

TEST_F(ContactsTest, ACollidersLayersDecideWhatItMeets) {
	auto source = std::make_unique<Object>("magnet");
	auto& magnet = source->add<CircleCollider>();
	auto& field = *magnet.recordType().find("meets");
	// Writes to the field through the offset in the component's record. The cast holds only while
	// meets is a vector of strings.
	reinterpret_cast<std::vector<std::string>*>(reinterpret_cast<char*>(&magnet) + field.offset)->push_back("expMask");
	source->add<Foot>();
	// The copy has to carry the layers along; the source itself never enters the tree.
	instantiate(*source, &map);
	Object& crystal = place("crystal", {10, 0}, {20, 20}, true);
	// The crystal covers the magnet's middle from the start, so it is the layer alone that keeps
	// them apart.
	EXPECT_EQ(step(), Calls());
	crystal.setLayer("expMask");
	EXPECT_EQ(step(), Calls {"magnet(Clone) enters crystal"});
	crystal.setLayer("Default");
	EXPECT_EQ(step(), Calls {"magnet(Clone) leaves crystal"});
}

TEST_F(ContactsTest, AnObjectThatHidesAtItsFirstContactHasNoSecond) {
	Object& bolt = placeRole("bolt", {0, 0});
	place("a", {10, 0}, {20, 20}, true);
	place("b", {-10, 0}, {20, 20}, true);
	// The bolt touches both boxes at once, so the second contact is already due when the first one
	// hides it.
	bolt.get<Foot>()->onEnter = [&] { bolt.setActive(false); };
	EXPECT_EQ(step().size(), 1u);
	// The bolt still owes the leaving from before. It is told that and one new contact, in which
	// it destroys itself.
	bolt.get<Foot>()->onEnter = [&] { bolt.destroy(); };
	bolt.setActive(true);
	EXPECT_EQ(step().size(), 2u) << "leaves the one, enters another";
}

void expectNear(Vec2 a, Vec2 b, const char* what) {
	EXPECT_NEAR(a.x, b.x, 0.011) << what;
	EXPECT_NEAR(a.y, b.y, 0.011) << what;
}

TEST_F(ContactsTest, CastsAnswerSurfacePointsAndOutwardNormalsInWorldUnits) {
	// In world units the wall reaches from (-2, -1) to (2, 1).
	place("wall", {0, 0}, {400, 200}).setLayer("buildMask");
	struct Case {
		const char* what;
		Vec2 from, direction;
		float distance;
		Vec2 point, normal;
	} cases[] {
	    {"from the right", {5, 0.5f}, {-3, 0}, 2.6f, {2, 0.5f}, {1, 0}},
	    {"from above", {0.5f, 3}, {0, -1}, 1.6f, {0.5f, 1}, {0, 1}},
	    {"against a corner", {4, 3}, {-1, -1}, std::sqrt(8.f) - 0.4f, {2, 1}, {0.7071f, 0.7071f}},
	    {"touching from the start", {2.2f, 0.3f}, {0, 1}, 0, {2, 0.3f}, {1, 0}},
	    {"touching and going away", {2.2f, 0.3f}, {1, 0}, 0, {2, 0.3f}, {1, 0}},
	    {"centre inside", {1.9f, 0.3f}, {-1, 0}, 0, {2, 0.3f}, {1, 0}},
	    {"no direction", {0.3f, -0.8f}, {}, 0, {0.3f, -1}, {0, -1}},
	};
	// The wall is symmetric, so mirroring it must change nothing; above all the normals still have
	// to point outwards.
	for (float mirrored : {1.f, -1.f}) {
		map.find("wall")->setScale({mirrored, 1});
		for (auto& c : cases) {
			auto hits = Contacts::castCircle(c.from, 0.4f, c.direction, 5, "buildMask");
			ASSERT_EQ(hits.size(), 1u) << c.what;
			EXPECT_NEAR(hits[0].distance, c.distance, 0.011) << c.what;
			expectNear(hits[0].point, c.point, c.what);
			expectNear(hits[0].normal, c.normal, c.what);
		}
	}
	// One tenth less than the 2.6 that it takes to reach the wall.
	EXPECT_TRUE(Contacts::castCircle({5, 0}, 0.4f, {-1, 0}, 2.5f).empty()) << "too short";
	// Without a direction only what already touches is found, and here nothing does.
	EXPECT_TRUE(Contacts::castCircle({5, 0}, 0.4f, {}, 5).empty());
	EXPECT_TRUE(Contacts::castCircle({5, 0}, 0.4f, {-1, 0}, 5, "expMask").empty());
}

TEST_F(ContactsTest, QuestionsSeeTheWorldAsItIsNow) {
	// Placed out of order, so that the hits below can come sorted only by distance. No step is run
	// in this case: the questions have to look at the objects as they stand.
	for (auto [name, x] : {std::pair("far", 900.f), {"near", 300.f}, {"middle", 600.f}}) place(name, {x, 0}, {90, 90});
	placeRole("round", {450, 10});
	auto names = [](auto& hits) {
		Calls out;
		for (auto& h : hits) out.push_back(h.collider->object().name());
		return out;
	};
	auto hits = Contacts::castCircle({}, 0.2f, {1, 0}, 20);
	EXPECT_EQ(names(hits), (Calls {"near", "round", "middle", "far"}));
	EXPECT_EQ(Contacts::overlapCircle({4.5f, 0}, 0.2f).size(), 1u);
	// The boxes on both sides are 1.05 away, ending at 3.45 and beginning at 5.55, so this radius
	// just reaches them.
	EXPECT_EQ(Contacts::overlapCircle({4.5f, 0}, 1.06f).size(), 3u);

	map.find("near")->destroy();
	map.find("middle")->setActive(false);
	map.find("far")->setPosition({100, 0});
	hits = Contacts::castCircle({}, 0.2f, {1, 0}, 20);
	// What is destroyed or hidden is left out at once, and far now begins at 0.55, ahead of round.
	EXPECT_EQ(names(hits), (Calls {"far", "round"}));
}

}  // namespace
