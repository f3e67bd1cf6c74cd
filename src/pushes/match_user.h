#pragma once

#include "framework/state/player_records.h"

// A player of a room that is being matched, as the matching page shows him.
struct MatchUser : TeamUser {
	int win = 0, lose = 0, kills = 0;
	int keepWin = 0;     // the longest row of wins
	int firstTime = 0;   // seconds spent in first place
	bool isGet = false;  // the numbers above have been fetched

	FIELDS(MatchUser, TeamUser, win, lose, kills, keepWin, firstTime, isGet)
};
