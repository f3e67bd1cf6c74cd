/*
 * Runs one skill object: SetData places it and sizes its circle, FollowUpdate moves it and watches
 * for its end, and the trigger callbacks act on whoever touches the circle. Hurt and buffs go out
 * as actions only if the game controller calls the skill's uid its own, while animation, sound and
 * the water wish's effect don't wait for that. At its end the object is hidden, not destroyed.
 */
#include "match/bind_skill_contorller.h"

#include "match/effect_controller.h"
#include "match/format_util.h"
#include "match/glide.h"
#include "match/skill_contacts.h"

using Match = MapDataContent;

namespace {
// Animator states and the trigger that templates of skills have.
constexpr std::string_view exploding = "100092_baozha", releasing = "100100_shifang", explode = "step";
}  // namespace

void BindSkillContorller::Awake() {
	PATCHABLE(BindSkillContorller::Awake, this);
	animator = object().get<Animator>();
	circleCollider2D = object().get<CircleCollider>();
	glide(object());
}

// FollowUpdate and the trigger callbacks do nothing until this has run, because valMagic is still
// null. Both rows are kept as pointers and must outlive their use here.
void BindSkillContorller::SetData(int uid, GameController& game, const ValMagic& magic, const ValMagicEffect& effect,
                                  int64_t time) {
	PATCHABLE(BindSkillContorller::SetData, this, uid, game, magic, effect, time);
	this->time = time;
	this->uid = uid;
	gameController = game;
	valMagic = &magic;
	valMagicEffect = &effect;
	valMagicUp = Match::GetMagicUpByLevel(magic.id, effect.level);
	player = game.GetRole(uid);
	if (player) object().setLocalPosition(player->object().localPosition() + Match::footOffset * 100);

	// Without a row for this level the circle keeps the radius and the state that it came with.
	if (!circleCollider2D || !valMagicUp) return;
	// Thorns are small until they burst.
	setRadius(magic.id == Match::furyOfThorns ? valMagicUp->radius / 3 : valMagicUp->radius);
	// What strikes at the end of an animation touches nobody before.
	circleCollider2D->setEnabled(magic.id != Match::frostmourne && !(animator && animator->isIn(releasing)));
}

// Replaces the place at the mage's feet that SetData chose, so it has to be called after it. A
// skill that walks is moved again by the next Follow.
void BindSkillContorller::SetServeTrans(Vec2 place) {
	PATCHABLE(BindSkillContorller::SetServeTrans, this, place);
	object().setLocalPosition(place);
}

void BindSkillContorller::setRadius(int radius) {
	if (circleCollider2D) circleCollider2D->setRadius(float(radius));
}

void BindSkillContorller::FollowUpdate() {
	PATCHABLE(BindSkillContorller::FollowUpdate, this);
	if (!valMagic) return;
	if (player && walks() && player->isIn(RoleState::DIE)) return object().setActive(false);
	Follow();
	// Thorns go this way: End only sets off their burst, and they are hidden here once it has
	// played.
	if (animator && animator->isIn(exploding) && animator->normalizedTime() >= 1) return object().setActive(false);
	if (animator && circleCollider2D && animator->isIn(releasing) && animator->normalizedTime() >= .8f)
		circleCollider2D->setEnabled(true);
	if (TimeUtils::GetServerTime() >= time) End();
}

void BindSkillContorller::Follow() {
	PATCHABLE(BindSkillContorller::Follow, this);
	if (!player || !walks()) return;
	Vec2 at = player->object().localPosition();
	constexpr Vec2 beside {20, 0};
	// Tier 1 sits on its mage; the tornado keeps 20 units along x beside him, with half of the
	// centre offset.
	object().setLocalPosition(valMagicEffect->tier == 1 ? at + Match::centerOffset * 100
	                                                    : at + beside + Match::centerOffset * 50);
}

bool BindSkillContorller::walks() const {
	return valMagicEffect->tier == 1 || (valMagicEffect->tier == 2 && valMagic->id == Match::tornado);
}

// FollowUpdate calls this on each step once the time is over, so the trigger is set only while the
// burst isn't playing yet. Thorns get their whole radius here: one of 100 in the table was 33
// until now.
void BindSkillContorller::End() {
	PATCHABLE(BindSkillContorller::End, this);
	if (valMagic->id != Match::furyOfThorns || !animator) return object().setActive(false);
	if (valMagicUp) setRadius(valMagicUp->radius);
	if (!animator->isIn(exploding)) animator->setTrigger(explode);
}

void BindSkillContorller::OnTriggerEnter(Collider& other) {
	PATCHABLE(BindSkillContorller::OnTriggerEnter, this, other);
	auto* role = other.object().tag() == "foot" && gameController && valMagic ? roleOf(other) : nullptr;
	if (!role || role->GetData().hp <= 0) return;
	auto& data = role->GetData();
	// Without a mage nobody counts as friendly, and a buff then goes by Enemies for everyone.
	bool friendly = player && player->GetData().group == data.group;

	// Returns before hurt_type2 is looked at. The effect that a friend gets here is taken away in
	// OnTriggerExit.
	if (valMagic->id == Match::waterWish) {
		if (friendly)
			gameController->GetEffectController().SkillEffect(valMagicEffect->victim, data.uid, valMagic->id, time);
		return;
	}
	enum { Thorn = 1, Hurts, Buffs };
	enum { Friends = 2, Enemies };
	bool own = gameController->isOwn(uid);
	switch (valMagic->hurt_type2) {
		case Thorn:
		case Hurts:
			if (data.id == uid || friendly) return;
			if (valMagic->hurt_type2 == Thorn) {
				if (animator) animator->setTrigger(explode);
				if (role->isHeard()) SoundPlay::skill_angryThorns();
			}
			if (own) sendAction(FormatUtil::FormatHurt(uid, data.id, valMagic->id));
			break;
		case Buffs:
			// A buff_target of 2 means friends and 3 enemies, so an enemy who steps into a skill
			// with 2 gets nothing.
			if (own && valMagic->buff_target == (friendly ? Friends : Enemies))
				sendAction(FormatUtil::FormatBuffer(uid, data.id, valMagic->id));
			break;
	}
}

void BindSkillContorller::OnTriggerExit(Collider& other) {
	PATCHABLE(BindSkillContorller::OnTriggerExit, this, other);
	auto* role = other.object().tag() == "foot" && gameController && valMagic ? roleOf(other) : nullptr;
	if (role && valMagic->id == Match::waterWish)
		gameController->GetEffectController().DestroyEffect(role->GetData().uid);
}
