#pragma once

#include "engine/core/component.h"
#include "engine/core/delegate.h"

// Explains the page it lies on, a picture after the other; every tap goes on, the last one closes it. Its template has
// the pictures as children, then the line that says to tap, then the button over everything.
class HelpUIPanel : public Component {
public:
	// Lays it over the page, or shows it again: at "NoHotFix/privateRes/prefabs/HelpUI/" and the name.
	static HelpUIPanel* over(Object& page, std::string_view name);

	void Setdata();  // from the first picture
	Signal<> closed;

private:
	void Awake() override;
	void Next();
	size_t pages() const;
	size_t n = 0;  // the picture shown
};
