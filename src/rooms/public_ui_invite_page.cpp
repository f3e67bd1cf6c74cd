/*
 * Shows the invitations into rooms as a list that can be folded. The page passes each one to the
 * panel, which keeps them in inviteList, at most one for a sender, and redraws its rows from
 * there. Accepting asks the server first, refusing doesn't; both then take the entry out through
 * the panel, which closes the page after the last one.
 */
#include "rooms/public_ui_invite_page.h"

#include "framework/framework.h"
#include "framework/looper/notification_deleg_center.h"
#include "framework/utils/message_values.h"
#include "widgets/item_cell.h"
#include "tables/global_configure_table.h"

using namespace MessageValues;

// --- a row ---

void UIInviteItem::Awake() {
	PATCHABLE(UIInviteItem::Awake, this);
	::onClick(*btnJieshou, "", this, &UIInviteItem::Invited);
	::onClick(*btnJujue, "", this, &UIInviteItem::Remove);
}

void UIInviteItem::SetData(const JsonObject& invitation) {
	PATCHABLE(UIInviteItem::SetData, this, invitation);
	constexpr int avatars = 5;
	// Kept because both buttons read the sender from it later, and accepting reads the room too.
	data = invitation;
	if (auto name = text(data, "nickname")) txtName->setText(*name);
	if (auto icon = number(data, "head")) showItemIcon(*head, GlobalConfigureTable::GetGlobalById(avatars, *icon));
	if (auto type = number(data, "type"))
		if (auto* mode = GlobalConfigureTable::valGameTypes.find(*type)) txtType->setText(mode->name);
}

void UIInviteItem::Invited() {
	PATCHABLE(UIInviteItem::Invited, this);
	auto* client = static_cast<TamberClient*>(SavedContext::s_client.get());
	// Without a client nothing is sent and the invitation stays in the list.
	if (!client) return;
	// Captures a copy: Remove below redraws the rows, which can put another invitation into data
	// before the answer arrives.
	auto accepted = [invitation = data](const JsonObject& answer) {
		if (text(answer, "code") == "200") {
			Room room;
			room.roomNum = text(invitation, "roomNum").value_or("");
			room.type = number(invitation, "type").value_or(0);
			SavedData::s_instance->room = room;
		}
		// Dispatched whatever the code is, so a listener has to look at the code itself.
		NotificationDelegCenter::getInstance().DispatchEvent("InvitePanel", {"inviteData", answer});
	};
	client->request("area.gloryHandler.invited",
	                {{"roomNum", text(data, "roomNum").value_or("")}, {"uid", text(data, "uid").value_or("")}},
	                accepted);
	Remove();
}

void UIInviteItem::Remove() {
	PATCHABLE(UIInviteItem::Remove, this);
	object().getInParents<InviteUIPanel>()->RemoveInvite(text(data, "uid").value_or(""));
}

// --- the list ---

void InviteUIPanel::Awake() {
	PATCHABLE(InviteUIPanel::Awake, this);
	// The template is the first row itself, and further rows are copies of it.
	inviteItemList = {item};
	::onClick(*btnHide, "", this, &InviteUIPanel::ChangeSize);
}

void InviteUIPanel::AddInvite(const JsonObject& invitation) {
	PATCHABLE(InviteUIPanel::AddInvite, this, invitation);
	auto same = [&](const char* key) {
		return std::ranges::find_if(inviteList, [&](auto& known) { return text(known, key) == text(invitation, key); });
	};
	// A room that is listed already is ignored, whoever asks. Otherwise a sender's new invitation
	// takes the place of the old one: after A asks into room 7, B asking into 7 adds nothing,
	// while A asking into 8 turns the entry into one for 8.
	if (same("roomNum") != inviteList.end()) return;
	if (auto sender = same("uid"); sender != inviteList.end())
		*sender = invitation;
	else
		inviteList.push_back(invitation);
	Show();
}

void InviteUIPanel::RemoveInvite(const std::string& uid) {
	PATCHABLE(InviteUIPanel::RemoveInvite, this, uid);
	// A missing uid counts as "", which is also what a row without one passes in.
	auto gone = std::ranges::find_if(inviteList, [&](auto& known) { return text(known, "uid").value_or("") == uid; });
	if (gone != inviteList.end()) inviteList.erase(gone);
	Show();
	if (inviteList.empty()) UIPage::ClosePage<PublicUIInvitePage>();
}

void InviteUIPanel::ChangeSize() {
	PATCHABLE(InviteUIPanel::ChangeSize, this);
	isSmall = !isSmall;
	Show();
}

void InviteUIPanel::Show() {
	PATCHABLE(InviteUIPanel::Show, this);
	constexpr float folded = 50, head = 58, row = 84;
	constexpr size_t mostRows = 3;  // the rest is reached by scrolling
	while (inviteItemList.size() < inviteList.size()) inviteItemList.push_back(&instantiate(*item, item->parent()));
	// Rows are reused by position and never destroyed here; those beyond the list are hidden.
	for (size_t i = 0; i < inviteItemList.size(); ++i) {
		inviteItemList[i]->setActive(i < inviteList.size());
		if (i < inviteList.size()) inviteItemList[i]->get<UIInviteItem>()->SetData(inviteList[i]);
	}
	inviteCount->setText(std::to_string(inviteList.size()));
	imageHide->setRotation(isSmall ? 0 : 180);
	// One invitation gives 58 + 84 = 142, five are held at three rows and give 58 + 252 = 310. An
	// empty list keeps the height of one row.
	float rows = float(std::clamp<size_t>(inviteList.size(), 1, mostRows));
	background->setSize({background->size().x, isSmall ? folded : head + row * rows});
}

// --- the page ---

PublicUIInvitePage::PublicUIInvitePage() : UIPage(UIType::Fixed, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/publicRes/prefabs/invite_panel";
	PATCHABLE_CONSTRUCTOR(PublicUIInvitePage);
}

void PublicUIInvitePage::AddInvite(const JsonObject& invitation) {
	PATCHABLE(PublicUIInvitePage::AddInvite, this, invitation);
	gameObject->at<InviteUIPanel>("").AddInvite(invitation);
}
