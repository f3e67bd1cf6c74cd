#pragma once

#include <optional>
#include <string>
#include <string_view>

// Values of what the game servers send, as nlohmann::json or nlohmann::ordered_json. A number may come as a number or
// as its digits, an object as itself or as its JSON text. None where the key is missing or the value doesn't fit.
namespace MessageValues {

// Discarded when it isn't JSON. Throws when it is nested deeper than anybody means it: writing that again would take
// the whole stack.
template <class Json>
Json parse(std::string_view text);

template <class Json>
std::optional<std::string> text(const Json& message, const char* key);

template <class Json>
std::optional<int> number(const Json& message, const char* key);

// An object or a list.
template <class Json>
std::optional<Json> parsed(const Json& message, const char* key);

}  // namespace MessageValues
