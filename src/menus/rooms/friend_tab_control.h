#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/canvas/widgets.h"
#include "net/records/social.h"
#include "net/socket_requests.h"
#include "widgets/rows.h"
#include "widgets/tab_row.h"

// A friend in the room page's list: who it is, what he is doing, and the button that asks him into the room.
class FriendItem : public Component {
public:
	void SetData(const JsonFriends& data);
	const JsonFriends& GetData() const { return data; }

	void Show();

	Ref<Object> friendOnline, friendOffline;                   // what lies behind him
	Ref<Object> friendUn, friendOff, friendTeam, friendFight;  // the invite button, or what keeps him
	Ref<Object> head;
	Ref<Text> nameTxt, levelTxt;

	FIELDS(FriendItem, Component, friendOnline, friendOffline, friendUn, friendOff, friendTeam, friendFight, head,
	       nameTxt, levelTxt)

private:
	void Awake() override;
	void InviteFriend();
	JsonFriends data;
};

// The list of friends below the seats, with its tabs.
class FriendTabControl : public Component {
public:
	Signal<size_t> selected;  // a tab; its friends are to be asked for

	void SelectTab(size_t index);
	size_t shownTab() const { return tabs.current(); }
	void Reload() { selected.fire(shownTab()); }
	void CreateFriendItems(const std::vector<JsonFriends>& friends);
	void Nudge();  // somebody has tapped a free seat

	void Invite(const std::string& uid);
	bool isAsked(const std::string& uid) const { return asked.contains(uid); }  // and hasn't come yet

	Ref<Object> itemObj;  // the first row, which the others are copies of
	Ref<Object> nobody;   // shown when there are none
	std::vector<Ref<Object>> tabItemList;

	FIELDS(FriendTabControl, Component, itemObj, nobody, tabItemList)

private:
	void Awake() override;
	void OnInvited(const SocketAnswer&, std::string uid);
	void Mark(const std::string& uid, bool on);

	Rows<FriendItem, JsonFriends> friendItemList;
	std::map<std::string, uint64_t> asked;  // until when, by uid: the rows change hands
	SocketRequests ask {this};
	TabRow tabs;
};
