#include "rooms/friend_tab_control.h"

#include "engine/motion/tween.h"
#include "framework/framework.h"
#include "pushes/room_records.h"
#include "widgets/own_player.h"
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
	if (newData.uid == OwnPlayer::user().m_uid) return;
	data = newData;
	Show();
}

void FriendItem::Show() {
	PATCHABLE(FriendItem::Show, this);
	bool isThere = data.status != Offline;
	friendOnline->setActive(isThere);
	friendOffline->setActive(!isThere);
	friendUn->setActive(data.status == Free);
	bool isAsked = object().getInParents<FriendTabControl>()->isAsked(data.uid);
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
	object().getInParents<FriendTabControl>()->Invite(data.uid);
}

// --- the list ---

void FriendTabControl::Awake() {
	PATCHABLE(FriendTabControl::Awake, this);
	friendItemList.bind(*itemObj);
	for (auto& tab : tabItemList) tabs.add(*tab->get<Button>());
	tabs.chosen.add([this](size_t tab) {
		SoundPlay::btnClick();
		SelectTab(tab);
	});
}

void FriendTabControl::SelectTab(size_t index) {
	PATCHABLE(FriendTabControl::SelectTab, this, index);
	tabs.show(index);
	Reload();
}

void FriendTabControl::CreateFriendItems(const std::vector<JsonFriends>& friends) {
	PATCHABLE(FriendTabControl::CreateFriendItems, this, friends);
	for (auto& one : friends)
		if (one.status != Free) Mark(one.uid, false);
	friendItemList.show(
	    friends, [](FriendItem& row, JsonFriends& one) { row.SetData(one); }, true);
	if (nobody) nobody->setActive(friends.empty());
}

void FriendTabControl::Invite(const std::string& uid) {
	PATCHABLE(FriendTabControl::Invite, this, uid);
	if (!SavedContext::s_client || isAsked(uid)) return;
	Mark(uid, true);
	ask("area.gloryHandler.invite", ReqRoomUser {OwnPlayer::room().roomNum, uid}, &FriendTabControl::OnInvited, uid)
	    .onRefused([this, uid](int code) {
		    Mark(uid, false);
		    showToast(*UIRoot::Instance->popupRoot, codeText(code));
	    })
	    .onLost([this, uid] { Mark(uid, false); });
}

void FriendTabControl::OnInvited(const SocketAnswer&, std::string uid) {
	PATCHABLE(FriendTabControl::OnInvited, this, SocketAnswer(), uid);
	constexpr double patience = 8;  // then he may want to be asked again
	Mark(uid, true);
	asked[uid] = object().delay(patience, [this, uid] { Mark(uid, false); });
}

void FriendTabControl::Mark(const std::string& uid, bool on) {
	PATCHABLE(FriendTabControl::Mark, this, uid, on);
	if (auto known = asked.find(uid); known != asked.end()) {
		object().cancelDelay(known->second);
		asked.erase(known);
	}
	if (on) asked[uid] = {};
	friendItemList.refresh();
}

void FriendTabControl::Nudge() {
	PATCHABLE(FriendTabControl::Nudge, this);
	for (size_t i = 0; i < friendItemList.list().size(); ++i) {
		auto* row = friendItemList.rowOf(i);
		if (!row || !row->friendUn->isActive()) continue;
		Object& button = *row->friendUn;
		Tween::stop(button);
		button.setScale(1.25f);
		Tween::scaleTo(button, {1, 1}, .5f).ease(Ease::OutBounce);
	}
}
