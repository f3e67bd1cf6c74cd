#pragma once

#include "startup/account/account_panel.h"

// Makes an account. The server has proposed a name and a password, which the player may change. A picture of the new
// account's name is kept among the device's photos, then the player is signed in.
class RegisterPanel : public AccountPanel {
private:
	void Awake() override;
	void OnEnable() override;
	void Press();
	Routine Register(std::string account, std::string password);
	void registered(const std::string& account, const std::string& password);
	void ScreenShot();
	void Login();

	static constexpr int hasAccount = 1001;
	bool get = true;          // false while a registration is on its way
	ReqThirdRegister unsure;  // nobody knows whether it made the account
};
