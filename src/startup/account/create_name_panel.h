#pragma once

#include "startup/account/account_panel.h"

// A new player chooses a mage and a name.
class CreateNamePanel : public AccountPanel {
private:
	void Awake() override;
	void OnEnable() override { input("input_name").focus(); }
	void Update() override;
	void Choose(bool boy);
	void CheckBoyImg();
	void RandomName();
	Routine CreateName();

	bool isBoy = true;
};
