/*
 * Picks the first panel: guests see the policy until consent is stored, others the start panel, or
 * the login panel when quite is 1; unset references are skipped.
 */
#include "startup/bg_panel.h"

#include "engine/core/patch.h"
#include "framework/state/global_variables.h"
#include "framework/state/pref_val_set.h"

void BGPanel::ShowStartPanel() {
	PATCHABLE(BGPanel::ShowStartPanel, this);
	constexpr int guestBuild = 2;
	auto show = [](const Ref<Object>& panel, bool on = true) {
		if (panel) panel->setActive(on);
	};
	if (GlobalVariables::platform == guestBuild) return show(PrefValSet::getPolicy() ? TouristPanel : policyPanel);
	if (GlobalVariables::quite != 1) return show(startPanel);
	show(startPanel, false);
	show(loginPanel);
}
