#pragma once

#include <array>
#include <memory>

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"

// Odo Crumb, who is always travelling, and three things he has found. He brings others at noon and at nine in the
// evening, or at once for a few magic stones. Now and then he says something.
class ProfiteerUIPage : public UIPage {
public:
	ProfiteerUIPage();
	~ProfiteerUIPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void Answer();  // what he says when he is tapped

private:
	class Controller;
	struct Bag {
		Ref<Object> place;
		int goods = 0, payType = 0, price = 0;
		bool isSold = false;
	};

	void RefreshGoods(const std::vector<int>& goods, const std::vector<int>& bought);
	void ShowSold(Bag& bag, bool isSold);
	void RefreshText();
	void Buy(size_t bag);
	void Bought(size_t bag, int goods, int payType, int price, const std::string& rewards);
	void Say(const std::string& line);
	void ShowTimeLeft();
	Routine Timer();

	std::unique_ptr<Controller> m_controller;
	std::array<Bag, 3> bags;
	int timer1 = 0, timer2 = 0;  // seconds that he has been talking; that he has been silent
	int untilNext = 24 * 3600;   // seconds, as last shown
	int SyreFresh = 0, AddFresh = 0;
};

// The merchant himself.
class LadyTouch : public Component {
public:
	void Init(ProfiteerUIPage& page);

private:
	void Tapped();
	Ref<ProfiteerUIPage> page;
};
