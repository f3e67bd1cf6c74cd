#pragma once

#include "framework/pages/ui_page.h"

// The settings at home. Its data is a text to show as it opens: what has become of the player's feedback.
class SetingUIPage : public UIPage {
public:
	SetingUIPage();
	void Awake(Object& go) override;
	void Refresh() override;
};
