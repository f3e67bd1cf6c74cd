#pragma once

#include "tables/rows/base_val.h"

// A day of the seven-day quests.
struct Val7Days : BaseVal {
	std::string reward, type, text1, text2;
	int coding = 0;
	FIELDS(Val7Days, BaseVal, reward, type, text1, text2, coding)
};

// An event.
struct ValActivity : BaseVal {
	int model = 0, type = 0;
	std::string icon;
	int rank = 0;
	std::string cornerIcon, startTime, endTime, reward, background, text, value1, task, value2, value3;
	int rule = 0, payType = 0;
	std::string price;
	FIELDS(ValActivity, BaseVal, model, type, icon, rank, cornerIcon, startTime, endTime, reward, background, text,
	       value1, task, value2, value3, rule, payType, price)
};

// An entry of the board that opens after the login.
struct ValActivityAds : BaseVal {
	int activityId = 0;
	std::string icon;
	int rank = 0;
	std::string cornerIcon, startTime, endTime, bg;
	FIELDS(ValActivityAds, BaseVal, activityId, icon, rank, cornerIcon, startTime, endTime, bg)
};

struct ValActivityTask : BaseVal {
	int type = 0, globalID = 0, gameTypeID = 0, condition = 0;
	FIELDS(ValActivityTask, BaseVal, type, globalID, gameTypeID, condition)
};

// A week of daily sign-in rewards.
struct ValSignIn7 : BaseVal {
	std::string day1, day2, day3, day4, day5, day6, day7;
	FIELDS(ValSignIn7, BaseVal, day1, day2, day3, day4, day5, day6, day7)
};

// A reward for having signed in on so many days.
struct ValSignInAdd : BaseVal {
	int day = 0;
	std::string reward, icon;
	FIELDS(ValSignInAdd, BaseVal, day, reward, icon)
};
