#pragma once

#include "framework/pages/ui_page.h"

class GuideTalk;

// The opening story, a few lines long. Its end is reported, and the first lessons follow.
class GuideUIPage : public UIPage {
public:
	GuideUIPage();
	~GuideUIPage() override;
	void Awake(Object& go) override;

private:
	class Controller;
	void Dialogue();
	void Next();
	void Skip();
	void LeaveLight();

	Ref<GuideTalk> talk;
	int step = 1;
	bool isReporting = false;
	std::unique_ptr<Controller> m_controller;
};
