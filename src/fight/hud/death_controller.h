#pragma once

#include <optional>
#include <vector>

#include "engine/canvas/graphic.h"
#include "net/socket_requests.h"

// What the server tells of a death.
struct DeathData {
	enum Type { Best = 1, Killer, Trap, Boss };  // who it is about
	int type = 0;
	std::string nickname;
	int head = 0, kill = 0, killed = 0, assists = 0;
	std::string uid;
	FIELDS(DeathData, NoBase, type, nickname, head, kill, killed, assists, uid)
};

// The panel of those who lie on the ground: who beat them, who is ahead of everybody, and the way back up.
class DeathController : public Component {
public:
	struct DeathAnswer {
		std::vector<DeathData> info;
		Milliseconds reviveTime = 0;  // from when on one may stand up again
		FIELDS(DeathAnswer, NoBase, info, reviveTime)
	};
	void SetData();  // asks for the details of the death

private:
	void Awake() override;
	void Update() override;
	void OnDeath(const DeathAnswer& answer);
	void UpdateInfo(const DeathAnswer& answer);
	void ShowPlayer(Object& panel, const DeathData& player);
	void Revive();
	void CountDown();

	std::optional<DeathAnswer> deathData;  // waits for the panel to be shown
	Milliseconds reviveTime = 0;
	int secondsShown = 0;
	SocketRequests ask {this};
};
