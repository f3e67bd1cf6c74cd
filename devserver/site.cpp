/*
 * Builds the small information pages of the site from a constant table. A page is looked up by its
 * exact name, and its title and text are put into one shared HTML frame with its style.
 */
#include "devserver/site.h"

namespace {

struct Page {
	std::string_view name, title, text;
};

// Title and text go into the page as they stand, without escaping, so a new entry has to be valid
// HTML. Names should differ, since the first match wins.
constexpr Page pages[] = {
    {"help", "Help",
     "<p>Walk with the left stick or with the arrow keys. Your spells lie on the right: tap one to cast it.</p>"
     "<p>Your wand finds mages by itself. To aim at a crate, a chest or the boss, tap the crosshair.</p>"
     "<p>Crystals in the arena make you grow. Standing still makes you a target.</p>"
     "<p>Your data moves to another device with a transfer code, which the title screen makes.</p>"},
    {"support", "Support", "<p>These are the local servers, so support is whoever started them. Bring tea.</p>"},
    {"terms", "Terms of use",
     "<p>Be kind to the other pupils. Don't cheat: the Lamp notices.</p>"
     "<p>These servers run on your own machine, and you may stop them whenever you like.</p>"},
    {"privacy", "Privacy",
     "<p>The local servers keep your name, your progress and the identity of your device in a file on this machine. "
     "Nothing leaves it.</p><p>Delete the folder .dev to be forgotten.</p>"},
    {"personal-data", "Personal data", "<p>All there is lies in the folder .dev on this machine.</p>"},
    {"trade-law", "Trade law", "<p>Nothing is sold here. Coins on these servers are worth their weight in moths.</p>"},
};

}  // namespace

std::string sitePage(std::string_view name) {
	for (auto& page : pages) {
		if (page.name != name) continue;
		std::string title(page.title);
		// The title is a std::string so that the pieces can be joined with +, which a string_view
		// doesn't offer alongside literals.
		return "<!doctype html><html lang=en><meta charset=utf-8><title>" + title +
		       " - Wickmoor</title><style>body{font:18px/1.6 sans-serif;max-width:34em;margin:4em auto;padding:0 1em;"
		       "color:#eee4ff;background:#241a3d}h1{color:#ffd98a}</style><h1>" +
		       title + "</h1>" + std::string(page.text);
	}
	// An unknown name gives an empty string, which the caller can tell from a page.
	return {};
}
