#pragma once

#include <functional>
#include <string>

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"
#include "pushes/room_records.h"
#include "widgets/rows.h"

class InviteUIPanel;

// One invitation of the list: who asks, into what kind of duel, and the answer.
class UIInviteItem : public Component {
public:
	void SetData(const Invitation& invitation);

	Ref<Text> txtName, txtType;
	Ref<Image> head;
	Ref<Object> btnJieshou, btnJujue;  // accept, reject

	FIELDS(UIInviteItem, Component, txtName, txtType, head, btnJieshou, btnJujue)

private:
	void Awake() override;
	void Invited();
	void Remove();
	Invitation data;
};

// The pending invitations in the corner of the screen, with their number. The player can fold it away.
class InviteUIPanel : public Component {
public:
	void AddInvite(const Invitation& invitation);
	void RemoveInvite(const std::string& uid);
	void ChangeSize();  // folds or unfolds

	Ref<Object> background, btnHide, imageHide;
	Ref<Text> inviteCount;
	Ref<Object> item;  // the row that all are copies of

	FIELDS(InviteUIPanel, Component, background, btnHide, imageHide, inviteCount, item)

private:
	void Awake() override;
	void LateUpdate() override;
	void Show();
	Rows<UIInviteItem, Invitation> rows;  // one of each sender, the newest first
	bool isSmall = false;
	float middle = 0;  // where it hangs in the lobby and in rooms
};

// Lies over whatever page is open while friends ask the player into their rooms.
class PublicUIInvitePage : public UIPage {
public:
	PublicUIInvitePage();
	void AddInvite(const Invitation& invitation);
	void Accept(const Invitation& invitation);

	// Runs it now, or when the friend's room, into which the player was just going, turns out to be closed to him: the
	// server seats him in one room after the other, and the last one counts.
	void OtherwiseDo(std::function<void()> next);

private:
	void OnInvited(const RespInvited& answer, Invitation invitation);
	void Failed();

	int accepted = 0;  // that have no answer yet
	std::function<void()> otherwise;
	SocketRequests ask {this};
};
