#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

// Colours, fonts and the styles of panels, buttons, frames and badges, from content/theme/theme.xml.
// Templates and code name them; only the theme knows what they look like.
namespace Theme {

// Read from the content folder when first needed. Throws when the file is missing or broken.
void load(const std::string& folder);

// A colour of the theme or "#RRGGBB", "#RRGGBBAA"; "gold@.5" is half transparent. White for an unknown name.
Color color(std::string_view text);
bool hasColor(std::string_view text);

struct Font {
	std::vector<std::string> files;  // what a file lacks comes from the next
	float scale = 1;                 // evens out fonts that run large or small
	float raise = 0;                 // moves letters up, in parts of their size
	Color top, bottom;               // a gradient over each letter, multiplied with the text's colour
};
const Font& font(std::string_view name);  // "" is the body font, also for an unknown name

struct Style {
	std::string normal, pressed, disabled, on;  // looks; the last three may be empty
};
const Style* style(std::string_view name);  // none when there is none
std::vector<std::string> styleNames();

}  // namespace Theme
