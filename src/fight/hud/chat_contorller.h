#pragma once

#include "engine/core/component.h"
#include "match_state/records.h"

// What the others say rises in small bubbles at the edge of the fight.
class ChatContorller : public Component {
	void Awake() override;
	void Update() override;
	void ShowChatData(const ChatLine& line);
	Ref<Object> bubble;  // the template
};

// One of them: up, a moment to read it, and away.
class ChatGameObjectController : public Component {
	void FixedUpdate() override;
	int i = 0;  // physics steps at rest
};
