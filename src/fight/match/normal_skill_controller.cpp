/*
 * Flies a shot straight ahead and ends it at its range or at what it hits. InitTrans arms it;
 * before that ButtleMove returns at once and both contact handlers ignore what they touch. Each
 * ButtleMove shifts the object and then lets Timer check the range. Roles arrive through the
 * trigger handler, boxes, bosses and scenery through the collision handler, and all ways of ending
 * meet in DestroyObj.
 */
#include "match/normal_skill_controller.h"

#include "match/build_data_controller.h"
#include "match/format_util.h"
#include "match/glide.h"
#include "match/skill_contacts.h"

void NormalSkillController::Awake() {
	PATCHABLE(NormalSkillController::Awake, this);
	glide(object());
}

void NormalSkillController::InitTrans(GameController& game, Vec2 start, const ValMagic& magic, int suid,
                                      Vec2 direction) {
	PATCHABLE(NormalSkillController::InitTrans, this, game, start, magic, suid, direction);
	gameController = game;
	// Keeps the address and not a copy, so the row must outlive the flight.
	valMagic = &magic;
	this->suid = suid;
	auto* shooter = game.GetRole(suid);
	// With no such shooter the group is 0, and then roles of group 0 are passed through.
	firePlayerG = shooter ? shooter->GetData().group : 0;
	startV3 = start;
	Fangx = direction;
	if (!upright) object().setRotation(turnOf(direction));
}

void NormalSkillController::ButtleMove() {
	PATCHABLE(NormalSkillController::ButtleMove, this);
	if (!valMagic) return;
	// Speed counts map units a second: 600 with a step of .02 s and a direction of length 1 moves
	// it by 12.
	object().setLocalPosition(object().localPosition() + Fangx * (float(valMagic->speed) * float(App::physicsStep)));
	Timer();
}

void NormalSkillController::Timer() {
	PATCHABLE(NormalSkillController::Timer, this);
	// Measured after the move, so a shot may end up to one step beyond its range.
	if ((object().localPosition() - startV3).length() >= float(valMagic->dist)) DestroyObj();
}

void NormalSkillController::DestroyObj() {
	PATCHABLE(NormalSkillController::DestroyObj, this);
	object().setActive(false);
}

void NormalSkillController::OnTriggerEnter(Collider& other) {
	PATCHABLE(NormalSkillController::OnTriggerEnter, this, other);
	auto* role = other.object().tag() == "Player" && gameController ? roleOf(other) : nullptr;
	// The dead don't stop a shot; it flies on to whoever is behind them.
	if (!role || role->GetData().hp == 0) return;
	auto& data = role->GetData();
	if (data.id == suid || data.group == firePlayerG) return;
	if (gameController->isOwn(suid))
		sendAction(valMagic->buff_target ? FormatUtil::FormatBuffer(suid, data.id, valMagic->id)
		                                 : FormatUtil::FormatHurt(suid, data.id, valMagic->id));
	DestroyObj();
}

void NormalSkillController::OnCollisionEnter(Collider& other) {
	PATCHABLE(NormalSkillController::OnCollisionEnter, this, other);
	if (!gameController) return;
	auto& tag = other.object().tag();
	int victim = 0;
	if (tag == "box") {
		auto* box = other.object().get<BuildDataController>();
		if (!box) return;
		constexpr int normalAttack = 1;  // nothing else breaks boxes
		// Another skill leaves the victim at 0: the box still stops it, but no hurt is sent.
		if (valMagic->id == normalAttack) victim = box->GetData().id;
	} else if (tag == "boss") {
		// The collider with the tag sits on a child; the Boss component is on its parent.
		auto* above = other.object().parent();
		auto* boss = above ? above->get<Boss>() : nullptr;
		auto* data = boss ? boss->GetData() : nullptr;
		if (!data || data->hp == 0) return;
		victim = data->rId;
	} else if (tag != "building" && tag != "xianjing01") {
		return;
	}
	if (victim && gameController->isOwn(suid)) sendAction(FormatUtil::FormatHurt(suid, victim, valMagic->id));
	DestroyObj();
}
