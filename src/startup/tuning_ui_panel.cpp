/*
 * Offers three quality levels and suggests one from the device's memory. The suggestion and each
 * tap go through Choose, which updates the buttons, saves the level and applies it. Confirm
 * therefore only has to move on to the login.
 */
#include "startup/tuning_ui_panel.h"

#include "engine/platform/device.h"
#include "framework/framework.h"
#include "framework/scene_switch.h"
#include "framework/state/pref_val_set.h"

namespace {

// These numbers are saved and handed to Device::setQualityLevel as they are, so changing one
// changes what a stored choice means.
enum Level { Smooth = 0, Normal = 2, Fine = 5 };

Level levelFor(int memoryMegabytes) {
	// Adding 512 rounds to the nearest gigabyte: 3800 MB gives 4312 / 1024 = 4 and so Normal,
	// while 5600 MB gives 5 and so Fine.
	int gigabytes = (memoryMegabytes + 512) / 1024;  // the system keeps some for itself
	return gigabytes <= 2 ? Smooth : gigabytes <= 4 ? Normal : Fine;
}

}  // namespace

void TuningUIPanel::Awake() {
	PATCHABLE(TuningUIPanel::Awake, this);
	Choose(levelFor(Device::memoryMegabytes()));
	for (auto [button, level] : {std::pair {LcOffBtn, Smooth}, {PtOffBtn, Normal}, {JxOffBtn, Fine}})
		::onClick(*button, "", [this, level = level] { Choose(level); });
	Btn->onClick(this, &TuningUIPanel::Confirm);
	Language();
}

void TuningUIPanel::Choose(int level) {
	PATCHABLE(TuningUIPanel::Choose, this, level);
	struct Option {
		Level level;
		Ref<Object> on, off;
	};
	for (auto& option : {Option {Smooth, LcOnBtn, LcOffBtn}, {Normal, PtOnBtn, PtOffBtn}, {Fine, JxOnBtn, JxOffBtn}}) {
		option.on->setActive(option.level == level);
		option.off->setActive(option.level != level);
	}
	// Saved before SetQ, which reads the level back from the preference.
	PrefValSet::savehuazhi(level);
	SetQ();
}

void TuningUIPanel::SetQ() {
	PATCHABLE(TuningUIPanel::SetQ, this);
	Device::setQualityLevel(PrefValSet::gethuazhi());
}

void TuningUIPanel::Confirm() {
	PATCHABLE(TuningUIPanel::Confirm, this);
	SceneSwitch::Load(SceneSwitch::Tuning, SceneSwitch::Login);
}

void TuningUIPanel::Language() {
	PATCHABLE(TuningUIPanel::Language, this);
	static constexpr Label labels[] = {
	    {"bt_pt_Off/set_text_liuchanghuazhi_off (2)", "TuningUIPanel_putonghz"},
	    {"bt_pt_On/set_text_liuchanghuazhi_off (1)", "TuningUIPanel_putonghz"},
	    {"bt_jx_Off/set_text_liuchanghuazhi_off (2)", "TuningUIPanel_jingxihz"},
	    {"bt_jx_On/set_text_liuchanghuazhi_off (1)", "TuningUIPanel_jingxihz"},
	    {"bt_lc_Off/set_text_liuchanghuazhi_off", "TuningUIPanel_liuchanghz"},
	    {"bt_lc_On/set_text_liuchanghuazhi_off", "TuningUIPanel_liuchanghz"},
	    {"Button/set_text_queren", "TuningUIPanel_queren"},
	    {"Text", "set_huazhixuanze_yiGen"},
	    {"Text (1)", "set_huazhixuanze_jinRu"},
	    {"Text (2)", "set_huazhixuanze_sheZhi"},
	};
	fillLabels(object(), labels);
}
