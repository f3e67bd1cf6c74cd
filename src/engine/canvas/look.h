#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/canvas/bitmap.h"

// What a picture, panel or button is painted like: layers from back to front, written as one line of text.
//
//	circle fill:violet>night stroke:gold/4 glow:gold/12; 🧙 size:70 at:0,4
//
// docs/content.md lists all layers and what can be said of them.
class Look {
public:
	// Never fails: what it can't read is logged once and left out. Kept for good; there are as many as pictures. Any
	// thread may ask and paint.
	static const Look& of(const std::string& text);

	// When it is nothing but frames over its whole rectangle, the middle can be stretched sideways; this is the
	// width on each side that can't. 0 when it has to be painted at its full width.
	float sliceWidth() const { return slice; }
	// The colours of a full rectangle at its back, from its upper to its lower edge; transparent without one. They
	// stand in for the look until it is painted.
	std::pair<Color, Color> ground() const { return back; }

	// That rectangle in the middle of a sheet with room for shadows and glows. `native` is the size its lengths are
	// meant for; at another size they grow with it. `density` is pixels in a canvas unit.
	// A `plain` scene is painted without what only hangs in its air.
	Sheet paint(Vec2 size, Vec2 native, float density, bool plain = false) const;

	struct Layer;

private:
	std::vector<std::shared_ptr<const Layer>> layers;
	float slice = 0;
	std::pair<Color, Color> back {{0, 0, 0, 0}, {0, 0, 0, 0}};
};

// A look as it is wanted on the screen.
struct LookOrder {
	std::string text;
	char kind = ' ';  // as it is; 'g' without colours; 'w' all white, for light
	Vec2 size, native;
	float sharp = 1;
	bool plain = false;  // without what only hangs in its air
	std::string key;     // its name in the atlas
	bool isSeen = true;  // no loading page lies over it

	Bitmap paint() const;
};
