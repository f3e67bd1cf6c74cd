#pragma once

#include <memory>

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"

// The player's own page: avatar, name and signature, which can be changed here, the way out, and two tabs that fill
// themselves, ranks and records. Its data is 1 to open on the ranks.
class InfoUIPage : public UIPage {
public:
	InfoUIPage();
	~InfoUIPage() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void publicUIHeadEdit();  // the avatar or its frame has changed
	void Helps();

private:
	class Controller;
	enum Change { Nickname = 1, Signature = 2 };  // as the server counts

	void ShowPlayer();
	void BindAccount();
	void EditName();
	void ConfirmName();
	void EditSignature();
	void ConfirmSignature();
	void Changed(int what, const std::string& text);
	void LogOut();

	std::unique_ptr<Controller> m_controller;
	Ref<Object> account;                                // the first tab's panel
	Ref<Object> ChangeName, InputName, InputAutograph;  // over it: no card left, a new name, a new signature
	double time_refresh = -2;                           // when a signature was confirmed last
};
