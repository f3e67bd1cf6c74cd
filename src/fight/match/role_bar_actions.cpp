// What the player's buttons do. Attacks, casts and flashes only go to the server here; they happen when it says so.

#include <nlohmann/json.hpp>

#include "engine/contacts/contacts.h"
#include "match/build_data_controller.h"
#include "match/format_util.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"
#include "net/socket_requests.h"

using Match = MapDataContent;

namespace {

void tip(std::string_view key) {
	Match::AddTip({TipType::sp_no, textOf(key)});
}
constexpr std::string_view noSpirit = "RoleBarController_969", noPaint = "RoleBarController_970";

using Cue = void (*)();
// In the order of the sound types, which count from 1: type 1 plays the first entry, type 13 the
// last.
constexpr Cue attackCues[] = {&SoundPlay::skill_attack0, &SoundPlay::skill_attack1,  &SoundPlay::skill_attack2,
                              &SoundPlay::skill_attack3, &SoundPlay::skill_attack4,  &SoundPlay::skill_attack5,
                              &SoundPlay::skill_attack6, &SoundPlay::skill_attack7,  &SoundPlay::skill_attack8,
                              &SoundPlay::skill_attack9, &SoundPlay::skill_attack10, &SoundPlay::skill_attack11,
                              &SoundPlay::skill_attack12};
// From skill 2 on; 1 is the normal attack.
constexpr Cue skillCues[] = {&SoundPlay::skill_dragonBreath,  &SoundPlay::skill_waterBless,
                             &SoundPlay::skill_frostmourne,   &SoundPlay::skill_thornsSeeds,
                             &SoundPlay::skill_tornado,       &SoundPlay::skill_soilShield,
                             &SoundPlay::skill_holyLight,     &SoundPlay::skill_darklyJudge,
                             &SoundPlay::skill_thunderArmour, &SoundPlay::skill_soilMusic};

// A number outside the table plays nothing, so an unknown skin or skill stays silent and never
// reads past the end.
template <size_t N>
void play(const Cue (&cues)[N], int number) {
	if (number >= 0 && number < int(N)) cues[number]();
}

// What the answer to a paint mark may carry; without a code it went well.
struct PaintAnswer {
	// The -1 tells a number that the answer left out from a real 0.
	int code = 200, spirit = -1, maxSpirit = -1;
	FIELDS(PaintAnswer, NoBase, code, spirit, maxSpirit)
};

}  // namespace

void RoleBarController::AttackSoundplay(int attackSkin) {
	PATCHABLE(RoleBarController::AttackSoundplay, this, attackSkin);
	if (auto* sound = GlobalConfigureTable::GetAttackSound(attackSkin)) play(attackCues, sound->type - 1);
}

void RoleBarController::Soundplay(int magicSkill) {
	PATCHABLE(RoleBarController::Soundplay, this, magicSkill);
	// Skill 2 becomes entry 0 and skill 11 entry 9; the normal attack becomes -1 and makes no
	// sound here.
	play(skillCues, magicSkill - 2);
}

bool RoleBarController::isAttacking() const {
	auto* anim = GetAnim();
	// A hidden model's animator doesn't count, so an attack cut short by hiding can't block the
	// next one.
	return anim && anim->object().isActive() && anim->getBool("attack");
}

void RoleBarController::AnimAttackTrue() {
	PATCHABLE(RoleBarController::AnimAttackTrue, this);
	auto* anim = GetAnim();
	if (!anim) return;
	anim->setBool("attack", true);
	anim->setBool("move", false);
}

// --- attack and skill ---

