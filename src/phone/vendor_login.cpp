/*
 * Asks the maker's account service to sign in as soon as the component starts, and keeps what is
 * reported back. Awake publishes the component as instance; the service gets a reference to it and
 * can answer through LoginHwOK and HwPhone.
 */
#include "phone/vendor_login.h"

#include "engine/core/patch.h"

std::unique_ptr<VendorAccounts> VendorAccounts::service = std::make_unique<VendorAccounts>();

void VendorAccounts::signIn(VendorLogin&) {
	logInfo("this device has no accounts of its maker");
}

void VendorLogin::Awake() {
	PATCHABLE(VendorLogin::Awake, this);
	instance = this;
}

void VendorLogin::Start() {
	PATCHABLE(VendorLogin::Start, this);
	// Cleared before Login, because a service may report at once and HwPhone sets it.
	isHw = false;
	Login();
}

void VendorLogin::Login() {
	PATCHABLE(VendorLogin::Login, this);
	LoginToVendor();
}

void VendorLogin::LoginToVendor() {
	PATCHABLE(VendorLogin::LoginToVendor, this);
	VendorAccounts::service->signIn(*this);
}

void VendorLogin::LoginHwOK(const std::string& text) {
	PATCHABLE(VendorLogin::LoginHwOK, this, text);
	loginOK = text;
}

void VendorLogin::HwPhone(const std::string& text) {
	PATCHABLE(VendorLogin::HwPhone, this, text);
	isHw = true;
}

void VendorLogin::Hw(const std::string& text) {
	PATCHABLE(VendorLogin::Hw, this, text);
}
