#pragma once

#include "engine/core/component.h"

class ChatCd;

// Seven things one can say in a fight, to the team or to everybody.
class ShortcutChatContent : public Component {
public:
	void SetGame(Object& chatButton);

private:
	void Awake() override;
	void Choose(bool everybody);
	void SendMsg(int phrase);

	Ref<ChatCd> chatCd;
	bool isAll = false;
};
