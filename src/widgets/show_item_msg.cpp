/*
 * Opens a message about an item when its icon is tapped. Awake puts Clicked on the object's
 * button, and the reward text is read only at the tap, so SetData can be called again later to
 * change what is told.
 */
#include "widgets/show_item_msg.h"

#include "engine/core/patch.h"
#include "framework/audio/cues.h"
#include "widgets/item_msg_page.h"

void ShowItemMsg::Awake() {
	clickBtn = object().getOrAdd<Button>();
	clickBtn->onClick(this, &ShowItemMsg::Clicked);
}

void ShowItemMsg::SetData(std::string reward) {
	PATCHABLE(ShowItemMsg::SetData, this, reward);
	str = std::move(reward);
}

void ShowItemMsg::SetTransForm(GameItemMsg* panel) {
	PATCHABLE(ShowItemMsg::SetTransForm, this, panel);
	gameItemMsg = panel;
}

void ShowItemMsg::Clicked() {
	PATCHABLE(ShowItemMsg::Clicked, this);
	SoundPlay::PopUp();
	if (gameItemMsg)
		gameItemMsg->SetData(str);
	else
		UIPage::ShowPage<ItemMsgPage>(str);
}

void ShowHeadMsg::Awake() {
	clickBtn = object().getOrAdd<Button>();
	clickBtn->onClick(this, &ShowHeadMsg::Clicked);
}

void ShowHeadMsg::SetData(std::string reward) {
	PATCHABLE(ShowHeadMsg::SetData, this, reward);
	str = std::move(reward);
}

void ShowHeadMsg::Clicked() {
	PATCHABLE(ShowHeadMsg::Clicked, this);
	SoundPlay::PopUp();
	// The sound comes before this check, so a tap that opens nothing is heard too.
	if (isSelect) UIPage::ShowPage<ItemMsgPage>(str);
}
