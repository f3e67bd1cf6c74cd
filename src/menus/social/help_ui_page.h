#pragma once

#include "framework/pages/ui_page.h"
#include "tables/rows/quests_rows.h"
#include "widgets/rows.h"

// A line of the manual's contents: the name of a category, or one of the questions below the open one.
class UIHelpItem : public Component {
public:
	void Refresh(const ValFaq& row, bool isHeader, bool isChosen);

private:
	void Awake() override;
	const ValFaq* data = nullptr;
	bool isHeader = false;
};

// The manual: questions by category, and what the College answers. Its data says where to open it: the category and
// the place of a question in it, "6;1".
class HelpUIPage : public UIPage {
public:
	HelpUIPage();
	void Awake(Object& go) override;
	void Refresh() override;
	void Hide() override;

	void OnClickItem(const ValFaq& header);
	void OnClickItem2(const ValFaq& entry);

private:
	struct Line {
		const ValFaq* row;
		bool isHeader;
	};
	void Open(int category, size_t entry);
	void ShowDesc(const ValFaq& row);

	Rows<UIHelpItem, Line> list;
	int category = 0;  // the open one
	const ValFaq* chosen = nullptr;
};
