#pragma once

#include "net/records/api_record.h"

// Heroes, their growth, the collection and boxes.

// "/mage"
struct ReqThirdMage : ApiRequest {};

struct RespThirdMage : RespThirdBase {
	std::string debris;   // list of Debris
	std::string redHero;  // list of int

	FIELDS(RespThirdMage, RespThirdBase, debris, redHero)
};

// "/equipment"
struct ReqThirdEquipment : ApiRequest {
	int gsid = 0, type = 0, ishero = 0;

	FIELDS(ReqThirdEquipment, ApiRequest, gsid, type, ishero)
};

struct RespThirdEquipment : RespThirdBase {};

// "/synthetize"
struct ReqThirdSynthetize : ApiRequest {
	int gsid = 0, ishero = 0;

	FIELDS(ReqThirdSynthetize, ApiRequest, gsid, ishero)
};

struct RespThirdSynthetize : RespThirdBase {
	int achieve = 0, exp = 0, sid = 0;
	int gold = -1, grail = -1, stone = -1;

	FIELDS(RespThirdSynthetize, RespThirdBase, achieve, exp, gold, grail, stone, sid)
};

// "/awaken"
struct ReqThirdAwakenHome : ApiRequest {};

struct RespThirdAwakenHome : RespThirdBase {
	std::string hero;  // list of hero

	FIELDS(RespThirdAwakenHome, RespThirdBase, hero)
};

// "/changecast"
struct ReqThirdChangecast : ApiRequest {
	int type = 0;

	FIELDS(ReqThirdChangecast, ApiRequest, type)
};

struct RespThirdChangecast : RespThirdBase {};

// "/collect"
struct ReqThirdCollect {
	int isRetry = 0, type = 0;
	std::string token;
	std::string check;  // the check id

	FIELDS(ReqThirdCollect, NoBase, isRetry, check, token, type)
};

struct RespThirdCollect : RespThirdBase {
	std::string data;  // list of Data
	int gold = -1, grail = -1, stone = -1;

	FIELDS(RespThirdCollect, RespThirdBase, data, gold, grail, stone)
};

// "/hero"
struct ReqThirdHero : ApiRequest {
	int sid = 0;

	FIELDS(ReqThirdHero, ApiRequest, sid)
};

struct RespThirdHero : RespThirdBase {
	int lev = 0, mSkills = 0;
	std::string skills, awakenTime, attr, talent;
	std::string items;  // list of Items

	FIELDS(RespThirdHero, RespThirdBase, lev, items, skills, awakenTime, attr, talent, mSkills)
};

// "/upgrade": answers a RespThirdHero
struct ReqThirdUpgrade : ApiRequest {
	int sid = 0, index = 0;

	FIELDS(ReqThirdUpgrade, ApiRequest, sid, index)
};

// "/fate"
struct ReqThirdFate : ApiRequest {
	int sid = 0, index = 0, lev = 0;

	FIELDS(ReqThirdFate, ApiRequest, sid, index, lev)
};

struct RespThirdFate : RespThirdBase {};

// "/meditation": answers a RespThirdHero
struct ReqThirdMeditation : ApiRequest {
	int sid = 0, index = 0;

	FIELDS(ReqThirdMeditation, ApiRequest, sid, index)
};

// "/choiceskills"
struct ReqThirdSelectSkill : ApiRequest {
	int sid = 0, type = 0;

	FIELDS(ReqThirdSelectSkill, ApiRequest, sid, type)
};

struct RespThirdSelectSkill : RespThirdBase {
	std::string choiceSkills;

	FIELDS(RespThirdSelectSkill, RespThirdBase, choiceSkills)
};

// "/genius"
struct ReqThirdGenius : ApiRequest {
	int gsid = 0, type = 0;

	FIELDS(ReqThirdGenius, ApiRequest, gsid, type)
};

struct RespThirdGenius : RespThirdBase {
	int grade = 0;
	int gold = -1, grail = -1, stone = -1, talent = -1;

