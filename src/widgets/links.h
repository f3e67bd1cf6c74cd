#pragma once

#include <string_view>

// Opens a page of the game's site in the player's browser, by its key in the link table. False when there is none, or
// when it isn't a web address.
bool openLink(std::string_view key);
