/*
 * Describes what the shops, the bags and the merchant offer, as plain rows without methods of
 * their own. Each struct builds on BaseVal and names its fields a second time in FIELDS, in the
 * order of declaration, so a new field belongs in both places. Numbers start at 0 and texts empty.
 * Fields that share a name don't always share a type, which matters to code written for several of
 * these rows.
 */
#pragma once

#include "tables/rows/base_val.h"

// Goods of the shop.
struct ValStore : BaseVal {
	int sid = 0;
	std::string name;
	int classify = 0, isRec = 0;
	std::string reward, icon;
	int pay_type = 0;
	// Text here but a number in ValExchange, so the two prices can't be compared or summed without
	// parsing this one.
	std::string price;
	int pur_time = 0, voice = 0;
	std::string special;
	int coding = 0;
	std::string corner;
	int appear_time = 0;
	FIELDS(ValStore, BaseVal, sid, name, classify, isRec, reward, icon, pay_type, price, pur_time, voice, special,
	       coding, corner, appear_time)
};

// Goods of the exchange shop.
struct ValExchange : BaseVal {
	int sid = 0;
	std::string name;
	int classify = 0;
	std::string reward;
	int pay_type = 0, price = 0, pur_time = 0, appear_time = 0;
	std::string corner;
	int voice = 0;
	FIELDS(ValExchange, BaseVal, sid, name, classify, reward, pay_type, price, pur_time, appear_time, corner, voice)
};

// The currencies that a tab of the shop shows.
struct ValStoreCurrency : BaseVal {
	int classify = 0;
	std::string currency;
	FIELDS(ValStoreCurrency, BaseVal, classify, currency)
};

// Goods of the quick-buy panel.
struct ValStoreConvenience : BaseVal {
	// Text, unlike the sid of ValStore and ValExchange: an index on it takes a string as its key,
	// not an int.
	std::string sid;
	int pay_type = 0, price = 0;
	FIELDS(ValStoreConvenience, BaseVal, sid, pay_type, price)
};

// Goods of the travelling merchant.
struct ValProfiteer : BaseVal {
	std::string gsid;
	int type = 0, deb_num = 0;
	std::string price;
	int pay_type = 0, weight = 0;
	std::string goods;
	FIELDS(ValProfiteer, BaseVal, gsid, type, deb_num, price, pay_type, weight, goods)
};

// What the merchant says.
struct ValDialogue : BaseVal {
	std::string text1, text2;
	FIELDS(ValDialogue, BaseVal, text1, text2)
};

struct ValDiscount : BaseVal {
	std::string start, end;
	int count = 0, type = 0, num = 0;
	std::string text;
	FIELDS(ValDiscount, BaseVal, start, end, count, type, num, text)
};

struct valGiftbag : BaseVal {
	std::string name;
	int classify = 0, isRec = 0;
	// `pur_time` is text in this row, while ValStore and ValExchange keep it as a number.
	std::string content, randReward, reward, icon, remark, pur_time, corner, coding;
	int pay_type = 0, price = 0;
	std::string introduce;
	int tryCard = 0, jurisdictionID = 0, star = 0;
	FIELDS(valGiftbag, BaseVal, name, classify, isRec, content, randReward, reward, icon, remark, pur_time, corner,
	       coding, pay_type, price, introduce, tryCard, jurisdictionID, star)
};

// A box earned with the month card's score.
struct valMonthCard : BaseVal {
	int score = 0;
	std::string reward, name, text;
	FIELDS(valMonthCard, BaseVal, score, reward, name, text)
};

struct valLuckyBag : BaseVal {
	int day = 0;
	std::string condition, reward, bg;
	int timeLimit = 0, price = 0, coding = 0;
	std::string name;
	FIELDS(valLuckyBag, BaseVal, day, condition, reward, bg, timeLimit, price, coding, name)
};
