#include "widgets/league_rank.h"

#include "engine/core/object.h"
#include "engine/core/patch.h"
#include "framework/resources/resource_mgr.h"
#include "tables/global_configure_table.h"

LeagueRank LeagueRank::of(int score) {
	auto& ranks = GlobalConfigureTable::rankingDic;
	LeagueRank rank;
	const ValRanking *before = nullptr, *next = nullptr;
	for (int id = 1; (next = ranks.find(id)) && next->score <= score; ++id) {
		before = rank.row;
		rank.row = next;
	}
	if (!rank) return rank;
	// Beyond the highest rank it goes on in steps as wide as the last one.
	int way = next ? next->score - rank->score : before ? rank->score - before->score : 0;
	if (way > 0) rank.stars = int(std::min<int64_t>(3, int64_t(score - rank->score) * 4 / way));
	return rank;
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
