#include "quests/quests.h"

#include "quests/achievement_ui_page.h"
#include "quests/daily_task.h"
#include "quests/liveness_ui_page.h"
#include "quests/public_ui_task_page.h"

void registerQuests() {
	UIPage::registerPage<DailyTask>();
	UIPage::registerPage<LivenessUIPage>();
	UIPage::registerPage<AchievementUIPage>();
	UIPage::registerPage<PublicUITaskPage>();
}
