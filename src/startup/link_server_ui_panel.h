#pragma once

#include "engine/core/component.h"
#include "net/server_link.h"

// On the loading page: connects a player who has just signed in, then goes on to the lobby, back into a running
// match, or, with a word about why, to the login page.
class LinkServerUIPanel : public Component {
public:
	LinkServerUIPanel();

	void InitClient();
	void stay() { toNextScene = Nothing; }  // something else has decided where the player goes

private:
	void Update() override;
	void onLinked(const JsonReLink& relink);
	void onFailed(int code);
	void refuse();

	enum Next { Nothing, ToLobby, ToMatch, Refused };
	int toNextScene = Nothing;
	int refusal = 0;  // the gate's code
	bool lostMatch = false;
	ServerLink link;
};
