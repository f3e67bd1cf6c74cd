// Holds the place of classes whose own source files aren't there yet: CMakeLists.txt defines HAVE_... for each that is.
#include "match/buff_controller.h"
#include "match/buff_effect_controller.h"
#include "match/effect_controller.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"
#include "match/skill_controller.h"

#ifndef HAVE_role_bar_controller
// The record is shared, not copied: changes to hp below are seen by whoever else holds it.
void RoleBarController::SetData(PlayerRecord record) { playerData = std::move(record); }
void RoleBarController::SetInvincible(Object&) {}
void RoleBarController::SetRole(Object&) {}
void RoleBarController::SetShadow(Object&) {}
void RoleBarController::Flash() {}
void RoleBarController::UseSkill() {}
// Needs SetData first, as the record is used without a check.
bool RoleBarController::IsCanMove() const { return playerData->hp > 0; }
bool RoleBarController::IsCanAttack() const { return playerData->hp > 0; }
void RoleBarController::SendMove(Vec2, Vec2) {}
void RoleBarController::SendAttack(Vec2) {}
void RoleBarController::PickUpExp() {}
void RoleBarController::SyncInvisible() {}
void RoleBarController::AiJiTuiMove() {}
void RoleBarController::DisInvincible() {}
void RoleBarController::BufferData(const ::BufferData&) {}
// surHold is taken as the hp that is left, not as an amount to subtract.
void RoleBarController::HurtData(const ::HurtData& hurt) { UpdateHp(0, int(hurt.surHold)); }
void RoleBarController::UpdateHp(int, int hp) { playerData->hp = hp; }
// With hp at 0, IsCanMove and IsCanAttack say no until hp rises again, as in Revive.
void RoleBarController::Death() { playerData->hp = 0; }
void RoleBarController::Revive(const MoveData& data) {
	playerData->hp = playerData->maxHp;
	// The message holds positions times 100: mx 12500 becomes 125.
	object().setLocalPosition(Vec2 {data.mx, data.my} / 100);
}
void RoleBarController::Move(float mx, float my) {
	// A call moves the role by a fiftieth of v: v 200 and mx 1 give 4 units. No frame time enters,
	// so the pace depends on how often it is called.
	object().setLocalPosition(object().localPosition() + Vec2 {mx, my} * float(playerData->v) * .02f);
}
#endif
#ifndef HAVE_skill_controller
void SkillController::Awake() {}
void SkillController::Start() {}
void SkillController::Update() {}
void SkillController::StepObjects() {}
void SkillController::DestroyAll() {}
#endif
#ifndef HAVE_effect_controller
// Awake is virtual, so the class needs a body for it as soon as it is created; the ordinary
// methods need one only where they are called.
void EffectController::Awake() {}
#endif
