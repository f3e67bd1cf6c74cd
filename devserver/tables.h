#pragma once

#include <nlohmann/json.hpp>
#include <string>

// A design table as the game has it, content/bundles/data/NAME.json; null when there is none.
const nlohmann::json& designTable(const std::string& name);
// The first row of a table with that number; null when there is none.
const nlohmann::json* designRow(const std::string& table, int id, const char* key = "id");
