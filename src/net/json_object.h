#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>

// What travels on the game-server socket: keys keep their order. Whoever looks into one includes <nlohmann/json.hpp>,
// which is slow to compile; to hand one on, this will do.
using JsonObject = nlohmann::ordered_json;

// JSON from a server: an object, or none. Nesting has a limit, since copying and writing go as deep as it does.
std::optional<JsonObject> parseObject(std::string_view text);
// Texts that aren't valid UTF-8 are mended instead of refused.
std::string writeObject(const JsonObject& object);
// Servers write whole numbers as numbers or as decimal text; none for anything else.
std::optional<int64_t> numberIn(const JsonObject& object, const char* key);
