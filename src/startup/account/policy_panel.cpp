/*
 * Opens the two texts, quits, or records consent: the policy flag is stored before the guest panel
 * shows, and BGPanel reads it to choose the first panel.
 */
#include "startup/account/policy_panel.h"

#include "engine/platform/device.h"
#include "framework/state/pref_val_set.h"
#include "widgets/links.h"

void PolicyPanel::Awake() {
	PATCHABLE(PolicyPanel::Awake, this);
	::onClick(object(), "btn_guizhang", [] { openLink("shouCiGuiYue"); });
	::onClick(object(), "btn_yinsi", [] { openLink("shouCiYinSi"); });
	::onClick(object(), "btn_nologin", [] { Device::quit(); });
	onClick("btn_uidlogin", &PolicyPanel::Agree);
}

void PolicyPanel::Agree() {
	PATCHABLE(PolicyPanel::Agree, this);
	PrefValSet::savePolicy(1);
	turnTo(StartPage::guestPanel);
}
