#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/graphic.h"
#include "tables/rows/common_rows.h"

// How all counters of the shop show what they sell.

// The name in the colour of its stars.
std::string colouredName(const std::string& name, int stars);
// What a row's pay_type is paid with: a currency, or money.
SpritePtr payIcon(int payType);
// Four signs side by side, of which one is shown: money, magic stones, coins, grails. -1 hides them all.
void showPaySign(const Object& signs, int payType);
// Goods that the player has and can't use twice: they are shown without a price.
bool isOwned(std::string_view reward);
// Greys an object with everything on it, or gives it its colours back.
void setAllGrey(Object& object, bool on);
bool isGrey(const Object& object);
