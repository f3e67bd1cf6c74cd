/*
 * Turns numeric ids into opened pages. Each of the two entry points has a table of its own, and
 * both pass it to open, which shows the first entry with that id.
 */
#include "framework/pages/jump_page.h"

#include "engine/core/patch.h"
#include "framework/pages/ui_page.h"
#include "framework/utils/text.h"

namespace {
struct Target {
	int id;
	std::string_view page;
	int data = -1;  // none
};

// A negative data opens the page with empty PageData, while 0 is a real value: jump 8 opens
// StoreUIPage with the number 0.
template <size_t N>
void open(const Target (&targets)[N], int id) {
	for (auto& target : targets)
		if (target.id == id) return UIPage::ShowPage(target.page, target.data < 0 ? PageData() : PageData(target.data));
}

constexpr Target jumps[] = {
    {1, "RoomUIPrepare", 1},      {2, "RoomUIPrepare", 2},      {3, "RoomUIPrepare", 3},
    {4, "RoomUIPrepare", 4},      {5, "RoomUIPrepare", 5},      {6, "PackageUIPage"},
    {7, "AstrologyUIPage2"},      {8, "StoreUIPage", 0},        {9, "AchievementUIPage"},
    {10, "ProfiteerUIPage"},      {11, "RankUIPage"},           {12, "InfoUIPage"},
    {13, "FriendUIPage"},         {14, "SevenDaysUIPage"},      {15, "ConsumerUIPage"},
    {16, "AwakenUIPage"},         {17, "EmailUIPage"},          {18, "PublicUISignInPage"},
    {19, "PublicUIActivityPage"}, {20, "RoomUITraining"},       {22, "GiftUIPage"},
    {28, "LivenessUIPage"},       {33, "MagicWatchmaMode", 33}, {34, "DowerUIPage"},
    {35, "DailyTask", 3},         {36, "StoreUIExchange", 0},   {37, "PublicUIActivityPage", 3},
};

// These ids aren't those of the jumps table: 8 is AchievementUIPage here but StoreUIPage there.
// The two can't be merged.
constexpr Target helpEntries[] = {
    {1, "RoomUIPrepare"}, {2, "RoomUIPrepare"}, {3, "RoomUIPrepare"},   {4, "RoomUIPrepare"},
    {5, "RoomUIPrepare"}, {6, "PackageUIPage"}, {7, "AstrologyUIPage"}, {8, "AchievementUIPage"},
    {9, "StoreUIPage"},   {10, "InfoUIPage"},   {11, "InfoUIPage"},
};
}  // namespace

void JumpPage::Jump(int n) {
	PATCHABLE(JumpPage::Jump, n);
	open(jumps, n);
}

void ValIndex::fType2PageObj(std::string_view fType) {
	PATCHABLE(ValIndex::fType2PageObj, fType);
	// "3;5" gives 3. A first value that isn't a number becomes 0, which no entry has, so nothing
	// opens.
	open(helpEntries, parseInt(splitText(fType, ';')[0]).value_or(0));
}
