/*
 * Fills a rank card: the fixed labels once on waking, then with each Show the badges of the given
 * and the highest section, and the kills.
 */
#include "profile/profile_rank_card.h"

#include "framework/framework.h"
#include "widgets/friend_card.h"
#include "widgets/league_rank.h"

void ProfileRankCard::Awake() {
	PATCHABLE(ProfileRankCard::Awake, this);
	static constexpr Label labels[] = {{"bg/personal_text_saijirongyu", "NormalRoot_saiJi"},
	                                   {"bg/personal_text_duanweixinxi", "HomeUIPage_duanWeiXinXi"},
	                                   {"bg/personal_text_dangqiansaiji", "HomeUIPage_dangQian"}};
	fillLabels(object(), labels);
	std::string best = textOf("HomeUIPage_liShi");
	// The text marks its line breaks with asterisks: "A*B" appears on two lines.
	std::ranges::replace(best, '*', '\n');
	setText(object(), "bg/personal_text_lishizuigao", best);
}

void ProfileRankCard::Show(int section, const JsonFriendInfo& card) {
	// The full member type tells the patch slot which overload of Show is meant.
	PATCHABLE_OVERLOAD(void (ProfileRankCard::*)(int, const JsonFriendInfo&), ProfileRankCard::Show, this, section, card);
	object().at<RankBadge>("img_stats").Show(section);
	object().at<RankBadge>("img_stats2").Show(card.maxSection);
	showKills(object(), card);
}
