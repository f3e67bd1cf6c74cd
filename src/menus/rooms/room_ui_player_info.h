#pragma once

#include <memory>
#include <string>

#include "engine/canvas/widgets.h"
#include "net/records/social.h"

// The card of another player: his record in the mode at hand, how many he has beaten in a row, rank and level, and a
// button to follow him. It lies over the page until its dark background is tapped.
class RoomUIPlayerInfo : public Component {
public:
	// Opens it with what is known already; the rest follows when the server has answered.
	void Open(const std::string& uid, const std::string& nickname, int head, const std::string& gametype);
	void SetData(const JsonUserInfo0& userInfo0);
	void SetKillData(const JsonFriendInfo& jsonFriend);
	const std::string& shownUid() const { return uid; }

private:
	class Controller;
	friend class Controller;
	void Awake() override;
	void ShowRank(int section);
	void ShowLevel(int exp);
	void ShowFollow(bool isFollowed);
	void Friend();
	void Followed(bool isFollowed);

	std::string uid;
	JsonFriendInfo jsonFriend;
	std::shared_ptr<Controller> m_controller;
};