void RoleBarController::Attack(int type) {
	PATCHABLE(RoleBarController::Attack, this, type);
	if (isAttacking() || !IsCanAttack()) return;
	// Set before the server has answered, so that a second press during the animation is turned
	// away above.
	AnimAttackTrue();
	constexpr int normal = 1;
	if (type == normal)
		AttackSoundplay(playerData->attackSkin);
	else
		Soundplay(playerData->magicSkill);

	int target = playerData->lookAtId;
	// Nothing is locked: the shot goes where the role was last steered.
	if (!target) return SendAttack(ctrlVet);
	// A shot starts beside the role, so the offset is taken off before the way is measured. With
	// the role at (100, 100), an offset of (80, 40) and a point at (480, 140), (300, 0) is left,
	// which becomes (1, 0). Without it the shot would fly past on a parallel line.
	auto aimAt = [&](Vec2 point) { SendAttack((point - object().localPosition() - normalSkillOffect).normalized()); };
	constexpr Vec2 middleOfBox {50, 50};
	auto& game = *gameController;
	// The id may belong to a role, the boss or a box, and they are tried in this order; an id that
	// none of them has sends nothing. The centre offset is in world units, 100 map units each.
	if (auto* enemy = game.GetRole(target)) return aimAt(enemy->object().localPosition() + Match::centerOffset * 100);
	auto* boss = game.boss && game.bossController ? game.bossController->GetData() : nullptr;
	if (boss && boss->rId == target)
		return aimAt(game.boss->localPosition() + Match::bossOffset + Match::centerOffset * 100);
	// A box's place is its corner: one at (300, 200) is aimed at in (350, 250). The second test
	// passes over entries whose object is gone.
	if (auto box = game.boxList.find(target); box != game.boxList.end() && box->second)
		aimAt(box->second->localPosition() + middleOfBox);
}

void RoleBarController::SendAttack(Vec2 target) {
	PATCHABLE(RoleBarController::SendAttack, this, target);
	sendAction(FormatUtil::FormatAttack(playerData->id, target));
}

void RoleBarController::UseSkill() {
	PATCHABLE(RoleBarController::UseSkill, this);
	if (isAttacking() || !IsCanAttack()) return;
	auto& me = *playerData;
	// This skill needs another player's role as its target. With no lock, a lock on the special
	// role or an id that is no player's, it ends before the animation starts or a charge is spent.
	if (me.magicSkill == Match::tornado &&
	    (me.lookAtId == Match::specialRole || !me.lookAtId || !Match::GetPlayer(me.lookAtId)))
		return;
	AnimAttackTrue();
	Soundplay(me.magicSkill);
	sendAction(FormatUtil::FormatSkill(me.id, me.lookAtId, me.magicSkill, ctrlVet));
	// Counted down on sending, without waiting for the server.
	--me.magicCount;
}

// --- flash ---

// The spirit is taken when the server lets it happen.
void RoleBarController::Flash() {
	PATCHABLE(RoleBarController::Flash, this);
	if (!IsCanAttack()) return;
	if (playerData->spirit < Match::spCost) return tip(noSpirit);
	// Update takes this flag in the next frame and calls UseFlash, which works out where the flash
	// ends.
	isUseFlash = true;
}

void RoleBarController::UseFlash() {
	PATCHABLE(RoleBarController::UseFlash, this);
	SetRoleState(RoleState::FLASH);
	bool clamped = false;
	// The distance is in world units and the role's place in map units, hence the 100. A steering
	// vector shorter than 1 shortens the flash.
	Vec2 to = clampFlash(object().localPosition() + ctrlVet * (Match::flashDist * 100), clamped);
	if (!clamped) {
		// From the farthest back, so that it ends before a whole row of them.
		constexpr float reach = .4f;
		// Casts in world units over the same length as the flash. A flash cut at the map's edge
		// skips this and relies on the steps back below.
		auto hits = Contacts::castCircle(middle(), reach, ctrlVet, Match::flashDist * ctrlVet.length(), "buildMask");
		// Each call gets the end that the one before left, so a flash moved out of a far building
		// is tested again against the nearer ones.
		for (auto hit = hits.rbegin(); hit != hits.rend(); ++hit) to = flashBefore(hit->collider->object(), to);
	}
	// Beside one thing the next one may stand: then it ends sooner.
	Vec2 from = object().localPosition(), back = (from - to) * .1f;
	// A circle of radius 0 tests the single point where the body's middle would be; .01 turns map
	// units into world units.
	auto isInside = [&] { return !Contacts::overlapCircle(middle() + (to - from) * .01f, 0, "buildMask").empty(); };
	// Each step goes back a tenth of the way, so ten of them reach the start at the latest. From
	// (0, 0) to (400, 0) it tries x = 400, then 360, then 320. The limit also ends the loop when
	// the start itself lies inside something.
	for (int steps = 10; steps > 0 && isInside(); --steps) to = to + back;
	SoundPlay::skill_flash();
	// The role isn't moved here; the server gets the place to flash to.
	sendAction(FormatUtil::FormatFlash(playerData->id, to));
}

