#pragma once

#include "framework/pages/ui_page.h"

// Where the player chooses what kind of duel it shall be, and reads what that is about.
class BeginGameBtn : public UIPage {
public:
	BeginGameBtn();
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void BeginBtn();

private:
	struct Mode;
	static const Mode modes[4];

	void Language();
	void Choose(const Mode& mode);
	void Mark(const Mode& mode, int introduction);
	void PointAt(std::string_view button);  // in the lesson about it

	const Mode* chosen = modes;
};
