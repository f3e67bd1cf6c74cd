/*
 * Sorts the shared player list once a second and writes it to the board's lines. RankController
 * also keeps Match::strongUid, which the minimap reads, and tells the roles on the map to change
 * their looks. The watch mode's board shares the helpers for sorting and filling but marks nobody.
 * Both routines end with Match::isGame.
 */
#include "hud/rank_controller.h"

#include "hud/battle.h"
#include "match/role_bar_controller.h"

using Match = MapDataContent;

namespace {

std::vector<Ref<RankItemController>> takeRows(const Object& board, int count) {
	std::vector<Ref<RankItemController>> rows;
	for (int i = 0; i < count; ++i) {
		Object& row = board.at(fmt::format("item_{}", i));
		rows.push_back(row.getOrAdd<RankItemController>());
		row.setActive(false);
	}
	return rows;
}

// Everybody who walks the players from now on meets them in this order.
void sortPlayers(int PlayerData::*score) {
	std::ranges::stable_sort(Match::players, [&](auto& a, auto& b) {
		return std::pair((*a).*score, a->kill) > std::pair((*b).*score, b->kill);
	});
}

void fill(std::vector<Ref<RankItemController>>& rows, RankItemController& own, int PlayerData::*score,
          int exceptRole = -1) {
	size_t row = 0;
	int place = 0;
	for (auto& player : Match::players) {
		++place;
		if (isOwn(*player)) own.SetData(*player, (*player).*score, place, side::self);
		// Goes on after the last row is full, since the local player may come later: with nine
		// rows and place 12, only the own line shows 12.
		if (row == rows.size() || player->id == exceptRole) continue;
		Color color = isOwn(*player) ? side::self : isFriend(*player) ? side::own : Color {};
		rows[row]->SetData(*player, (*player).*score, int(row) + 1, color);
		++row;
	}
	while (row < rows.size()) rows[row++]->object().setActive(false);
}

}  // namespace

void RankController::Awake() {
	PATCHABLE(RankController::Awake, this);
	items = takeRows(object(), 9);
	selfItem = object().at("item_self").getOrAdd<RankItemController>();
	// Sorting, marking and display all read through this pointer, so they agree on what counts.
	score = roomType() == RoomType::GhostCabin ? &PlayerData::skillScore : &PlayerData::score;
}

Routine RankController::UpdateRank() {
	PATCHABLE_ROUTINE(RankController::UpdateRank, this);
	while (Match::isGame) {
		co_await seconds(1);
		// MarkStrongest takes the front of the list, which must not be empty.
		if (Match::players.empty()) continue;
		// Has to come before MarkStrongest, which takes the first player for the leader.
		sortPlayers(score);
		MarkStrongest();
		fill(items, *selfItem, score);
	}
}

// A leader below the threshold of the match type clears the mark. Otherwise the mark passes to
// whoever leads; in the tutorial that takes 501 points, so 500 changes nothing.
void RankController::MarkStrongest() {
	PATCHABLE(RankController::MarkStrongest, this);
	constexpr int strongInTutorial = 501;
	auto& leader = *Match::players.front();
	int points = leader.*score;
	if (Match::valGameType && points < Match::valGameType->first) return SetStrongest("");
	if (leader.uid == Match::strongUid) return;
	if (!Match::isGuide) return SetStrongest(leader.uid);
	if (points < strongInTutorial) return;
	Match::strongUid = leader.uid;  // whoever looked strong goes on doing so
	if (auto* role = gameOf(object()).GetRoleByUid(leader.uid)) role->SetStrong();
}

void RankController::SetStrongest(const std::string& uid) {
	PATCHABLE(RankController::SetStrongest, this, uid);
	if (uid == Match::strongUid) return;
	auto& game = gameOf(object());
	// Looks up the old holder before strongUid is overwritten. Either role may be absent from the
	// map, and the uid changes all the same.
	if (auto* before = game.GetRoleByUid(Match::strongUid)) before->SetNormal();
	Match::strongUid = uid;
	if (auto* now = game.GetRoleByUid(uid)) now->SetStrong();
}

void RankWatchController::Awake() {
	PATCHABLE(RankWatchController::Awake, this);
	items = takeRows(object(), 3);
	selfItem = object().at("item_self").getOrAdd<RankItemController>();
}

Routine RankWatchController::UpdateRank() {
	PATCHABLE_ROUTINE(RankWatchController::UpdateRank, this);
	while (Match::isGame) {
		co_await seconds(1);
		sortPlayers(&PlayerData::score);
		// An empty list needs no check here: fill then just hides the rows.
		fill(items, *selfItem, &PlayerData::score, Match::specialRole);
	}
}
