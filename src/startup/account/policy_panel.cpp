#include "startup/account/policy_panel.h"

#include "engine/platform/device.h"
#include "framework/state/pref_val_set.h"
#include "tables/global_configure_table.h"

void PolicyPanel::Awake() {
	PATCHABLE(PolicyPanel::Awake, this);
	::onClick(object(), "btn_guizhang", [] { Device::openLink(GlobalConfigureTable::GetLink("shouCiGuiYue")); });
	::onClick(object(), "btn_yinsi", [] { Device::openLink(GlobalConfigureTable::GetLink("shouCiYinSi")); });
	::onClick(object(), "btn_nologin", [] { Device::quit(); });
	onClick("btn_uidlogin", &PolicyPanel::Agree);
}

void PolicyPanel::Agree() {
	PATCHABLE(PolicyPanel::Agree, this);
	PrefValSet::savePolicy(1);
	turnTo(StartPage::guestPanel);
}
