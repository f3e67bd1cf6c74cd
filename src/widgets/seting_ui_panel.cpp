#include "widgets/seting_ui_panel.h"

#include "engine/canvas/widgets.h"
#include "framework/audio/audio_manager.h"
#include "framework/framework.h"

void SetingUIPanel::Awake() {
	PATCHABLE(SetingUIPanel::Awake, this);
	static constexpr Label labels[] = {
	    {"common_ban_haoyouliebiao/common_kuang_zs_biaoti/msg_text_youjian", "SetingUIPage_xitongshez"},
	    {"common_ban_haoyouliebiao/common_ban_fashineirong/Text_yinyue", "PopupRoot_yinYue"},
	    {"common_ban_haoyouliebiao/common_ban_fashineirong/Text_yinxiao", "PopupRoot_yinXiao"},
	};
	fillLabels(object(), labels);

	struct Volume {
		std::string_view slider;
		float (*get)();
		void (*set)(float);
	};
	for (auto& volume : {Volume {"Text_yinyue/Slider", AudioManager::getMusicVol, AudioManager::setMusicVol},
	                     {"Text_yinxiao/Slider", AudioManager::getSoundVol, AudioManager::setSoundVol}}) {
		auto& slider = object().at("common_ban_haoyouliebiao/common_ban_fashineirong").at<Slider>(volume.slider);
		slider.setValue(volume.get());
		slider.changed.add([set = volume.set](float value) { set(value); });
	}
	onClick(object(), "common_ban_haoyouliebiao/Button", this, &SetingUIPanel::Close);
}

void SetingUIPanel::SetData(int host) {
	PATCHABLE(SetingUIPanel::SetData, this, host);
	type = host;
}

// At home the page around it closes itself.
void SetingUIPanel::Close() {
	PATCHABLE(SetingUIPanel::Close, this);
	if (type == Match) object().setActive(false);
}
