/*
 * Shows the boss from arrival to fall, with its life bar, attack effects and drops. Awake takes
 * the fixed values from the table; SetData then puts it on the map for a visit, and DropBlood,
 * BossAtk and DownCrystal go by remainBlood. Hits and attacks set animator flags, which Update
 * clears when the animation has played through. The end of the death animation leads to ReSet,
 * which parks the boss and clears its record until the next SetData.
 */
#include "map/boss_controller.h"

#include "map/crystal_scatter.h"
#include "map/exp_controller.h"
#include "map/see_through.h"
#include "match/game_controller.h"

namespace {
constexpr Vec2 offTheMap {-1000, -1000};
}

void BossController::Awake() {
	PATCHABLE(BossController::Awake, this);
	animator = object().get<Animator>();
	object().add<SeeThrough>().Cover(object().at("kettle"), {{-30, 0}, {320, 330}});
	auto* row = GlobalConfigureTable::BossDic.find(1);
	if (!row) throw std::runtime_error("val_boss has no row 1");
	hp = row->hp;
	perhp = row->perHp;
	fenshu = row->score;
	object().at<Text>("roleBar/name_boss").setText(row->name);
	for (auto& effect : GlobalConfigureTable::magicEffects) {
		if (effect.magicid == row->magicId)
			jNnage = effect.injurer;
		else if (effect.magicid == row->magic2Id)
			jNnage2 = effect.injurer;
	}
}

void BossController::SetData(const BossData& boss, GameController& game) {
	PATCHABLE(BossController::SetData, this, boss, game);
	gameController = game;
	bossData = boss;
	MapDataContent::bossData = boss;
	object().setLocalPosition({boss.x / 100, boss.y / 100});
	SoundPlay::fight_boss();
	if (animator && animator->getBool("death")) {  // the next one comes while the last one falls
		animator->setBool("death", false);
		animator->play("idle");
	}
}

void BossController::SetHp(int hp) {
	PATCHABLE(BossController::SetHp, this, hp);
	// Zero brings no new value: the boss is filled up to what it last came with. The parameter
	// hides the member hp, which stays the full value for the bar.
	if (hp) sBload = hp;
	remainBlood = float(sBload);
	showBar();
}

void BossController::showBar() {
	constexpr float fullBar = 285;
	float part = hp > 0 ? std::clamp(remainBlood / float(hp), 0.f, 1.f) : 0;
	object().at("roleBar/ban_hongxue").setSize({part * fullBar, 20});
}

void BossController::DropBlood(const HurtData& hurt) {
	PATCHABLE(BossController::DropBlood, this, hurt);
	remainBlood = hurt.surHold;
	showBar();
	if (remainBlood > 0) {
		if (remainBlood <= float(perhp) && isfirst) {
			object().at("roleBar/img_01").setActive(true);
			start(Timer(), "Timer");
		}
		if (animator) animator->setTrigger("hit");
	} else if (animator) {
		animator->setBool("death", true);
		animator->setBool("move", false);
		animator->setBool("attack", false);
	}
}

Routine BossController::Timer() {
	PATCHABLE_ROUTINE(BossController::Timer, this);
	co_await seconds(3);
	// This falls after the three seconds and isn't set again, so the sign stays away on later hits
	// and visits.
	isfirst = false;
	object().at("roleBar/img_01").setActive(false);
}

void BossController::BossAtk(const SkillData& skill) {
	PATCHABLE(BossController::BossAtk, this, skill);
	// With perhp at 500, 500 points left are angry and 501 calm; at 0 no effect is cast. The angry
	// attack runs on the flag "move", which Update clears at the end of the state "skill".
	bool angry = remainBlood <= float(perhp) && remainBlood != 0;
	if (angry)
		castEffect(jNnage2, object().localPosition() + MapDataContent::bossOffset, 2);
	else if (remainBlood != 0)
		castEffect(jNnage, {skill.x, skill.y}, 1);
	if (animator) animator->setBool(angry ? "move" : "attack", true);
}

void BossController::castEffect(std::string_view name, Vec2 at, float scale) {
	Object* effect = skills.copy(name, *gameController->skillPanel, at);
	if (!effect) return;
	effect->setScale(scale);
	effect->add("BossSkillContorller");
}

void BossController::Update() {
	PATCHABLE(BossController::Update, this);
	if (!MapDataContent::gameInitOver || !animator) return;
	if (animator->normalizedTime() < 1) return;
	if (animator->isIn("skill")) animator->setBool("move", false);
	if (animator->isIn("attack")) {
		animator->setBool("move", false);
		animator->setBool("attack", false);
	}
	// The flag is asked as well as the state: SetData clears it when a new boss arrives during the
	// fall, and that one must not be parked. ReSet clears it too, so one fall parks the boss once.
	if (animator->isIn("death") && animator->getBool("death")) ReSet();
}

void BossController::ReSet() {
	PATCHABLE(BossController::ReSet, this);
	animator->setBool("death", false);
	object().setLocalPosition(offTheMap);
	object().setAsLastSibling();  // out there it is lower than everything else
	// From here GetData returns null, so ExpController::drop ignores drops that still name this
	// boss.
	bossData = BossData();
	MapDataContent::bossData = {};
}

void BossController::DownCrystal(CrystalData drop) {
	PATCHABLE(BossController::DownCrystal, this, drop);
	constexpr float radius = 300;
	auto& ground = *gameController->expPanel->get<ExpController>();
	Vec2 at = object().localPosition();
	// A living boss drops what the table says, not the record's sNum: a fenshu of 350 makes 3 + 5
	// = 8 crystals with the numbers after numStart.
	if (remainBlood > 0)
		scatterCrystals(fenshu, drop, at, radius,
		                [&](Vec2 place, int id, int score) { ground.GetShuiJData(place, id, score); });
	else
		ground.GetDaoJuData(at + MapDataContent::bossOffset, drop.numStart + 1);
}
