#include "framework/pages/page_main.h"

#include "engine/core/patch.h"
#include "framework/pages/ui_page.h"
#include "framework/pages/ui_root.h"
#include "framework/state/global_variables.h"

void PageMain::Init() {
	PATCHABLE(PageMain::Init, this);
	object().parent()->getOrAdd<UIRoot>();
	UIPage::forgetAll();
	std::string_view first = "ChooseGuidePage";
	if (GlobalVariables::guide != 0 || GlobalVariables::guidetype == GlobalVariables::skipped) first = "MainUIPage";
	if (GlobalVariables::reloadType == 1) first = "RoomUIMatch";
	UIPage::ShowPage(UIPage::exists(first) ? first : "MainUIPage");  // some aren't in this build yet
	GlobalVariables::reloadType = 0;                                 // the next way home leads to the lobby again
}
