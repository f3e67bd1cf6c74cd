#pragma once

#include "engine/core/component.h"
#include "net/server_link.h"

// Brings a player back whose connection to the game servers was lost, in the lobby as in a match. On the main
// canvas; the looper's connection watch starts it. Up to four attempts, then the disconnected dialog.
class ReconnectRoutine : public Component {
public:
	void ES();  // starts over

private:
	void Awake() override;
	void Update() override;
	Routine HH();  // an attempt for each time the connection was lost
	void GetConnectIng();
	void GetConnectInged();
	void GiveUp(Object& parent);
	void onLinked(const JsonReLink& relink);
	void ReEnterMatch();
	void ReturnToSearch();
	void CheckDebugKey();

	bool isZhanChan = false;  // a running match has to be entered again
	bool keyWasDown = false;
	int numBer = 0;  // losses so far, the first one included
	ServerLink link;
};
