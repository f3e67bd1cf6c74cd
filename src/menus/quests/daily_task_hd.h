#pragma once

#include <string>
#include <vector>

#include "engine/canvas/pointer.h"
#include "engine/canvas/widgets.h"
#include "net/records/quests.h"
#include "pushes/room_records.h"

class DailyTask;
class DailyTaskHD;

// A swipe down over the list of lines, once it has been pulled past its top.
class FingerEvent : public Component, public PointerHandler {
public:
	void SetData(DailyTaskHD& tab) { dailyTaskLV = tab; }
	bool isPulled = false;

private:
	bool wants(PointerStep step) const override;
	void feel(PointerStep step, const PointerEvent& event) override;

	Vec2 downV3;  // where it began
	Ref<DailyTaskHD> dailyTaskLV;
};

// The city's chat. New lines come as pushes and join at the bottom, one a frame; older ones are fetched page by page
// and join at the top. A line may bring a lucky cat along: the first tap of each reader opens a game with it.
class DailyTaskHD : public Component {
public:
	enum Type { Words = 4, Cat = 5 };  // of lines

	void SetThis(DailyTask& page);
	void ShowHistory(std::vector<TalkDatas> lines);  // the newest first
	void NoHistory() { isAsking = false; }           // it didn't come: it may be asked for again
	void Testd();                                    // asks for older lines
	void GiveBack(const std::string& words);         // nobody has read them

	// What taps on a line do.
	void GetLingq(const std::string& talkID, Selectable& button);
	void OthersInfo(const std::string& uid);

	std::string connect;  // to be told to the player
	int isShow = 0;       // games that wait for their turn
	int isChange = 0;     // cats given away and still counted

private:
	void OnEnable() override;
	void Update() override;
	void Ask(int before);
	void ShowItem(const WorldChatLine& line, bool isLs);
	void LingquEnd(const std::string& talkID);
	void Send();
	void Share();

	Ref<DailyTask> dailyTask;
	Ref<InputField> inputF;
	Ref<ScrollView> plane;
	Ref<Object> parTrans;         // holds the lines, the oldest first
	Ref<Object> myChat, comChat;  // what lines are copied from
	Ref<Object> cat;              // the game
	Ref<FingerEvent> fingerEvent;
	int cats = -1;   // shown on the button that gives one away
	int oldest = 0;  // line of the history; 0 before the first page and after the last
	int newest = 0;  // line that came with the first page
	bool hasHistory = false, isAsking = false;
};

// A line of the chat.
class DailyTaskHDItem : public Component {
public:
	void SetData(DailyTaskHD& tab, const WorldChatLine& line);
	void LingquEnd();  // its cat has been asked for
	const std::string& talkID() const { return talk; }
	int id = 0;  // 0 when the servers didn't tell

private:
	Ref<DailyTaskHD> dailyTaskHD;
	std::string uid, talk;
};
