/*
 * Keeps one flag for each of the three rarities, which the buttons flip and hides looks up. A tap
 * redraws the buttons and then fires changed; Reset redraws too but fires nothing, so its caller
 * has to update the grid.
 */
#include "widgets/rarity_filter.h"

#include <algorithm>

#include "engine/core/object.h"

namespace {
constexpr int lowest = 3, everything = 0;
}

void RarityFilter::Awake() {
	int stars = lowest;
	for (auto& button : {three, four, five}) {
		if (button) button->getOrAdd<Button>().onClick([this, stars] { Toggle(stars); });
		++stars;
	}
	if (all) all->getOrAdd<Button>().onClick([this] { Toggle(everything); });
	Draw();
}

bool RarityFilter::hides(int stars) const {
	// 4 stars give place 1. 2 stars give -1, which wraps to a huge size_t, fails the bounds check
	// and so isn't hidden.
	size_t place = size_t(stars - lowest);
	return place < lit.size() && lit[place];
}

void RarityFilter::Reset() {
	lit = {};
	Draw();
}

void RarityFilter::Toggle(int stars) {
	if (stars == everything)
		lit.fill(std::ranges::none_of(lit, std::identity()));
	else
		lit[size_t(stars - lowest)] ^= true;
	Draw();
	changed.fire();
}

void RarityFilter::Draw() {
	auto show = [](const Ref<Object>& button, bool isLit) {
		if (button) button->at("on").setActive(isLit);
	};
	show(all, std::ranges::none_of(lit, std::identity()));
	show(three, lit[0]);
	show(four, lit[1]);
	show(five, lit[2]);
}
