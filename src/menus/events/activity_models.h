#pragma once

#include <array>
#include <optional>

#include "events/activity_model.h"
#include "widgets/item_cell.h"
#include "widgets/rows.h"

// Gift codes. Each brings everything that the event lists.
class FirstModel : public ActivityModel {
public:
	void Build(const RespThirdActive& answer) override;

private:
	void Bind() override;
	Rows<ItemCell, Reward> rewards;
};

// The wheel: twelve rewards, and a light that stops on the one that the server names. It can be turned after so long a
// wait, so often a day; the ticket wheel takes a raffle ticket each time.
class SecondModel : public ActivityModel {
public:
	void Build(const RespThirdActive& answer) override;
	void Leave() override;

private:
	static constexpr size_t slots = 12;
	void Bind() override;
	void Turn();
	void OnTurned(const RespThirdActiveReward& answer);
	Routine ChouJiang();
	void Finish();
	void CountDown(int seconds);
	Routine Timer1();
	void ChangeNum();
	void Lights(size_t on);  // all are out with the number of slots
	bool takesTickets() const;

	std::vector<Reward> prizes;
	int countChoujiang = 0, SurplusTime = 0, raffleTickets = 0;
	int RewardNum = 0;  // the slot that was won, from 1; 0 while it stands still
};

// What the whole city does together. A bar fills for everybody, with chests on the way; beside it are rewards for one's
// own part.
class ThirdModel : public ActivityModel {
public:
	void Build(const RespThirdActive& answer) override;

private:
	void Bind() override;
	void OpenChest(size_t index);
	void ShowChest();
	Object& marker(size_t index) const;

	std::vector<std::vector<Reward>> chests;
	std::vector<Reward> own;
	std::string fullService, IService;
	int personal = 0;
	std::optional<size_t> opened;  // the chest that is being looked into
	Rows<ItemCell, Reward> inside;
	Rows<Object, Reward> ownList;
};

// A race for the best places: the ranking, rewards by place, and a little one each day for taking part.
class FourthModel : public ActivityModel {
public:
	void Build(const RespThirdActive& answer) override;

private:
	void Bind() override;
	void ShowRacer(Object& line, const JsonAllRank& racer);
	Rows<RankReward, RewardRow> list;
	Rows<Object, JsonAllRank> others;  // from the fourth place on
};

// Rewards for levels, most of them for newcomers.
class FifthModel : public ActivityModel {
public:
	void Build(const RespThirdActive& answer) override;

private:
	void Bind() override;
	Rows<RankReward, RewardRow> list;
};

// A lottery: one draw for a ticket or for magic stones, or twelve at once.
class SixthModel : public ActivityModel {
public:
	void Build(const RespThirdActive& answer) override;

private:
	void Bind() override;
	void Draw(int choice, std::string_view button);
	void ShowTickets();
	int raffleTickets = 0;
};

// Two players whose duels count together. Who has no partner asks others, or says yes to somebody.
class SeventhModel : public ActivityModel {
public:
	void Build(const RespThirdActive& answer) override;
	static std::string JudgeSectionName(int section);  // the title that goes with a rank score

private:
	enum Wish { AskHim = 1, Accept = 2, Part = 3 };
	static constexpr int asked = 2;  // as echoFans says it
	void Bind() override;
	void ShowCard(std::string_view path, int head, int section, int gender, const std::string& nickname);
	void ShowPeople();
	void Request(Wish wish, const std::string& uid, Selectable& button);

	std::vector<JsonInvitation> Invitation;
	std::vector<JsonBeInvited> beInvited;
	std::string partner;  // his uid; empty without one
	Rows<RankReward, RewardRow> list;
	Rows<Object, JsonInvitation> inviteList;
	Rows<Object, JsonBeInvited> invitedList;
};
