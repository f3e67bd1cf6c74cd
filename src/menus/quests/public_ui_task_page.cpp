#include "quests/public_ui_task_page.h"

#include "widgets/widgets.h"

PublicUITaskPage::PublicUITaskPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "Prefabs/UI/PublicUI/PublicUITaskPage";
	PATCHABLE_CONSTRUCTOR(PublicUITaskPage);
}

void PublicUITaskPage::Awake(Object& go) {
	PATCHABLE(PublicUITaskPage::Awake, this, go);
	onClick("content/btn_back", this, &PublicUITaskPage::Hide);
}

void PublicUITaskPage::CreateItem(const ValStore& row) {
	PATCHABLE(PublicUITaskPage::CreateItem, this, row);
	Object& pattern = at("content/list/rows/item");
	Object& item = instantiate(pattern, pattern.parent());
	item.setActive(true);
	::setText(item, "Text", row.name);
	::onClick(item, "", [name = row.name] { ShowPage<PublicUINotice>(name); });
}
