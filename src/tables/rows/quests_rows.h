#pragma once

#include "tables/rows/base_val.h"

struct ValAchieve : BaseVal {
	std::string name, icon;
	int type = 0;
	std::string condition;
	int count = 0;
	std::string text, reward;
	int dif = 0;
	FIELDS(ValAchieve, BaseVal, name, icon, type, condition, count, text, reward, dif)
};

// A task that makes the player's day count.
struct ValLiveness : BaseVal {
	std::string rewards, text;
	int task = 0, num = 0, times = 0, limitLev = 0;
	FIELDS(ValLiveness, BaseVal, rewards, text, task, num, times, limitLev)
};

// A chest earned with the day's tasks.
struct ValLivenessDay : BaseVal {
	std::string reward;
	int score = 0;
	std::string startLifetime, startSize;
	FIELDS(ValLivenessDay, BaseVal, reward, score, startLifetime, startSize)
};

// A daily quest card.
struct ValTaskDaily : BaseVal {
	std::string text;
	int type = 0, task = 0, num = 0, times = 0, difficulty = 0;
	std::string reward, signName;
	FIELDS(ValTaskDaily, BaseVal, text, type, task, num, times, difficulty, reward, signName)
};

// A task of the level track.
struct ValTaskLev : BaseVal {
	std::string reward;
	int type = 0, degree = 0;
	FIELDS(ValTaskLev, BaseVal, reward, type, degree)
};

// A player's level.
struct ValLev : BaseVal {
	int exp = 0, box = 0;
	std::string reward, hint;
	FIELDS(ValLev, BaseVal, exp, box, reward, hint)
};

// When a mode or a button becomes available.
struct ValOpen : BaseVal {
	int gametypeId = 0, type = 0, num = 0, buttonId = 0;
	FIELDS(ValOpen, BaseVal, gametypeId, type, num, buttonId)
};

// What a place in a mode earns.
struct ValRewardInfo : BaseVal {
	int model = 0, type = 0, rank = 0, gold = 0;
	std::string reward;
	FIELDS(ValRewardInfo, BaseVal, model, type, rank, gold, reward)
};

// A league tier.
struct ValRanking : BaseVal {
	std::string title, e_title, r_title;
	int section = 0, score = 0, K = 0;
	std::string reward1, reward2, reward3;
	int drop = 0, revise = 0, sid = 0;
	std::string icon;
	FIELDS(ValRanking, BaseVal, title, e_title, r_title, section, score, K, reward1, reward2, reward3, drop, revise,
	       sid, icon)
};

struct ValEveryDayReward : BaseVal {
	int rank = 0;
	std::string reward;
	FIELDS(ValEveryDayReward, BaseVal, rank, reward)
};

// An entry of the become-stronger page.
struct ValStrongerUp : BaseVal {
	int type = 0, num = 0, step = 0;
	std::string reward, text;
	FIELDS(ValStrongerUp, BaseVal, type, num, step, reward, text)
};

// An entry of the help page.
struct ValFaq : BaseVal {
	std::string fType, subclass, text;
	FIELDS(ValFaq, BaseVal, fType, subclass, text)
};

struct ValPattern : BaseVal {
	std::string name;
	int type = 0;
	FIELDS(ValPattern, BaseVal, name, type)
};

// What a mode is about.
struct ValIntroduse : BaseVal {
	std::string text;
	FIELDS(ValIntroduse, BaseVal, text)
};
