#pragma once

#include <array>
#include <memory>
#include <vector>

#include "framework/pages/ui_page.h"
#include "net/records/quests.h"
#include "tables/rows/quests_rows.h"
#include "widgets/rows.h"

class LivenessUIPage;

// A task of the day: how far it is, what it brings, and a button that leads there or claims it.
class UILivenessItem : public Component {
public:
	enum State { Open, Ready, Claimed };
	void Refresh(LivenessUIPage& page, const JsonTask& task, const ValLiveness& row);

	JsonTask task;
	const ValLiveness* data = nullptr;

private:
	void Awake() override;
	Ref<LivenessUIPage> page;
};

// What the player does in a day: tasks, and five chests that open along the way.
class LivenessUIPage : public UIPage {
public:
	LivenessUIPage();
	~LivenessUIPage() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void Hide() override;

	void OnClickItem(const UILivenessItem& item, Selectable& button);

private:
	class Controller;
	void LoadReward();
	void Show(const RespThirdLiveness& answer);
	void LoadTask(std::vector<JsonTask> tasks);
	void SetState();
	void ClaimChest(int chest);
	void Claimed(const std::string& reward);
	void Explain();

	void BeginGuide();  // the first visit is explained

	std::array<Ref<Object>, 5> obj;  // the chests
	std::vector<int> str;            // their states
	Rows<UILivenessItem, JsonTask> Items;
	bool isClick = false;  // the explanation is shown
	std::unique_ptr<Controller> m_controller;
};
