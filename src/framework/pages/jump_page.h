#pragma once

#include <string_view>

// Opens the page behind a jump id, as quests, events and the liveness page name them. Unknown ids do nothing.
struct JumpPage {
	static void Jump(int n);
};

// The older ids of the help manual: the first value of a ";" list.
struct ValIndex {
	static constexpr std::string_view activity[] = {"参与荣耀对决", "在商城里购买"};
	static void fType2PageObj(std::string_view fType);
};
