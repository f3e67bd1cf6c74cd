#pragma once

#include <string>
#include <string_view>

#include "engine/core/component.h"
#include "framework/pages/ui_page.h"

// Short messages that need no page of their own.
struct NoticeUtils {
	// A text that rises over the whole screen and is gone after 1.5 s. Below `from` when there is no pop-up root.
	static void PromptTip(Object& from, std::string_view text);
};

// "Opens at level 5", for what is locked until then.
std::string opensAtLevel(int level);

// A text that stays until the player confirms it. Its data is the text:
//
//	UIPage::ShowPage<PublicUINotice>(codeText(answer.code));
//
// Or it is a code after which the server answers nothing more: its text lies over all pages, and leads to the start
// page.
class PublicUINotice : public UIPage {
public:
	PublicUINotice();
	void Awake(Object& go) override;
	void Refresh() override;
};

// A little box just as wide as its text, put where something was tapped. It goes by itself.
class ShowPublicUITips : public Component {
public:
	void SetData(const std::string& text);
	// Puts one there with the text of a row of the string table.
	static void Explain(int row, Object& parent, Vec2 at);
};
