#include "startup/account/notice_panel.h"

#include "framework/utils/text.h"
#include "tables/global_configure_table.h"

namespace {

// A row of the table of texts names the notice that shows first.
constexpr int defaultNotice = 24;

Object& put(std::string_view name, Object& parent) {
	auto piece = ABManager::LoadResSingle<Template>("activityui", name);
	if (!piece) throw std::runtime_error("no template " + std::string(name));
	return instantiate(*piece->root, &parent);
}

bool isOpen(const ValAds& notice) {
	auto from = TimeUtils::parseDateTime(notice.startTime), to = TimeUtils::parseDateTime(notice.endTime);
	auto now = TimeUtils::GetUtcTime();
	return from && to && *from < now && now < *to;
}

}  // namespace

void NoticePanel::Awake() {
	activityBtn = object().at("activity_button_01");
	NoticeBtn = object().at("activity_button_02");
	parentpanel = object().at("panel");
	BtnParent = object().at("activitylist/slidepanel");
	activityBtn->setActive(false);
	NoticeBtn->setActive(false);
	onClick(object(), "Back", [this] { object().destroy(); });

	put("activity_zs", object());
	put("activity_notice", *parentpanel).setLocalPosition({150, -28});
	auto* first = GlobalConfigureTable::StrDic.find(defaultNotice);
	read(first ? GlobalConfigureTable::AdsDic.find(parseInt(first->num).value_or(0)) : nullptr);

	BtnParent->destroyChildren();
	for (auto& notice : GlobalConfigureTable::AdsDic)
		if (isOpen(notice)) addButton(notice);
}

void NoticePanel::read(const ValAds* notice) {
	if (!notice) return;
	Object& page = *parentpanel->child(0);
	auto& text = page.at<Text>("main/Viewport/slide/Text");
	text.setText(notice->text);
	text.object().setSize({text.object().size().x, text.preferredSize().y});
	page.at<ScrollView>("main").setPosition({0, 1});
	setText(page, "text_01", notice->name);
	setText(page, "text_02", notice->date);
}

void NoticePanel::addButton(const ValAds& notice) {
	Object& button = put("chage_button", *BtnParent);
	button.at<Image>("").setSprite(ABManager::LoadResSingle<Sprite>("activity", notice.icon));
	button.at("bg_01").setActive(!notice.cornerIcon.empty());
	if (!notice.cornerIcon.empty())
		button.at<Image>("bg_01").setSprite(ABManager::LoadResSingle<Sprite>("activity", notice.cornerIcon));
	setText(button, "text_01", notice.date);
	onClick(button, "", [this, &button, &notice] {
		BtnChange(*BtnParent, button);
		read(&notice);
	});
}

void NoticePanel::BtnChange(Object& par, const Object& child) {
	for (Object* button : par.children()) {
		bool chosen = button == &child;
		auto frame = chosen ? "activity_panel_02" : "activity_panel_01";
		button->child(0)->get<Image>()->setSprite(ABManager::LoadResSingle<Sprite>("activity", frame));
		button->child(1)->setActive(chosen);
	}
}
