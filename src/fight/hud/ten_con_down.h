#pragma once

#include "engine/canvas/graphic.h"

// The last ten seconds, one by one, and a word when the last minute begins: each pops up below the clock and is gone
// before the next. It sits on the text that shows them.
class TenConDown : public Component {
public:
	void SetData(int time);  // seconds left: 0 to 11, or 60

private:
	void Awake() override;
	void ResetTime();
	Routine ChangeSize();

	Ref<Text> downText;
	int wait = 0;
};
