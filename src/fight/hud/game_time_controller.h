#pragma once

#include "engine/canvas/graphic.h"
#include "match_state/match_result.h"
#include "net/socket_requests.h"

class TenConDown;

// The match's clock. When the time is up it asks for the result, in case the server's own word of it was lost, and
// tells the player when there is none to be had.
class GameTimeController : public Component {
public:
	struct RewardAnswer {
		std::string reward;  // a MatchResult as JSON
		FIELDS(RewardAnswer, NoBase, reward)
	};

private:
	void Awake() override;
	Routine Time();
	Routine GameOver();
	void GameOverNext();
	void OnReward(const RewardAnswer& answer);
	void TakeResult();
	void ToConnectAgain();

	Ref<Text> timeTxt;
	Ref<TenConDown> conDown;
	std::string data;
	bool isUnheard = false;  // the connection was lost with the question
	SocketRequests ask {this};
};
