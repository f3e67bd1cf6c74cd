#pragma once

#include "tables/rows/base_val.h"

// What all items have in common: every one of the eight item tables is read into it. An item is named by its
// category (1 to 8, the table) and its id.
struct DateVal : BaseVal {
	std::string name;
	int type = 0, sid = 0, sum = 0;
	std::string alias, text;
	int gold = 0, exp = 0;
	std::string portrayal, information, bg, perfabs;
	int paint = 0, star = 0, rel = 0;
	std::string icon, introduce, effect;
	FIELDS(DateVal, BaseVal, name, type, sid, sum, alias, text, gold, exp, portrayal, information, bg, perfabs, paint,
	       star, rel, icon, introduce, effect)
};

// A reward on its way to the player. Pages build these; no table holds them.
struct ValReward : BaseVal {
	int m_surface = 0, m_star = 0, m_count = 0, m_type = 0;
	FIELDS(ValReward, BaseVal, m_surface, m_star, m_count, m_type)
};

// Parts of random names. Shorter columns end with an empty text.
struct ValName {
	std::string boy, girl, familyName;
	FIELDS(ValName, NoBase, boy, girl, familyName)
};

struct ValLanguage : BaseVal {
	std::string key, language;
	FIELDS(ValLanguage, BaseVal, key, language)
};

// What the player is told when a server answers with the code `id`.
struct ValCode : BaseVal {
	std::string text;
	FIELDS(ValCode, BaseVal, text)
};

// A number of the game's balance.
struct ValNum : BaseVal {
	std::string key;
	int num = 0;
	std::string text;
	FIELDS(ValNum, BaseVal, key, num, text)
};

struct ValStr : BaseVal {
	std::string key, num, text;
	FIELDS(ValStr, BaseVal, key, num, text)
};

// A web address that a page opens.
struct ValLink : BaseVal {
	std::string key, link;
	FIELDS(ValLink, BaseVal, key, link)
};

// A tip of the loading page.
struct ValLoading : BaseVal {
	std::string text;
	FIELDS(ValLoading, BaseVal, text)
};

// A picture of the loading page.
struct ValBackground : BaseVal {
	std::string image;
	int type = 0;
	FIELDS(ValBackground, BaseVal, image, type)
};

// A notice of the login page's board.
struct ValAds : BaseVal {
	std::string startTime, endTime, text, name, icon, cornerIcon, date;
	FIELDS(ValAds, BaseVal, startTime, endTime, text, name, icon, cornerIcon, date)
};
