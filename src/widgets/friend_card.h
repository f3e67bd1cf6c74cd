#pragma once

#include "engine/core/object.h"
#include "net/records/social.h"

// What all cards of a player tell in the same way.

// How often he has beaten several in a row: fills kill_group, which common/kill_group makes.
void showKills(const Object& card, const JsonFriendInfo& player);
// What the button to follow him says.
std::string followLabel(bool isFollowed, int gender);
