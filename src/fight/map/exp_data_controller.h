#pragma once

#include "engine/core/component.h"
#include "match/layers.h"

class RoleBarController;

// A crystal, or an item that somebody put down. It lies still, and costs nothing, until the server says who picked it
// up; then it flies there.
class ExpDataController : public Component, public Collectable {
public:
	const std::string& GetId() const override { return id; }
	void SetData(std::string id, int score);
	void SetNewScore(int more) { score += more; }
	void SetUid(const std::string& uid);  // whose it is now

private:
	void Awake() override { setEnabled(false); }
	void Update() override;
	void ShowScore();

	std::string id, uid;
	int score = 0;
	Ref<RoleBarController> player;
	float waited = 0;  // for a picker who isn't on the map
};

// "+10" that rises over a role and is gone.
class ExpEffect : public Component {
	void Update() override;
};
