/*
 * Decides whether a page may open by itself in the lobby, from the tutorial's progress, a
 * preference for each page and player, and the registered pages. Closing a page stores the day of
 * the month, and the check compares that with the current day.
 */
#include "widgets/unasked.h"

#include "engine/platform/preferences.h"
#include "framework/framework.h"
#include "widgets/own_player.h"

bool Unasked::isAllowed() {
	constexpr int since = 43;  // names the lesson
	auto* row = GlobalConfigureTable::NumDic.find(since);
	// Without a row for the lesson, only a skipped tutorial allows pages.
	return GlobalVariables::guidetype == GlobalVariables::skipped || (row && GlobalVariables::guide >= row->num);
}

bool Unasked::wasClosedToday(std::string_view page) {
	return Preferences::getInt(std::string(page) + OwnPlayer::user().m_uid) == TimeUtils::dayOfMonth();
}

void Unasked::closeForToday(std::string_view page) {
	Preferences::setInt(std::string(page) + OwnPlayer::user().m_uid, TimeUtils::dayOfMonth());
	Preferences::saveSoon();
}

bool Unasked::isInTheWay() {
	return std::ranges::any_of(UIPage::allPages(), [](auto& entry) {
		auto& page = *entry.second;
		return page.type == UIType::PopUp && page.gameObject && page.gameObject->isActiveInTree();
	});
}

void Unasked::offerNextStep() {
	if (isAllowed() && !wasClosedToday("Stronger_") && OwnPlayer::user().Stronger == 0 &&
	    UIPage::exists("MainUIUPQuest"))
		UIPage::ShowPage("MainUIUPQuest");
}
