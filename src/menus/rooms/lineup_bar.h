#pragma once

#include "engine/core/component.h"
#include "engine/core/delegate.h"
#include "framework/state/player_records.h"

// The player's quick lineups, from which rooms and lobbies change the hero without leaving. More of them open with the
// level. Whoever shows it asks the server and calls Refresh when that is done, or refused.
class LineupBar : public Component {
public:
	Signal<int> chosen;  // 1 to 4

	void Refresh();
	// The player's lineups after the server has changed to that one.
	static void Use(int lineup);

private:
	void Awake() override;
};
