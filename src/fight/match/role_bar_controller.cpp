/*
 * Builds a role from its parts on the screen and its record, and keeps the two in step. Awake
 * finds the children, SetRole binds the normal model, and SetData takes the record, starts the
 * spirit's return and draws the bars. Update and FixedUpdate do nothing until the record is there;
 * Update also waits for the model's animator. A role has a normal and a strong model, and
 * ShowModel swaps them, while GetRole and GetAnim give the one in use.
 */
#include "match/role_bar_controller.h"

#include "engine/canvas/screen.h"
#include "framework/controls/effects.h"
#include "match/animator_controller.h"
#include "match/buff_controller.h"
#include "match/buff_effect_controller.h"
#include "match/game_controller.h"
#include "match/glide.h"
#include "match/hearing.h"
#include "match/role_controller.h"
#include "match/stand_with_trap.h"
#include "match/window_controller.h"

using Match = MapDataContent;

namespace {

// Bars and rings: a part of a whole that may not be known yet.
void fillBar(const Ref<Object>& bar, int value, int most) {
	// 50 of 200 gives a width of .25. An unknown whole of 0 gives an empty bar instead of a
	// division by zero, and the height is kept.
	if (bar) bar->setScale({most > 0 ? std::clamp(float(value) / float(most), 0.f, 1.f) : 0.f, bar->scale().y});
}

}  // namespace

// --- set-up ---

void RoleBarController::Awake() {
	PATCHABLE(RoleBarController::Awake, this);
	Object& go = object();
	nameTxt = go.at<Text>("Info_bar/tx_name");
	hpImg = go.at("Info_bar/img_hp_01");
	spImg = go.at("Info_bar/img_sp");
	strong = go.at("role/99999_role");
	// The strong model is part of the bar from the start and waits hidden until ShowModel swaps it
	// in.
	strong->setActive(false);
	faceRight(*strong, true);
	standWithTrapStrong = strong->at("body").getOrAdd<StandWithTrap>();
	strong->getOrAdd<RoleController>();
	strongAnim = strong->get<Animator>();
	buffController = go.at("buff_bar").getOrAdd<BuffController>();
	buffEffectController = go.at("buff_effect").getOrAdd<BuffEffectController>();
	strongOn = go.at("kuangbao_dh_bianshen_on");
	strongOff = go.at("kuangbao_dh_bianshen_off");
	constexpr int shownAgain = 1;
	for (auto& effect : {strongOn, strongOff}) effect->getOrAdd<AnimatorController>().SetData(shownAgain);
	// Without this row the reply stays 0 and no spirit comes back.
	if (auto* row = GlobalConfigureTable::GetNum("huiFu_SX")) spReply = row->num;

	// A match whose type isn't known yet counts as one with levels.
	bool hasLevels = !Match::valGameType || Match::valGameType->id != Match::WatchRoom;
	for (auto path : {"Info_bar/level_bg", "Info_bar/img_exp", "Info_bar/tx_level"}) go.at(path).setActive(hasLevels);
	expImg = go.at<Image>("Info_bar/img_exp");
	levelTxt = go.at<Text>("Info_bar/tx_level");
}

void RoleBarController::SetInvincible(Object& effect) {
	PATCHABLE(RoleBarController::SetInvincible, this, effect);
	invincible = effect;
}

void RoleBarController::SetRole(Object& model) {
	PATCHABLE(RoleBarController::SetRole, this, model);
	role = model;
	faceRight(model, true);
	roleAnim = model.get<Animator>();
	// Looked up among the parents, so the role must already hang below the match's object.
	gameController = object().getInParents<GameController>();
	standWithTrap = model.at("body").getOrAdd<StandWithTrap>();
	glide(object());
}

