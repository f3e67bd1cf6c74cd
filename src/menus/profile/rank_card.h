#pragma once

#include "engine/core/component.h"
#include "net/records/social.h"

// A profile's rank card: the rank of this season, the best one ever, and how often the player has beaten several in a
// row. profile/rank_card is its template.
class RankCard : public Component {
public:
	// The player's own rank is known better than the card says.
	void Show(int section, const JsonFriendInfo& card);
	void Show(const JsonFriendInfo& card) { Show(card.section, card); }

private:
	void Awake() override;
};
