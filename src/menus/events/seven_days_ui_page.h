#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>

#include "framework/pages/ui_page.h"
#include "widgets/item_cell.h"

// The first week: each day has a few tasks, one after the other, and the seventh a gift. The server counts what is
// done; the page leads to where it is done, and hands out what it brings.
class SevenDaysUIPage : public UIPage {
public:
	SevenDaysUIPage();
	~SevenDaysUIPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

private:
	class Controller;
	enum State { Open, Done, Claimed };
	struct Task {
		int index = 1, progress = 0;
		State state = Open;
	};
	struct Step;  // a task as the table has it

	void Load(int today, const std::string& tasks);
	void LoadPanel();
	void ShowCards();
	void Judge(int n);  // shows a day in the detail block
	void MissionBtn();
	void ContinueGuide();
	static Step stepOf(int day, int index);
	Task taskOf(int day) const;

	int day = 0;               // today, 1 to 7; 0 before the first answer
	int dayFa = 0;             // the day shown
	std::map<int, Task> task;  // of each day that has begun
	std::array<Ref<Object>, 7> cards;
	Ref<ItemCell> jiangli;
	std::unique_ptr<Controller> m_controller;
};
