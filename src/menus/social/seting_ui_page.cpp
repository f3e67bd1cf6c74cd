/*
 * Puts the shared settings panel, in its Home form, on a page of its own with a button to close
 * it, and shows the page's data as a toast when there is any.
 */
#include "social/seting_ui_page.h"

#include "framework/framework.h"
#include "widgets/seting_ui_panel.h"

SetingUIPage::SetingUIPage() : UIPage(UIType::PopUp, UIMode::NoNeedBack, UICollider::None) {
	uiPath = "NoHotFix/privateRes/Prefabs/SetingsUI/set_xitong";
	PATCHABLE_CONSTRUCTOR(SetingUIPage);
}

void SetingUIPage::Awake(Object& go) {
	PATCHABLE(SetingUIPage::Awake, this, go);
	// The toast is set up here because Refresh may use it.
	toast().InitToast(go);
	go.getOrAdd<SetingUIPanel>().SetData(SetingUIPanel::Home);
	onClick("common_ban_haoyouliebiao/Button", [this] { Hide(); });
}

void SetingUIPage::Refresh() {
	PATCHABLE(SetingUIPage::Refresh, this);
	if (data()) toast().showToast(data().text());
}
