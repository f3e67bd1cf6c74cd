#pragma once

#include "framework/pages/ui_page.h"

// The first thing a new player sees: whether he wants to be shown around.
class ChooseGuidePage : public UIPage {
public:
	ChooseGuidePage();
	void Awake(Object& go) override;

private:
	void Play();
	void Skip();
	Routine Guide();
};
