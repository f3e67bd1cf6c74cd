#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/canvas/widgets.h"
#include "engine/motion/animator.h"
#include "net/records/quests.h"
#include "tables/rows/quests_rows.h"

class DailyTask;
class DailyTaskED;

// Below the cards: what the chosen one asks for and brings.
class DailyTaskEDReward : public Component {
public:
	void SetThis(DailyTaskED& panel);
	void SetData(const ValTaskDaily& quest, int done, int status);

private:
	void Claim();

	Ref<DailyTaskED> dailyTaskED;
	int state = 0;
};

// One of the three cards: its back until a quest is drawn, then its face.
class DailyTaskEDItem : public Component {
public:
	enum Status { Open, Done, Claimed };

	void SetThis(DailyTaskED& panel, int slot);
	void SetCanFanPai(bool isFreeUsed);
	void SetDate(int id);  // the quest on it; 0 for none
	void Forget();         // until the servers have told what is on it
	void FlishNum(int num, int state, int money);
	bool isLocked() const { return object().at("ban_suo").isActive(); }

	const ValTaskDaily* taskDaily = nullptr;
	int flish = 0, states = Open;  // how much is done, and what that makes it

private:
	void Update() override;
	void ShowData();
	void Flip();     // the day's first one is free
	void Replace();  // for tarot cards
	void Fp(std::string_view button);
	void Turn();

	Ref<DailyTaskED> dailyTaskED;
	int slot = 0;  // 1 to 3
	bool isPlaying = false;
	Ref<Animator> animator;
};

// The day's quests: three cards, each turned for free once a day and replaced for tarot cards.
class DailyTaskED : public Component {
public:
	void SetThis(DailyTask& page);
	void SetCanFanPai(const std::string& isopen);  // "1:0:0": whose free card is gone
	void SetDataList(const std::vector<FlopTask>& tasks, int slot);
	void SetDate(int slot, int id);

	// What the cards ask for. The button is locked until there is an outcome.
	void FanPai(int slot, Selectable& button);
	void Lingq(Selectable& button);
	void Select(int slot);
	int TaLuoPaiNum() const;

private:
	void OnEnable() override;
	void GetLevel();
	DailyTaskEDItem& card(int slot) const { return *cards[size_t(slot - 1)]; }

	Ref<DailyTask> dailyTask;
	std::array<Ref<DailyTaskEDItem>, 3> cards;
	Ref<DailyTaskEDReward> eDReward;
	int typeItem = 1;  // the chosen slot
};
