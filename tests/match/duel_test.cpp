/*
 * Plays matches between the game client and `match`, which holds the server's view of the fight,
 * and checks that the two agree. WholeDuel drives the local player through keys and taps until a
 * result arrives, saving pictures on the way. The other tests set or read the roles of `match`
 * directly and hold them against what the client shows while play() lets time pass. Some stretches
 * run with `wire` standing, after which the client has to catch up.
 */
#include "match/buff_controller.h"
#include "match/format_util.h"
#include "tests/match/duel_fixture.h"

namespace {

using Match = MapDataContent;

struct DuelCase {
	const char* name;
	int type, fighters, teams;
	const char* map;
};

class WholeDuel : public DuelTest, public testing::WithParamInterface<DuelCase> {
protected:
	// Runs to the nearest enemy and attacks; flees to the side when blocked.
	void steer() {
		// Decides anew on one call in twenty; the keys pressed then stay held in between.
		if (++frame % 20) return;
		Keys::releaseAll();
		auto& me = *game->mainController;
		if (me.GetData().hp <= 0) return;
		Vec2 here = me.object().localPosition(), way;
		float nearest = 1e9f;
		for (auto& [id, object] : game->playersDic) {
			auto* other = object ? object->get<RoleBarController>() : nullptr;
			if (!other || other->GetData().group == me.GetData().group || other->GetData().hp <= 0) continue;
			Vec2 there = object->localPosition() - here;
			if (there.length() < nearest) nearest = there.length(), way = there;
		}
		// Standing exactly where the last decision found him means he is blocked, so the way is
		// turned by a right angle: {300, 0} becomes {0, -300}.
		if (stuckAt == here && nearest > 200) way = {way.y, -way.x};
		stuckAt = here;
		// With no living enemy the distance is still 1e9, and no key is pressed. Otherwise more
		// than 250 leaves over 176 on one axis, so the thresholds of 60 let at least one key
		// through.
		if (nearest > 250 && nearest < 1e9f) {
			if (std::abs(way.x) > 60) Keys::set(way.x > 0 ? Keys::Right : Keys::Left, true);
			if (std::abs(way.y) > 60) Keys::set(way.y > 0 ? Keys::Up : Keys::Down, true);
		}
		if (nearest < 500) screen->tap(buttons + "btn_pugong");
		if (auto* knack = canvas->find(buttons + "ban_upgrade/Upgrading_Passive_Skills/img_quan_01");
		    knack && knack->isActiveInTree())
			knack->get<Button>()->click();
	}
	// Something for a picture: a crowd around, and spells in the air.
	bool isLively() const {
		if (game->mainData->hp <= 0) return false;
		Vec2 here = game->mainPlayer->localPosition();
		auto inSight = [&](Object* object) {
			Vec2 there = object ? object->localPosition() - here : Vec2 {1e9f, 0};
			return object && object->isActive() && std::abs(there.x) < 450 && std::abs(there.y) < 250;
		};
		auto mages = std::ranges::count_if(game->playersDic, [&](auto& entry) { return inSight(entry.second.get()); });
		return mages >= 5 && std::ranges::count_if(game->skillPanel->children(), inSight) >= 4;
	}
	const std::string buttons = "Game/map_fight(Clone)/UIPanel/GameUI(Clone)/";
	int frame = 0;
	Vec2 stuckAt;
};

TEST_P(WholeDuel, IsFoughtToItsEnd) {
	auto& c = GetParam();
	duel(c.type, c.fighters, c.teams, c.map);
	for (int minute = 0; minute < 12 && !Match::isResult; ++minute)
		for (int part = 0; part < 2 && !Match::isResult; ++part) {
			// From the fourth minute on the picture counts as taken, so at most six are saved.
			bool isPictured = minute > 2;
			auto picture = [&] {
				if (!std::exchange(isPictured, true))
					save(fmt::format("duel_{}_{}{}", c.name, minute, part ? "b" : "a"));
			};
			play(30, [&] {
				steer();
				if (!isPictured && isLively()) picture();
			});
			// Takes the picture now if no lively moment came; the exchange above keeps it from
			// being saved twice.
			picture();
		}
	ASSERT_TRUE(Match::isResult || Match::isReceiveResult);
	EXPECT_EQ(Match::result->userList.size(), size_t(c.fighters));
	step(120);
	save(fmt::format("duel_{}_result", c.name));
	EXPECT_THAT(errors, testing::IsEmpty());
}

// What the server knows of everybody is what the player sees, in a crowd's bustle as after a gap in which some died and
// rose again.
TEST_F(DuelTest, BarsTellTheTruth) {
	duel(1, 18, 2, "me004");
	constexpr int openWindow = 3;  // takes bad effects away and leaves the others
	for (auto& role : match->roles) role->who.meditation = openWindow;
	auto compare = [&] {
		for (auto& known : match->roles) {
			auto& role = *game->GetRole(known->id);
			auto& seen = role.GetData();
			// A failed ASSERT leaves just this lambda, so the test goes on with the next
			// comparison.
			ASSERT_EQ(std::tuple(seen.hp, seen.maxHp, seen.score, role.isIn(RoleState::DIE)),
			          std::tuple(known->hp, known->maxHp, known->score, !known->isAlive()))
			    << known->id << " at " << (match->now - match->begin) / 1000. << " s";
			std::map<int, duel::Time> has, shows;  // effects, until when
			for (auto& buff : known->buffs) has[buff.id] = buff.until;
			for (auto& buff : role.GetBuffController().GetBuffList()) shows[buff.row->buffid] = buff.endTime;
			// Effects with less than 150 ms left are dropped on both sides, since one side may
			// have ended them already: at 10000, one that lasts until 10100 is not compared.
			auto isShort = [&](auto& buff) { return buff.second < match->now + 150; };
			std::erase_if(has, isShort), std::erase_if(shows, isShort);
			if (known->isAlive()) EXPECT_EQ(shows, has) << known->id << " at " << (match->now - match->begin) / 1000.;
		}
	};
	play(5);
	play(40, compare);
	int risen = 0;
	for (int gap : {8, 12, 9, 11, 10, 12, 8, 12}) {
		std::map<int, int> deaths;
		for (auto& role : match->roles) deaths[role->id] = role->deaths;
		wire.stand(true);
		play(gap);
		wire.stand(false);
		step();
		compare();
		// Counts who died during the gap and is alive again: deaths going from 2 to 3 add one, and
		// so do two deaths.
		for (auto& role : match->roles) risen += role->isAlive() && role->deaths > deaths[role->id];
		play(10, compare);
	}
	EXPECT_GT(risen, 2);
}

// Whoever blinks while he walks stays where he lands: close to the map's edge, too, and on a slow line.
TEST_F(DuelTest, BlinksHold) {
	duel(1, 1, 2, "me001");
	play(5);
	auto& mage = *match->role("me");
	for (int blink = 0; blink < 20; ++blink) {
		Keys::releaseAll();
		// Odd blinks start 93 to 147 from the right edge, even ones 500.
		bool isShort = blink % 2;
		mage.at = {match->arena.width - (isShort ? 90 + 3 * float(blink) : 500), 1000};
		mage.spirit = float(mage.maxSpirit);
		mage.stride = 500;
		match->relocate(mage);
		play(0.1);
		Keys::set(Keys::Right, true);
		play(0.2);
		// The client keeps its own count of spirit, apart from the one filled above.
		own().GetData().spirit = own().GetData().maxSpirit;
		own().Flash();
		// Blinks 2, 3, 6, 7 and so on begin with the line standing, so any four in a row pair both
		// starts with both lines.
		wire.stand(blink % 4 > 1);
		float furthest = 0;
		auto goOn = [&] {
			float x = own().object().localPosition().x;
			EXPECT_GT(x, furthest - 2) << blink;
			furthest = std::max(furthest, x);
		};
		play(0.1, goOn);
		wire.stand(false);
		play(0.5, goOn);
		EXPECT_EQ(mage.deeds["flash"], blink + 1);
	}
}

// However often a changed client says that it is further on.
TEST_F(DuelTest, InsistingIsNoWayAcross) {
	duel(1, 1, 2, "me001");
	play(5);
	auto& mage = *match->role("me");
	Vec2 from {mage.at.x, mage.at.y};
	// No frame is played between the claims, each 150 beyond the place held at that moment.
	// Believed in full they would add up to 15000.
	for (int i = 0; i < 100; ++i)
		match->act("me", FormatUtil::FormatMove(mage.id, {mage.at.x + 150, mage.at.y}, {1, 0}, 0).substr(4));
	EXPECT_LT(mage.at.x - from.x, 600);
}

INSTANTIATE_TEST_SUITE_P(All, WholeDuel,
                         testing::Values(DuelCase {"league", 1, 6, 2, "me001"}, DuelCase {"large", 1, 18, 2, "me004"},
                                         DuelCase {"cabin", 4, 8, 8, "me007"}, DuelCase {"first", 25, 6, 2, "me005"},
                                         DuelCase {"lastlight", 33, 10, 10, "me006"}),
                         [](auto& info) { return info.param.name; });

}  // namespace
