#pragma once

#include "startup/account/account_panel.h"

// The start button, with help and the way to another device beside it.
class StartPanel : public AccountPanel {
private:
	void Awake() override;
	void Begin();
	void GoLogin();
	void Login();
	void LoginVendor(const std::string& vendorId);
	void Help();
};
