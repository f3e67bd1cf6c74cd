#pragma once

#include <string>
#include <vector>

// What a hero says again and again.
std::vector<std::string> catchphrasesOf(int hero);
