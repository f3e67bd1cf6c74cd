#pragma once

#include <array>
#include <memory>

#include "framework/pages/ui_page.h"
#include "net/records/social.h"
#include "social/ui_friend_item.h"
#include "widgets/rows.h"

// Whom the player follows, who follows him, and whom he could follow. He looks up others by their names, opens their
// profiles, and parts with those he has had enough of.
class FriendUIPage : public UIPage {
public:
	// Of a list, and of whom to remove: somebody he follows, or a fan.
	enum ListType { FollowList = 1, MutualList, FanList };

	FriendUIPage();
	~FriendUIPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

	// --- for the rows ---
	void Follow(const std::string& uid, Button& button);
	void Choose(const JsonFriends& who);  // or put him back
	void AskToRemove(const JsonFriends& who, int list);

	// --- for the question whether he is sure ---
	struct Leaving {
		JsonFriends who;
		int list = FollowList;
	};
	const Leaving& leaving() const { return m_leaving; }
	void OnClickConfirm();

private:
	class Controller;
	using Tab = UIFriendItem::Tab;

	void ChooseTab(int tab);
	void checTab(int tab);
	void CreateItem(std::vector<JsonFriends> list, int tab);
	void ClearData(int tab);
	void Draw();
	void ableFriend(bool isOk);
	void ShowBottom(int tab);
	void SetFollowed(const std::string& uid);
	void setPlayerInfoData(const JsonUserInfo0& info);
	bool IsTooSoon();
	void Reload();
	void Filter();
	void Search();
	void Helps();

	std::array<Rows<UIFriendItem, JsonFriends>, 3> Items;
	std::array<Ref<Object>, 3> nullObj;  // shown when nobody is in the list
	Ref<Object> playerInfoObj;
	JsonFriends chosen;  // the row that is open; nobody when his uid is empty
	Leaving m_leaving;
	int tabIndex = 0;
	int asked = 0;  // lists so far: only the newest one's answer is drawn
	bool isfriend = false;
	double time_refresh = 0;
	std::unique_ptr<Controller> m_controller;
};

// Asks whether the player wants to part with somebody. The friends page says with whom.
class MoveFriendUIPage : public UIPage {
public:
	MoveFriendUIPage();
	void Awake(Object& go) override;
	void Refresh() override;
	void Hide() override;
};
