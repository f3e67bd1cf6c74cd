#include "match_fixture.h"

namespace duel {

using Content = MapDataContent;

// Moves go to the others, attacks to all; nobody speaks for somebody else, and nobody jumps.
TEST_F(MatchTest, ClientsSteerTheirOwnMageOnly) {
	begin({mage("a", 1), mage("b", 2)});
	Role &a = *match->role("a"), &b = *match->role("b");
	meet(a, b);
	hear("a"), hear("b");

	say("a", FormatUtil::FormatMove(a.id, {a.at.x + 5, a.at.y}, {0.6f, 0.8f}, b.id));
	say("a", FormatUtil::FormatAttack(a.id, {1, 0}));
	hear("b");
	ASSERT_EQ(Content::moveList[a.id].size(), 2u);
	MoveData move = Content::moveList[a.id].take();
	EXPECT_FLOAT_EQ(move.dx, 0.6f);
	EXPECT_FLOAT_EQ(move.mx, 1705);
	EXPECT_EQ(move.fId, b.id);
	EXPECT_EQ(Content::moveList[a.id].take().type, 1);
	hear("a");
	EXPECT_EQ(Content::moveList[a.id].size(), 1u) << "the attack alone";

	say("b", FormatUtil::FormatMove(a.id, {a.at.x, a.at.y}, {1, 0}, 0));
	say("b", FormatUtil::FormatHurt(a.id, b.id, 1));
	say("a", FormatUtil::FormatMove(a.id, {a.at.x + 2000, a.at.y}, {1, 0}, 0));
	hear("b");
	EXPECT_TRUE(Content::moveList[a.id].empty());
	EXPECT_TRUE(Content::playerHurtList.empty());
	ASSERT_EQ(Content::flashList.size(), 1u) << "its client is put right";
	AttackData back = Content::flashList.take();
	EXPECT_EQ(back.type, 2);
	EXPECT_FLOAT_EQ(back.dx, 1705);

	hear("a");
	say("a", std::string(4, 0) + "nonsense that is no action at all");
	say("a", FormatUtil::FormatFlash(a.id, {a.at.x + 250, a.at.y}));
	a.spirit = 0;
	say("a", FormatUtil::FormatFlash(a.id, {a.at.x + 250, a.at.y}));
	hear("a");
	ASSERT_EQ(Content::flashList.size(), 2u) << "a client waits for an echo in any case";
	EXPECT_EQ(Content::flashList.take().type, 0);
	EXPECT_EQ(Content::flashList.take().type, 2);
}

// Some bolts later: hit points, the kill, what falls out, the panel's news, and back to life with everything.
TEST_F(MatchTest, BoltsEndInADeathAndARevival) {
	begin({mage("a", 1), mage("b", 2)});
	Role &a = *match->role("a"), &b = *match->role("b");
	meet(a, b);
	b.score = 200;
	hear("b");

	say("a", FormatUtil::FormatHurt(a.id, b.id, 1));
	EXPECT_EQ(b.hp, b.maxHp) << "no bolt, no hit";
	int bolts = 0;
	for (; b.isAlive() && bolts < 20; ++bolts) {
		say("a", FormatUtil::FormatAttack(a.id, {1, 0}));
		say("a", FormatUtil::FormatHurt(a.id, b.id, 1));
		say("a", FormatUtil::FormatHurt(a.id, b.id, 1));  // the same bolt once more
		run(0.4);
	}
	EXPECT_GE(bolts, 5);
	EXPECT_LE(bolts, 8);
	hear("b");
	ASSERT_EQ(Content::playerHurtList.size(), size_t(bolts));
	HurtData last;
	while (!Content::playerHurtList.empty()) last = Content::playerHurtList.take();
	EXPECT_EQ(last.surHold, 0);
	EXPECT_EQ(last.titleId, FirstKill);
	EXPECT_EQ(Content::somethingDataList.take().isDeath, 1);
	EXPECT_EQ(Content::battleDataList.take().type, 2);
	Json drop;
	while (!Content::crystalList.empty() && !drop.contains("rid"))  // points for hits come before
		drop = Json::parse(Content::crystalList.take());
	EXPECT_EQ(drop["rid"], b.id);
	EXPECT_EQ(drop["surIntegral"], b.score);
	EXPECT_LT(b.score, 200);

	Json news = match->howIDied("b");
	EXPECT_EQ(news["info"][1]["nickname"], "a");
	EXPECT_EQ(news["info"][1]["kill"], 1);
	say("b", FormatUtil::FormatReceive(b.id));
	EXPECT_FALSE(b.isAlive()) << "not at once";
	run(3);
	EXPECT_EQ(b.hp, b.maxHp);
	hear("b");
	ASSERT_EQ(Content::reviveList.size(), 1u);
	EXPECT_FLOAT_EQ(Content::reviveList.take().mx, float(int(b.at.x * 100)));
}

// An uneven line brings together what was done one after the other. All of it counts, but nobody attacks more often for
// being early.
TEST_F(MatchTest, ActionsMayComeTogether) {
	begin({mage("a", 1), mage("b", 2)});
	Role& a = *match->role("a");
	meet(a, *match->role("b"));
	constexpr int dragon = 2;
	a.spell = dragon, a.uses = 1;
	hear("a");
	say("a", FormatUtil::FormatAttack(a.id, {1, 0}));
	say("a", FormatUtil::FormatSkill(a.id, 0, dragon, {1, 0}));
	say("a", FormatUtil::FormatAttack(a.id, {1, 0}));
	hear("a");
	EXPECT_EQ(Content::moveList[a.id].size(), 3u);
	for (int i = 0; i < 200; ++i) {
		say("a", FormatUtil::FormatAttack(a.id, {1, 0}));
		run(0.05);
	}
	hear("a");
	EXPECT_NEAR(double(Content::moveList[a.id].size()), 10 / 0.38, 1);
}

// The dead of a lower level don't see the last choice any more: it comes back with the level.
TEST_F(MatchTest, AChoiceThatWasMissedComesAgain) {
	begin({mage("a", 1), mage("b", 2)});
	Role& a = *match->role("a");
	a.passives = {1, 2, 0};
	auto riseTo = [&](int level) {
		while (a.level < level) match->growth.gain(a, 10);
		match->step(50);
		hear("a");
		return Content::passiveList.size();
	};
	EXPECT_EQ(riseTo(8), 1u);
	match->growth.lose(a, a.score / 2);
	ASSERT_LT(a.level, 8);
	EXPECT_GE(riseTo(8), 1u);
}

// Of two effects of a kind the stronger counts as long as either lasts. A cleansing takes the bad ones only; clients
// drop all of them and are told the others again.
TEST_F(MatchTest, GoodEffectsAddUpAndOutlastACleansing) {
	begin({mage("a", 1), mage("b", 2)});
	Role &a = *match->role("a"), &b = *match->role("b");
	meet(a, b);
	auto give = [&](int buff, int level) { match->combat.buff(a, b.id, *match->rules.buff(buff, level)); };
	give(Rules::Guarded, 3), give(Rules::Guarded, 1);
	EXPECT_EQ(a.buffOf(Rules::Guarded)->power, 50);
	EXPECT_EQ(a.buffOf(Rules::Guarded)->until, match->now + 7000);
	give(Rules::Hidden, 1), give(Rules::Burning, 1), give(Rules::Slow, 3);
	int slowed = a.speed;
	run(0.05);
	hear("a");

	a.who.meditation = 3;
	run(0.1);
	EXPECT_GT(a.speed, slowed);
	EXPECT_FALSE(a.buffOf(Rules::Burning));
	hear("a");
	std::vector<int> told;
	while (!Content::bufferList.empty()) told.push_back(Content::bufferList.take().buffer);
	EXPECT_EQ(told, (std::vector<int> {Rules::Cleansed, Rules::Guarded, Rules::Hidden}));
	EXPECT_EQ(Content::somethingDataList.take().speed, a.speed);
	run(6);
	EXPECT_EQ(a.visible, Shown) << "hidden no longer than the effect lasts";
}

// A storm around a mage ends with him; it doesn't rise with him either.
TEST_F(MatchTest, SpellsThatWalkEndWithTheirMage) {
	begin({mage("a", 1), mage("b", 2)});
	Role &a = *match->role("a"), &b = *match->role("b");
	meet(a, b, 60);
	constexpr int storm = 10;
	a.spell = storm, a.uses = 1;
	say("a", FormatUtil::FormatSkill(a.id, 0, storm, {1, 0}));
	ASSERT_EQ(match->spells.active().size(), 1u);
	match->combat.hurt(b.id, a, a.hp, storm);
	run(0.1);
	EXPECT_TRUE(match->spells.active().empty());
}

// What lies around gives everybody what his lineup promises.
TEST_F(MatchTest, CrystalsAndCratesKeepTheirPromises) {
	begin({mage("a", 1), mage("b", 2)});
	Role &a = *match->role("a"), &b = *match->role("b");
	meet(a, b);
	match->crystals.lying.clear();
	a.bonus.thumb = 5, a.bonus.boxes = 10;
	a.spell = 2, a.uses = 1, a.spellLevel = 3;
	a.hp = 100;
	for (int id : {1, 2, 3}) match->crystals.lying[id] = {a.middle(), 1, id == 3};
	Json answer = match->collect("a", {{"a", "1,2,3"}});
	EXPECT_EQ(a.hp, 115);
	EXPECT_EQ(a.uses, 5);
	EXPECT_EQ(answer["crystalItem"], R"([{"uid":"a","magicLev":3}])") << "it is full again, if no stronger";

	hear("a");
	auto crate = std::ranges::find(match->arena.builds, Build::Crate, [](auto& entry) { return entry.second.type; });
	ASSERT_NE(crate, match->arena.builds.end());
	for (int id = crate->first; match->arena.builds.contains(id);) match->ground.hitBox(a, id);
	hear("a");
	int points = 0;
	for (auto& [id, crystal] : match->crystals.lying) points += crystal.score;
	EXPECT_EQ(points, 90) << "80 and a tenth";
}

// A client that has lost its connection finds everything as it is.
TEST_F(MatchTest, TheMatchCanBeEnteredAgainWithItsWounds) {
	begin({mage("a", 1), mage("b", 2, true)});
	run(30);
	Role& a = *match->role("a");
	a.hp = 100;
	Json start = match->startMessage();
	EXPECT_EQ(start["playerInfo"][0]["hp"], 100);
	EXPECT_EQ(start["crystal"].size(), match->crystals.lying.size());
	EXPECT_EQ(start["roomNum"], "4711");
	SavedData::s_instance->m_user.m_uid = "a";
	SavedData::s_instance->room.type = League;
	MapDataContent::InitData(start);  // throws when it lacks something
	EXPECT_EQ(MapDataContent::players.size(), 2u);
	EXPECT_EQ(SavedData::s_instance->room.endTime, match->end);
}

// Clients lay out by themselves what falls, by a rule that all share. After a whole match they have the same crystals
// as the server, under the same ids and in the same places.
TEST_F(MatchTest, ClientsKnowTheCrystalsThatLieOnTheMap) {
	std::vector<Fighter> fighters {mage("a", 1)};
	for (int i = 1; i < 9; ++i) fighters.push_back(mage("b" + std::to_string(i), 1 + i % 3, true));
	begin(fighters);
	std::map<int, Vec> lying;
	for (auto& [id, crystal] : pushed["a"]["start"][0]["crystal"].items())
		lying[std::stoi(id)] = {crystal["x"].get<float>(), crystal["y"].get<float>()};

	std::map<int, Vec> places;  // of those who drop something
	for (auto& [id, build] : match->arena.builds) places[id] = build.at();
	Vec mineAt;
	auto circle = [&](Json& drop, Vec from, int value, float radius) {
		int id = drop["numStart"], all = value / 100 + value % 100 / 10 + value % 10;
		for (int i = 1; i <= all; ++i) {
			float turn = float(drop["rSeed"].get<int>() * i) * 3.14f / 360;
			lying[++id] = from + Vec {std::cos(turn), std::sin(turn)} * radius;
		}
		for (int i = 0; i < drop["putDown"]; ++i) lying[++id] = from + Vec {25, 20};
	};
	hear("a");
	for (int i = 0; i < 230 * 20; ++i) {
		for (auto& role : match->roles) places[role->id] = role->at;
		run(0.05);
		hearMore("a");
		while (!Content::newBoxRefreshList.empty()) {
			auto box = Content::newBoxRefreshList.take();
			places[box.id] = Vec {float(box.x), float(box.y)} * 90;
		}
		while (!Content::battleDataList.empty())
			if (auto news = Content::battleDataList.take(); news.type == 5) mineAt = {news.mx, news.my};
		while (!Content::crystalMineList.empty()) {
			int first = std::stoi(Content::crystalMineList.take());
			for (auto& nugget : match->rules.mine) lying[first + nugget.id] = mineAt + Vec {nugget.x, nugget.y};
		}
		while (!Content::crystalList.empty()) {
			Json news = Json::parse(Content::crystalList.take());
			if (!news.contains("type")) {
				for (int id : numbersIn(news["crystal"], ','))
					EXPECT_EQ(lying.erase(id), 1u) << "nobody knew of " << id;
			} else if (news["type"] == "2" && news["putDown"] == 0)
				circle(news, match->boss.at, match->rules.boss.score, 300);
			else if (news["type"] == "2")  // the dead boss leaves one thing
				lying[news["numStart"].get<int>() + 1] = match->boss.at + Vec {130, 50};
			else
				circle(news, places[news["rid"]], news["sNum"], 75);
		}
	}
	ASSERT_EQ(lying.size(), match->crystals.lying.size());
	// A push's step.
	for (auto& [id, crystal] : match->crystals.lying) EXPECT_LT(distance(crystal.at, lying[id]), 40) << id;
}

}  // namespace duel