void RoleBarController::SetData(PlayerRecord record) {
	PATCHABLE(RoleBarController::SetData, this, record);
	playerData = std::move(record);
	speed = playerData->v;
	// The routine reads the record without a check, so it starts after the record is set.
	start(UpdateSpirit(), "UpdateSpirit");
	LoadModel();
	// Type 0 leaves a record with no hp as it is, so a role that was dead on re-entry stays dead.
	// In a new match a living role starts with full hp.
	UpdateHp(0, Match::isReEntry ? playerData->hp : playerData->maxHp);
	UpdateSp();
	ShowLevel();
	if (!playerData->uid.empty() && playerData->uid == Match::strongUid) ShowModel(true);  // it has come again
	// Only on re-entry can a role arrive dead; it then gets the dead look and the state that stops
	// FixedUpdate.
	if (!Match::isReEntry || playerData->hp > 0) return;
	showDead();
	SetRoleState(RoleState::DIE);
}

void RoleBarController::SetShadow(Object& shadow) {
	PATCHABLE(RoleBarController::SetShadow, this, shadow);
	roleShadowAnim = shadow.get<Animator>();
	if (roleShadowAnim) roleShadowAnim->setEnabled(false);
}

// Whose role it is shows in the colours of name and bar.
void RoleBarController::LoadModel() {
	PATCHABLE(RoleBarController::LoadModel, this);
	static const Color white, green {0, 1, 0}, red {1, 0, 0}, healthy {22 / 255.f, 1, 8 / 255.f};
	static const Color rosy {1, .62f, .6f};  // red letters can't be read above a red bar
	// The own role counts as friendly whatever its group, so its bar is green while its name is
	// white.
	bool own = isLocal(), friendly = own || playerData->group == SavedData::s_instance->room.group;
	constexpr int colourfulBook = 12;
	bool colourful = playerData->magicBook == colourfulBook;
	nameTxt->setPlain(!colourful);  // letter by letter, tags in a name mean nothing either
	nameTxt->setText(playerData->nickname);
	nameTxt->setColor(own ? white : friendly ? green : rosy);
	if (colourful) nameTxt->object().getOrAdd<Rainbow>();
	if (auto* bar = hpImg->get<Image>()) bar->setColor(friendly ? healthy : red);
	object().at("own").setActive(own);
}

// --- what it is ---

bool RoleBarController::isLocal() const {
	return playerData->uid == SavedData::s_instance->m_user.m_uid;
}

bool RoleBarController::isHeard() const {
	// The leading :: picks the free function; the plain name would find this method.
	return ::isHeard(object());
}

Object* RoleBarController::GetRole() const {
	PATCHABLE(RoleBarController::GetRole, this);
	// The strong model is also the answer before SetRole and while both are hidden, so callers
	// needn't expect null after Awake.
	return role && role->isActive() ? role.get() : strong.get();
}

Animator* RoleBarController::GetAnim() const {
	PATCHABLE(RoleBarController::GetAnim, this);
	return role && role->isActive() ? roleAnim.get() : strongAnim.get();
}

bool RoleBarController::isIn(int state) const {
	auto& all = playerData->state;
	return std::find(all.begin(), all.end(), state) != all.end();
}

void RoleBarController::SetRoleState(int state) {
	PATCHABLE_OVERLOAD(void(RoleBarController::*)(int), RoleBarController::SetRoleState, this, state);
	// A state is listed once at most, however often it is set, so one removal ends it.
	if (!isIn(state)) playerData->state.push_back(state);
}

void RoleBarController::RemoveRoleState(int state) {
	PATCHABLE(RoleBarController::RemoveRoleState, this, state);
	std::erase(playerData->state, state);
}

// --- every frame, every step ---

void RoleBarController::Update() {
	PATCHABLE(RoleBarController::Update, this);
	if (!playerData || !roleAnim) return;
	// Reads and clears the flag in one go, so one press makes one flash.
	if (std::exchange(isUseFlash, false)) UseFlash();
	PickUpExp();
	if (aiMove && playerData->isAI == 1) AiTransformTest();
	// SetStrong doesn't swap the models while the role is frozen. As long as the normal one shows,
	// this asks again each frame, so the change comes once the ice is gone.
	if (playerData->id == Match::specialRole && role->isActive()) SetStrong();
}

void RoleBarController::FixedUpdate() {
	PATCHABLE(RoleBarController::FixedUpdate, this);
	if (!playerData || !Match::isGame || Match::isGuide || isIn(RoleState::DIE)) return;
	// A bot is run here just when this client's user has the test mark; otherwise it takes the
	// same path as a player's role.
	if (playerData->isAI == 1 && SavedData::s_instance->m_user.test == 1)
		SyncAIMove();
	else
		SyncPlayerMove();
}

