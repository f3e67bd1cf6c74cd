#pragma once

#include "net/records/api_record.h"

// The player's own state: what the lobby is drawn from, profile changes, tutorial progress.

// "/getdata"
struct ReqThirdGetData : ApiRequest {
	int user = 0, signIn = 0, email = 0, hero = 0;
	double Lng = 0, Lat = 0;

	FIELDS(ReqThirdGetData, ApiRequest, user, signIn, email, Lng, Lat, hero)
};

struct RespThirdGetData : RespThirdBase {
	std::string countmflswin;
	std::string userData;    // JsonThirdUserData
	std::string signInData;  // JsonThirdSignInData
	std::string heroData;    // list of HeroData
	std::string lineupData;  // list of LineupData
	std::string boxData;     // holds "1" and "2" for the boxes that are ready
	std::string Countdown;   // list of Countdown
	std::string luckybag;    // list of LuckyBags
	std::string redlabel;    // JsonThirdRedLabel
	std::string fragment;    // list of Fragment
	std::string giftCard;    // list of GiftCard
	std::string mflsbox;     // list of MflsBox
	int emailData = 0, isclose = 0, maxSection = 0, day = 0;

	FIELDS(RespThirdGetData, RespThirdBase, userData, signInData, emailData, heroData, lineupData, boxData, Countdown,
	       countmflswin, luckybag, isclose, redlabel, fragment, maxSection, day, giftCard, mflsbox)
};

// "/newuser"
struct ReqThirdNewUser : ApiRequest {
	int type = 0, head = 0, headframe = 0;
	std::string name, signature;

	FIELDS(ReqThirdNewUser, ApiRequest, type, name, signature, head, headframe)
};

struct RespThirdNewUser : RespThirdBase {};

// "/head"
struct ReqThirdHead : ApiRequest {};

struct RespThirdHead : RespThirdBase {
	std::string data, headframe;

	FIELDS(RespThirdHead, RespThirdBase, data, headframe)
};

// "/guide"
struct ReqThirdGuide : ApiRequest {
	int type = 0, guide = 0, openguide = 0;

	FIELDS(ReqThirdGuide, ApiRequest, type, guide, openguide)
};

struct RespThirdGuide : RespThirdBase {
	std::string guide;

	FIELDS(RespThirdGuide, RespThirdBase, guide)
};

// "/publictip"
struct ReqThirdNumHave : ApiRequest {
	std::string formtype;

	FIELDS(ReqThirdNumHave, ApiRequest, formtype)
};

struct RespThirdNumHave : RespThirdBase {
	int num = 0;

	FIELDS(RespThirdNumHave, RespThirdBase, num)
};

// What the server knows of the player.
struct JsonThirdUserData {
	int head = 0, level = 0, section = 0, diamond = 0, prestige = 0, fans = 0, follow = 0, like = 0, gender = 0,
	    exp = 0, isRecharge = 0, protect = 0, isprotect = 0, headframe = 0, iswinFst = 0, test = 0, isStrong = 0,
	    integral = 0, guideAwaken = 0;
	int talent = -1, gold = -1, grail = -1, stone = -1, skinTicket = -1, candy = -1, crystal = -1, TarotCard = -1,
	    squama = -1, cat = -1;  // balances
	std::string nickname, mac, signature, createDate, relname;

	FIELDS(JsonThirdUserData, NoBase, head, nickname, level, section, mac, diamond, prestige, fans, follow, like,
	       signature, talent, gold, grail, stone, createDate, gender, exp, relname, skinTicket, isRecharge, candy,
	       crystal, cat, protect, isprotect, headframe, iswinFst, test, isStrong, TarotCard, squama, integral,
	       guideAwaken)
};

struct JsonThirdSignInData {
	std::string signIn7, signInAddIndex;
	int signInAdd = 0, reward = 0, isSignIn = 0;

	FIELDS(JsonThirdSignInData, NoBase, signIn7, signInAdd, signInAddIndex, reward, isSignIn)
};

// Red dots: how much is waiting behind each feature.
struct JsonThirdRedLabel {
	int awakennum = 0, astrology = 0, mail = 0, active = 0, fans = 0, lucky = 0, privilege = 0, isSignIn = 0,
	    achieve = 0, magic = 0, tasknum = 0, stronger = 0, liveness = 0;

	FIELDS(JsonThirdRedLabel, NoBase, awakennum, astrology, mail, active, fans, lucky, privilege, isSignIn, achieve,
	       magic, tasknum, stronger, liveness)
};

struct MflsBox {
	int Surplus = 0, boxnum = 0;

	FIELDS(MflsBox, NoBase, Surplus, boxnum)
};

// A reward for time spent online: how long it takes, and how many were taken.
struct Countdown {
	int CountdownTimes = 0, ReceiveTimes = 0;

	FIELDS(Countdown, NoBase, CountdownTimes, ReceiveTimes)
};
