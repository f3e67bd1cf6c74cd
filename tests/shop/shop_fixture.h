#pragma once

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "framework/state/pref_val_set.h"
#include "shop/shop.h"
#include "tests/lobby/lobby_fixture.h"
#include "tests/picture.h"
#include "widgets/own_player.h"

// A signed-in player in front of the shop's counters, with so much of everything that he can buy.
class ShopTest : public LobbyTest {
protected:
	ShopTest() {
		registerShop();
		PrefValSet::saveStore(1);
		own({{100042, 1000},
		     {100043, 20000},
		     {100044, 100},
		     {100621, 10},
		     {100861, 40},
		     {100862, 200},
		     {100860, 12},
		     {100874, 20}});
	}
	~ShopTest() override {
		RealMoney::isFree = false;
		ServerClock::setAhead(0);
		EXPECT_THAT(errors, testing::IsEmpty());
	}

	User& user() { return SavedData::s_instance->m_user; }
	// What the server knows of the player, and the game with it.
	void own(const std::vector<std::pair<int, int>>& balances) {
		std::lock_guard hold(servers().players.lock);
		for (auto [currency, count] : balances) {
			player().give(1, currency, count - player().owned(1, currency));
			OwnPlayer::change(currency, count - OwnPlayer::balance(currency));
		}
	}
	Player& player() { return *servers().players.byUid(user().m_uid); }
	int owned(int category, int item) {
		std::lock_guard hold(servers().players.lock);
		return player().owned(category, item);
	}

	Object& shown(std::string_view page) { return canvas.at(fmt::format("Home/{}(Clone)", page)); }
	static std::string textAt(const Object& below, std::string_view path) { return below.at<Text>(path).text(); }
	// The words that float over the screen.
	std::string toast() {
		std::vector<Text*> texts;
		canvas.collect(texts);
		for (auto* text : texts)
			if (text->object().name() == "tx_toast" && text->object().isActiveInTree()) return text->text();
		return "";
	}
	// What the player has got is shown when he hears of it, which is after the server has given it.
	bool closeRewards() {
		auto page = [] { return UIPage::registered<PublicUIRewardPage>(); };
		if (!wait([&] { return page() && page()->isActive(); })) return false;
		page()->Hide();
		app->step(0.01);
		return true;
	}
	void save(const std::string& name) {
		app->run(0.5);
		savePage(screen, "shop_" + name);
	}
};
