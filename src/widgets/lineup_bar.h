#pragma once

#include "engine/core/component.h"
#include "engine/core/delegate.h"
#include "framework/state/player_records.h"

// The player's quick lineups, from which the roster, rooms and lobbies change the hero. More of them open with the
// level. Whoever shows it asks the server and calls Refresh when that is done, or refused.
class LineupBar : public Component {
public:
	Signal<int> chosen;  // 1 to 4

	void Refresh();
	void Mark(int lineup);  // until the next Refresh
	// The player's lineups after the server has changed to that one.
	static void Use(int lineup);
	static int levelFor(int lineup);

private:
	void Awake() override;
};
