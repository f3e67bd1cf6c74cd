#pragma once

#include "engine/canvas/widgets.h"

// What somebody says of himself. A long one is written smaller, so that it stays in its place.
inline void showMotto(Text& text, const std::string& motto) {
	text.setText(motto);
	text.setFit(Text::Fit::Wrap);
	if (text.preferredSize().y > text.object().size().y) text.setFit(Text::Fit::Shrink);
}
