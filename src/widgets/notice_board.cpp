/*
 * Fills a panel with one sheet and a column with a button for each notice that is running. A tap
 * marks its button and writes that notice into the same sheet, so the sheet is made first and the
 * buttons share it.
 */
#include "widgets/notice_board.h"

#include "framework/framework.h"
#include "framework/utils/text.h"

namespace {

// A row of the table of texts names the notice that shows first.
constexpr int defaultNotice = 24;

// Both ends are exclusive, and a notice with a missing or unreadable time counts as closed.
bool isOpen(const ValAds& notice) {
	auto from = TimeUtils::parseDateTime(notice.startTime), to = TimeUtils::parseDateTime(notice.endTime);
	auto now = TimeUtils::GetUtcTime();
	return from && to && *from < now && now < *to;
}

void read(Object& sheet, const ValAds& notice) {
	NoticeBoard::Read(sheet, notice.name, notice.date, notice.text);
}

}  // namespace

void NoticeBoard::Show(Object& panel, Object& buttons) {
	panel.destroyChildren();
	buttons.destroyChildren();
	Object* sheet = put("activity_notice", panel);
	if (!sheet) return;
	auto* first = GlobalConfigureTable::StrDic.find(defaultNotice);
	auto* open = first ? GlobalConfigureTable::AdsDic.find(parseInt(first->num).value_or(0)) : nullptr;
	// The first notice is read without asking whether it runs. If it doesn't, it has no button,
	// and none is marked until a tap.
	if (open) read(*sheet, *open);

	for (auto& notice : GlobalConfigureTable::AdsDic) {
		Object* button = isOpen(notice) ? put("chage_button", buttons) : nullptr;
		if (!button) continue;
		button->at<Image>("").setSprite(ABManager::LoadResSingle<Sprite>("activity", notice.icon));
		button->at("bg_01").setActive(!notice.cornerIcon.empty());
		if (!notice.cornerIcon.empty())
			button->at<Image>("bg_01").setSprite(ABManager::LoadResSingle<Sprite>("activity", notice.cornerIcon));
		setText(*button, "text_01", notice.date);
		if (&notice == open) BtnChange(buttons, *button);
		// The sheet is held as a Ref and checked at the tap, because the panel can be cleared
		// while the buttons remain. The notice is held by reference and must stay in its table as
		// long as the button lives.
		onClick(*button, "", [&buttons, button, sheet = Ref(*sheet), &notice] {
			BtnChange(buttons, *button);
			if (sheet) read(*sheet, notice);
		});
	}
}

Object* NoticeBoard::put(std::string_view piece, Object& parent) {
	auto found = ABManager::LoadResSingle<Template>("activityui", piece);
	return found ? &instantiate(*found->root, &parent) : nullptr;
}

void NoticeBoard::Read(Object& sheet, const std::string& title, const std::string& date, const std::string& words) {
	auto& text = sheet.at<Text>("main/Viewport/slide/Text");
	text.setText(words);
	// The height is measured after the words are set, so that the scrolled area fits this notice
	// and not the one before.
	text.object().setSize({text.object().size().x, text.preferredSize().y});
	// Back to the top, since the sheet may still be scrolled down from the last notice.
	sheet.at<ScrollView>("main").setPosition({0, 1});
	setText(sheet, "text_01", title);
	setText(sheet, "text_02", date);
}

void NoticeBoard::BtnChange(Object& par, const Object& child) {
	for (Object* button : par.children()) {
		bool chosen = button == &child;
		auto frame = chosen ? "activity_panel_02" : "activity_panel_01";
		button->at<Image>("frame").setSprite(ABManager::LoadResSingle<Sprite>("activity", frame));
		button->at("mark").setActive(chosen);
	}
}
