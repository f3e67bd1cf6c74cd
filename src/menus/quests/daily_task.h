#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "framework/pages/ui_page.h"
#include "net/records/quests.h"
#include "net/socket_requests.h"
#include "quests/daily_task_ed.h"
#include "quests/daily_task_hd.h"
#include "quests/daily_task_hd_cat.h"
#include "quests/daily_task_lv.h"

// The quest page: what levels and ranks bring, the day's three quest cards, and the city's chat with its lucky cat.
// It asks the servers for all of its panels. Its data is the tab to show, 1 to 3; without any it stays at the last one.
class DailyTask : public UIPage {
public:
	enum Tab { Levels = 1, Cards, Chat };

	DailyTask();
	~DailyTask() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

	// What the panels ask for. The button is locked until there is an outcome.
	void DailyReward(const ReqValDailyReward& what, Selectable& button);
	void CatGame(int num);
	void GetTalkData(int num);  // the lines before that one; 0 for the newest
	void onTamberEvent_Send(int type, const std::string& content);
	void onTamberEvent_LingQ(const std::string& talkID, Selectable& button);
	void ShowThost(const std::string& connect) { toast().showToast(connect); }
	void OtherInfo(const std::string& uid);

	void ShowCats();         // how many the player can share
	void Setxiaohongdian();  // the chat tab's red dot, lit while there are any
	void SetData();          // after tarot cards were bought
	void Helps();

	int typeBtn = Levels;
	int count = 1;  // the card whose quest the next answer opens

private:
	class Controller;
	void Open(Tab tab);
	void BtnZhuangT(std::string_view name);
	void Close();
	void ShowDaily(const RespValDaily& answer);
	void ShowRewards(const RespValDailyReward& answer, int slot);
	void OnSaid(const SocketAnswer& answer, int type);
	void OnCat(const SocketAnswer& answer);

	Ref<DailyTaskLV> taskLV;
	Ref<DailyTaskED> taskED;
	Ref<DailyTaskHD> taskHD;
	Ref<DailyTaskHDCat> taskHDCat;
	Ref<Text> taLuoPai;  // the header's tarot cards
	std::unique_ptr<Controller> m_controller;
	SocketRequests ask {this};
};

// What to tell about a refused line. The text of a ban says for how many days it lasts.
std::string refusalOf(int code, const std::string& endTime);
