#pragma once

#include <optional>

#include "engine/core/component.h"
#include "framework/looper/notification_deleg_center.h"
#include "pushes/room_records.h"

// Where the game server's pushes enter the lobby, whatever page or scene is open. It queues them in ListenDataContent
// and acts itself on invitations, on a match that was found and on its start. One lives on the login scene's root for
// the whole run.
class ListenLooperPlane : public Component {
public:
	void AddListener();  // again and again does no harm
	void RemoveListener();
	void ComeBack();  // to the room or the search, after a reconnection

	// The answer to an invitation, sent or accepted, until the next frame.
	std::optional<RespInvited> invitedData;

private:
	void Awake() override;
	void OnDestroy() override;
	void Update() override;

	void InvitePlayer();
	void HandleInvited();
	void HandleMatch();
	void OnLeft(const SocketAnswer&) {}
	void HandleStart();

	void Test(const JsonObject& message);
	void Notice(const JsonObject& message);
	void Warning(int code);  // it holds now, so it never waits until the player is back in the lobby
	void Invites(const JsonObject& message);
	void PloryAdd(const JsonObject& message);
	void GameStart(const JsonObject& message);
	void RoomInfo(const JsonObject& message);
	void Match(const JsonObject& message);
	void ShowToast(const Notification& notification);

	struct Route {
		const char* name;
		void (ListenLooperPlane::*handler)(const JsonObject&);
	};
	static const Route routes[7];
	SocketRequests ask {this};
};