Routine RoleBarController::UpdateSpirit() {
	PATCHABLE_ROUTINE(RoleBarController::UpdateSpirit, this);
	// The wait is the loop's step, so the continue for a dead role passes through it too. Inside
	// the body it would be skipped, and the loop would spin without end.
	for (;; co_await seconds(1)) {
		if (playerData->hp <= 0) continue;
		// Added in 64 bits so that the sum can't overflow before it is capped: 95 + 10 with a most
		// of 100 gives 100.
		playerData->spirit = int(std::min<int64_t>(int64_t(playerData->spirit) + spReply, playerData->maxSpirit));
		UpdateSp();
	}
}

void RoleBarController::UpdateSp() {
	PATCHABLE(RoleBarController::UpdateSp, this);
	fillBar(spImg, playerData->spirit, playerData->maxSpirit);
}

void RoleBarController::UpdateHp(int type, int hp) {
	PATCHABLE(RoleBarController::UpdateHp, this, type, hp);
	// With hp at 0, type 0 and 80 changes nothing, while type 1 and 80 brings it to 80. Any other
	// type just redraws the bar.
	if (type == 1 || (type == 0 && playerData->hp > 0)) playerData->hp = hp;
	fillBar(hpImg, playerData->hp, playerData->maxHp);
}

// --- its two models ---

bool RoleBarController::isFrozen() const {
	auto& buffs = buffController->GetBuffList();
	return std::any_of(buffs.begin(), buffs.end(), [](auto& b) { return b.row->buffType == BuffType::FROZEN; });
}

void RoleBarController::ShowModel(bool strongOne) {
	// Without a normal model there is nothing to swap with, so both stay as they are.
	if (!role) return;
	strong->setActive(strongOne);
	role->setActive(!strongOne);
}

void RoleBarController::SetStrong() {
	PATCHABLE(RoleBarController::SetStrong, this);
	if (playerData->hp <= 0) return;
	bool inLesson = Match::isGuide && GlobalVariables::currentguide == GlobalVariables::Strength;
	if (inLesson) Zoom(true);
	strongOn->setActive(true);
	// The effect plays in any case, but a frozen role keeps the model it has.
	if (!isFrozen()) ShowModel(true);
	// Takes back the close view that was set above, after two seconds.
	if (inLesson) start(Timer3(), "Timer3");
}

void RoleBarController::SetNormal() {
	PATCHABLE(RoleBarController::SetNormal, this);
	if (playerData->hp <= 0) return;
	strongOff->setActive(true);
	if (!isFrozen()) ShowModel(false);
}

void RoleBarController::RoleHide() {
	PATCHABLE(RoleBarController::RoleHide, this);
	strong->setActive(false);
	if (role) role->setActive(false);
}

void RoleBarController::ShowRole() {
	PATCHABLE(RoleBarController::ShowRole, this);
	// Chosen anew from the match's strong player, since RoleHide doesn't note which model was
	// showing.
	ShowModel(playerData->uid == Match::strongUid);
	if (isIn(RoleState::DIE)) showDead();
}

// --- the tutorial's close look ---

Routine RoleBarController::Timer3() {
	PATCHABLE_ROUTINE(RoleBarController::Timer3, this);
	co_await seconds(2);
	Zoom(false);
	// Set after the view is back, so whoever waits for it finds the normal zoom.
	GlobalVariables::guidefirst = true;
}

void RoleBarController::Zoom(bool near) {
	PATCHABLE(RoleBarController::Zoom, this, near);
	isZoomed = near;
	if (auto* camera = Camera::main()) camera->zoom = near ? 2 : 1;
	Object* window = gameController ? gameController->uiPanel.get() : nullptr;
	if (auto* view = window ? window->get<WindowController>() : nullptr) view->LookAt(near ? &object() : nullptr);
}

void RoleBarController::OnHide() {
	// A role hidden during the close look gives the view back here, so the camera doesn't stay
	// near.
	if (isZoomed) Zoom(false);
}
