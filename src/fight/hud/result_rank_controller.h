#pragma once

#include "engine/canvas/graphic.h"
#include "match_state/match_result.h"
#include "widgets/rows.h"

// A player's line in the table.
class ResultRankItemController : public Component {
public:
	// `id` is where the group came in, `stati` whether the line is the first of its group.
	void SetData(int id, const FightData& fd, bool stati);
	void MarkBest();
};

// The figures of a match: everybody's, group by group, and the player's own against the average of all. The best of
// all gets a card in front of it.
class ResultRankController : public Component {
public:
	void ShowPiblicTip(int num, Vec2 at);  // explains a column

private:
	void Awake() override;
	void BindButtons();
	void CreateRows();
	void ShowOwn();
	void ShowView(bool ofAll);

	Ref<Object> team, one;  // the two views
	struct Line {
		const FightData* player;
		bool isFirst;  // of its group
	};
	Rows<ResultRankItemController, Line> rows;
};

// The card of the one who did best of all.
class OverallMVP : public Component {
public:
	void SetDate(const FightData& best);

private:
	void Awake() override;
};
