#pragma once

#include <functional>
#include <set>

#include "net/page_controller.h"
#include "net/records/shop.h"

// What "/goodsbuy" is asked for.
enum class Counter { Shelf = 1, Merchant, Pass, MonthCard, ScoreBox, LuckyBag };

// The controller of a page that sells. What the server hasn't answered for yet isn't bought a second time, however
// often it is tapped; other things are.
template <class Page>
class BuyingController : public PageController<Page> {
public:
	using PageController<Page>::PageController;

	// A refusal is told on the page's toast, but for the codes that aren't worth a word.
	void buy(Counter counter, int goods, std::function<void(const RespThirdStore&)> bought, std::set<int> silent = {}) {
		auto order = std::pair(counter, goods);
		if (!asked.insert(order).second) return;
		this->request("/goodsbuy", ReqThirdStore {.goodsID = goods, .type = int(counter)}, &BuyingController::OnBought,
		              order, std::move(bought))
		    .onRefused([this, order, silent = std::move(silent)](int code) {
			    asked.erase(order);
			    if (!silent.contains(code)) this->showText(codeText(code));
		    })
		    .onLost([this, order] { asked.erase(order); });
	}

private:
	void OnBought(const RespThirdStore& answer, std::pair<Counter, int> order,
	              std::function<void(const RespThirdStore&)> bought) {
		asked.erase(order);
		bought(answer);
	}
	std::set<std::pair<Counter, int>> asked;
};
