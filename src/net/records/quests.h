#pragma once

#include "net/records/api_record.h"

// Daily quests, becoming stronger, liveness and achievements.

// "/daily"
struct ReqValDaily : ApiRequest {
	int type = 0;

	FIELDS(ReqValDaily, ApiRequest, type)
};

struct RespValDaily : RespThirdBase {
	std::string daily, isopen;
	std::string FlopTask;  // list of FlopTask
	std::string reddot;    // list of int
	std::string reddaily;  // list of int
	int TarotCard = -1;

	FIELDS(RespValDaily, RespThirdBase, daily, FlopTask, TarotCard, isopen, reddot, reddaily)
};

// "/dailyreward"
struct ReqValDailyReward : ApiRequest {
	int type = 0, id = 0, taskID = 0, Receive = 0, number = 0;

	FIELDS(ReqValDailyReward, ApiRequest, type, id, taskID, Receive, number)
};

struct RespValDailyReward : RespThirdBase {
	std::string reward, goldcoin;
	int taskid = 0;

	FIELDS(RespValDailyReward, RespThirdBase, reward, taskid, goldcoin)
};

// "/talk"
struct ReqValTalk : ApiRequest {
	int id = 0;

	FIELDS(ReqValTalk, ApiRequest, id)
};

struct RespValTalk : RespThirdBase {
	std::string talkData;  // list of TalkDatas

	FIELDS(RespValTalk, RespThirdBase, talkData)
};

// "/strong"
struct ReqValStrong : ApiRequest {};

struct RespValStrong : RespThirdBase {
	int type = 0, num = 0;
	std::string reward;

	FIELDS(RespValStrong, RespThirdBase, type, reward, num)
};

// "/liveness"
struct ReqThirdLiveness : ApiRequest {};

struct RespThirdLiveness : RespThirdBase {
	std::string state;
	std::string task;  // list of JsonTask
	int integral = 0;

	FIELDS(RespThirdLiveness, RespThirdBase, task, integral, state)
};

// "/livenessreward"
struct ReqThirdLivenessReward : ApiRequest {
	int type = 0, id = 0;

	FIELDS(ReqThirdLivenessReward, ApiRequest, type, id)
};

struct RespThirdLivenessReward : RespThirdBase {
	std::string reward;  // list of rewards

	FIELDS(RespThirdLivenessReward, RespThirdBase, reward)
};

// "/achieve"
struct ReqThirdAchieve : ApiRequest {};

struct RespThirdAchieve : RespThirdBase {
	std::string achieve;  // list of JsonAchieve

	FIELDS(RespThirdAchieve, RespThirdBase, achieve)
};

// "/achievereward"
struct ReqThirdAchieveWard : ApiRequest {
	int sid = 0;

	FIELDS(ReqThirdAchieveWard, ApiRequest, sid)
};

struct RespThirdAchieveWard : RespThirdBase {};

// A liveness task.
struct JsonTask {
	int id = 0, times = 0, state = 0;

	FIELDS(JsonTask, NoBase, id, times, state)
};

// An achievement.
struct JsonAchieve {
	int sid = 0, type = 0, hold = 0;
	std::string finish;

	FIELDS(JsonAchieve, NoBase, sid, type, hold, finish)
};

// A quest behind a card.
struct FlopTask {
	int taskID = 0, id = 0, CurrentTimes = 0, status = 0, demandcard = 0;

	FIELDS(FlopTask, NoBase, taskID, id, CurrentTimes, status, demandcard)
};

// A comment below a quest.
struct TalkDatas {
	int id = 0, head = 0, type = 0, headframe = 0;
	std::string uid, nickname, content, talkID, createTime;

	FIELDS(TalkDatas, NoBase, id, uid, nickname, head, content, type, talkID, headframe, createTime)
};
