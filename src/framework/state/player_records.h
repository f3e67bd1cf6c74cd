#pragma once

#include <string>

#include "engine/core/clock.h"
#include "engine/core/record.h"

// What the client remembers of the signed-in player. The records are filled from server answers, so most field
// names are the servers' own.

struct BaseUser {
	std::string m_uid;
	int m_head = 0, m_headframe = 0;  // item ids of avatar and frame
	std::string m_nickname;
	int m_level = 0;

	FIELDS(BaseUser, NoBase, m_uid, m_head, m_headframe, m_nickname, m_level)
};

struct User : BaseUser {
	std::string m_token;  // every request carries it; never log it
	std::string m_thirdId;
	int section = 0, maxSection = 0;  // league points
	std::string mac;
	int m_fans = 0, m_follow = 0, m_like = 0;
	std::string m_signature;
	int m_talent = 0, m_stone = 0, m_gold = 0, m_grail = 0;
	std::string m_createDate;
	int m_gender = 0, m_exp = 0;
	std::string m_relname;
	int m_skinTicket = 0, m_isRecharge = 0, m_box1 = 0, m_box2 = 0, m_mflsbox = 0;
	int fortuneCat = 0, crystal = 0, candy = 0, ProtectionCard = 0, TarotCard = 0, cnob = 0;
	int isProtection = 0;  // 1 off, 2 on
	bool isFirstPay = false, isTalent = false, isStore = false, isBigPack = false, isStartGame = false,
	     isCollect = false, isStronger = false;
	int Stronger = 0, test = 0;

	FIELDS(User, BaseUser, m_token, m_thirdId, section, maxSection, mac, m_fans, m_follow, m_like, m_signature,
	       m_talent, m_stone, m_gold, m_grail, m_createDate, m_gender, m_exp, m_relname, m_skinTicket, m_isRecharge,
	       m_box1, m_box2, m_mflsbox, fortuneCat, crystal, candy, ProtectionCard, TarotCard, cnob, isProtection,
	       isFirstPay, isTalent, isStore, isBigPack, isStartGame, isCollect, isStronger, Stronger, test)
};

// A hero the player owns.
struct HeroData {
	int gsid = 0, level = 0;
	int skin = 0;  // 0 for none

	FIELDS(HeroData, NoBase, gsid, level, skin)
};

// An owned item and how many there are.
struct Fragment {
	int surface = 0;  // the item's category, 1 to 8
	int gsid = 0, num = 0;

	FIELDS(Fragment, NoBase, surface, gsid, num)
};

// A hero with everything that goes into a match with it. The one with flag 1 is in use.
struct LineupData {
	int id = 0, sid = 0, magicBook = 0, attackSkin = 0, pet = 0, footprint = 0, flag = 0;
	std::string genius;

	FIELDS(LineupData, NoBase, id, sid, magicBook, attackSkin, pet, footprint, flag, genius)
};

struct GiftCard {
	int type = 0, num = 0;

	FIELDS(GiftCard, NoBase, type, num)
};

struct LuckyBags {
	int commodityID = 0;
	std::string Remainingtime;
	int show = 0;

	FIELDS(LuckyBags, NoBase, commodityID, Remainingtime, show)
};

// Whether a feature has news, and whether it's time to ask the server again.
struct NewMessageFlag {
	Milliseconds m_lastMsgCheckUtcMs = 0;
	bool m_hasNewMsg = false, m_needReload = false;

	bool checkNeedReload();  // three minutes after the last reload
	void reloadOk();

	FIELDS(NewMessageFlag, NoBase, m_lastMsgCheckUtcMs, m_hasNewMsg, m_needReload)
};
struct Msg_Box : NewMessageFlag {};
struct Msg_SignIn : NewMessageFlag {};
struct Msg_Email : NewMessageFlag {};
struct Msg_Astrology : NewMessageFlag {};

// The room the player sits or fights in; empty outside of one.
struct Room {
	std::string roomNum;  // as the server gave it; empty until a room is entered
	std::string homeUid;  // of the host
	int isReady = 0;
	int group = 0;             // the player's team
	int type = 0;              // id of a game type row
	Milliseconds endTime = 0;  // of the match, since 1970 UTC

	FIELDS(Room, NoBase, roomNum, homeUid, isReady, group, type, endTime)
};

// One member of a room, as a seat shows it and as the server sends it.
struct TeamUser {
	std::string uid, nickname;
	int head = 0, headframe = 0, mmr = 0, skin = 0, pet = 0, magicBook = 0, attackSkin = 0, awakeSkills = 0, level = 0,
	    isMaster = 0, isReady = 0, group = 0;
	std::string order;  // seat label where two teams face each other: "0" to "9"

	FIELDS(TeamUser, NoBase, uid, nickname, head, headframe, mmr, skin, pet, magicBook, attackSkin, awakeSkills, level,
	       isMaster, isReady, group, order)
};

// Where the device is, when the player allows it.
struct GPSVal {
	bool isCould = false;
	float altitude = 0, horizontalAccuracy = 0, verticalAccuracy = 0, latitude = 0, longitude = 0;
	double timestamp = 0;

	FIELDS(GPSVal, NoBase, isCould, altitude, horizontalAccuracy, verticalAccuracy, latitude, longitude, timestamp)
};
