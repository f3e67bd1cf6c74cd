#pragma once

#include <functional>
#include <set>

#include "net/page_controller.h"
#include "net/records/shop.h"

// What "/goodsbuy" is asked for.
enum class Counter { Shelf = 1, Merchant, Pass, MonthCard, ScoreBox, LuckyBag };

// The controller of a page that sells.
template <class Page>
class BuyingController : public PageController<Page> {
public:
	using PageController<Page>::PageController;

	// A refusal is told on the page's toast, but for the codes that aren't worth a word.
	void buy(Counter counter, int goods, std::function<void(const RespThirdStore&)> bought, std::set<int> silent = {}) {
		this->request("/goodsbuy", ReqThirdStore {.goodsID = goods, .type = int(counter)}, &BuyingController::OnBought,
		              std::move(bought))
		    .onRefused([this, silent = std::move(silent)](int code) {
			    if (!silent.contains(code)) this->showRefusal(code);
		    });
	}

private:
	void OnBought(const RespThirdStore& answer, std::function<void(const RespThirdStore&)> bought) { bought(answer); }
};
