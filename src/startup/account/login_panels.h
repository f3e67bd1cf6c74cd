#pragma once

#include "startup/account/account_panel.h"

// The account build's question how to sign in. There is one way.
class LoginModelPanel : public AccountPanel {
private:
	void Awake() override;
};

// The guest build's first panel: signs in with the device.
class LoginModelPanel2 : public AccountPanel {
private:
	void Awake() override;
	void Login();
};

// Name and password of an account. They are filled in when this device remembers them.
class LoginPanel : public AccountPanel {
private:
	void Awake() override;
	void OnEnable() override;
	void Confirm();
	void Login();
	Routine Register();  // asks the server to propose an account for the registration panel
};

// A name has to be more than blanks; says so to the player when it isn't.
bool checkName(StartPage& page, const std::string& name);
// Passwords have 6 to 12 characters; says so to the player when one doesn't.
bool checkPassword(StartPage& page, const std::string& password);
