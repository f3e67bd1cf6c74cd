#pragma once

#include "framework/pages/ui_page.h"

// Where the ways to grow stronger meet: talents now, the forge and the alchemist once they have moved in.
class StrengthenUIPage : public UIPage {
public:
	StrengthenUIPage();
	void Awake(Object& go) override;
	void Refresh() override;

private:
	void OpenTalents();
};

// A page for skills that has nothing to show yet.
class UISkillPage : public UIPage {
public:
	UISkillPage();
	void Awake(Object& go) override;
	void Refresh() override {}
	Routine Timer();  // refreshes it every second

private:
	void RefreshDesc() {}
	void OnClickUpgrade() {}
	Ref<Object> showObj1, showObj2;
};
