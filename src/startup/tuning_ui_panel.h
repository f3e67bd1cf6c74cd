#pragma once

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

// Three levels of graphics quality. One that suits the device is chosen already; every choice holds at once and is
// remembered, so that the player can leave at any moment.
class TuningUIPanel : public Component {
public:
	FIELDS(TuningUIPanel, Component, PtOnBtn, PtOffBtn, JxOnBtn, JxOffBtn, LcOnBtn, LcOffBtn, Btn)

private:
	void Awake() override;
	void Choose(int level);
	void SetQ();
	void Language();
	void Confirm();

	// For each level what shows it chosen, and the button that chooses it.
	Ref<Object> PtOnBtn, PtOffBtn, JxOnBtn, JxOffBtn, LcOnBtn, LcOffBtn;
	Ref<Button> Btn;
};
