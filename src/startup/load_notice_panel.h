#pragma once

#include <string>

#include "engine/core/component.h"

struct RespThirdMaintain;

// On the logo page: asks the server whether the game is open. If it is, the update begins; if not, the server's
// words are shown and the player can only leave.
class LoadNoticePanel : public Component {
private:
	void Awake() override;
	Routine Maintain();
	void Open();
	void Closed(const std::string& content);
	void Failed(int code);
};
