#pragma once

#include "engine/canvas/graphic.h"
#include "widgets/ui_head_add.h"

// The main page's words, and the player's name and portrait, which follow changes made on other pages.
class MainUIPanel : public Component {
public:
	void ShowPlayer();

private:
	void Awake() override;
	void OnEnable() override { ShowPlayer(); }

	Ref<UIHeadAdd> uiheadadd;
	Ref<Text> nickname;
};