// A flash that leaves the map ends on its way there, a little inside the right and the upper edge.
Vec2 RoleBarController::clampFlash(Vec2 to, bool& clamped) const {
	PATCHABLE(RoleBarController::clampFlash, this, to, clamped);
	if (!Match::map) return to;
	Vec2 from = object().localPosition(), way = ctrlVet;
	Vec2 end {float(Match::map->width), float(Match::map->height)};
	// Cuts the line of flight at the edge and then steps inside it along that axis. On a map 2000
	// wide, from (1900, 500) along (.8, .6), y becomes 500 + 100 * .6 / .8 = 575 and x becomes
	// 1980.
	auto clampAt = [&](float Vec2::*axis, float Vec2::*other, float edge, float inside) {
		clamped = true;
		// No way along this axis means nothing to cut, and the division below would be by zero.
		if (way.*axis == 0) return;
		to.*other = from.*other + (edge - from.*axis) * (way.*other) / (way.*axis);
		to.*axis = edge - inside;
	};
	if (to.x < 0) clampAt(&Vec2::x, &Vec2::y, 0, 0);
	if (to.x > end.x) clampAt(&Vec2::x, &Vec2::y, end.x, 20);
	// Tests the y that a cut at the left or right edge may have just changed, so a flash across a
	// corner is cut twice.
	if (to.y < 0) clampAt(&Vec2::y, &Vec2::x, 0, 0);
	if (to.y > end.y) clampAt(&Vec2::y, &Vec2::x, end.y, 50);
	return to;
}

// Where a flash ends that would end in a building; the boss is never flashed past.
Vec2 RoleBarController::flashBefore(const Object& obstacle, Vec2 to) const {
	PATCHABLE(RoleBarController::flashBefore, this, obstacle, to);
	Vec2 way = ctrlVet;
	// Puts the end before the side that the flash comes from, on each axis it moves along. For a
	// building 100 wide at x = 600, a flash to the right ends at 550 and one to the left at 700.
	// An axis without movement keeps its value.
	auto before = [&](Vec2 corner, Vec2 nearSide, Vec2 farSide) {
		if (way.x != 0) to.x = way.x > 0 ? corner.x - nearSide.x : corner.x + farSide.x;
		if (way.y != 0) to.y = way.y > 0 ? corner.y - nearSide.y : corner.y + farSide.y;
	};
	if (auto* build = obstacle.get<BuildDataController>()) {
		Vec2 body = middle() + (to - object().localPosition()) * .01f;
		// A negative distance means the body would end inside the shape. A building that the flash
		// crosses completely changes nothing, so one can flash over it.
		if (auto* wall = obstacle.get<Collider>(); wall && wall->shape().nearest(body).distance < 0)
			before(obstacle.localPosition(), {50, 50}, {float(build->GetType().w), float(build->GetType().h)});
	} else if (auto* up = obstacle.parent(); up && up->get<Boss>()) {
		// The gap kept on the near side in x depends on the vertical way: 100 for a level flash,
		// 50 with y rising, 200 with y falling.
		float side = way.y == 0 ? 100 : way.y > 0 ? 50 : 200;
		before(up->localPosition(), {side, 50}, {200, 200});
	}
	return to;
}

// --- paint ---

void RoleBarController::Footprint() {
	PATCHABLE(RoleBarController::Footprint, this);
	if (isIn(RoleState::DIE)) return;
	if (!playerData->footprint) return tip(noPaint);
	// Checked here but not taken: the cost comes off in OnFootprint, once the answer is there.
	if (playerData->spirit < Match::paintCost) return tip(noSpirit);
	SoundPlay::skill_attack9();
	auto* client = static_cast<TamberClient*>(SavedContext::s_client.get());
	if (!client) return;
	client->request("area.playHandler.footprint", {{"roomNum", SavedData::s_instance->room.roomNum}},
	                TamberClient::Callback(this, &RoleBarController::OnFootprint));
}

void RoleBarController::OnFootprint(const JsonObject& answer) {
	PATCHABLE(RoleBarController::OnFootprint, this, answer);
	PaintAnswer paint;
	readMessage(answer, paint);
	// On a refusal the server's numbers replace the local ones where it sent them; a success takes
	// off just the cost. The bar is redrawn in both cases.
	if (paint.code != 200) {
		tip(noSpirit);
		if (paint.spirit >= 0) playerData->spirit = paint.spirit;
		if (paint.maxSpirit >= 0) playerData->maxSpirit = paint.maxSpirit;
	} else {
		playerData->spirit -= Match::paintCost;
	}
	UpdateSp();
}
