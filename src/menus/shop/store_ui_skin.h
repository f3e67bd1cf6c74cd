#pragma once

#include "engine/motion/animator.h"
#include "tables/rows/shop_rows.h"

class StoreUIPage;

// Trying an outfit on: the hero as he always was beside the hero in new clothes. The chosen one shows off when he is
// tapped.
class StoreUISkin : public Component {
public:
	void Show(StoreUIPage& page, const ValStore& goods);
	ValStore goods;

private:
	void Select(int card);  // 0 the old look, 1 the new one
	void Perform();
	std::vector<int> skins;
	Ref<Animator> ani;
};
