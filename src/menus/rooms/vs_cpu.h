#pragma once

#include <string>

#include "engine/core/component.h"
#include "net/socket_requests.h"

// Asks how hard a practice duel against the computer shall be, and has the server find one.
class VSCPU : public Component {
public:
	void StartGame(const std::string& hurt);  // "1" to "3"

private:
	void Awake() override;
	void Language();
	void OnSearching(const SocketAnswer&) {}
	SocketRequests ask {this};
};
