#pragma once

#include "net/tamber_client.h"

// What the server tells a match as messages instead of records. It listens from a match's start message until the
// player leaves the match, and only puts things where the fight finds them.
class MatchPushes : public Trackable {
public:
	static MatchPushes& instance();
	void AddListener();  // again and again does no harm
	void RemoveListener();

private:
	void SyncStatus(const JsonObject& push);
	void SingleNotice(const JsonObject& push);
	void Items(const JsonObject& push);
	void Chat(const JsonObject& push);
	void GameOver(const JsonObject& push);
	void AddField(const JsonObject& push);

	struct Route {
		const char* name;
		void (MatchPushes::*handler)(const JsonObject&);
	};
	static const Route routes[6];
};
