#pragma once

#include <string>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"
#include "widgets/item_msg_page.h"

// Makes an item's icon tell about the item when it is tapped: on the item page, or in a panel that the page around
// it carries. The icon becomes a button if it isn't one.
class ShowItemMsg : public Component {
public:
	void SetData(std::string reward);             // "1:100043:500"
	void SetTransForm(GameItemMsg* gameItemMsg);  // none for the item page

	std::string str;
	Ref<GameItemMsg> gameItemMsg;
	Ref<Button> clickBtn;

	FIELDS(ShowItemMsg, Component, str, gameItemMsg)

private:
	void Awake() override;
	void Clicked();
};

// The same for the picker of avatars and frames, where the first tap on a cell only selects it.
class ShowHeadMsg : public Component {
public:
	void SetData(std::string reward);

	static inline bool isSelect = false;  // set by the picker: the tap fell on the cell that was selected already
	std::string str;
	Ref<Button> clickBtn;

	FIELDS(ShowHeadMsg, Component, str)

private:
	void Awake() override;
	void Clicked();
};
