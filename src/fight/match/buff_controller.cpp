/*
 * Keeps a role's buffs in one list and shows them by effects and icons. AddBuff puts them in;
 * FixedUpdate and Undebuffer each choose which ones are over and leave the removal to endThose,
 * which has End undo the state and the effect.
 */
#include "match/buff_controller.h"

#include "match/buff_effect_controller.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"

namespace {
constexpr int BuffTypeId = 9;        // lasts as long as the role, whatever happens
constexpr int unTimeBuffTypeId = 7;  // stays when others are cleansed
constexpr int paralysis = 6;         // a buff that is heard
}  // namespace

void BuffController::Awake() {
	PATCHABLE(BuffController::Awake, this);
	roleBarController = object().getInParents<RoleBarController>();
	for (int i = 1; i <= 3; ++i) buffObjs.push_back(object().at<Image>(fmt::format("icon_0{}", i)));
}

void BuffController::AddBuff(const ValBuffUp& row, int64_t time) {
	PATCHABLE(BuffController::AddBuff, this, row, time);
	// Comes ahead of the search, so a paralysis that is merely renewed is heard too.
	if (row.buffid == paralysis && roleBarController->isHeard()) SoundPlay::skill_paralysis();
	for (auto& buff : buffList)
		if (buff.row->buffid == row.buffid) {
			// The new time replaces the old one without a comparison. Effect and icon are there
			// already, hence the return.
			buff.endTime = time;
			return;
		}
	roleBarController->GetBuffEffectController().ShowBuffEffect(row);
	buffList.push_back({&row, time});
	ShowIcons();
}

void BuffController::FixedUpdate() {
	PATCHABLE(BuffController::FixedUpdate, this);
	if (buffList.empty()) return;
	// The time is taken once, so all buffs of a step are measured against the same moment.
	endThose([now = TimeUtils::GetServerTime()](const Buff& buff) {
		return buff.endTime <= now && buff.row->buffType != BuffTypeId;
	});
}

void BuffController::Undebuffer() {
	PATCHABLE(BuffController::Undebuffer, this);
	endThose(
	    [](const Buff& buff) { return buff.row->buffType != BuffTypeId && buff.row->buffType != unTimeBuffTypeId; });
}

// After an erase i stays put, because the next buff has moved into its place: when B of A, B, C is
// over, C is then at 1. The row is fetched before the erase, which destroys the entry but not the
// row it points to.
template <class Over>
void BuffController::endThose(Over isOver) {
	size_t before = buffList.size();
	for (size_t i = 0; i < buffList.size();) {
		if (!isOver(buffList[i])) {
			++i;
			continue;
		}
		auto& row = *buffList[i].row;
		buffList.erase(buffList.begin() + long(i));
		End(row);
	}
	if (buffList.size() != before) ShowIcons();
}

void BuffController::End(const ValBuffUp& buff) {
	PATCHABLE(BuffController::End, this, buff);
	constexpr std::pair<int, int> states[] = {{BuffType::FROZEN, RoleState::FROZEN},
	                                          {BuffType::BIND, RoleState::BIND},
	                                          {BuffType::REPEL, RoleState::REPEL},
	                                          {BuffType::SILENCE, RoleState::SILENCE}};
	auto& role = *roleBarController;
	for (auto [type, state] : states)
		if (buff.buffType == type) role.RemoveRoleState(state);
	if (buff.buffType == BuffType::SILENCE) {
		auto& game = role.GetGameController();
		// The screen is told only when the silence was on the role that mainData names.
		if (auto* screen = game.mainData && game.mainData->id == role.GetData().id ? game.GetScreen() : nullptr)
			screen->OKSkill();
	}
	role.GetBuffEffectController().HideBuffEffect(buff);
}

void BuffController::ShowIcons() {
	PATCHABLE(BuffController::ShowIcons, this);
	for (size_t i = 0; i < buffObjs.size(); ++i) {
		if (!buffObjs[i]) continue;
		// Icons go by position: when the first of four buffs ends, the fourth moves up to the
		// third icon and is seen. A buffid without a row in the table hides its icon.
		auto* buff = i < buffList.size() ? GlobalConfigureTable::buffs.find(buffList[i].row->buffid) : nullptr;
		if (buff) buffObjs[i]->setSprite(ABManager::LoadResSingle<Sprite>("debuff", buff->buff_icon));
		buffObjs[i]->object().setActive(buff != nullptr);
	}
}
