#pragma once

#include <string>

#include "engine/core/component.h"

class GameController;
class RoleBarController;

// An effect on a role, wherever that goes, until a time of the server.
class SkillFollowController : public Component {
public:
	void SetUid(GameController& game, const std::string& uid, int magicId, int64_t time);
	const std::string& GetUid() const { return uid; }

private:
	void Update() override;
	void FixedUpdate() override;
	void Follow();

	std::string uid;
	Ref<RoleBarController> player;
	int magicId = 0;
	int64_t time = 0;
};
