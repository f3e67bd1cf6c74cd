/*
 * Fills a profile's rank card: Awake sets the fixed captions, and Show then puts the given section
 * and the card's highest one on two badges and adds the kill counts.
 */
#include "profile/rank_card.h"

#include "framework/framework.h"
#include "widgets/friend_card.h"
#include "widgets/league_rank.h"

void RankCard::Awake() {
	PATCHABLE(RankCard::Awake, this);
	static constexpr Label labels[] = {{"bg/personal_text_saijirongyu", "NormalRoot_saiJi"},
	                                   {"bg/personal_text_duanweixinxi", "HomeUIPage_duanWeiXinXi"},
	                                   {"bg/personal_text_dangqiansaiji", "HomeUIPage_dangQian"}};
	fillLabels(object(), labels);
	std::string best = textOf("HomeUIPage_liShi");
	// The text marks its line break with '*', so "A*B" is shown on two lines.
	std::ranges::replace(best, '*', '\n');
	setText(object(), "bg/personal_text_lishizuigao", best);
}

void RankCard::Show(int section, const JsonFriendInfo& card) {
	PATCHABLE_OVERLOAD(void(RankCard::*)(int, const JsonFriendInfo&), RankCard::Show, this, section, card);
	object().at<RankBadge>("img_stats").Show(section);
	object().at<RankBadge>("img_stats2").Show(card.maxSection);
	showKills(object(), card);
}
