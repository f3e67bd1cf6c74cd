/*
 * Puts attacks, spells and flashes on the map and keeps them moving. Start fills pools with
 * inactive copies, found again by name; a cast takes a free copy, or makes one, then places it,
 * gives it its data and switches it on. StepObjects moves those that are active. The active flag
 * alone tells whether a copy is in use, so a skill returns to its pool by being switched off.
 * Awake has to come first, since the casts rely on the game controller it finds.
 */
#include "match/skill_controller.h"

#include "engine/assets/names.h"
#include "match/animator_controller.h"
#include "match/bind_skill_contorller.h"
#include "match/effect_controller.h"
#include "match/normal_skill_controller.h"
#include "match/role_bar_controller.h"

using Match = MapDataContent;

namespace {
constexpr auto attacks = "perfabattack", skills = "skills";
constexpr Vec2 normalSkillOffect {40, 40}, offTheMap {-1000, -1000};
constexpr int comet = 14;  // strikes a place, not a role
// The values of a magic's type: 0 to 2 are bound, 3 flies. UseNromSkill compares against them as a
// range, so their order matters.
enum { Bound, BoundToo, BoundAsWell, Flies };

// What his orb makes of his wand's bolt; without one, his own.
const std::string& attackOf(const PlayerData& player) {
	using Tables = GlobalConfigureTable;
	// Static because a reference to it is returned; a local string would be gone by then.
	static const std::string none;
	if (auto* orb = Tables::GetGlobalById(ItemKind::Collection, player.attackSkin); orb && !orb->perfabs.empty())
		return orb->perfabs;
	auto* wand = wandOf(player.skin);
	return wand ? wand->icon : none;
}
}  // namespace

const ValSkinWeapon* wandOf(int skin) {
	auto* clothes = GlobalConfigureTable::collectDic.find(skin);
	// A skin without a row in collectDic is itself the key to the weapon.
	return GlobalConfigureTable::SkinWeaponDic.find(clothes ? clothes->rel : skin);
}

void SkillController::Awake() {
	PATCHABLE(SkillController::Awake, this);
	gameController = object().getInParents<GameController>();
	groundPanel = gameController->object().find("groundPanel");
	effectIn = ABManager::LoadResSingle<Template>(skills, "100153_in");
	effectOut = ABManager::LoadResSingle<Template>(skills, "100153_off");
	logInfo("AwakerSkill");
}

void SkillController::StepObjects() {
	PATCHABLE(SkillController::StepObjects, this);
	auto step = [](auto& pool, auto move) {
		// Goes by index and reads the size each time, because a range loop would break if a move
		// added a skill to the pool.
		for (size_t i = 0; i < pool.size(); ++i)
			if (auto* skill = pool[i].get(); skill && skill->object().isActive()) (skill->*move)();
	};
	step(generalAttack, &NormalSkillController::ButtleMove);
	step(skillsFlyAttack, &NormalSkillController::ButtleMove);
	step(skillsAttack, &BindSkillContorller::FollowUpdate);
}

void SkillController::DestroyAll() {
	PATCHABLE(SkillController::DestroyAll, this);
	for (auto* child : object().children())
		if (child->name() != "vyx_dh_104") child->destroy();
	// Bound skills of tier 0 hang under groundPanel and not under this object, so the loop above
	// doesn't reach them.
	if (groundPanel) groundPanel->destroyChildren();
}

// --- what is made before the fight ---

void SkillController::Start() {
	PATCHABLE(SkillController::Start, this);
	// Runs once for each player, so two players with the same bolt get four copies between them.
	for (auto& player : Match::players) LevelGeneralAttack(attackOf(*player));
	// Type 0 is left out here; take makes those copies when they are first cast.
	for (auto& magic : GlobalConfigureTable::magics)
		for (auto& effect : GlobalConfigureTable::magicEffects)
			if (magic.type != 0 && effect.magicid == magic.id) LockSkill(magic, effect);
}

void SkillController::LevelGeneralAttack(const std::string& perFabsName) {
	PATCHABLE(SkillController::LevelGeneralAttack, this, perFabsName);
	fill(generalAttack, attacks, perFabsName, 0, 2);
}

void SkillController::LockSkill(const ValMagic& magic, const ValMagicEffect& effect) {
	PATCHABLE(SkillController::LockSkill, this, magic, effect);
	constexpr int copies = 10;
	if (magic.type == Flies)
		fill(skillsFlyAttack, skills, effect.injurer, effect.tier, copies);
	else
		fill(skillsAttack, skills, effect.injurer, effect.tier, copies);
}

