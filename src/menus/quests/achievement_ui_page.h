#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"
#include "net/records/quests.h"
#include "tables/rows/quests_rows.h"
#include "widgets/rows.h"

class AchievementUIPage;

// A line of ten achievements in the list, named after its first one.
class UIAchievementItem : public Component {
public:
	void Refresh(AchievementUIPage& page, const ValAchieve& first, bool isChosen, bool isWaiting);

private:
	void Awake() override;
	void setDiff(int dif);

	Ref<AchievementUIPage> page;
	const ValAchieve* data = nullptr;
};

// What the player has done ever. On the left the lines, on the right one achievement of the chosen line.
class AchievementUIPage : public UIPage {
public:
	AchievementUIPage();
	~AchievementUIPage() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

	void ShowDesc(int first);  // the line that begins with that achievement, at the one it has come to

private:
	class Controller;
	void Show(std::vector<JsonAchieve> lines);
	void RefreshDesc(bool isNext);  // to the one beside
	void setDest(int id);
	void Claim();
	void Claimed(int id);
	const JsonAchieve* lineOf(const ValAchieve& row) const;
	const ValAchieve* current(const ValAchieve& row) const;
	bool isWaiting(const ValAchieve& first) const;

	int achievement_id = 1;  // shown on the right
	bool leadsOn = true;     // the next answer, to what its line has come to
	std::vector<JsonAchieve> list_achieve;
	Rows<UIAchievementItem, const ValAchieve*> Items;
	std::unique_ptr<Controller> m_controller;
};
