/*
 * Spills one report of crystals a frame while the mine's animation runs, with a sound for each of
 * two states, and hides the mine at its end.
 */
#include "map/crystal_mine_controller.h"

#include "framework/utils/text.h"
#include "map/exp_controller.h"

void CrystalMineController::Awake() {
	expController = object().parent()->get<ExpController>();
	if (Object* picture = object().child(0)) animator = picture->get<Animator>();
}

void CrystalMineController::Update() {
	if (!MapDataContent::crystalMineList.empty()) Spill();
	if (animator && animator->normalizedTime() < 1) {
		playOnce(animator->state());
		return;
	}
	// A newer mine may have taken this one's place in the panel; then the sign must stay on.
	if (expController->GetCrystalMineController() == this) expController->CrystalMineYj(false);
	object().setActive(false);
}

void CrystalMineController::playOnce(std::string_view state) {
	if (state == "Mineral_casting_dh_control_round" && !std::exchange(isZ, true)) SoundPlay::fight_crystal1();
	if (state == "one" && !std::exchange(isB, true)) SoundPlay::fight_crystal2();
}

void CrystalMineController::Spill() {
	if (auto num = parseInt(MapDataContent::crystalMineList.take())) ShowData(*num);
}

void CrystalMineController::ShowData(int num) {
	// The report is a base number: with 500, the row with id 3 becomes crystal 503.
	Vec2 at = object().localPosition();
	for (auto& row : GlobalConfigureTable::CrystalMineDic)
		expController->GetShuiJData(at + Vec2 {float(row.x), float(row.y)}, num + row.id, row.value);
}
