/*
 * Puts short messages on the screen in three ways: a toast on the pop-up root, a page to confirm,
 * and a small box that removes itself. The page reads its data twice, once to show the text and
 * once on confirmation, and a number there means that the player is signed out afterwards.
 */
#include "widgets/notices.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/graphic.h"
#include "engine/canvas/screen.h"
#include "engine/core/app.h"
#include "engine/core/patch.h"
#include "framework/pages/ui_root.h"
#include "net/server_link.h"
#include "tables/global_configure_table.h"

void NoticeUtils::PromptTip(Object& from, std::string_view text) {
	PATCHABLE(NoticeUtils::PromptTip, from, text);
	Object* canvas = App::instance().findByTag("MainCanvas");
	Object* popups = canvas ? canvas->find("PopupRoot") : nullptr;
	showToast(popups ? *popups : from, text);
}

std::string opensAtLevel(int level) {
	std::string text = textOf("MainUIPage_jiJieSuo", "Opens at level _");
	// Only the first underscore is replaced: "Opens at level _" becomes "Opens at level 5". A text
	// without one is returned unchanged.
	if (auto blank = text.find('_'); blank != text.npos) text.replace(blank, 1, std::to_string(level));
	return text;
}

PublicUINotice::PublicUINotice() : UIPage(UIType::Normal, UIMode::DoNothing, UICollider::None) {
	uiPath = "Prefabs/UI/PublicUI/Notice";
	PATCHABLE_CONSTRUCTOR(PublicUINotice);
}

void PublicUINotice::Awake(Object& go) {
	PATCHABLE(PublicUINotice::Awake, this, go);
	onClick("content/btn_confim", [this] {
		// Read before Hide, so that the decision doesn't depend on what hiding does to the data.
		bool isLast = data().isNumber();
		Hide();
		if (isLast) ServerLink::signOut();
	});
}

void PublicUINotice::Refresh() {
	PATCHABLE(PublicUINotice::Refresh, this);
	bool isLast = data().isNumber();
	auto* ui = UIRoot::Instance.get();
	if (isLast && ui) gameObject->setParent(ui->popupRoot.get());
	gameObject->setAsLastSibling();  // pages may have opened since it was made
	setText("content/Text", isLast ? codeText(data().number()) : data().text());
}

void ShowPublicUITips::SetData(const std::string& text) {
	PATCHABLE(ShowPublicUITips::SetData, this, text);
	constexpr int lifetimeRow = 60, usualLifetime = 2000;
	auto* row = GlobalConfigureTable::NumDic.find(lifetimeRow);
	auto& words = object().at<Text>("text");
	words.object().setSize({1200, 41});  // room for all of it
	words.setText(text);
	// Rounded up so that the last letter still fits. A text 300.4 wide gets 301, and the box
	// behind it 341.
	Vec2 size {std::ceil(words.preferredSize().x), 41};
	words.object().setSize(size);
	object().at("ban").setSize(size + Vec2 {40, 0});
	// The table holds milliseconds and destroyAfter takes seconds: 2000 becomes 2.
	object().destroyAfter((row ? row->num : usualLifetime) / 1000.0);
}

void ShowPublicUITips::Explain(int row, Object& parent, Vec2 at) {
	PATCHABLE(ShowPublicUITips::Explain, row, parent, at);
	auto* explanation = GlobalConfigureTable::StrDic.find(row);
	if (!explanation) return;
	Object* tip = ResourceMgr::Instance().CreateGameObject("NoHotFix/publicRes/prefabs/PublicUI/PublicUITips", parent);
	if (!tip) return;
	tip->getOrAdd<ShowPublicUITips>().SetData(explanation->num);
	tip->setLocalPosition(at);
	// All of it is on the screen, wherever that was.
	Object* canvas = App::instance().findByTag("MainCanvas");
	auto* screen = Screen::current();
	if (!canvas || !screen) return;
	constexpr float margin = 8;
	// How far the box's middle may lie from the screen's. On a canvas 1000 wide, a box of 341 may
	// go 321.5 to either side. A box too wide for the canvas gets 0 and is centred, and the limits
	// for clamp stay in order.
	float most = std::max(0.f, (canvas->size().x - tip->at("ban").size().x) / 2 - margin);
	Vec2 place = screen->worldToCanvas(tip->worldPosition());
	place.x = std::clamp(place.x, -most, most);
	tip->setWorldPosition(screen->canvasToWorld(place));
}
