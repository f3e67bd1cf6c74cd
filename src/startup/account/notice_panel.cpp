/*
 * Shows the notice board with both activity buttons hidden; "Back" destroys the panel's whole
 * object.
 */
#include "startup/account/notice_panel.h"

#include "widgets/notice_board.h"

void NoticePanel::Awake() {
	for (auto tab : {"activity_button_01", "activity_button_02"}) object().at(tab).setActive(false);
	onClick(object(), "Back", [this] { object().destroy(); });
	NoticeBoard::Show(object().at("panel"), object().at("activitylist/slidepanel"));
}
