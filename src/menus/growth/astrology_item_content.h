#pragma once

#include <functional>
#include <string>

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"

class BoxItem;

// What a star box may hold, and what it costs to open it now.
class AstrologyItemContent : public Component {
public:
	void SetCS(BoxItem& card);
	// For a page without cards: what the button does, and the price, which goes on falling.
	void SetPayer(std::function<void()> pay, std::function<std::string()> price);
	void SetDate(int box, const std::string& price, int boxes = 1);

private:
	void Awake() override;
	void Update() override;
	void InitPlane();
	void Close();
	void Buy();
	void ShowContents(const std::string& list, int boxes);

	std::string money;
	std::function<void()> pay;
	std::function<std::string()> priceNow;
};

// Holds it over the page.
class ViewUIPage : public UIPage {
public:
	ViewUIPage();
	void Awake(Object& go) override;
};
