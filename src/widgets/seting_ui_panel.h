#pragma once

#include "engine/core/component.h"

// The settings, at home and over a match: how loud music and sounds are. What the player changes holds at once and is
// remembered.
class SetingUIPanel : public Component {
public:
	enum Host { Home, Match };
	void SetData(int host);

private:
	void Awake() override;
	void Close();

	int type = Home;
};
