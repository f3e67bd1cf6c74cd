/*
 * Drives the boss, the pets and the sprays of a fight as the server would: messages go into the
 * static queues of MapDataContent, frames are stepped, and the scene objects are then read. A
 * fight has to be entered first, since the boss, pet and spray objects hang on the game it starts.
 * Nothing that was pushed shows before the next step. Positions of bosses and sprays travel in
 * hundredths of a unit.
 */
#include "map/pet_data_controller.h"
#include "tests/map/map_fixture.h"

namespace {

class Creatures : public MapTest {
protected:
	BossController& boss() { return *game->boss->get<BossController>(); }
	float barWidth() { return game->boss->at("roleBar/ban_hongxue").size().x; }
	void hitBoss(float left) {
		// The last value is the hp that is left, not the damage: half of row.hp gives half a bar.
		MapDataContent::bossHurtList.push({{1001}, 500, left});
		step();
	}
	void bossCasts() {
		SkillData cast;
		cast.rId = 500;
		cast.x = 700;
		cast.y = 800;
		MapDataContent::bossSkillList.push(cast);
		step();
	}
};

TEST_F(Creatures, TheBossComesFightsAndFalls) {
	enter({mage(1001, "me", 1, {900, 900})});
	auto& row = *GlobalConfigureTable::BossDic.find(1);
	const Vec2 away {-1000, -1000};
	EXPECT_EQ(game->boss->localPosition(), away);
	// 123450 and 67890 are hundredths, so the boss stands at 1234.5 and 678.9, which round to 1235
	// and 679.
	MapDataContent::bossList.push({{500}, 123450, 67890, row.hp});
	step();
	EXPECT_EQ(rounded(game->boss->localPosition()), std::pair(1235, 679));
	EXPECT_EQ(barWidth(), 285);
	EXPECT_EQ(boss().uid, "500");

	bossCasts();
	EXPECT_TRUE(game->boss->get<Animator>()->getBool("attack"));
	Object* warning = &game->boss->at("roleBar/img_01");
	hitBoss(float(row.hp) / 2);
	EXPECT_EQ(barWidth(), 142.5f);
	EXPECT_FALSE(warning->isActive());
	// Reaching perHp brings up the warning, which is gone again within 200 frames. A further hit
	// below that mark must not bring it back.
	hitBoss(float(row.perHp));
	EXPECT_TRUE(warning->isActive());
	step(200);
	EXPECT_FALSE(warning->isActive());
	hitBoss(1);
	EXPECT_FALSE(warning->isActive()) << "it warns only once";
	bossCasts();
	EXPECT_TRUE(game->boss->get<Animator>()->getBool("move"));

	// A drop of type 2 names the boss by its rid. It gives a crystal even with a value of 0,
	// numbered numStart + 1.
	tellCrystals(fallen(2, 500, 0, 40, {{"rSeed", 20}}));
	step();
	ASSERT_TRUE(crystal(41));
	EXPECT_NEAR((crystal(41)->localPosition() - game->boss->localPosition()).length(), 300, .1);
	hitBoss(0);
	EXPECT_EQ(barWidth(), 0);
	// The boss has no hp left but must still be found by its id here. The crystal lands 130 and 50
	// units from it: 1234.5 + 130 rounds to 1365.
	tellCrystals(fallen(2, 500, 0, 90));
	step();
	ASSERT_TRUE(crystal(91));
	EXPECT_EQ(rounded(crystal(91)->localPosition()), std::pair(1365, 729)) << "a last gift";
	step(200);
	EXPECT_EQ(game->boss->localPosition(), away);
	EXPECT_EQ(boss().GetData()->rId, 0);

	// This boss comes with an hp of 0, yet its bar is full again after the last one ended at 0.
	MapDataContent::bossList.push({{501}, 50000, 60000, 0});
	step(3);
	EXPECT_EQ(game->boss->localPosition(), (Vec2 {500, 600}));
	EXPECT_EQ(barWidth(), 285) << "what it came with before";
	// With a y of 0 it has to be the last child of its parent, and so is drawn over the others.
	MapDataContent::bossList.push({{502}, 50000, 0, 0});
	step();
	EXPECT_EQ(game->boss->siblingIndex() + 1, game->buildPanel->childCount()) << "in front of all that is above it";
}

TEST_F(Creatures, PetsKeepUpWithTheirOwners) {
	enter({mage(1001, "me", 1, {900, 900}, {{"pet", 21}}), mage(1002, "you", 2, {1500, 900})});
	ASSERT_EQ(game->pets.size(), 1u);
	Object& pet = *game->pets[1001];
	Object& owner = role(1001).object();
	auto far = [&] { return (pet.localPosition() - owner.localPosition()).length(); };
	step(120);
	Vec2 place = pet.localPosition() - owner.localPosition();
	// The pet may settle on either side of its owner. The farther place is about 142 units away,
	// which is why 150 serves as the limit below.
	EXPECT_TRUE((place - Vec2 {-30, 90}).length() < 10 || (place - Vec2 {110, 90}).length() < 10);
	// A gap of 1100 units is closed within one frame, while the 300 units further down are walked
	// and take many.
	owner.setLocalPosition({2000, 900});
	step();
	EXPECT_LT(far(), 150) << "lost: it jumps";
	owner.setLocalPosition({2300, 900});
	step();
	EXPECT_GT(far(), 150);
	step(90);
	EXPECT_LT(far(), 160);

	auto alpha = [&] { return pet.getInChildren<Image>()->alpha(); };
	struct Seen {
		int state;
		float alpha;
	};
	// State 1 comes last and must bring the pet back to full opacity after the states that hid it.
	for (auto seen : {Seen {2, .46f}, Seen {3, 0}, Seen {5, 0}, Seen {4, .2f}, Seen {1, 1}}) {
		role(1001).GetData().invisible = seen.state;
		step();
		EXPECT_EQ(alpha(), seen.alpha) << seen.state;
	}
	// The same player is put in again. From here the role is looked up anew instead of going
	// through owner, and the pet must follow the object found that way.
	game->GetBuildController().RoleClone(std::make_shared<PlayerData>(*MapDataContent::players[0]));
	Vec2 back = role(1001).object().localPosition() + Vec2 {500, 0};
	role(1001).object().setLocalPosition(back);
	step(120);
	EXPECT_LT((pet.localPosition() - back).length(), 160) << "it finds an owner who came back";
	size_t parts = pet.childCount();
	MapDataContent::petEffectList.push("trick");
	step();
	EXPECT_EQ(pet.childCount(), parts + 1);
	step(40);
	EXPECT_EQ(pet.childCount(), parts);
}

TEST_F(Creatures, SpraysFadeByTheServersClock) {
	auto soon = TimeUtils::GetServerTime() + 3'600'000;
	auto sprays = [&] { return game->paintPanel->childCount(); };
	// Only the spray of a player who is in the fight is put down, so two entries give one child.
	enter({mage(1001, "me", 1, {900, 900}, {{"footprint", 61}})},
	      {{"footprint",
	        {{{"uid", "me"}, {"x", 12345}, {"y", -250}, {"time", soon}},
	         {{"uid", "nobody"}, {"x", 1}, {"y", 1}, {"time", soon}}}}});
	ASSERT_EQ(sprays(), 1u);
	EXPECT_EQ(game->paintPanel->child(0)->localPosition(), (Vec2 {123.45f, -2.5f}));
	// Neither the empty message nor the one whose time has long passed may leave a spray. One from
	// the start message and one from here remain.
	MapDataContent::footPrintList.push("{}");
	MapDataContent::footPrintList.push(JsonObject {{"uid", "me"}, {"x", 5}, {"y", 5}, {"time", soon}}.dump());
	MapDataContent::footPrintList.push(JsonObject {{"uid", "me"}, {"x", 5}, {"y", 5}, {"time", 1}}.dump());
	step(3);
	EXPECT_EQ(sprays(), 2u) << "one had faded when it came";
	// Moves the server's clock 3,700 seconds on, past the 3,600 that the sprays had left.
	MapDataContent::timeDeffer = -3'700'000;
	step(70);
	EXPECT_EQ(sprays(), 0u);
	// The offset is static and would shift the clock for whatever runs after this test.
	MapDataContent::timeDeffer = 0;
}

}  // namespace