// What lies on the ground is drawn below the mages, so that it never hides them.
template <class T>
Object& SkillController::panelOf(int tier) const {
	// Tier 1 goes to the effect panel whatever its kind. In tier 0 only bound skills go to the
	// ground, while bolts stay under this object.
	if (tier == 1 && gameController->effectPanel) return *gameController->effectPanel;
	bool lies = tier == 0 && std::is_same_v<T, BindSkillContorller>;
	return lies && groundPanel ? *groundPanel : object();
}

template <class T>
void SkillController::fill(Pool<T>& pool, const char* bundle, const std::string& name, int tier, int count) {
	auto made = name.empty() ? nullptr : ABManager::LoadResSingle<Template>(bundle, name);
	// An empty name or a missing template adds nothing, which take notices by the unchanged size
	// of the pool.
	if (!made) return;
	// Switched off before it is copied, so that the copies start inactive, which means free.
	made->root->setActive(false);
	Object& parent = panelOf<T>(tier);
	for (int i = 0; i < count; ++i) {
		Object& copy = instantiate(*made->root, &parent);
		// take looks for copies by exactly this name.
		copy.setName(name);
		copy.setLocalPosition(offTheMap);
		pool.emplace_back(copy.getOrAdd<T>());
	}
}

// The first free one; a new one when all are in use.
template <class T>
T* SkillController::take(Pool<T>& pool, const char* bundle, const std::string& name, int tier, bool& isNew) {
	for (auto& skill : pool)
		if (skill && !skill->object().isActive() && skill->object().name() == name) return skill.get();
	// isNew is written only on this path, so the caller has to start it at false.
	size_t before = pool.size();
	fill(pool, bundle, name, tier, 1);
	isNew = pool.size() > before;
	return isNew ? pool.back().get() : nullptr;
}

// --- attacks and casts ---

void SkillController::NormalSkills(int suid, Vec2 direction) {
	PATCHABLE(SkillController::NormalSkills, this, suid, direction);
	auto* role = gameController->GetRole(suid);
	// The first row of magics serves every plain attack, so an empty table means no attack.
	if (!role || GlobalConfigureTable::magics.empty()) return;
	launch(generalAttack, attacks, attackOf(role->GetData()), 0, GlobalConfigureTable::magics[0], suid,
	       role->object().localPosition() + role->normalSkillOffect, direction);
}

void SkillController::launch(Pool<NormalSkillController>& pool, const char* bundle, const std::string& name, int tier,
                             const ValMagic& magic, int suid, Vec2 from, Vec2 direction) {
	bool isNew = false;
	auto* skill = take(pool, bundle, name, tier, isNew);
	if (!skill) return;
	skill->object().setLocalPosition(from);
	skill->InitTrans(*gameController, isNew ? from : from + normalSkillOffect, magic, suid, direction);
	// Switched on last, when place and direction are set: from here on StepObjects moves it and
	// take passes it over.
	skill->object().setActive(true);
}

void SkillController::UseNromSkill(const SkillData& cast) {
	PATCHABLE(SkillController::UseNromSkill, this, cast);
	auto* magic = GlobalConfigureTable::magics.find(cast.magicId);
	if (!magic) return;
	Vec2 self, aim;
	if (auto* caster = gameController->GetRole(cast.rId)) {
		self = caster->object().localPosition();
		// A flying spell starts at the offset that SetRoleFace keeps for the side the mage looks
		// to; a bound one starts from the mage's own position.
		if (magic->type == Flies) self += caster->normalSkillOffect;
		aim = {cast.dx, cast.dy};
		caster->GetData().magicLev = cast.magicLv;
	}
	auto* effect = Match::GetMagicEffect(cast.magicId, cast.magicLv);
	if (!effect) return;
	// A target that is found overrides the direction sent with the cast. The aim is its middle,
	// not its feet; centerOffset is in world units, hence the 100.
	if (auto* target = gameController->GetRole(cast.otherId))
		aim = (target->object().localPosition() + Match::centerOffset * 100 - self).normalized();

	// Asked before the type, or the thorns would be handled as one ordinary skill.
	if (magic->id == Match::furyOfThorns) return UseKuangNuSkill(*magic, *effect, cast, self);
	if (magic->type == Flies)
		return launch(skillsFlyAttack, skills, effect->injurer, effect->tier, *magic, cast.rId, self, aim);
	if (magic->type < Bound || magic->type > BoundAsWell) return;
	auto* skill = bind(*magic, *effect, cast, self);
	// A comet is bound like the others first and then moved to the place named in the cast.
	if (skill && magic->id == comet) skill->SetServeTrans({cast.x, cast.y});
}

