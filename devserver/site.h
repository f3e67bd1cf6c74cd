#pragma once

#include <string>
#include <string_view>

// The pages of the game's site that the client links to: help, terms and the like. Empty for one there isn't.
std::string sitePage(std::string_view name);
