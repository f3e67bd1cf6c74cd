#pragma once

#include <memory>

#include "framework/pages/ui_page.h"
#include "net/records/social.h"

class UIHeadAdd;

// The profile of another player, whose uid is its data: who he is, how well he duels, and a button to follow him.
class HomeUIPage : public UIPage {
public:
	HomeUIPage();
	~HomeUIPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

private:
	class Controller;
	void ReUpdate(const JsonFriendInfo& card);
	void Follow();
	void ShowFollow(bool isFollowed);

	std::string uid;
	int gender = 0;
	Ref<UIHeadAdd> uiheadadd;
	std::unique_ptr<Controller> m_controller;
};
