/*
 * Draws the manual from the rows of FaqDic: the category headers, the open category's questions
 * beneath its header, and a window with the text of the chosen row. Refresh reads from the page's
 * data where to open and hands it to Open, which builds the lines anew. A click on a line comes
 * back to the page through OnClickItem or OnClickItem2. The open category and the chosen row are
 * kept in the page, and the lines are marked by them as they are drawn.
 */
#include "social/help_ui_page.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "tables/global_configure_table.h"

namespace {

constexpr std::string_view content = "common_ban_haoyouliebiao/common_ban_wanjiaOn/";

// A row says its category and what it is: a "1" makes it the category's header, a "0" keeps it out of the questions.
struct Kind {
	int category = 0;
	bool isHeader = false, isEntry = false;

	// "6;1" is a header of category 6 and also one of its entries, since only a "0" takes a row
	// out; "6" alone is just an entry, and "6;0" is neither. A category that isn't a number counts
	// as 0.
	explicit Kind(const ValFaq& row) {
		auto parts = splitText(row.fType, ';');
		std::string_view flag = parts.size() > 1 ? parts[1] : "";
		category = parseInt(parts[0]).value_or(0);
		isHeader = flag.find('1') != flag.npos;
		isEntry = flag.find('0') == flag.npos;
	}
};

}  // namespace

// --- a line ---

void UIHelpItem::Awake() {
	PATCHABLE(UIHelpItem::Awake, this);
	::onClick(object(), "", [this] {
		auto* page = UIPage::registered<HelpUIPage>();
		isHeader ? page->OnClickItem(*data) : page->OnClickItem2(*data);
	});
}

void UIHelpItem::Refresh(const ValFaq& row, bool isNowHeader, bool isChosen) {
	PATCHABLE(UIHelpItem::Refresh, this, row, isNowHeader, isChosen);
	data = &row;
	isHeader = isNowHeader;
	object().at("header").setActive(isHeader);
	object().at("item").setActive(!isHeader);
	Object& shown = object().at(isHeader ? "header" : "item");
	shown.at("on").setActive(isChosen);
	setText(shown, "Text", row.subclass);
}

// --- the page ---

HelpUIPage::HelpUIPage() : UIPage(UIType::PopUp, UIMode::NoNeedBack, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/HelpUI/help_panel";
	PATCHABLE_CONSTRUCTOR(HelpUIPage);
}

void HelpUIPage::Awake(Object& go) {
	PATCHABLE(HelpUIPage::Awake, this, go);
	list.bind(at("panel/Viewport/Content/item"));
	setText("help_text_bangzhushouce", textOf("HelpUIPage_bangzhushouce"));
	onClick("Btn_back", [this] { Hide(); });
}

void HelpUIPage::Refresh() {
	PATCHABLE(HelpUIPage::Refresh, this);
	std::string place = data().text();
	auto wanted = splitText(place, ';');
	// "6;2" opens category 6 at its second question, "6" at its first. A second part that isn't a
	// number gives 0, so no question is chosen.
	Open(parseInt(wanted[0]).value_or(1), size_t(wanted.size() > 1 ? parseInt(wanted[1]).value_or(0) : 1));
}

void HelpUIPage::Hide() {
	PATCHABLE(HelpUIPage::Hide, this);
	UIPage::Hide();
	if (gameObject) gameObject->destroy();
}

// The questions of a category stand below its header. `entry` counts from 1; 0 for none of them.
void HelpUIPage::Open(int newCategory, size_t entry) {
	PATCHABLE(HelpUIPage::Open, this, newCategory, entry);
	category = newCategory;
	chosen = nullptr;
	std::vector<Line> lines;
	// Ids must run from 1 without a gap, because both loops stop at the first one missing.
	for (int id = 1; auto* header = GlobalConfigureTable::FaqDic.find(id); ++id) {
		if (!Kind(*header).isHeader) continue;
		lines.push_back({header, true});
		if (Kind(*header).category != category) continue;
		for (int other = 1; auto* row = GlobalConfigureTable::FaqDic.find(other); ++other) {
			if (Kind(*row).category != category || !Kind(*row).isEntry) continue;
			lines.push_back({row, false});
			// An entry of 0 wraps round to the largest size_t here, so it doesn't come down to 0
			// and nothing is chosen.
			if (--entry == 0) chosen = row;
		}
	}
	at(content).setActive(chosen);
	if (chosen) ShowDesc(*chosen);
	size_t header = 0;
	while (header < lines.size() && Kind(*lines[header].row).category != category) ++header;
	list.show(std::move(lines), [this](UIHelpItem& line, Line& entry) {
		line.Refresh(*entry.row, entry.isHeader,
		             entry.isHeader ? Kind(*entry.row).category == category : entry.row == chosen);
	});
	list.scrollTo(header + 3);
	list.scrollTo(header);
}

void HelpUIPage::OnClickItem(const ValFaq& header) {
	PATCHABLE(HelpUIPage::OnClickItem, this, header);
	// Open leaves nothing chosen and hides the window; the second call then chooses the header's
	// own row and shows its text.
	Open(Kind(header).category, 0);
	OnClickItem2(header);
}

void HelpUIPage::OnClickItem2(const ValFaq& entry) {
	PATCHABLE(HelpUIPage::OnClickItem2, this, entry);
	chosen = &entry;
	list.refresh();
	ShowDesc(entry);
}

void HelpUIPage::ShowDesc(const ValFaq& row) {
	PATCHABLE(HelpUIPage::ShowDesc, this, row);
	Object& page = at(content);
	page.setActive(true);
	::setText(page, "help_ban_biaoti/Text", row.subclass + textOf("HelpUIPage_shuoMing"));
	std::string words;
	for (auto paragraph : splitText(row.text, ';')) {
		if (!words.empty()) words += "\n\n";
		words += paragraph;
	}
	auto& text = page.at<Text>("panel/Content");
	text.setText(words);
	// The height can be measured only once the new words are in; the width stays.
	text.object().setSize({text.object().size().x, text.preferredSize().y});
}
