#pragma once

#include "tables/rows/base_val.h"

// A general item, as the shops and boxes see it.
struct ValGlobal : BaseVal {
	std::string icon, name;
	int type = 0, star = 0, sid = 0;
	std::string rel;
	FIELDS(ValGlobal, BaseVal, icon, name, type, star, sid, rel)
};

// A hero.
struct ValEnchanter : BaseVal {
	std::string name;
	int type = 0, sid = 0, sum = 0;
	std::string alias, text;
	int gold = 0, exp = 0, deb = 0;
	std::string portrayal, information, bg, perfabs, icon;
	int star = 0;
	FIELDS(ValEnchanter, BaseVal, name, type, sid, sum, alias, text, gold, exp, deb, portrayal, information, bg,
	       perfabs, icon, star)
};

// A collectable: pet, orb, book, spray or skin.
struct ValCollect : BaseVal {
	std::string name;
	int type = 0, sid = 0, sum = 0, exp = 0, deb = 0;
	std::string text;
	int gold = 0, paint = 0;
	std::string perfabs, icon;
	int rel = 0, isOrigSkin = 0, star = 0;
	FIELDS(ValCollect, BaseVal, name, type, sid, sum, exp, deb, text, gold, paint, perfabs, icon, rel, isOrigSkin, star)
};

// The hero anyone may try on a weekday.
struct ValTrail : BaseVal {
	int hero = 0;
	FIELDS(ValTrail, BaseVal, hero)
};

struct ValArraryOriginal : BaseVal {
	int sid = 0;
	FIELDS(ValArraryOriginal, BaseVal, sid)
};

// A hero's catchphrase.
struct ValTag : BaseVal {
	std::string sid;
	int role = 0;
	std::string text;
	FIELDS(ValTag, BaseVal, sid, role, text)
};

// A hero's diary in the memoir: six tasks that open six pages.
struct ValDiary : BaseVal {
	int hero = 0;
	std::string task1, task2, task3, task4, task5, task6, award, reward, perfabs;
	FIELDS(ValDiary, BaseVal, hero, task1, task2, task3, task4, task5, task6, award, reward, perfabs)
};

struct ValDiarytasktype : BaseVal {
	std::string text;
	FIELDS(ValDiarytasktype, BaseVal, text)
};

// What the six pages of a diary say.
struct ValDiarytext : BaseVal {
	int hero = 0;
	std::string title1, title2, title3, title4, title5, title6, content1, content2, content3, content4, content5,
	    content6;
	FIELDS(ValDiarytext, BaseVal, hero, title1, title2, title3, title4, title5, title6, content1, content2, content3,
	       content4, content5, content6)
};

// A node of the talent tree.
struct ValTalent : BaseVal {
	std::string name, sid;
	int type = 0, belong = 0;
	std::string point, inc, inc_gold;
	int magic_id = 0;
	std::string text, text_num, unit;
	int deblocking = 0;
	std::string path;
	FIELDS(ValTalent, BaseVal, name, sid, type, belong, point, inc, inc_gold, magic_id, text, text_num, unit,
	       deblocking, path)
};

// The materials of an awakening.
struct ValAwaken : BaseVal {
	std::string items;
	FIELDS(ValAwaken, BaseVal, items)
};

// A skill learnt by meditation.
struct ValMeditation : BaseVal {
	std::string icon, name;
	int aim = 0, radius = 0, dist = 0, type = 0, hurt = 0, hutr_type = 0, duration = 0, cd = 0;
	std::string text1, text2;
	FIELDS(ValMeditation, BaseVal, icon, name, aim, radius, dist, type, hurt, hutr_type, duration, cd, text1, text2)
};

// A star box.
struct ValAstrology : BaseVal {
	std::string name;
	int surface = 0, sid = 0, type = 0, num = 0, value_time = 0;
	std::string expedite;
	int lack_type = 0, score = 0, debris_num = 0;
	std::string deb, gold, ratio, exclude, text, section_rewards;
	FIELDS(ValAstrology, BaseVal, name, surface, sid, type, num, value_time, expedite, lack_type, score, debris_num,
	       deb, gold, ratio, exclude, text, section_rewards)
};

// A chest earned by opening star boxes.
struct ValAstrologyBox : BaseVal {
	std::string icon;
	int score = 0;
	std::string reward;
	FIELDS(ValAstrologyBox, BaseVal, icon, score, reward)
};

struct ValNumAstrology : BaseVal {
	std::string key, num;
	FIELDS(ValNumAstrology, BaseVal, key, num)
};
