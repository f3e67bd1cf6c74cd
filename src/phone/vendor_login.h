#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/component.h"

class VendorLogin;

// The accounts of a phone's maker. This device has none.
class VendorAccounts {
public:
	static std::unique_ptr<VendorAccounts> service;

	virtual ~VendorAccounts() = default;
	virtual void signIn(VendorLogin& bridge);  // reports to its three last methods, now or later
};

// Signs the player in with the phone maker's account. A build for such a phone puts it on the main canvas, where the
// start button finds it.
class VendorLogin : public Component {
public:
	static inline Ref<VendorLogin> instance;
	std::string loginOK;  // the account, once it is signed in
	bool isHw = false;    // the phone is one of that maker's

	void Login();
	void LoginToVendor();
	void LoginHwOK(const std::string& text);
	void HwPhone(const std::string& text);
	void Hw(const std::string& text);

private:
	void Awake() override;
	void Start() override;
};
