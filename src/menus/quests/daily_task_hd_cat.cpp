/*
 * Plays one round of the tapping game each time the panel is enabled. OnEnable resets the round,
 * Update waits for the intro to end and starts Timer, and Timer counts down through CDown, which
 * calls Shake at zero. Shake reports the taps and leaves the panel up for two more seconds before
 * GameFalse clears and hides it. The button accepts taps only between the intro and Shake.
 */
#include "engine/core/random.h"
#include "engine/platform/device.h"
#include "quests/daily_task.h"

static constexpr Vec2 barSize {1120, 51};

void DailyTaskHDCat::SetThis(DailyTask& page) {
	PATCHABLE(DailyTaskHDCat::SetThis, this, page);
	dailyTask = page;
	auto* length = GlobalConfigureTable::GetNum("zhaoCai");
	// Without the table row the time is 0, and CDown ends the round as soon as it is shown.
	time = length ? float(length->num / 1000) : 0;
	auto& button = object().getOrAdd<Button>();
	button.setFeedback(false);  // it is the whole panel
	button.onClick(this, &DailyTaskHDCat::Tapped);
	auto& finger = object().getOrAdd<PointerTarget>();
	// A new touch cancels the pending rest, so quick taps keep the cat dancing without a break.
	finger.onDown.add([this](auto&) { stopRoutine("rest"); });
	finger.onUp.add([this](auto&) { start(PointUpTime(), "rest"); });
}

void DailyTaskHDCat::OnEnable() {
	PATCHABLE(DailyTaskHDCat::OnEnable, this);
	if (!dailyTask) return;
	// A Timer left from an earlier showing would count down the same timeLeft a second time.
	stopRoutines();
	isOver = false;
	// Starts at 1, so ten taps are reported as 11.
	clickCount = 1;
	timeLeft = time;
	biscuit().setEnabled(false);
	object().at<Button>("").setInteractable(false);
	object().at("QuestUIMain_dh_daojishi (1)").setActive(true);
	CDown(time);
}

void DailyTaskHDCat::Update() {
	Object& intro = object().at("QuestUIMain_dh_daojishi (1)");
	// Hiding the intro below makes this check fail from then on, so Timer starts once a round.
	if (isOver || !intro.isActive() || intro.at<Animator>("").normalizedTime() < 1) return;
	intro.setActive(false);
	object().at<Button>("").setInteractable(true);
	start(Timer());
}

Routine DailyTaskHDCat::Timer() {
	PATCHABLE_ROUTINE(DailyTaskHDCat::Timer, this);
	// The first second is taken off at once: from 5 it shows 4 immediately and reaches 0 four
	// seconds later.
	for (; timeLeft > 0; co_await seconds(1)) CDown(timeLeft -= 1);
}

void DailyTaskHDCat::CDown(float left) {
	PATCHABLE(DailyTaskHDCat::CDown, this, left);
	int rest = int(left) % 3600;
	setText(object(), "text_time", fmt::format("{:02}:{:02}", rest / 60, rest % 60));
	// With 3 of 5 seconds left the bar is 672 wide. The check avoids a division by zero.
	object().at("bg_tiao").setSize({time > 0 ? barSize.x * left / time : 0, barSize.y});
	if (rest == 0) Shake();
}

void DailyTaskHDCat::Shake() {
	PATCHABLE(DailyTaskHDCat::Shake, this);
	constexpr double lastLook = 2;
	// Taps are shut off before the report, so the count is final.
	object().at<Button>("").setInteractable(false);
	isOver = true;
	dailyTask->CatGame(clickCount);
	Device::vibrate();
	leaving = object().delay(lastLook, [this] { GameFalse(); });
}

void DailyTaskHDCat::GameFalse() {
	PATCHABLE(DailyTaskHDCat::GameFalse, this);
	// Cleared before the panel is hidden, so OnHide finds nothing left to finish.
	isOver = false;
	// OnHide may get here before the delay has run out, and the delay would then hide the next
	// round.
	object().cancelDelay(leaving);
	object().at("JinBiP").destroyChildren();
	object().setActive(false);
}

// A page that is left after the end doesn't begin another game when it is shown again.
void DailyTaskHDCat::OnHide() {
	PATCHABLE(DailyTaskHDCat::OnHide, this);
	if (isOver) GameFalse();
}

// --- taps ---

void DailyTaskHDCat::Tapped() {
	PATCHABLE(DailyTaskHDCat::Tapped, this);
	biscuit().setEnabled(true);
	++clickCount;
	GetItem("dh_jinbi");
	GetItem("dh_jinbi (1)");
}

void DailyTaskHDCat::GetItem(std::string_view coin) {
	PATCHABLE(DailyTaskHDCat::GetItem, this, coin);
	// The copies go under JinBiP, where GameFalse removes those that are still flying.
	Object& thrown = instantiate(object().at(coin), &object().at("JinBiP"));
	thrown.setLocalPosition({Random::between(-400, 400), Random::between(-200, 200)});
	thrown.setActive(true);
	thrown.add<DailyTaskHDCatItem>();
}

// It dances on for a moment after the last tap.
Routine DailyTaskHDCat::PointUpTime() {
	PATCHABLE_ROUTINE(DailyTaskHDCat::PointUpTime, this);
	co_await seconds(.5);
	biscuit().setEnabled(false);
}

void DailyTaskHDCatItem::Awake() {
	PATCHABLE(DailyTaskHDCatItem::Awake, this);
	constexpr float lifetime = 5, push = 2;  // what a push of one makes of its speed
	speed = Vec2 {Random::between(-50, 50), Random::between(0, 80)} * push;
	bool isLucky = Random::below(19) == 0;
	for (auto part : {"baoji", "text_jinbi"}) object().at(part).setActive(isLucky);
	object().destroyAfter(lifetime);
}

void DailyTaskHDCatItem::FixedUpdate() {
	constexpr float step = .02f, gravity = 981;
	// Each step takes 19.62 off the upward speed, so even the fastest coin, at 160, falls from its
	// ninth step on.
	speed.y -= gravity * step;
	object().setLocalPosition(object().localPosition() + speed * step);
}
