/*
 * Binds three labels to rolling numbers, starting at 0; the order of `paths` must match the
 * indices in the Update methods.
 */
#include "hud/kill_info_controller.h"

#include "hud/battle.h"

void KillInfoController::Awake() {
	PATCHABLE(KillInfoController::Awake, this);
	constexpr std::string_view paths[] {"tx_kill", "tx_death", "tx_assit"};
	for (size_t i = 0; i < shown.size(); ++i) {
		shown[i] = object().at(paths[i]).getOrAdd<RollingNumber>();
		shown[i]->Jump(0);
	}
}