BindSkillContorller* SkillController::bind(const ValMagic& magic, const ValMagicEffect& effect, const SkillData& cast,
                                           Vec2 self) {
	bool isNew = false;
	auto* skill = take(skillsAttack, skills, effect.injurer, effect.tier, isNew);
	if (!skill) return nullptr;
	// Where it stays when nobody is there to bind it to.
	skill->object().setLocalPosition(self + normalSkillOffect);
	// Active at once: UseKuangNuSkill calls this several times in a row, and take would otherwise
	// hand out the same copy again.
	skill->object().setActive(true);
	// These follow the mage who cast them; the rest follow the target.
	bool casters = magic.hurt_target == 1 || magic.id == Match::tornado;
	skill->SetData(casters ? cast.rId : cast.otherId, *gameController, magic, effect, cast.overTime);
	return skill;
}

// Six thorns around the mage.
void SkillController::UseKuangNuSkill(const ValMagic& magic, const ValMagicEffect& effect, const SkillData& cast,
                                      Vec2 self) {
	PATCHABLE(SkillController::UseKuangNuSkill, this, magic, effect, cast, self);
	auto* row = GlobalConfigureTable::StrDic.find(28);
	auto places = split(row ? std::string_view(row->num) : std::string_view(), ';');
	// Entries 4 to 9 are the offsets, each as "x,y": "30,-40" puts a thorn 30 along x and -40
	// along y from where bind left it. A missing row or a short list gives fewer thorns or none,
	// and an entry without a comma is skipped.
	for (size_t i = 4; i < 10 && i < places.size(); ++i) {
		Vec2 offset;
		auto comma = places[i].find(',');
		if (comma == places[i].npos) continue;
		offset = {float(std::atoi(std::string(places[i].substr(0, comma)).c_str())),
		          float(std::atoi(std::string(places[i].substr(comma + 1)).c_str()))};
		if (auto* thorn = bind(magic, effect, cast, self))
			thorn->SetServeTrans(thorn->object().localPosition() + offset);
	}
}

// --- flashes ---

void SkillController::Flash() {
	PATCHABLE(SkillController::Flash, this);
	AttackData flash = Match::flashList.take();
	auto* role = gameController->GetRole(flash.rId);
	if (!role) return;
	// Comes off whatever the answer is, even one that moves nobody; the state bars walking and
	// attacking, so the role would stay stuck.
	role->RemoveRoleState(RoleState::FLASH);
	enum { Seen = 0, Moved = 2 };
	if (flash.type != Seen && flash.type != Moved) return;

	auto& data = role->GetData();
	// Cut to whole map units, so that the object and the record in hundredths agree: 123.7 becomes
	// 123 and is stored as 12300.
	Vec2 from = role->object().localPosition(), to {std::trunc(flash.dx), std::trunc(flash.dy)};
	// Only a flash of type Seen costs spirit and shows the two effects; Moved just puts the role
	// in its new place.
	if (flash.type == Seen) data.spirit -= Match::spCost;
	data.x = int(to.x) * 100, data.y = int(to.y) * 100;
	// The target of the walk moves along and the direction is cleared, or SyncPlayerMove would
	// draw the role back to where it was heading.
	data.mx = to.x, data.my = to.y;
	data.dx = data.dy = 0;
	role->UpdateSp();
	role->object().setLocalPosition(to);
	if (flash.type != Seen) return;
	ShowFlash(effectIn.get(), from + Vec2 {40, 0});
	ShowFlash(effectOut.get(), to + Vec2 {30, 10});
}

void SkillController::ShowFlash(const Template* effect, Vec2 at) {
	PATCHABLE(SkillController::ShowFlash, this, effect, at);
	// Awake may have found no template; the flash then happens without a picture.
	if (!effect) return;
	Object& copy = instantiate(*effect->root, &object());
	copy.setLocalPosition(at);
	copy.add<AnimatorController>().SetData(0);
}
