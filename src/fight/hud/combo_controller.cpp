/*
 * Shows the player's combo and ends it in time. Two routines work side by side on the counters in
 * MapDataContent: Timer ages the run and resets it, Combo looks ten times a second for a number
 * that differs from the one drawn last.
 */
#include "hud/combo_controller.h"

#include "hud/battle.h"

using Match = MapDataContent;

void ComboController::Awake() {
	PATCHABLE(ComboController::Awake, this);
	comboPanel = object().at("bg_combo");
	constexpr std::string_view places[] {"gewei", "shiwei", "baiwei", "qianwei"};
	for (size_t i = 0; i < digits.size(); ++i) digits[i] = comboPanel->at("text_combo").at<Image>(places[i]);
	comboAnim = comboPanel->get<Animator>();
	combolightAnim = comboPanel->at("dh_combolight");
	combolizitAnim = comboPanel->at("dh_lizi");
	comboPanel->setActive(false);
}

void ComboController::OnEnable() {
	start(Timer());
	start(Combo());
}

Routine ComboController::Timer() {
	PATCHABLE_ROUTINE(ComboController::Timer, this);
	constexpr int step = 100;  // ms
	for (;;) {
		co_await seconds(step / 1000.);
		// Two names that differ by one capital: combotime is the age of the run in ms, comboTime
		// the age at which it ends.
		Match::combotime += step;
		auto& player = gameOf(object()).mainData;
		bool isDead = player && player->hp <= 0;
		if (Match::combotime < Match::comboTime && !isDead) continue;
		// A run that ends by its age may become the longest; one that ends by death is dropped
		// without being compared here.
		if (!isDead) Match::comboNumMax = std::max(Match::comboNumMax, Match::comboNum);
		Reset();
	}
}

void ComboController::Reset() {
	PATCHABLE(ComboController::Reset, this);
	Match::comboNum = lastcomboNum = 0;
	comboPanel->setActive(false);
}

Routine ComboController::Combo() {
	PATCHABLE_ROUTINE(ComboController::Combo, this);
	constexpr int shownFrom = 3;
	for (;;) {
		co_await seconds(.1);
		if (Match::comboNum != lastcomboNum && Match::comboNum >= shownFrom) Draw();
	}
}

void ComboController::Draw() {
	PATCHABLE(ComboController::Draw, this);
	constexpr int animatedFrom = 5, brightEvery = 5;
	lastcomboNum = Match::comboNum;
	comboPanel->setActive(false);  // its animation begins anew
	comboPanel->setActive(true);
	int rest = std::min(lastcomboNum, 9999);
	for (auto& digit : digits) {
		// The test is on what is left of the number, not on the digit, so zeros within it show:
		// 105 gives 5, 0, 1 and hides the fourth image.
		digit->object().setActive(rest > 0);
		if (rest > 0)
			digit->setSprite(ABManager::LoadResSingle<Sprite>("dh", fmt::format("fight_dh_baojishu_0{}", rest % 10)));
		rest /= 10;
	}
	bool isAnimated = lastcomboNum >= animatedFrom, isBright = isAnimated && lastcomboNum % brightEvery == 0;
	comboAnim->setEnabled(isAnimated);
	for (auto& light : {combolightAnim, combolizitAnim}) light->setActive(isBright);
}
