/*
 * Fetches friends, ranks and records from the API server and hands the answers to the page's tabs,
 * stage and player card. A request takes along the tab or uid it was made for. When the answer
 * comes, the handler compares that with what is shown by then, so that a late one can't overwrite
 * something newer.
 */
#include "rooms/room_ui_prepare_controller.h"

#include "framework/framework.h"
#include "rooms/friend_tab_control.h"
#include "rooms/room_ui_player_info.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"

void RoomUIPrepare::Controller::reqThirdFriend(size_t tab) {
	enum { followed = 1, whoIsFree = 4 };
	request("/friend", ReqThirdFriend {.type = tab == 0 ? followed : whoIsFree, .page = 1}, &Controller::OnFriends,
	        tab);
}

void RoomUIPrepare::Controller::OnFriends(const RespThirdFriend& answer, size_t tab) {
	// The tab may have changed while the request was under way; its people don't belong under the
	// new one.
	if (tab != m_iview->tabControl->shownTab()) return;
	std::vector<JsonFriends> friends;
	// An empty string isn't parsed. The list is still built, with nobody in it, and so replaces
	// the old one.
	if (!answer.friends.empty()) friends = Utils::StringToT<std::vector<JsonFriends>>(answer.friends);
	std::erase_if(friends, [](auto& one) { return one.uid == OwnPlayer::user().m_uid; });
	m_iview->tabControl->CreateFriendItems(friends);
}

void RoomUIPrepare::Controller::reqThirdRank(const std::string& uid) {
	request("/friendinfo", ReqThirdFriendInfo {.uid = uid}, &Controller::OnFriendInfo, uid).noticeOnRefusal();
}

void RoomUIPrepare::Controller::reqThirdCard(const std::string& uid) {
	int type = OwnPlayer::room().type;
	// The type goes along with the request, for the record has to be read by the mode that was
	// asked for, even if the room has changed since.
	request("/userinfo", ReqThirdUserInfo {.type = type, .uid = uid}, &Controller::OnUserInfo, uid, type);
	reqThirdRank(uid);
}

void RoomUIPrepare::Controller::OnFriendInfo(const RespThirdFriendInfo& answer, std::string uid) {
	auto info = Utils::StringToT<JsonFriendInfo>(answer.friendInfo);
	// Stage and card are checked apart: the answer may be for both, one or neither.
	if (m_iview->onStage == uid) m_iview->ShowRank(info.section);
	if (m_iview->playerInfo->shownUid() == uid) m_iview->playerInfo->SetKillData(info);
}

// Three modes keep a record; in the others it is a blank one.
void RoomUIPrepare::Controller::OnUserInfo(const RespThirdUserInfo& answer, std::string uid, int type) {
	struct Mode {
		int type;
		std::string RespThirdUserInfo::*record;
	};
	constexpr Mode modes[] = {
	    {1, &RespThirdUserInfo::mfls}, {2, &RespThirdUserInfo::rydj}, {4, &RespThirdUserInfo::catcher}};
	if (m_iview->playerInfo->shownUid() != uid) return;
	JsonUserInfo0 info;
	for (auto& mode : modes)
		if (mode.type == type && !(answer.*mode.record).empty())
			info = Utils::StringToT<JsonUserInfo0>(answer.*mode.record);
	m_iview->playerInfo->SetData(info);
}
