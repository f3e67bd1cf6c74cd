#include <random>

#include "tests/match/duel_fixture.h"

namespace {

using Match = MapDataContent;

// Somebody whose first duels these are. He looks up twice a second, walks straight at crystals and mages, attacks when
// one is near, now and then, and forgets that he has spells, a flash and friends.
struct Newcomer : DuelTest {
	using DuelTest::duel, DuelTest::play, DuelTest::newness;
	void TestBody() override {}
	void fumble() {
		if (++frame % 30) return;
		Keys::releaseAll();
		auto chance = [&](double odds) { return std::uniform_real_distribution()(dice) < odds; };
		if (own().GetData().hp <= 0 || chance(.15)) return;
		Vec2 here = own().object().localPosition(), way;
		auto look = [&](Object* thing, float sight) {
			Vec2 there = thing->localPosition() - here;
			if (there.length() < sight && (way == Vec2() || there.length() < way.length())) way = there;
		};
		for (auto& [id, object] : game->playersDic) {
			auto* other = object ? object->get<RoleBarController>() : nullptr;
			if (other && other->GetData().group != own().GetData().group && other->GetData().hp > 0)
				look(object.get(), 450);
		}
		bool isFight = way != Vec2();
		if (!isFight)
			for (Object* thing : game->expPanel->children()) look(thing, 900);
		if (std::exchange(stuckAt, here) == here)
			detour = 2 + int(dice() % 3), aside = {chance(.5) ? 1.f : -1.f, chance(.5) ? 1.f : -1.f};
		if (detour-- > 0) way = aside * 100;
		if (std::abs(way.x) > 40) Keys::set(way.x > 0 ? Keys::Right : Keys::Left, true);
		if (std::abs(way.y) > 40) Keys::set(way.y > 0 ? Keys::Up : Keys::Down, true);
		if (isFight && chance(.7)) screen->tap("Game/map_fight(Clone)/UIPanel/GameUI(Clone)/btn_pugong");
	}
	std::minstd_rand dice;
	int frame = 0, detour = 0;
	Vec2 stuckAt, aside;
};

// His place among three teams.
int placeAfter(int type, uint32_t seed) {
	constexpr const char* maps[] = {"me001", "me004", "me005", "me006"};
	Newcomer player;
	player.newness = 1;
	player.dice.seed(seed);
	player.duel(type, 9, 3, maps[seed % 4], seed);
	while (!Match::isResult && !Match::isReceiveResult) player.play(10, [&] { player.fumble(); });
	for (auto& line : Match::result->userList)
		if (line.uid == "me") return line.gRanking;
	return 0;
}

// Single duels say little, so it goes on until there are clearly more of one kind.
TEST(Newcomers, WinTheirFirstDuelsMoreOftenThanNot) {
	constexpr int clearly = 5;
	for (int type : {duel::FirstDuel, duel::League}) {
		int lead = 0;
		for (uint32_t seed = 1; std::abs(lead) < clearly; ++seed) lead += placeAfter(type, seed) == 1 ? 1 : -1;
		EXPECT_GT(lead, 0) << type;
	}
}

}  // namespace
