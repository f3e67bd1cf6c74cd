#pragma once

#include "engine/canvas/graphic.h"
#include "hud/rolling_number.h"

struct PlayerData;

// A line of the score board: place, name, score and the book the player fights with.
class RankItemController : public Component {
public:
	void SetData(const PlayerData& player, int score, int rank, Color color);

private:
	void Awake() override;

	Ref<Text> rankTxt, nameTxt, scoreTxt;
	Ref<RollingNumber> scoreRoll;
	Ref<Image> bookImage;
	std::string uid;  // of whom it shows now
	int bookId = -1;
};
