#pragma once

#include <vector>

#include "engine/core/component.h"
#include "framework/pages/ui_page.h"
#include "tables/rows/events_rows.h"

// The events that are worth a poster. The lobby opens it on the way in, unless the player has had enough for today.
class ActivityBoradPage : public UIPage {
public:
	ActivityBoradPage();
	void Awake(Object& go) override;
};

class ActivityBoradPanel : public Component {
private:
	void Awake() override;
	void ActivedActivity();
	void LoadActivityButton();
	void Choose(size_t index);
	void Close();
	void OpenActivity();

	std::vector<const ValActivityAds*> ActivedNum;  // what is open now, in its order
	std::vector<Ref<Object>> Items;                 // its buttons
	int ActivityID = 0;                             // what the poster leads to
};
