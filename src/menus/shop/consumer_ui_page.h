#pragma once

#include "framework/pages/ui_page.h"

// What comes with the first purchase for money, and the way to the shop.
class ConsumerUIPage : public UIPage {
public:
	ConsumerUIPage();
	void Awake(Object& go) override;

private:
	void ToShop();
};

// Offers a pass when all star boxes are busy, and the way to the page that sells it.
class QuanXianUIPage : public UIPage {
public:
	QuanXianUIPage();
	void Awake(Object& go) override;

private:
	void ToGifts();
};
