/*
 * Turns a league score into a rank by walking the ranking table, whose rows must be numbered from
 * 1 without gaps and in rising score. RankBadge puts the result on its widgets.
 */
#include "widgets/league_rank.h"

#include "engine/core/object.h"
#include "engine/core/patch.h"
#include "framework/resources/resource_mgr.h"
#include "tables/global_configure_table.h"

LeagueRank LeagueRank::of(int score) {
	auto& ranks = GlobalConfigureTable::rankingDic;
	LeagueRank rank;
	const ValRanking *before = nullptr, *next = nullptr;
	// Afterwards next is the first rank out of reach, or null past the last one, and before is the
	// rank below the reached one.
	for (int id = 1; (next = ranks.find(id)) && next->score <= score; ++id) {
		before = rank.row;
		rank.row = next;
	}
	if (!rank) return rank;
	// Beyond the highest rank it goes on in steps as wide as the last one.
	rank.span = next ? next->score - rank->score : before ? rank->score - before->score : 0;
	rank.points = score - rank->score;
	rank.stars = starsAt(rank.points, rank.span);
	return rank;
}

LeagueRank LeagueRank::ofAny(int score) {
	auto* first = GlobalConfigureTable::rankingDic.find(1);
	return of(first ? std::max(score, first->score) : score);
}

// With ranks at 100 and 300, a score of 250 has 150 points in a span of 200: 150 * 4 / 200 = 3
// stars.
int LeagueRank::starsAt(int points, int span) {
	return span > 0 ? int(std::min<int64_t>(3, int64_t(points) * 4 / span)) : 0;
}

SpritePtr rankPicture(const ValRanking* rank) {
	if (!rank) return nullptr;
	return ResourceMgr::Instance().Load<Sprite>("NoHotFix/privateRes/images/class/" + rank->icon);
}

void RankBadge::Show(int score) {
	PATCHABLE(RankBadge::Show, this, score);
	auto rank = LeagueRank::of(score);
	object().setActive(bool(rank));
	if (!rank) return;
	if (shield) shield->setSprite(rankPicture(rank.row));
	if (title) title->setText(rank->title);
	if (!stars) return;
	for (int i = 0; auto* cover : stars->children()) cover->setActive(i++ >= rank.stars);
}
