/*
 * Builds a tab for each rank and marks the one the player holds. Awake creates the tabs and has
 * refreshDan fill them from the tables, once, as nothing there depends on the player. refreshRank
 * does the part that does and runs at every enabling, so it clears the old marks before setting
 * new ones. Ranks count from 1 and tabs from 0, hence the shifts by one between them.
 */
#include "profile/profile_ranks.h"

#include "framework/controls/effects.h"
#include "framework/framework.h"
#include "tables/global_configure_table.h"
#include "widgets/league_rank.h"
#include "widgets/own_player.h"
#include "widgets/reward_text.h"

namespace {

// From the lowest rank to the highest.
constexpr std::string_view names[] = {
    "InfoUIPage_yingYongHuangTong", "InfoUIPage_buQuBaiYin",       "InfoUIPage_rongYaoHuangJin",
    "InfoUIPage_zunGuiBaiJin",      "InfoUIPage_yongHengZuanShiI", "InfoUIPage_yongHengZuanShiII",
    "InfoUIPage_chuanQiDaShiI",     "InfoUIPage_chuanQiDaShiII",   "InfoUIPage_chuanQiDaShiIII",
    "InfoUIPage_cuiCanShengYaoI",   "InfoUIPage_cuiCanShengYaoII", "InfoUIPage_cuiCanShengYaoIII",
    "InfoUIPage_cuiCanShengYaoIV",  "InfoUIPage_cuiCanShengYaoV",  "LoginOanle_zuiQiangWangZhe"};

// The order matters: refreshRank unpacks these as the bar, the points reached and the score at the
// highest rank.
constexpr std::string_view progress[] = {"img_now/ranking_prg_style1_bg", "img_now/ranking_text_dangqianzhi",
                                         "img_now/tx_dangqianzhi"};

const ValRewardInfo* seasonReward(int rank) {
	constexpr int ofTheSeason = 2;
	const ValRewardInfo* found = nullptr;
	// The search runs to the end, so the last of several matching rows wins; without a match the
	// result is null and the panel's reward texts stay empty.
	for (auto& row : GlobalConfigureTable::valrewardinfos)
		if (row.type == ofTheSeason && row.rank == rank) found = &row;
	return found;
}

}  // namespace

void ProfileRanks::Awake() {
	PATCHABLE(ProfileRanks::Awake, this);
	tabControl_grad = object().at<TabControl>("tabcontrol");
	for (int id = 0; auto key : names) {
		std::string name = textOf(key);
		// The tab must exist first, since refreshDan looks it up in entries by the same id.
		tabControl_grad->CreateTab(id, name);
		refreshDan(id++, name);
	}
}

void ProfileRanks::refreshDan(int id, const std::string& name) {
	PATCHABLE(ProfileRanks::refreshDan, this, id, name);
	auto& [tab, panel] = tabControl_grad->entries[size_t(id)];
	auto badge = rankPicture(GlobalConfigureTable::rankingDic.find(id + 1));
	tab->at<Image>("head_img").setSprite(badge);
	Image& shield = panel->at<Image>("img_now/img/img_head");
	shield.setSprite(badge);
	shield.object().getOrAdd<SetFlowTexMaterial>().SetPower(0.2f, {1, 1, 1, 1}, 5);
	setText(*panel, "img_now/tx_duanwei", name);

	auto* season = seasonReward(id + 1);
	auto rewards = season ? readRewards(season->reward) : std::vector<Reward>();
	auto count = [&](size_t i) { return i < rewards.size() ? std::to_string(rewards[i].m_count) : ""; };
	setText(*panel, "btn_gold/Text", season ? std::to_string(season->gold) : "");
	setText(*panel, "btn_stone/Text", count(0));
	setText(*panel, "btn_grail/Text", count(1));
}

void ProfileRanks::refreshRank() {
	PATCHABLE(ProfileRanks::refreshRank, this);
	for (auto& entry : tabControl_grad->entries) {
		entry.tab->at("tips").setActive(false);
		for (auto path : progress) entry.panel->at(path).setActive(false);
	}
	int score = OwnPlayer::user().section;
	auto rank = LeagueRank::of(score);
	// With no rank, or one beyond the tabs, the marks stay cleared and the selected tab doesn't
	// change.
	if (!rank || size_t(rank->id) > tabControl_grad->entries.size()) return;
	auto entry = tabControl_grad->entries[size_t(rank->id - 1)];
	tabControl_grad->SelectTab(entry);
	entry.tab->at("tips").setActive(true);

	// Null at the highest rank: there is no distance left to show, so the whole score is written
	// and the bar isn't set.
	auto* next = GlobalConfigureTable::rankingDic.find(rank->id + 1);
	auto& [bar, reached, highest] = progress;
	entry.panel->at(bar).setActive(true);
	entry.panel->at(next ? reached : highest).setActive(true);
	if (!next) return setText(*entry.panel, highest, std::to_string(score));
	// Between ranks that start at 1000 and 1200, a score of 1050 gives 50 done of 200: the texts
	// read 50 and /200 and the bar is filled to 0.25.
	int way = next->score - rank->score, done = score - rank->score;
	setText(*entry.panel, reached, std::to_string(done));
	setText(*entry.panel, "img_now/ranking_text_dangqianzhi/ranking_text_dangqianzuidazhi", fmt::format("/{}", way));
	entry.panel->at<Image>("img_now/ranking_prg_style1_bg/ranking_prg_style1").setFillAmount(float(done) / float(way));
}
