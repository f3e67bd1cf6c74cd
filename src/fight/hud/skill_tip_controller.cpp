/*
 * Fills the tip for a spell from three lookups: its name, its remark, and the number for a level,
 * which is put into the remark's effect text.
 */
#include "hud/skill_tip_controller.h"

#include "framework/utils/text.h"
#include "hud/battle.h"

void SkillTipController::Awake() {
	PATCHABLE(SkillTipController::Awake, this);
	static constexpr Label labels[] = {{"image_zs/tx_effect", "SkillTipController_21"},
	                                   {"image_next/tx_nexteffect", "SkillTipController_22"}};
	fillLabels(object(), labels);
}

void SkillTipController::SetData(int magicId, int level) {
	PATCHABLE(SkillTipController::SetData, this, magicId, level);
	constexpr int highest = 3;
	auto* magic = GlobalConfigureTable::magics.find(magicId);
	auto* remark = MapDataContent::GetRemarkByMagicId(magicId);
	auto effectAt = [&](int at) {
		// Without a remark or a row for that level the effect stays empty.
		auto* row = MapDataContent::GetMagicUpByLevel(magicId, at);
		return remark && row ? fillIn(remark->effect, {std::to_string(row->remarkNum)}) : std::string();
	};
	setText(object(), "tx_skillname", magic ? magic->name : "");
	setText(object(), "tx_name", remark ? remark->remark : "");
	setText(object(), "image_zs/tx_effect_name", effectAt(level));
	// At level 2 this shows the effect of level 3. From level 3 on a fixed text stands here and no
	// further level is looked up.
	setText(object(), "image_next/tx_nexteffect_name",
	        level >= highest ? textOf("SkillTipController_37") : effectAt(level + 1));
}
