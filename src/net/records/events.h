#pragma once

#include "net/records/api_record.h"

// Events, sign-in rewards and the seven-day quests.

// "/active"
struct ReqThirdActive : ApiRequest {
	int sid = 0;

	FIELDS(ReqThirdActive, ApiRequest, sid)
};

struct RespThirdActive : RespThirdBase {
	int CountdownTimes = 0, level = 0, progressbar = 0, count = 0, raffleTickets = 0, listone = 0, personal = 0,
	    RemaTimes = 0;
	std::string startTimes, upgrades, lists, createDate, fullService, IService, Companions, Duration, timeslot;
	std::string allRank;      // list of JsonAllRank
	std::string IRank;        // list of JsonIRank
	std::string information;  // list of JsonInformation
	std::string Partner;      // list of JsonPartner
	std::string Invitation;   // list of JsonInvitation
	std::string beInvited;    // list of JsonBeInvited
	std::string reddot;       // list of int

	FIELDS(RespThirdActive, RespThirdBase, CountdownTimes, startTimes, upgrades, level, allRank, IRank, lists,
	       createDate, fullService, IService, progressbar, information, Partner, Companions, Invitation, beInvited,
	       count, raffleTickets, listone, personal, Duration, timeslot, RemaTimes, reddot)
};

// "/activereward"
struct ReqThirdActiveReward : ApiRequest {
	int sid = 0, id = 0, listid = 0;
	std::string cdk, uid;

	FIELDS(ReqThirdActiveReward, ApiRequest, sid, cdk, id, uid, listid)
};

struct RespThirdActiveReward : RespThirdBase {
	int randomNum = 0;
	int SurplusTime = 0;   // milliseconds
	std::string fragment;  // list of rewards

	FIELDS(RespThirdActiveReward, RespThirdBase, randomNum, fragment, SurplusTime)
};

// "/signin"
struct ReqThirdSignin7 : ApiRequest {
	int type = 0;

	FIELDS(ReqThirdSignin7, ApiRequest, type)
};

struct RespThirdSignin7 : RespThirdBase {
	std::string materials;

	FIELDS(RespThirdSignin7, RespThirdBase, materials)
};

// "/signinadd"
struct ReqThirdSigninAdd : ApiRequest {
	int day = 0;

	FIELDS(ReqThirdSigninAdd, ApiRequest, day)
};

struct RespThirdSigninAdd : RespThirdBase {
	std::string materials;

	FIELDS(RespThirdSigninAdd, RespThirdBase, materials)
};

// "/magic"
struct ReqThirdSevenDays : ApiRequest {};

struct RespThirdSevenDays : RespThirdBase {
	int day = 0;
	std::string task;

	FIELDS(RespThirdSevenDays, RespThirdBase, day, task)
};

// "/magicreward"
struct ReqThirdSevenDaysReward : ApiRequest {
	int day = 0;

	FIELDS(ReqThirdSevenDaysReward, ApiRequest, day)
};

struct RespThirdSevenDaysReward : RespThirdBase {
	std::string reward;

	FIELDS(RespThirdSevenDaysReward, RespThirdBase, reward)
};

struct JsonAllRank {
	int head = 0, section = 0, rank = 0;
	std::string nickname;

	FIELDS(JsonAllRank, NoBase, head, nickname, section, rank)
};

struct JsonIRank {
	int head = 0, section = 0, rank = 0;
	std::string nickname;

	FIELDS(JsonIRank, NoBase, head, nickname, section, rank)
};

struct JsonInformation {
	int head = 0, gender = 0, section = 0;
	std::string nickname;

	FIELDS(JsonInformation, NoBase, head, nickname, gender, section)
};

struct JsonPartner {
	std::string uid, nickname;
	int head = 0, gender = 0, section = 0;

	FIELDS(JsonPartner, NoBase, uid, head, nickname, gender, section)
};

struct JsonInvitation {
	std::string uid, nickname;
	int head = 0, echoFans = 0;

	FIELDS(JsonInvitation, NoBase, uid, head, nickname, echoFans)
};

struct JsonBeInvited {
	std::string uid, nickname;
	int head = 0;

	FIELDS(JsonBeInvited, NoBase, uid, head, nickname)
};
