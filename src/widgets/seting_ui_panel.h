#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

// The settings, at home and over a match: how loud music and sounds are, how fine the pictures, how many sparks. What
// the player changes holds at once and is remembered.
class SetingUIPanel : public Component {
public:
	enum Host { Home, Match };
	void SetData(int host);

	static void SetQ();  // lets what is remembered of pictures and sparks hold

private:
	struct Option;
	static const Option options[6];

	void Awake() override;
	void OnEnable() override { Show(); }
	void Show();  // what holds now: the other panel may have changed it
	void Choose(const Option& option);
	void Close();

	Ref<Object> exit, feedback;
	int type = Home;
};
