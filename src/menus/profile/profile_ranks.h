#pragma once

#include "engine/core/component.h"
#include "framework/controls/tab_control.h"

// The ranks of the league on the player's own profile, a tab for each: what it brings at the end of the season, and on
// the player's own how far the next one is.
class ProfileRanks : public Component {
public:
	void refreshRank();  // marks the player's own rank; whenever the tab is shown it does so itself

private:
	void Awake() override;
	void OnEnable() override { refreshRank(); }
	void refreshDan(int id, const std::string& name);

	Ref<TabControl> tabControl_grad;
};
