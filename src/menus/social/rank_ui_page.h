#pragma once

#include <array>
#include <memory>
#include <vector>

#include "framework/pages/ui_page.h"
#include "net/records/social.h"
#include "widgets/rows.h"

// Somebody on a ranking board: the first three on their steps, or a row of the list below them.
class RankItem : public Component {
public:
	void SetData(const RankData& entry, int board, size_t place);

	// The tier that so many league points stand for; blank for points below all tiers.
	static std::string JudgeSectionName(int points);
	static std::string JudgeSectionIcon(int points);

private:
	void Awake() override;
	void RefreshItem();
	RankData rankdata;
	int request = 0;  // the board
	size_t place = 0;
};

// The best of Wickmoor: by league rank, by fans, by wins, and by the best score of a day.
class RankUIPage : public UIPage {
public:
	enum Board { Fans = 1, Wins, Season, LastSeason, Today, Yesterday };

	RankUIPage();
	~RankUIPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

private:
	class Controller;
	void Choose(int board);
	void ShowTabs();
	void Show(int board, std::vector<RankData> entries);
	void ShowNothing(const std::string& why);

	int request = Season;
	bool isNew = true;  // the chosen board isn't shown yet
	std::array<Ref<RankItem>, 3> best;
	Rows<RankItem, RankData> others;
	std::unique_ptr<Controller> m_controller;
};
