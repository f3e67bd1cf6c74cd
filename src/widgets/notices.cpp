#include "widgets/notices.h"

#include <algorithm>

#include "engine/canvas/graphic.h"
#include "engine/core/app.h"
#include "engine/core/patch.h"
#include "tables/global_configure_table.h"

void NoticeUtils::PromptTip(Object& from, std::string_view text) {
	PATCHABLE(NoticeUtils::PromptTip, from, text);
	Object* canvas = App::instance().findByTag("MainCanvas");
	Object* popups = canvas ? canvas->find("PopupRoot") : nullptr;
	showToast(popups ? *popups : from, text);
}

std::string opensAtLevel(int level) {
	std::string text = textOf("MainUIPage_jiJieSuo", "Opens at level _");
	if (auto blank = text.find('_'); blank != text.npos) text.replace(blank, 1, std::to_string(level));
	return text;
}

PublicUINotice::PublicUINotice() : UIPage(UIType::Normal, UIMode::DoNothing, UICollider::None) {
	uiPath = "Prefabs/UI/PublicUI/Notice";
	PATCHABLE_CONSTRUCTOR(PublicUINotice);
}

void PublicUINotice::Awake(Object& go) {
	PATCHABLE(PublicUINotice::Awake, this, go);
	onClick("content/btn_confim", this, &PublicUINotice::Hide);
}

void PublicUINotice::Refresh() {
	PATCHABLE(PublicUINotice::Refresh, this);
	gameObject->setAsLastSibling();	 // pages may have opened since it was made
	setText("content/Text", data().text());
}

// Characters beyond the 65,536 most common ones, such as emoji, count as two.
static int widthInCharacters(std::string_view text) {
	auto starts = [](char c) { return (c & 0xc0) != 0x80; };
	auto isRare = [](char c) { return (c & 0xf8) == 0xf0; };
	return int(std::ranges::count_if(text, starts) + std::ranges::count_if(text, isRare));
}

void ShowPublicUITips::SetData(const std::string& text) {
	PATCHABLE(ShowPublicUITips::SetData, this, text);
	constexpr int lifetimeRow = 60, usualLifetime = 2000;
	auto* row = GlobalConfigureTable::NumDic.find(lifetimeRow);
	Vec2 size {20.f * float(widthInCharacters(text)), 41};
	for (auto path : {"text", "ban"}) object().at(path).setSize(size);
	object().at<Text>("text").setText(text);
	object().destroyAfter((row ? row->num : usualLifetime) / 1000.0);
}

void ShowPublicUITips::Explain(int row, Object& parent, Vec2 at) {
	PATCHABLE(ShowPublicUITips::Explain, row, parent, at);
	auto* explanation = GlobalConfigureTable::StrDic.find(row);
	if (!explanation) return;
	Object* tip =
	    ResourceMgr::Instance().CreateGameObject("NoHotFix/publicRes/prefabs/PublicUI/PublicUITips", parent);
	if (!tip) return;
	tip->getOrAdd<ShowPublicUITips>().SetData(explanation->num);
	tip->setLocalPosition(at);
}
