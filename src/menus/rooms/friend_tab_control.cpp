#include "rooms/friend_tab_control.h"

#include "engine/motion/tween.h"
#include "framework/framework.h"
#include "pushes/room_records.h"
#include "widgets/ui_head_add.h"

namespace {
enum Status { Free = 1, Offline = 2, InRoom = 3, Searching = 4, Fighting = 5 };
}

// --- a friend ---

void FriendItem::Awake() {
	PATCHABLE(FriendItem::Awake, this);
	::onClick(*friendUn, "", this, &FriendItem::InviteFriend);
	nameTxt->setPlain(true);
}

void FriendItem::SetData(const JsonFriends& newData) {
	PATCHABLE(FriendItem::SetData, this, newData);
	if (newData.uid == SavedData::s_instance->m_user.m_uid) return;
	if (newData.uid != data.uid || newData.status != Free) isAsked = false;
	data = newData;
	Show();
}

void FriendItem::Show() {
	PATCHABLE(FriendItem::Show, this);
	bool isThere = data.status != Offline;
	friendOnline->setActive(isThere);
	friendOffline->setActive(!isThere);
	friendUn->setActive(data.status == Free);
	friendUn->get<Button>()->setInteractable(!isAsked);
	::setText(*friendUn, "text", textOf(isAsked ? "room_asked" : "room_invite"));
	friendOff->setActive(!isThere);
	friendTeam->setActive(data.status == InRoom || data.status == Searching);
	friendFight->setActive(data.status == Fighting);
	nameTxt->setText(data.nickname);
	levelTxt->setText(fmt::format("LV:{}", data.level));
	auto& portrait = head->getOrAdd<UIHeadAdd>();
	portrait.SetDate(data.headframe, data.head);
	if (!isThere) portrait.Grey();
}

void FriendItem::InviteFriend() {
	PATCHABLE(FriendItem::InviteFriend, this);
	if (!SavedContext::s_client) return;
	ask("area.gloryHandler.invite", ReqRoomUser {SavedData::s_instance->room.roomNum, data.uid}, &FriendItem::OnInvited)
	    .lock(*friendUn->get<Button>());
}

void FriendItem::OnInvited(const SocketAnswer&) {
	PATCHABLE(FriendItem::OnInvited, this, SocketAnswer());
	isAsked = true;
	Show();
	object().delay(8, [this] { isAsked = false, Show(); });  // he may want to be asked twice
}

// --- the list ---

void FriendTabControl::Awake() {
	PATCHABLE(FriendTabControl::Awake, this);
	friendItemList = {itemObj->get<FriendItem>()};
	for (size_t i = 0; i < tabItemList.size(); ++i)
		::onClick(*tabItemList[i], "", [this, i] { SelectTab(i); });
}

void FriendTabControl::SelectTab(size_t index) {
	PATCHABLE(FriendTabControl::SelectTab, this, index);
	for (size_t i = 0; i < tabItemList.size(); ++i) tabItemList[i]->get<Button>()->setInteractable(i != index);
	tab = index;
	Reload();
}

void FriendTabControl::CreateFriendItems(const std::vector<JsonFriends>& friends) {
	PATCHABLE(FriendTabControl::CreateFriendItems, this, friends);
	while (friendItemList.size() < friends.size())
		friendItemList.push_back(instantiate(*itemObj, itemObj->parent()).get<FriendItem>());
	for (size_t i = 0; i < friendItemList.size(); ++i) {
		friendItemList[i]->object().setActive(i < friends.size());
		if (i < friends.size()) friendItemList[i]->SetData(friends[i]);
	}
	if (nobody) nobody->setActive(friends.empty());
}

void FriendTabControl::Nudge() {
	PATCHABLE(FriendTabControl::Nudge, this);
	for (auto& row : friendItemList) {
		Object& button = *row->friendUn;
		if (!row->object().isActive() || !button.isActive()) continue;
		Tween::stop(button);
		button.setScale(1.25f);
		Tween::scaleTo(button, {1, 1}, .5f).ease(Ease::OutBounce);
	}
}
