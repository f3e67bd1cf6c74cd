/*
 * Lists the invitations of friends and asks the server for a seat when one is accepted. A row
 * passes its invitation to the page's Accept and then leaves the panel, which closes the page once
 * it is empty. Answers may still be due then: accepted counts them, and the work parked by
 * OtherwiseDo waits for that count to reach zero. A success drops the parked work, stores the room
 * and sends "InvitePanel", on which the push listener opens the room's page.
 */
#include "rooms/public_ui_invite_page.h"

#include "framework/framework.h"
#include "framework/looper/notification_deleg_center.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/own_player.h"

// --- a row ---

void UIInviteItem::Awake() {
	PATCHABLE(UIInviteItem::Awake, this);
	::onClick(*btnJieshou, "", this, &UIInviteItem::Invited);
	::onClick(*btnJujue, "", this, &UIInviteItem::Remove);
}

void UIInviteItem::SetData(const Invitation& invitation) {
	PATCHABLE(UIInviteItem::SetData, this, invitation);
	data = invitation;
	txtName->setPlain(true);
	txtName->setText(data.nickname);
	showItemIcon(*head, GlobalConfigureTable::GetGlobalById(ItemKind::Portraits, data.head));
	auto* mode = GlobalConfigureTable::valGameTypes.find(data.type);
	txtType->setText(mode ? mode->name : "");
}

void UIInviteItem::Invited() {
	PATCHABLE(UIInviteItem::Invited, this);
	// Without a client the row stays, so the player can try again later.
	if (!SavedContext::s_client) return;
	// Accept goes before Remove, which may show another invitation in this row or close the page.
	UIPage::registered<PublicUIInvitePage>()->Accept(data);
	Remove();
}

void UIInviteItem::Remove() {
	PATCHABLE(UIInviteItem::Remove, this);
	// Passes a copy, because RemoveInvite redraws the rows while it holds the reference, and that
	// can put another invitation into data.
	object().getInParents<InviteUIPanel>()->RemoveInvite(std::string(data.uid));
}

// --- the list ---

void InviteUIPanel::Awake() {
	PATCHABLE(InviteUIPanel::Awake, this);
	rows.bind(*item);
	::onClick(*btnHide, "", this, &InviteUIPanel::ChangeSize);
	// Read before LateUpdate moves the panel for the first time, as this is the place it returns
	// to.
	middle = background->position().x;
}

// Other pages have coins or tabs in the middle, and a title beside the way back, which can be covered for a while.
void InviteUIPanel::LateUpdate() {
	constexpr float wayBack = 94, small = .9f;
	static constexpr std::string_view withoutCoins[] = {"MainUIPage", "RoomUIPrepare", "RoomUIMatch"};
	auto& open = UIPage::currentPageNodes();
	bool isFree = !open.empty() && std::ranges::count(withoutCoins, open.back()->name);
	// Counted from the middle, this puts the left edge of the shrunken background 94 from the left
	// edge of the panel. With widths of 300 and 1000 it is 94 + (270 - 1000) / 2 = -271, and the
	// edge lies at -271 - 135 = -406, which is 94 from -500.
	float overTitle = wayBack + (background->size().x * small - object().size().x) / 2;
	background->setPosition({isFree ? middle : overTitle, background->position().y});
	background->setScale(isFree ? 1 : small);
}

void InviteUIPanel::AddInvite(const Invitation& invitation) {
	PATCHABLE(InviteUIPanel::AddInvite, this, invitation);
	auto& inviteList = rows.list();
	auto same = std::ranges::find(inviteList, invitation.roomNum, &Invitation::roomNum);
	// A room that is already listed keeps its first invitation, which moves to the front: if A and
	// then B ask into room 7, A's row stays and B gets none. It is copied because the erasing
	// below makes the iterator invalid.
	Invitation newest = same == inviteList.end() ? invitation : *same;
	// One sender has one row: when A asks into room 9 after room 7, the row for 7 goes.
	std::erase_if(inviteList, [&](auto& other) { return other.uid == newest.uid; });
	inviteList.insert(inviteList.begin(), newest);  // the room of an older one may be gone
	Show();
}

