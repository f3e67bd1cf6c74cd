#pragma once

#include "tables/rows/base_val.h"

struct ValGameType : BaseVal {
	std::string name;
	int gameT = 0, altarT = 0, first = 0;
	FIELDS(ValGameType, BaseVal, name, gameT, altarT, first)
};

// What a mage has at each level of a fight; `res` is the score it takes, ascending.
struct ValRoleBattle : BaseVal {
	int level = 0, res = 0, atk = 0, hp = 0, speed = 0, spirit = 0;
	FIELDS(ValRoleBattle, BaseVal, level, res, atk, hp, speed, spirit)
};

// A skill; the first one is the normal attack, which hurts as ValRoleBattle tells. Lengths are map units, times ms.
// How much the others hurt or heal, their size and their buff are in ValMagicUp. Nothing reads `buffid`, `radius`,
// `hurt_type`, `up_num`, `coordinate` and `formula`.
struct ValMagic : BaseVal {
	std::string buffid, name;
	int radius = 0, speed = 0, dist = 0;  // of what flies; `dist` also tells how far off a comet falls
	int hurt_type = 0, hurt = 0;          // of `hurt` only whether it is more than 0
	int count = 0;                        // uses when it is picked up
	int up_type = 0;                      // 2: it stays for a while, which its level row tells
	std::string up_num;
	int coordinate = 0, warning_time = 0;
	int buff_target = 0;  // touches only give the buff: 2 to friends, 3 to enemies
	int formula = 0;
	int type = 0;         // 3 flies, 1 and 2 stand on the map or follow somebody, 0 is made elsewhere
	int hurt_target = 0;  // 1: bound to the caster, else to the target
	int hurt_type2 = 0;   // what its circle does: 1 a thorn, 2 hurts, 3 gives the buff
	FIELDS(ValMagic, BaseVal, buffid, name, radius, speed, dist, hurt_type, hurt, count, up_type, up_num, coordinate,
	       warning_time, buff_target, formula, type, hurt_target, hurt_type2)
};

// What a magic stage of the arena grants.
struct ValMagicCaltar : BaseVal {
	std::string name, effect, icon, button, probability;
	FIELDS(ValMagicCaltar, BaseVal, name, effect, icon, button, probability)
};

// What a skill looks like at one of its levels: itself (`injurer`), and on those it touches (`victim`, "1" nothing).
struct ValMagicEffect : BaseVal {
	int magicid = 0, level = 0;
	std::string injurer, victim;
	int end = 0;
	int tier = 0;  // 0 stays where it was cast, 1 follows above everybody, 2 follows among the skills
	FIELDS(ValMagicEffect, BaseVal, magicid, level, injurer, victim, end, tier)
};

// A skill at one of its levels.
struct ValMagicUp : BaseVal {
	int magicid = 0, magiclevel = 0;
	int num = 0;           // ms that it stays
	std::string buffupid;  // its buff at that level
	int remarkNum = 0;     // damage, healing or whatever else its remark speaks of
	int radius = 0;
	FIELDS(ValMagicUp, BaseVal, magicid, magiclevel, num, buffupid, remarkNum, radius)
};

struct ValMagicRemark : BaseVal {
	int magicid = 0;
	std::string remark, effect;
	FIELDS(ValMagicRemark, BaseVal, magicid, remark, effect)
};

// A spellbook.
struct ValMagicBook : BaseVal {
	int sid = 0, type = 0;
	std::string name, text, effect;
	int buffId = 0, buff_target = 0, magicId = 0;
	FIELDS(ValMagicBook, BaseVal, sid, type, name, text, effect, buffId, buff_target, magicId)
};

// A passive skill to choose during a fight.
struct ValPassive : BaseVal {
	int type = 0;
	std::string icon, name, num;
	int magicId = 0;
	std::string text;
	FIELDS(ValPassive, BaseVal, type, icon, name, num, magicId, text)
};

struct ValBuff : BaseVal {
	int type = 0;  // its kind: BuffType has those that hold somebody back
	int ctrl = 0;
	std::string num, buff_icon;
	FIELDS(ValBuff, BaseVal, type, ctrl, num, buff_icon)
};

// A buff at one of its levels.
struct ValBuffUp : BaseVal {
	int buffid = 0;
	int buffType = 0;  // the buff's, whatever the asset says
	int level = 0;
	int ctrl = 0;     // ms that it lasts
	std::string num;  // how strong: percent, health a second, or for a push its speed in thousands a second
	std::string buff_effect, buff_enemy;  // "1" shows nothing
	int end = 0;                          // 1: the effect goes with an animation of its own
	FIELDS(ValBuffUp, BaseVal, buffid, buffType, level, ctrl, num, buff_effect, buff_enemy, end)
};

// What a pet does in a duel: `num` of what `type` says. `sid` is two numbers joined by ":", the second the pet's item
// id, `petEffect` the template of its trick. Nothing reads `heroEffect` and `condition`: its words are in val_collect.
struct ValPet : BaseVal {
	int type = 0;
	std::string sid, petEffect, heroEffect, condition, num;
	FIELDS(ValPet, BaseVal, type, sid, petEffect, heroEffect, condition, num)
};

// `sid` is two numbers joined by ":", the second the id of the weapon skin that sounds so.
struct ValAttackSound : BaseVal {
	int type = 0;
	std::string sid;
	FIELDS(ValAttackSound, BaseVal, type, sid)
};

// A setting of the watch mode.
struct ValOverLook : BaseVal {
	std::string key, num;
	FIELDS(ValOverLook, BaseVal, key, num)
};

// A setting of the ghost cabin mode.
struct ValGhostCabin : BaseVal {
	std::string key, num;
	FIELDS(ValGhostCabin, BaseVal, key, num)
};

// Three phrases of the quick chat.
struct ValShortCut : BaseVal {
	std::string text1, text2, text3;
	FIELDS(ValShortCut, BaseVal, text1, text2, text3)
};

struct ValSkinWeapon : BaseVal {
	std::string name, icon;
	int rel = 0;
	FIELDS(ValSkinWeapon, BaseVal, name, icon, rel)
};

// A task given during a fight.
struct valTaskBattlefield : BaseVal {
	int type = 0;
	std::string num, text, lev;
	int rewardType = 0, countType = 0;
	FIELDS(valTaskBattlefield, BaseVal, type, num, text, lev, rewardType, countType)
};

struct ValRewardTask : BaseVal {
	int type = 0;
	std::string reward;
	FIELDS(ValRewardTask, BaseVal, type, reward)
};
