#include "widgets/currency_bar.h"

#include "framework/resources/ab_manager.h"
#include "framework/state/saved_data.h"

namespace {
struct Currency {
	int item;
	int User::*balance;
};
constexpr Currency currencies[] = {
    {100042, &User::m_stone},  {100043, &User::m_gold},       {100044, &User::m_grail},
    {100182, &User::m_talent}, {100621, &User::m_skinTicket}, {100860, &User::TarotCard},
    {100861, &User::candy},    {100862, &User::crystal},      {100874, &User::cnob},
};
}  // namespace

int balanceOf(int item) {
	if (SavedData::s_instance)
		for (auto& currency : currencies)
			if (currency.item == item) return SavedData::s_instance->m_user.*currency.balance;
	return 0;
}

void CurrencyBar::Awake() {
	if (icon) icon->setSprite(ABManager::LoadResSingle<Sprite>("rewards", fmt::format("icon_{}", currency)));
	Update();
}

void CurrencyBar::Update() {
	int now = balanceOf(currency);
	if (now == shown || !count) return;
	shown = now;
	count->setText(std::to_string(now));
}
