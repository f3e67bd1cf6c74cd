#include "profile/profile.h"

#include "engine/classes.h"
#include "framework/pages/ui_page.h"
#include "profile/down_box.h"
#include "profile/info_ui_page.h"
#include "profile/public_ui_head_edit.h"

void registerProfile() {
	UIPage::registerPage<InfoUIPage>();
	UIPage::registerPage<PublicUIHeadEdit>();
	REGISTER_COMPONENT(DownBox);
	REGISTER_COMPONENT(UIHeadImgItem);
}
