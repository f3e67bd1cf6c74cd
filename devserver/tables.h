#pragma once

#include <nlohmann/json.hpp>
#include <string>

// A design table as the game has it, content/bundles/data/NAME.json; null when there is none.
const nlohmann::json& designTable(const std::string& name);
