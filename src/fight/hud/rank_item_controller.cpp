/*
 * Shows one player on a line of the board and remembers whom, so that the next SetData can tell a
 * new score from a new player. Lines belong to places, not players, so the person on one may
 * change with each sorting.
 */
#include "hud/rank_item_controller.h"

#include "hud/battle.h"
#include "widgets/item_cell.h"

void RankItemController::Awake() {
	PATCHABLE(RankItemController::Awake, this);
	rankTxt = object().at<Text>("tx_rank");
	nameTxt = object().at<Text>("tx_name");
	nameTxt->setPlain(true);
	scoreTxt = object().at<Text>("tx_score");
	scoreRoll = scoreTxt->object().getOrAdd<RollingNumber>();
	bookImage = object().at<Image>("img_magic");
	bookImage->setEnabled(false);  // until somebody stands here
}

void RankItemController::SetData(const PlayerData& player, int score, int rank, Color color) {
	PATCHABLE(RankItemController::SetData, this, player, score, rank, color);
	object().setActive(true);
	rankTxt->setText(std::to_string(rank));
	nameTxt->setText(player.nickname);
	for (auto& text : {nameTxt, scoreTxt}) text->setColor(color);
	// Only the same player's score may roll on from the old number; for somebody else that number
	// means nothing.
	if (uid == player.uid)
		scoreRoll->Show(score);
	else
		scoreRoll->Jump(score);
	uid = player.uid;
	// Spares looking up the icon every second. bookId starts at -1, so a first book of 0 still
	// gets through and leaves the image off.
	if (bookId == player.magicBook) return;
	bookId = player.magicBook;
	bookImage->setEnabled(bookId != 0);
	if (bookId) showItemIcon(*bookImage, GlobalConfigureTable::GetGlobalById(ItemKind::Collection, bookId));
}
