/*
 * Connects the settings widgets to what is stored, in both directions. Awake wires sliders and
 * buttons from the two tables `volumes` and `options`, and Show reads the current values back into
 * the same widgets. A slider passes its value straight to AudioManager, while an option button
 * goes through Choose, which saves, applies with SetQ and redraws with Show. SetData tells the
 * panel its host, on which the exit and feedback buttons and the effect of Close depend.
 */
#include "widgets/seting_ui_panel.h"

#include "engine/canvas/widgets.h"
#include "engine/motion/particles.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "framework/audio/audio_manager.h"
#include "framework/framework.h"
#include "framework/state/game_version.h"
#include "framework/state/pref_val_set.h"
#include "widgets/links.h"

namespace {

constexpr std::string_view groups = "common_ban_haoyouliebiao/common_ban_fashineirong/";

// Quality and effects have the same shape, so one table and one Choose serve both.
struct Preference {
	int (*get)();
	void (*save)(int);
};
constexpr Preference quality {PrefValSet::gethuazhi, PrefValSet::savehuazhi};
constexpr Preference effects {PrefValSet::gettexiao, PrefValSet::savetexiao};
// Starts at 1, which leaves 0 to mean that nothing was chosen yet; Awake replaces that by High.
enum Effects { High = 1, Low, Off };

struct Volume {
	std::string_view slider;
	float (*get)();
	void (*set)(float);
};
constexpr Volume volumes[] = {{"Text_yinyue/Slider", AudioManager::getMusicVol, AudioManager::setMusicVol},
                              {"Text_yinxiao/Slider", AudioManager::getSoundVol, AudioManager::setSoundVol}};

}  // namespace

struct SetingUIPanel::Option {
	std::string_view button, key;
	const Preference& preference;
	int value;
};
const SetingUIPanel::Option SetingUIPanel::options[6] = {
    {"Text_huazhi/Btn_jx", "PopupRoot_jingXi", quality, 5},
    {"Text_huazhi/Btn_pt", "PopupRoot_puTong", quality, 2},
    {"Text_huazhi/Btn_lc", "PopupRoot_liuChang", quality, 0},
    {"Text_texiao/Btn_gx", "PopupRoot_gaoXiao", effects, High},
    {"Text_texiao/Btn_dx", "PopupRoot_diXiao", effects, Low},
    {"Text_texiao/Btn_close", "settings_off", effects, Off},
};

void SetingUIPanel::SetQ() {
	PATCHABLE(SetingUIPanel::SetQ);
	// Without a saved choice the device's quality level is left alone. The effects value needs no
	// such check: a 0 that Awake hasn't replaced yet gives an abundance of 1, as High does.
	if (Preferences::has("pref_val_huazhi")) Device::setQualityLevel(quality.get());
	int level = effects.get();
	Particles::abundance = level == Off ? 0 : level == Low ? .35f : 1;
}

void SetingUIPanel::Awake() {
	PATCHABLE(SetingUIPanel::Awake, this);
	static constexpr Label labels[] = {
	    {"common_ban_haoyouliebiao/common_kuang_zs_biaoti/msg_text_youjian", "SetingUIPage_xitongshez"},
	    {"common_ban_haoyouliebiao/common_ban_fashineirong/Text_yinyue", "PopupRoot_yinYue"},
	    {"common_ban_haoyouliebiao/common_ban_fashineirong/Text_yinxiao", "PopupRoot_yinXiao"},
	    {"common_ban_haoyouliebiao/common_ban_fashineirong/Text_huazhi", "PopupRoot_huaZhi"},
	    {"common_ban_haoyouliebiao/common_ban_fashineirong/Text_texiao", "PopupRoot_teXiao"},
	    {"But_tc/set_text_tuichuyouxi", "SetingUIPage_tuichuyouxi"},
	    {"But_fk/set_text_yijianfankui02", "SetingUIPage_yijianfankui"},
	    {"But_ys/set_text_yijianfankui02", "yinSiXieYi"},
	};
	fillLabels(object(), labels);
	setText(object(), "Text", textOf("PopupRoot_banBenHao") + GameVersion::text);
	exit = object().at("But_tc");
	feedback = object().at("But_fk");

	Object& content = object().at(groups);
	for (auto& volume : volumes)
		content.at<Slider>(volume.slider).changed.add([set = volume.set](float value) { set(value); });
	// Capturing the option by reference is sound because the table is static and outlives the
	// buttons.
	for (auto& option : options) onClick(content, option.button, [this, &option] { Choose(option); });
	onClick(object(), "But_tc", [] { Device::quit(); });
	onClick(object(), "But_fk", [] { UIPage::ShowPage("FeedbackUIPage"); });
	onClick(object(), "But_ys", [] { openLink("yinSi"); });
	object().at("common_ban_haoyouliebiao/Button").getOrAdd<Button>().onClick(this, &SetingUIPanel::Close);
	// Otherwise none of the three effects buttons would match in Show, and all would look switched
	// off.
	if (effects.get() == 0) effects.save(High);
}

void SetingUIPanel::SetData(int host) {
	PATCHABLE(SetingUIPanel::SetData, this, host);
	type = host;
	// Both objects are found in Awake, so that must have run before this.
	exit->setActive(type == Home);
	feedback->setActive(type == Home);
}

void SetingUIPanel::Show() {
	PATCHABLE(SetingUIPanel::Show, this);
	Object& content = object().at(groups);
	for (auto& volume : volumes) content.at<Slider>(volume.slider).setValue(volume.get());
	for (auto& option : options) {
		// Each button compares its own value with the setting it belongs to: a saved quality of 2
		// lights Btn_pt alone among the three for quality.
		bool isChosen = option.preference.get() == option.value;
		Object& button = content.at(option.button);
		button.at<Image>("").setSprite(
		    ABManager::LoadResSingle<Sprite>("store", isChosen ? "store_btn_on" : "store_btn_off"));
		setText(button, "Text",
		        fmt::format("<color={}>{}</color>", isChosen ? "#733B2EFF" : "#B39163FF", textOf(option.key)));
	}
}

void SetingUIPanel::Choose(const Option& option) {
	PATCHABLE(SetingUIPanel::Choose, this, option);
	option.preference.save(option.value);
	SetQ();
	// Redraws all options, so that the button chosen before goes off.
	Show();
}

// At home the page around it closes itself.
void SetingUIPanel::Close() {
	PATCHABLE(SetingUIPanel::Close, this);
	if (type == Match) object().setActive(false);
}
