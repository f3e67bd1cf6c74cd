/*
 * Locks the chat button and counts down on it until it may be used again. BeginCD sets the run up,
 * FixedUpdate gathers physics steps, and Tick moves number and shade and ends the run.
 */
#include "hud/chat_cd.h"

#include "hud/battle.h"

void ChatCd::Awake() {
	PATCHABLE(ChatCd::Awake, this);
	cdDi = object().at<Image>("fayangai");
	cdCD = object().at<Image>("fayangai/fayandi");
	text = object().at<Text>("fayangai/gameUi_dh_chat");
	cdDi->object().setActive(false);
}

void ChatCd::BeginCD() {
	PATCHABLE(ChatCd::BeginCD, this);
	constexpr int ticks = 15;
	object().get<Button>()->setInteractable(false);
	cdDi->object().setActive(true);
	for (auto& shade : {cdDi, cdCD}) shade->setFillAmount(1);
	left = ticks;
	i = 0;
	text->setText(std::to_string(left));
	beginCD = true;
}

void ChatCd::FixedUpdate() {
	constexpr int stepsOfATick = 10;
	if (beginCD && ++i >= stepsOfATick) Tick();
}

void ChatCd::Tick() {
	PATCHABLE(ChatCd::Tick, this);
	constexpr float share = .06f;
	i = 0;
	--left;
	for (auto& shade : {cdDi, cdCD}) shade->setFillAmount(shade->fillAmount() - share);
	text->setText(std::to_string(std::max(left, 0)));
	// The shade ends the run, not the number: fifteen ticks leave .1, the sixteenth .04, while the
	// text stays at 0.
	if (cdDi->fillAmount() > share) return;
	beginCD = false;
	cdDi->object().setActive(false);
	object().get<Button>()->setInteractable(true);
}
