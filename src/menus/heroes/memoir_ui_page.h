#pragma once

#include <array>
#include <memory>
#include <vector>

#include "framework/pages/ui_page.h"
#include "heroes/diary_widgets.h"
#include "net/records/heroes.h"
#include "tables/rows/heroes_rows.h"
#include "widgets/tab_row.h"

// A hero's memoir, a book of four parts: what the player has lived through with him, his diary, who he is, and an entry
// of the diary to read. Its data is "Pip Tallow:True": the hero, and whether something new waits in the diary.
class MemoirUIPage : public UIPage {
public:
	MemoirUIPage();
	~MemoirUIPage() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

private:
	class Controller;
	enum Part { Statistics, DiaryPages, Introduction, Reading };

	void Turn(Part part);
	void Ask(int type);
	void RiZhi();             // fills the diary
	void ReceShuJu();         // the statistics
	void Jianjie();           // the introduction
	void XiangXi(int entry);  // opens it for reading
	void RjLq(int reward);
	void ShowFinalReward();

	const ValEnchanter* hero = nullptr;
	Diary diary;
	std::vector<DataMember> datasList;
	std::array<Ref<RewardFlashing>, 6> entries;
	TabRow tabs;
	std::unique_ptr<Controller> m_controller;
};
