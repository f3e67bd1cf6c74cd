#pragma once

#include "framework/framework.h"

// The notice board of the title screen.
class NoticePanel : public Component {
private:
	void Awake() override;
};
