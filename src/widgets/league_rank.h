#pragma once

#include <vector>

#include "engine/canvas/graphic.h"
#include "tables/rows/quests_rows.h"

// Where a league score stands: its rank, and how far on the way to the next one.
//
//	auto rank = LeagueRank::of(user.section);
//	if (rank) title.setText(rank->title);
struct LeagueRank {
	const ValRanking* row = nullptr;  // none for a score below the first rank's
	int stars = 0;                    // 0 to 3, one for each quarter of the way
	int points = 0, span = 0;         // how far on the way, and how long it is; 0 when there is but one rank

	static LeagueRank of(int score);
	static LeagueRank ofAny(int score);  // who has too few points for the first rank stands at its beginning
	static int starsAt(int points, int span);

	// What the last match did to the rank's stars, for the home page.
	enum StarChange { None, Won, Lost };
	static inline StarChange change = None;

	explicit operator bool() const { return row; }
	const ValRanking* operator->() const { return row; }
};

// The shield of a rank, as the images under "class" show it. None for no rank.
SpritePtr rankPicture(const ValRanking* rank);

// A rank's shield with its name and stars. Widgets that a template leaves out aren't needed.
class RankBadge : public Component {
public:
	void Show(int score);

	Ref<Image> shield;
	Ref<Text> title;
	Ref<Object> stars;  // its children are covers, each hidden when its star is earned

	FIELDS(RankBadge, Component, shield, title, stars)
};
