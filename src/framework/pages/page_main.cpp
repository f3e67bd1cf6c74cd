#include "framework/pages/page_main.h"

#include "engine/core/patch.h"
#include "framework/pages/ui_page.h"
#include "framework/pages/ui_root.h"
#include "framework/state/global_variables.h"

void PageMain::Init() {
	PATCHABLE(PageMain::Init, this);
	object().parent()->getOrAdd<UIRoot>();
	UIPage::forgetAll();
	if (GlobalVariables::reloadType == 1) {
		UIPage::ShowPage("RoomUIMatch");
		GlobalVariables::reloadType = 0;  // the next way home leads to the lobby again
	} else if (GlobalVariables::guide != 0 || GlobalVariables::guidetype == 1) UIPage::ShowPage("MainUIPage");
	else UIPage::ShowPage("ChooseGuidePage");
}
