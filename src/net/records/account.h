#pragma once

#include "net/records/api_record.h"

// Signing in: is the game open, which version runs, accounts and their transfer to another device.

// "/maintain"
struct ReqThirdMaintain : ApiOpenRequest {};

struct RespThirdMaintain : RespThirdBase {
	std::string content;

	FIELDS(RespThirdMaintain, RespThirdBase, content)
};

// "/checkversion"
struct ReqThirdCheckVersion : ApiOpenRequest {
	int platform = 0;

	FIELDS(ReqThirdCheckVersion, ApiOpenRequest, platform)
};

struct RespThirdCheckVersion {
	int code = 0;
	std::string version, apkUrl, utcMs;

	FIELDS(RespThirdCheckVersion, NoBase, code, version, apkUrl, utcMs)
};

// "/login"
struct ReqThirdLogin : ApiOpenRequest {
	std::string account, thirdId;
	std::string password;  // MD5 of the typed one, in lower-case hex
	int platform = 0;

	FIELDS(ReqThirdLogin, ApiOpenRequest, account, password, thirdId, platform)
};

struct RespThirdLogin : RespThirdBase {
	std::string uid, token, guideStr, thirdId, menuguide;
	std::string Countdown;  // list of CountdownLogin
	int isFirst = 0, guide = 0, isguide = 0, reason = 0;
	float time = 0;

	FIELDS(RespThirdLogin, RespThirdBase, uid, token, isFirst, guide, Countdown, isguide, guideStr, time, reason,
	       thirdId, menuguide)
};

// "/register"
struct ReqThirdRegister : ApiOpenRequest {
	int type = 0;
	std::string account;
	std::string password;  // MD5, as above

	FIELDS(ReqThirdRegister, ApiOpenRequest, type, account, password)
};

struct RespThirdRegister : RespThirdBase {
	std::string account, password;

	FIELDS(RespThirdRegister, RespThirdBase, account, password)
};

// "/createname"
struct ReqThirdCreateName : ApiRequest {
	std::string name;
	int gender = 0;

	FIELDS(ReqThirdCreateName, ApiRequest, name, gender)
};

struct RespThirdCreateName : RespThirdBase {};

// "/transfer"
struct ReqThirdTransfer : ApiRequest {
	int type = 0;
	std::string account, password;
	std::optional<std::string> thirdId;  // the device that takes the account in

	FIELDS(ReqThirdTransfer, ApiRequest, type, account, password, thirdId)
};

struct RespThirdTransfer : RespThirdBase {
	std::string account, password;

	FIELDS(RespThirdTransfer, RespThirdBase, account, password)
};

// The countdown that runs from the login on, in milliseconds.
struct CountdownLogin {
	std::string startTimes;
	int Duration = 0, timeslot = 0;

	FIELDS(CountdownLogin, NoBase, startTimes, Duration, timeslot)
};
