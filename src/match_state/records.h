#pragma once

#include <cstdint>
#include <string>

#include "engine/core/record.h"

// What the server reports during a match, one record an event. The decoder fills them and the fight map takes
// them from the queues of MapDataContent. Places are in map units unless said otherwise, times in server
// milliseconds. What an event doesn't carry stays 0.

struct BaseData {
	int rId = 0;  // who it happened to, or who did it
	FIELDS(BaseData, NoBase, rId)
};

// A hit: rId struck otherId, which is a role, the boss or a box.
struct HurtData : BaseData {
	int otherId = 0;
	float surHold = 0;  // hit points left; 0 killed
	float titleId = 0;  // kill title for the kill feed
	int skillId = 0;
	FIELDS(HurtData, BaseData, otherId, surHold, titleId, skillId)
};

// A skill of rId put a buff on otherId.
struct BufferData : BaseData {
	int magicId = 0, otherId = 0;
	float surHold = 0;  // hit points of the one who has it now
	int buffer = 0;
	int64_t overTime = 0;
	float dx = 0, dy = 0;  // where a push sends its victim
	int bufferLv = 0;
	FIELDS(BufferData, BaseData, magicId, otherId, surHold, buffer, overTime, dx, dy, bufferLv)
};

struct SkillData : BaseData {
	int magicId = 0, otherId = 0;
	float dx = 0, dy = 0;  // aim
	int kN = 0;
	int64_t overTime = 0;
	int magicLv = 0;
	float x = 0, y = 0;  // the boss's target; the magnitudes of the aim for anyone else
	int type = 0;        // 0 a move, 1 an attack, 2 a cast
	FIELDS(SkillData, BaseData, magicId, otherId, dx, dy, kN, overTime, magicLv, x, y, type)
};

// Something a bot that this client drives has to do.
struct MountAi : SkillData {
	float mx = 0, my = 0;  // place; for an action (state 2) its aim
	int fId = 0;           // whom or what it faces
	int state = 0;
	int magicLevel = 0;
	FIELDS(MountAi, SkillData, mx, my, fId, state, magicLevel)
};

// A move, an attack or a cast of a role; also a revival, whose mx and my are hundredths.
struct MoveData : MountAi {
	FIELDS(MoveData, MountAi)
};

// A flash to (dx, dy): type 0 shown with its effects, 2 a plain relocation.
struct AttackData : BaseData {
	float dx = 0, dy = 0;
	int type = 0;
	FIELDS(AttackData, BaseData, dx, dy, type)
};

// 1 visible, 2 half visible, 3 hidden, 4 faint.
struct InvisibleData : BaseData {
	int invisible = 0;
	FIELDS(InvisibleData, BaseData, invisible)
};

// Ends the invincibility of rId.
struct InvincibleData : BaseData {
	int invincible = 0;
	FIELDS(InvincibleData, BaseData, invincible)
};

// A role's numbers; 0 leaves maxHp, spirit, maxSpirit and magicID as they are.
struct SomethingData : BaseData {
	int speed = 0, hp = 0, isDeath = 0, maxHp = 0, spirit = 0, maxSpirit = 0, magicID = 0;
	FIELDS(SomethingData, BaseData, speed, hp, isDeath, maxHp, spirit, maxSpirit, magicID)
};

// Counters of the local player and the task panel: 1 a kill, 2 a death, 3 an assist, 4 task progress,
// 5 a crystal mine at (mx, my), 6 a skill score.
struct NoticeData : BaseData {
	int type = 0, taskLev = 0, taskNum = 0;
	float mx = 0, my = 0;
	int skillScore = 0;
	FIELDS(NoticeData, BaseData, type, taskLev, taskNum, mx, my, skillScore)
};

// x and y are hundredths.
struct BossData : BaseData {
	float x = 0, y = 0;
	int hp = 0;
	FIELDS(BossData, BaseData, x, y, hp)
};

// Three passive skills to choose from, or the one just granted.
struct PassiveSkillID : BaseData {
	int passiveSkill1 = 0, passiveSkill2 = 0, passiveSkill3 = 0, passiveSkillOK = 0;
	FIELDS(PassiveSkillID, BaseData, passiveSkill1, passiveSkill2, passiveSkill3, passiveSkillOK)
};

// A box item: type 1 fell out of box rId, type 2 was taken by role rId.
struct NewBoxPutDown : BaseData {
	int randomLocation = 0;  // seed of the angle it flies off at
	int goodsID = 0, startID = 0, count = 0, type = 0;
	FIELDS(NewBoxPutDown, BaseData, randomLocation, goodsID, startID, count, type)
};

// A box item that already lies on the map when the match starts.
struct BoxReloadGoods : BaseData {
	int itemID = 0, itemNum = 0, itemX = 0, itemY = 0;
	FIELDS(BoxReloadGoods, BaseData, itemID, itemNum, itemX, itemY)
};

// Crystals that fall; the tutorial's boxes queue them. Those of the server travel as JSON text.
struct CrystalData : BaseData {
	int type = 0, surIntegral = 0, maxHold = 0, maxPhy = 0, speed = 0, rSeed = 0, numStart = 0, sNum = 0, putDown = 0;
	FIELDS(CrystalData, BaseData, type, surIntegral, maxHold, maxPhy, speed, rSeed, numStart, sNum, putDown)
};

// A crystal that already lies on the map.
struct Coordinate {
	float x = 0, y = 0;
	int gsid = 0, score = 0;
	FIELDS(Coordinate, NoBase, x, y, gsid, score)
};

struct SyncSkill {
	int skillID = 0, skillLev = 0;
	FIELDS(SyncSkill, NoBase, skillID, skillLev)
};

// A role's status as JSON: a paint mark on the map, or a buff. x and y are hundredths.
struct SyncData {
	std::string uid, aid;
	int maxHp = 0, hp = 0, maxSpirit = 0, spirit = 0, skillID = 0, skillLev = 0, score = 0, v = 0, x = 0, y = 0;
	int group = 0, buffID = 0, buffLev = 0;
	int64_t time = 0;
	int magicBook = 0;
	SyncSkill skillInfo;
	int flag = 0;
	FIELDS(SyncData, NoBase, uid, aid, maxHp, hp, maxSpirit, spirit, skillID, skillLev, score, v, x, y, group, buffID,
	       buffLev, time, magicBook, skillInfo, flag)

	float GetX() const { return float(x) / 100; }
	float GetY() const { return float(y) / 100; }
};

// For the kill feed: who beat whom. The groups decide the colours.
struct KillNotice {
	std::string killer, victim;
	int killerGroup = 0, victimGroup = 0;
	float titleId = 0;
};

// A line of the quick chat, for the bubble over its author.
struct ChatLine {
	std::string uid, nickname, content;
};

// A short hint over the fight; at most one of each kind waits.
enum class TipType { sp_no };
struct TipData {
	TipType type {};
	std::string data;
};
