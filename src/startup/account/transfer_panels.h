#pragma once

#include "startup/account/account_panel.h"

// Asks which way a guest's account shall go: to another device, or from one.
class MigrationMainPanel : public AccountPanel {
private:
	void Awake() override;
};

// A transfer code with its password. The old device sets them, the new one must know them.
class TransferPanel : public AccountPanel {
protected:
	void Awake() override;
	void Confirm();
	void Cancel();
	void clear();
	Routine Transfer();
	// The request carries code and password; `accepted` runs when the server has agreed.
	virtual void complete(ReqThirdTransfer& request) = 0;
	virtual void accepted() {}

private:
	ReqThirdTransfer unsure;  // nobody knows whether it was done
};

// On the old device.
class MigrationPanel : public TransferPanel {
	void complete(ReqThirdTransfer& request) override;
	void accepted() override;
};

// On the new device, which then signs in as the account that came over.
class DataTransferPanel : public TransferPanel {
	void complete(ReqThirdTransfer& request) override;
	void accepted() override;
	void Login();
};
