/*
 * Compares the balance at each Update with the number last shown, and writes the text only when
 * they differ.
 */
#include "widgets/currency_bar.h"

#include "framework/resources/ab_manager.h"
#include "widgets/own_player.h"

void CurrencyBar::Awake() {
	if (icon) icon->setSprite(ABManager::LoadResSingle<Sprite>("rewards", fmt::format("icon_{}", currency)));
	Update();
}

void CurrencyBar::Update() {
	int now = OwnPlayer::balance(currency);
	if (now == shown || !count) return;
	shown = now;
	count->setText(std::to_string(now));
}
