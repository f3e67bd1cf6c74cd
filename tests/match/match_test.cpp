#include "tests/match/fight_fixture.h"

namespace {

using Match = MapDataContent;

TEST_F(FightTest, BeginsAndTellsTheServer) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "you", 2, {1200, 900})});
	step(30);
	save("fight_start");
	for (auto& e : errors) puts(e.c_str());
}

}  // namespace