void InviteUIPanel::RemoveInvite(const std::string& uid) {
	PATCHABLE(InviteUIPanel::RemoveInvite, this, uid);
	auto& inviteList = rows.list();
	auto gone = std::ranges::find(inviteList, uid, &Invitation::uid);
	// An unknown uid removes nothing, but the list is still redrawn, and the page closes if it is
	// empty.
	if (gone != inviteList.end()) inviteList.erase(gone);
	Show();
	if (rows.list().empty()) UIPage::ClosePage<PublicUIInvitePage>();
}

void InviteUIPanel::ChangeSize() {
	PATCHABLE(InviteUIPanel::ChangeSize, this);
	isSmall = !isSmall;
	Show();
}

void InviteUIPanel::Show() {
	PATCHABLE(InviteUIPanel::Show, this);
	constexpr float folded = 40, unfolded = 104;  // one row is seen, the others are reached by scrolling
	rows.show(
	    rows.list(), [](UIInviteItem& row, Invitation& invitation) { row.SetData(invitation); }, true);
	inviteCount->setText(std::to_string(rows.list().size()));
	imageHide->setRotation(isSmall ? 0 : 180);
	background->setSize({background->size().x, isSmall ? folded : unfolded});
}

// --- the page ---

PublicUIInvitePage::PublicUIInvitePage() : UIPage(UIType::Fixed, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/publicRes/prefabs/invite_panel";
	PATCHABLE_CONSTRUCTOR(PublicUIInvitePage);
}

void PublicUIInvitePage::AddInvite(const Invitation& invitation) {
	PATCHABLE(PublicUIInvitePage::AddInvite, this, invitation);
	gameObject->at<InviteUIPanel>("").AddInvite(invitation);
}

void PublicUIInvitePage::Accept(const Invitation& invitation) {
	PATCHABLE(PublicUIInvitePage::Accept, this, invitation);
	// Each request has to end in OnInvited or in Failed, which count it off again; otherwise
	// parked work would wait forever. That is why a lost request counts as failed too.
	++accepted;
	// A newer acceptance overrides what was parked behind an earlier one.
	otherwise = nullptr;
	ask("area.gloryHandler.invited", ReqRoomUser {invitation.roomNum, invitation.uid}, &PublicUIInvitePage::OnInvited,
	    invitation)
	    .onRefused([this](int code) {
		    showToast(*UIRoot::Instance->popupRoot, codeText(code));
		    Failed();
	    })
	    .onLost([this] { Failed(); });
}

void PublicUIInvitePage::OtherwiseDo(std::function<void()> next) {
	PATCHABLE(PublicUIInvitePage::OtherwiseDo, this, next);
	otherwise = std::move(next);
	// The member is emptied before the call, so the work may itself accept or park something
	// without having it wiped afterwards. It is called here untested, so next must hold a
	// function.
	if (accepted == 0) std::exchange(otherwise, nullptr)();
}

void PublicUIInvitePage::Failed() {
	PATCHABLE(PublicUIInvitePage::Failed, this);
	// With two invitations accepted, the first failure only takes the count from 2 to 1; the
	// second takes it to 0 and runs the parked work.
	if (--accepted == 0 && otherwise) std::exchange(otherwise, nullptr)();
}

// The player sits in that room now. The push listener opens it.
void PublicUIInvitePage::OnInvited(const RespInvited& answer, Invitation invitation) {
	PATCHABLE(PublicUIInvitePage::OnInvited, this, answer, invitation);
	--accepted;
	otherwise = nullptr;
	Room room;
	room.roomNum = invitation.roomNum;
	room.type = invitation.type;
	// Stored before the event goes out, so that whoever handles it already finds the new room. The
	// record is a fresh one, and nothing of an earlier room stays in it.
	OwnPlayer::room() = room;
	NotificationDelegCenter::getInstance().DispatchEvent("InvitePanel", {"inviteData", writeJson(answer)});
}
