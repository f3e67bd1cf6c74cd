/*
 * Runs small visual effects from component callbacks: widening an object, swapping a material in
 * and out, recolouring a text, hiding after some frames and typing. The effects share no state
 * with each other.
 */
#include "framework/controls/effects.h"

#include "engine/canvas/fonts.h"
#include "engine/core/app.h"
#include "engine/core/patch.h"
#include "engine/core/random.h"

void FadeInOutEffect::OnEnable() {
	object().setScale({0, 1});
	apa = 0.1f;
}

void FadeInOutEffect::Update() {
	if (object().scale().x >= 1) return;
	// Uses apa before raising it, so the widths are 0.1, 0.27, 0.44, 0.61, 0.78, 0.95 and 1.
	object().setScale({apa, 1});
	apa = std::min(1.f, apa + 0.17f);
}

void SetFlowTexMaterial::SetPower(float power, Color col, float speed) {
	PATCHABLE(SetFlowTexMaterial::SetPower, this, power, col, speed);
	// Has to come before light changes: OnDisable recognises its own material by comparing it with
	// the old light.
	OnDisable();
	light = {"flow",
	         {{"_Power", power},
	          {"_MoveSpeed", speed},
	          {"_AmScale", .05f},
	          {"_Width", 1},
	          {"_WidthRate", 1},
	          {"_HeightRate", 1},
	          {"_XOffset", 0},
	          {"_YOffset", 0},
	          {"_ClipSoftX", 10},
	          {"_ClipSoftY", 10}},
	         {{"_FlowlightColor", col}}};
	if (isEnabled()) OnEnable();
}

void SetFlowTexMaterial::OnEnable() {
	auto* graphic = object().get<Graphic>();
	// Without the last test, a second call would save the light itself as the material to go back
	// to.
	if (!graphic || light.name.empty() || graphic->material() == light) return;
	before = graphic->material();
	graphic->setMaterial(light);
}

void SetFlowTexMaterial::OnDisable() {
	auto* graphic = object().get<Graphic>();
	if (graphic && !light.name.empty() && graphic->material() == light) graphic->setMaterial(before);
}

void Rainbow::Update() {
	auto* text = object().get<Text>();
	if (!text || (App::instance().time() < next && text->text() == coloured)) return;
	// A text that isn't the last coloured result was set from outside; it becomes the new plain
	// text at once, without waiting for the half second.
	if (text->text() != coloured) plain = text->text();
	next = App::instance().time() + 0.5;

	coloured.clear();
	for (std::string_view rest = plain; !rest.empty();) {
		auto character = Fonts::takeCluster(rest);
		coloured += fmt::format("<color=#{:06X}>{}</color>", Random::below(0x1000000), character);
	}
	text->setText(coloured);
}

void FanYeAnimator::Update() {
	if (++i <= 25) return;
	// Lets the next showing count its frames from the start again.
	i = 0;
	object().setActive(false);
}

void TextController::Start() {
	start(Type(), "Type");
}

Routine TextController::Type() {
	PATCHABLE_ROUTINE(TextController::Type, this);
	// The text is tested again after each wait, as it may be gone by then.
	for (std::string_view rest = chars; text && !rest.empty();) {
		text->setText(text->text() + std::string(Fonts::takeCluster(rest)));
		co_await seconds(0.1);
	}
}