	FIELDS(RespThirdGenius, RespThirdBase, gold, grail, stone, grade, talent)
};

// "/wash"
struct ReqThirdWash : ApiRequest {};

struct RespThirdWash : RespThirdBase {
	int talent = -1;

	FIELDS(RespThirdWash, RespThirdBase, talent)
};

// "/memoir"
struct ReqThirdMemoir {
	int isRetry = 0, gsid = 0, type = 0;
	std::string token;
	std::string check;  // the check id

	FIELDS(ReqThirdMemoir, NoBase, isRetry, check, token, gsid, type)
};

struct RespThirdMemoir : RespThirdBase {
	std::string data;   // list of DataMember
	std::string diary;  // Diary

	FIELDS(RespThirdMemoir, RespThirdBase, data, diary)
};

// "/receive"
struct ReqThreidRecei : ApiRequest {
	int gsid = 0, sid = 0;

	FIELDS(ReqThreidRecei, ApiRequest, gsid, sid)
};

struct ReceThreidRecei : RespThirdBase {
	std::string receiveReward;
	std::string redHero;  // list of int

	FIELDS(ReceThreidRecei, RespThirdBase, receiveReward, redHero)
};

// "/astrology"
struct ReqThirdAstrology : ApiRequest {};

struct RespThirdAstrology : RespThirdBase {
	std::string Receive;
	std::string box;      // list of JsonBOX
	std::string openbox;  // list of JsonOpenBOX
	int integral = 0;

	FIELDS(RespThirdAstrology, RespThirdBase, box, openbox, integral, Receive)
};

// "/unbox"
struct ReqThirdBoxReward : ApiRequest {
	int sid = 0, start = 0, position = 0, stage = 0, fraction = 0, box_num = 0;

	FIELDS(ReqThirdBoxReward, ApiRequest, sid, start, position, stage, fraction, box_num)
};

struct RespThirdBoxReward : RespThirdBase {
	std::string fragment1, fragment2;
	std::string fragment;  // a reward string

	FIELDS(RespThirdBoxReward, RespThirdBase, fragment, fragment1, fragment2)
};

// "/boxaward"
struct ReqThirdBoxaward : ApiRequest {
	int type = 0;

	FIELDS(ReqThirdBoxaward, ApiRequest, type)
};

struct RespThirdBoxaward : RespThirdBase {
	std::string reward;

	FIELDS(RespThirdBoxaward, RespThirdBase, reward)
};

// An item of the collection.
struct Data {
	int gsid = 0, num = 0, surface = 0;

	FIELDS(Data, NoBase, gsid, num, surface)
};

// A memoir entry.
struct DataMember {
	std::string nickname, total, mfls, rydj, yscc, ddgpd, lxzd, wysc, killData;

	FIELDS(DataMember, NoBase, nickname, total, mfls, rydj, yscc, ddgpd, lxzd, wysc, killData)
};

// A star box.
struct JsonBOX {
	int surface = 0, sid = 0, num = 0, mode = 0;
	std::string openTime;

	FIELDS(JsonBOX, NoBase, surface, sid, num, openTime, mode)
};

// A star box in one of the two crystal balls of the older page, which is its type.
struct JsonOpenBOX {
	int type = 0, sid = 0;
	std::string openTime;

	FIELDS(JsonOpenBOX, NoBase, type, sid, openTime)
};

// An item that a hero's growth needs, and how many the player has.
struct Items {
	int gsid = 0, num = 0;

	FIELDS(Items, NoBase, gsid, num)
};

// Pieces of a hero still locked.
struct Debris {
	int gsid = 0, num = 0;

	FIELDS(Debris, NoBase, gsid, num)
};

// An awakened hero in the garden.
struct hero {
	int surface = 0, sid = 0;

	FIELDS(hero, NoBase, surface, sid)
};

// How far a hero's diary is.
struct Diary {
	int hold = 0;
	std::string finish;

	FIELDS(Diary, NoBase, hold, finish)
};
