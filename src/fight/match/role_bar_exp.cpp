// Crystals that come to a role, and the level they make.

#include "engine/contacts/contacts.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"

using Match = MapDataContent;

void RoleBarController::PickUpExp() {
	PATCHABLE(RoleBarController::PickUpExp, this);
	// The training role overrides this and collects without asking for the state.
	if (!isIn(RoleState::DIE)) CollectExp();
}

// One that still lies there a second later is reported again.
void RoleBarController::CollectExp() {
	PATCHABLE(RoleBarController::CollectExp, this);
	// Only the client that runs a role collects for it: its own player's or a bot's.
	if (!isLocal() && !Match::GetIsAI(playerData->id)) return;
	double now = App::instance().time();
	std::erase_if(colExpIds, [&](auto& touched) { return now - touched.second > 1; });
	// The range is in map units, a hundred to a world unit: 150 gives a radius of 1.5.
	for (auto* thing : Contacts::overlapCircle(middle(), float(Match::realMagnetRang) / 100, "expMask")) {
		auto* crystal = thing->object().get<Collectable>();
		// try_emplace fails for a crystal that was reported within the last second, which keeps it
		// from being sent at every call.
		if (!crystal || !colExpIds.try_emplace(crystal->GetId(), now).second) continue;
		if (std::find(sendExpList.begin(), sendExpList.end(), crystal->GetId()) == sendExpList.end())
			sendExpList.push_back(crystal->GetId());
	}
	if (!sendExpList.empty()) AddExp(int(sendExpList.size()));
}

void RoleBarController::Extra(const CrystalData& drop) {
	PATCHABLE(RoleBarController::Extra, this, drop);
	playerData->score = drop.surIntegral;
	playerData->level = GlobalConfigureTable::GetLevel(drop.surIntegral);
	// Without a positive maxHold both maxima stay as they were.
	if (drop.maxHold > 0) {
		playerData->maxSpirit = drop.maxPhy;
		playerData->maxHp = drop.maxHold;
	}
	RefreshSpeed(drop.speed);
	ShowLevel();
}

// The ring around the level fills on the way to the next one.
void RoleBarController::ShowLevel() {
	PATCHABLE(RoleBarController::ShowLevel, this);
	levelTxt->setText(std::to_string(playerData->level));
	auto& levels = GlobalConfigureTable::valRoleBattles;
	if (levels.empty()) return;
	// Row level - 1 is the current level and row level the next; level 0 counts as 1. At level 2,
	// with 100 and 250 in those rows, a score of 160 fills 60 / 150 = 0.4. On the last level the
	// ring stays full.
	size_t next = size_t(std::max(playerData->level, 1));
	float part = 1;
	if (next < levels.size() && playerData->level != levels[levels.size() - 1].level) {
		int from = levels[next - 1].res, to = levels[next].res;
		part = to > from ? (float(playerData->score) - float(from)) / float(to - from) : 0;
	}
	expImg->setFillAmount(std::clamp(part, 0.f, 1.f));
}
