#pragma once

#include <memory>

#include "profile/rank_card.h"

// The player's own rank card: lays a RankCard where it stands and fills it whenever it is shown.
class ProfileRankCard : public Component {
private:
	class Controller;
	void Awake() override;
	void OnEnable() override;

	Ref<RankCard> card;
	std::shared_ptr<Controller> m_controller;
};
