#pragma once

#include <string>
#include <vector>

#include "engine/canvas/atlas.h"
#include "engine/canvas/graphic.h"

// The letters of a text, placed: made anew only when its words, its font or its room change.
struct TextLayout {
	struct Letter {
		AtlasRegion fill, outline;
		Vec2 place, outlinePlace;  // of the upper left corner, in pixels from the rectangle's upper left corner, y down
		bool colored = false;      // an emoji
		bool tinted = false;       // by a tag
		Color color;
	};
	std::vector<Letter> letters;
	// Of a text that is being typed, from the upper left corner, too.
	Rect caret;                // no wider than nothing
	std::vector<Rect> marked;  // the ground below its lines

	// What it was made for.
	Vec2 room;
	float density = 0;
	uint32_t atlasAge = 0;

	static int takeCount();  // how many were made since the last call
};

// How a text is to be set; the room and the size in pixels.
struct TextSetting {
	std::string_view text, font;
	float size = 26, lineSpacing = 1;
	Vec2 room;
	Text::Align align = Text::Align::Center;
	Text::Rise rise = Text::Rise::Middle;
	Text::Fit fit = Text::Fit::Shrink;
	int outline = 0;  // its width
	bool plain = false;
};
TextLayout layOut(const TextSetting& setting, Atlas& atlas);
Vec2 measure(const TextSetting& setting);  // in pixels; lines break at the room's width unless that is 0
