/*
 * Plays fights with a client and the server's match together and compares what each holds true.
 * duel sets up the fight, play lets time pass and can call a function meanwhile, and keys or own()
 * steer the player. Afterwards the role in the scene is checked against match->role, often with a
 * small tolerance for what is still under way.
 */
#include "match/format_util.h"
#include "tests/match/duel_fixture.h"

namespace {

using Match = MapDataContent;

TEST_F(DuelTest, AHeldDiagonalIsToldOnce) {
	duel(1, 2, 2, "me002");
	play(3);
	int moves = 0;
	auto count = [&] {
		// A move record has 21 bytes and follows a head of 7, hence 28. Its two-byte id ends at
		// byte 8 and the command is byte 9. Only the low byte of the id is compared.
		for (auto& action : client().actions)
			moves += action.size() == 28 && action[9] == char(KeyNum::MoveKey) && action[8] == char(own().GetData().id);
	};
	Keys::set(Keys::Right, true);
	Keys::set(Keys::Up, true);
	Vec2 before = own().object().localPosition();
	play(1.2, count);
	EXPECT_EQ(moves, 1);
	EXPECT_GT((own().object().localPosition() - before).length(), 200);
	Keys::releaseAll();
	play(.5, count);
	EXPECT_EQ(moves, 2) << "and when it is let go";
	auto* known = match->role("me");
	Vec2 here = own().object().localPosition();
	EXPECT_NEAR(known->at.x, here.x, 5);
	EXPECT_NEAR(known->at.y, here.y, 5);
}

TEST_F(DuelTest, AFlashGoesAsFarAsTheTablesSay) {
	duel(1, 2, 2, "me002");
	play(6);
	Vec2 before = own().object().localPosition();
	own().Flash();
	play(.5);
	Vec2 here = own().object().localPosition();
	EXPECT_NEAR((here - before).length(), 300, 20);
	EXPECT_NEAR(match->role("me")->at.x, here.x, 5);
	EXPECT_TRUE(own().IsCanMove());
}

TEST_F(DuelTest, AFreezeHoldsEachToAnEndOfTheirOwn) {
	duel(1, 2, 2, "me002");
	play(6);
	auto freeze = [&](const char* uid) {
		match->combat.buff(*match->role(uid), duel::Boss::id, *match->rules.buff(duel::Rules::Frozen, 1));
		return match->role(uid)->buffs.back().until;
	};
	struct {
		RoleBarController& role;
		int64_t until, freed = 0;
	} held[] = {{own(), freeze("me")}, {*game->GetRoleByUid("Bot 1"), 0}};
	play(.5);
	// Bot 1 is frozen half a second after the player. If both shared one end, one of them would
	// miss its own by about 500 ms, far beyond the 100 allowed below.
	held[1].until = freeze("Bot 1");
	play(.2);
	Vec2 before = own().object().localPosition();
	Keys::set(Keys::Right, true);
	play(6, [&] {
		for (auto& one : held)
			if (!one.freed && one.role.IsCanMove()) one.freed = match->now;
		if (!held[0].freed) EXPECT_EQ(own().object().localPosition().x, before.x);
	});
	// Whoever was never freed still has 0 here and fails by a wide margin.
	for (auto& one : held) EXPECT_NEAR(double(one.freed - one.until), 0, 100);
	EXPECT_GT(own().object().localPosition().x, before.x);
}

TEST_F(DuelTest, TheNextMatchStartsClean) {
	duel(1, 6, 2, "me001");
	play(600);
	ASSERT_TRUE(Match::isResult);
	Match::GameClose();
	leaveFight();
	game->Clear();
	step(2);
	EXPECT_FALSE(game);

	duel(4, 4, 4, "me005", 8);
	EXPECT_TRUE(Match::isGame && !Match::isResult && !Match::result && Match::nextNotice);
	EXPECT_EQ(Match::comboNum, 0);
	EXPECT_EQ(game->playersDic.size(), 4u);
	EXPECT_EQ(own().GetData().hp, own().GetData().maxHp);
	play(600);
	EXPECT_TRUE(Match::isResult);
	EXPECT_EQ(Match::result->userList.size(), 4u);
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(DuelTest, WoundsOutliveAReEntry) {
	duel(1, 6, 2, "me001");
	play(20);
	// Changed on the server alone, so the client can know of it only by entering again.
	match->role("me")->hp = 60;
	auto* before = game.get();
	leaveFight();
	enter(true);
	ASSERT_NE(game.get(), before);
	play(1);
	EXPECT_NEAR(own().GetData().hp, 60, 25);
}

}  // namespace
