#pragma once

#include "framework/pages/ui_page.h"
#include "tables/rows/shop_rows.h"

// A list of goods over whatever page is open; a tap on one tells its name. Whoever opens it fills it with CreateItem.
class PublicUITaskPage : public UIPage {
public:
	PublicUITaskPage();
	void Awake(Object& go) override;
	void CreateItem(const ValStore& row);
};
