#pragma once

#include "net/records/api_record.h"

// Friends, other players' profiles, mail, rankings, feedback and match reports.

// "/friend"
struct ReqThirdFriend : ApiRequest {
	int type = 0, page = 0;

	FIELDS(ReqThirdFriend, ApiRequest, type, page)
};

struct RespThirdFriend : RespThirdBase {
	std::string friends;  // list of JsonFriends
	int type = 0;

	FIELDS(RespThirdFriend, RespThirdBase, friends, type)
};

// "/playerlist"
struct ReqThirdPlayerList : ApiRequest {};

struct RespThirdPlayerList : RespThirdBase {
	std::string list;  // list of JsonPlayerList

	FIELDS(RespThirdPlayerList, RespThirdBase, list)
};

// "/addfriends"
struct ReqThirdAddFriends : ApiRequest {
	std::string uid;

	FIELDS(ReqThirdAddFriends, ApiRequest, uid)
};

struct RespThirdAddFriends : RespThirdBase {};

// "/movefriend"
struct ReqThirdMoveFriend : ApiRequest {
	std::string uid;
	int type = 0;

	FIELDS(ReqThirdMoveFriend, ApiRequest, uid, type)
};

struct RespThirdMoveFriend : RespThirdBase {};

// "/queryplayer"
struct ReqThirdQueryPlayer : ApiRequest {
	std::string nickname;

	FIELDS(ReqThirdQueryPlayer, ApiRequest, nickname)
};

struct RespThirdQueryPlayer : RespThirdBase {
	std::string uid;
	int head = 0, section = 0, status = 0, winPre = 0, isFollow = 0, headframe = 0;

	FIELDS(RespThirdQueryPlayer, RespThirdBase, uid, head, section, status, winPre, isFollow, headframe)
};

// "/friendinfo"
struct ReqThirdFriendInfo : ApiRequest {
	std::string uid;

	FIELDS(ReqThirdFriendInfo, ApiRequest, uid)
};

struct RespThirdFriendInfo : RespThirdBase {
	std::string friendInfo;  // JsonFriendInfo

	FIELDS(RespThirdFriendInfo, RespThirdBase, friendInfo)
};

// "/userinfo", "/getinfo"
struct ReqThirdUserInfo : ApiRequest {
	int type = 0;
	std::string uid;

	FIELDS(ReqThirdUserInfo, ApiRequest, type, uid)
};

struct RespThirdUserInfo : RespThirdBase {
	std::string lxzd, wysk;
	std::string rydj;     // JsonUserInfo0
	std::string mfls;     // JsonUserInfo0
	std::string catcher;  // JsonUserInfo0
	std::string lsdw;     // list of JsonUserInfo1
	std::string maxlsdw;  // list of JsonUserInfo1

	FIELDS(RespThirdUserInfo, RespThirdBase, rydj, mfls, catcher, lxzd, wysk, lsdw, maxlsdw)
};

struct RespThirdMatchUserInfo : RespThirdBase {
	std::string data1;  // JsonUserInfo2

	FIELDS(RespThirdMatchUserInfo, RespThirdBase, data1)
};

// "/emails"
struct ReqThirdEmails : ApiRequest {};

struct RespThirdEmails : RespThirdBase {
	std::string emailList;  // list of JsonThirdEmail

	FIELDS(RespThirdEmails, RespThirdBase, emailList)
};

// "/emailreward": answers a RespThirdEmails
struct ReqThirdEmailsReward : ApiRequest {
	int type = 0;
	std::string emailID;

	FIELDS(ReqThirdEmailsReward, ApiRequest, type, emailID)
};

// "/emaildel": answers a RespThirdEmails
struct ReqThirdEmailsDel : ApiRequest {
	int type = 0;
	std::string emailID;

	FIELDS(ReqThirdEmailsDel, ApiRequest, type, emailID)
};

// "/rank"
struct ReqThirdRank : ApiRequest {
	int type = 0;

	FIELDS(ReqThirdRank, ApiRequest, type)
};

struct RespThirdRank : RespThirdBase {
	std::string rankData;  // list of RankData

	FIELDS(RespThirdRank, RespThirdBase, rankData)
};

// "/feedback": only the code of the answer counts
struct ReqThirdFeedBack : ApiRequest {
	std::string content, type;

	FIELDS(ReqThirdFeedBack, ApiRequest, content, type)
};

// "/protect": only the code of the answer counts
struct ReqThirdProtect : ApiRequest {
	int isclose = 0;

	FIELDS(ReqThirdProtect, ApiRequest, isclose)
};

// "/battlefield"
struct ReqThirdBattleField : ApiRequest {
	int type = 0, number = 0;

	FIELDS(ReqThirdBattleField, ApiRequest, type, number)
};

struct RespThirdBattleField : RespThirdBase {};

// An entry of a friend list.
struct JsonFriends {
	std::string uid, nickname;
	int head = 0, headframe = 0, section = 0, level = 0, status = 0, win = 0, lose = 0, winPre = 0, follow = 0;

	FIELDS(JsonFriends, NoBase, uid, head, headframe, nickname, section, level, status, win, lose, winPre, follow)
};

// A recommended player.
struct JsonPlayerList {
	std::string uid, nickname;
	int head = 0, headframe = 0, section = 0;

	FIELDS(JsonPlayerList, NoBase, uid, head, headframe, nickname, section)
};

// Another player's profile.
struct JsonFriendInfo {
	int head = 0, headframe = 0, follow = 0, fans = 0, thumb = 0, section = 0, maxSection = 0, kill3 = 0, kill4 = 0,
	    kill5 = 0, superStar = 0, gender = 0, isfollow = 0, exp = 0;
	std::string nickname, signature;

	FIELDS(JsonFriendInfo, NoBase, head, headframe, nickname, signature, follow, fans, thumb, section, maxSection,
	       kill3, kill4, kill5, superStar, gender, isfollow, exp)
};

// Statistics of one match mode.
struct JsonUserInfo0 {
	int total = 0, kills = 0, keepKills = 0, keepWin = 0, firstTime = 0, score = 0, win = 0;

	FIELDS(JsonUserInfo0, NoBase, total, kills, keepKills, keepWin, firstTime, score, win)
};

// A season's best rank.
struct JsonUserInfo1 {
	int sectionMax = 0;
	std::string createDate;

	FIELDS(JsonUserInfo1, NoBase, sectionMax, createDate)
};

// Statistics of a matched player.
struct JsonUserInfo2 {
	std::string uid;
	int win = 0, lose = 0, kills = 0, keepWin = 0, firstTime = 0;

	FIELDS(JsonUserInfo2, NoBase, uid, win, lose, kills, keepWin, firstTime)
};

// Statistics of the catcher mode.
struct JsonUserInfo3 {
	int total = 0, score = 0, keepTimeMax = 0, keepTimeMin = 0, kill = 0, totalKill = 0, leiJiDeath = 0, dayTimes = 0;

	FIELDS(JsonUserInfo3, NoBase, total, score, keepTimeMax, keepTimeMin, kill, totalKill, leiJiDeath, dayTimes)
};

// A mail.
struct JsonThirdEmail {
	std::string id, rewards, title, content, createDate, loseTime;
	int status = 0;

	FIELDS(JsonThirdEmail, NoBase, id, status, rewards, title, content, createDate, loseTime)
};

// An entry of a ranking.
struct RankData {
	std::string uid, nickname;
	int rank = 0, head = 0, headframe = 0, fans = 0, win = 0, section = 0, score = 0;

	FIELDS(RankData, NoBase, uid, rank, head, headframe, nickname, fans, win, section, score)
};
