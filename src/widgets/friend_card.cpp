/*
 * Fills in the counts on a player's card and picks the words for its follow button.
 */
#include "widgets/friend_card.h"

#include "framework/pages/binding.h"

void showKills(const Object& card, const JsonFriendInfo& player) {
	struct Kills {
		std::string_view path;
		int JsonFriendInfo::*count;
	};
	// Pairs the path of a text with the field it shows, so one more count takes only one more row.
	constexpr Kills kills[] = {{"kill_group/kill_3/tx_count", &JsonFriendInfo::kill3},
	                           {"kill_group/kill_4/tx_count", &JsonFriendInfo::kill4},
	                           {"kill_group/kill_5/tx_count", &JsonFriendInfo::kill5},
	                           {"kill_group/kill_super/tx_count", &JsonFriendInfo::superStar}};
	for (auto& kill : kills) setText(card, kill.path, std::to_string(player.*kill.count));
}

std::string followLabel(bool isFollowed, int gender) {
	// Gender matters only while the player isn't followed.
	return textOf(isFollowed ? "HomeUIPage_122" : gender != 0 ? "HomeUIPage_guanZhuTa" : "NormalRoot_guanZhu");
}
