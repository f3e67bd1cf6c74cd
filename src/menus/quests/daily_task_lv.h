#pragma once

#include <string>
#include <vector>

#include "engine/canvas/widgets.h"
#include "tables/rows/quests_rows.h"

class DailyTask;
class DailyTaskLVItem;

// The road of levels: a reward for every level and rank on it, six at a time.
class DailyTaskLV : public Component {
public:
	void SetThis(DailyTask& page);
	void InitDate() { plane = 1; }
	// A state for each reward, "2:1:0". With `isChange` it also turns to where something waits.
	void NetDate(const std::string& date);
	void CanFlish(int id, Selectable& button);  // claims it

	bool isChange = false;

private:
	void GoRight() { SetNewPlane(plane + 1); }
	void GoLift() { SetNewPlane(plane - 1); }
	void SetNewPlane(int num);
	void InitItem();
	int placeOfNews() const;

	Ref<DailyTask> dailyTask;
	std::vector<Ref<DailyTaskLVItem>> cells;
	int plane = 1, zplane = 1;  // the page shown, and how many there are
	std::vector<int> data;      // the states
};

// One reward on the road.
class DailyTaskLVItem : public Component {
public:
	enum State { Locked, Ready, Claimed };
	void SetDate(int lev, const ValTaskLev& row, DailyTaskLV& track, int state);

private:
	void Awake() override;
	void Tapped();

	int lev = 0;  // its place on the road, from 0
	Ref<DailyTaskLV> dailyTask;
	bool isFlish = false;  // can be claimed
};
