#pragma once

#include "net/page_controller.h"
#include "rooms/room_ui_prepare.h"

// What the room page asks the API server: friends, and the ranks and records of players.
class RoomUIPrepare::Controller : public PageController<RoomUIPrepare> {
public:
	using PageController::PageController;

	void reqThirdFriend(size_t tab);
	void reqThirdRank(const std::string& uid);
	void reqThirdCard(const std::string& uid);  // for the card that is open

private:
	void OnFriends(const RespThirdFriend& answer, size_t tab);
	void OnFriendInfo(const RespThirdFriendInfo& answer, std::string uid);
	void OnUserInfo(const RespThirdUserInfo& answer, std::string uid, int type);
};
