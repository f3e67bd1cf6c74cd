#pragma once

#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>
#include <string>

#include "framework/utils/text.h"

// Values of what the game servers send. A number may come as a number or as its digits, an object as itself or as its
// JSON text. None where the key is missing or the value doesn't fit.
namespace MessageValues {

// Discarded when it isn't JSON. Throws when it is nested deeper than anybody means it: writing that again would take
// the whole stack.
template <class Json>
Json parse(std::string_view text) {
	constexpr int deepest = 100;
	auto shallow = [](int depth, typename Json::parse_event_t, Json&) {
		return depth <= deepest ? true : throw std::length_error("JSON is nested too deep");
	};
	return Json::parse(text, shallow, false);
}

template <class Json>
std::optional<std::string> text(const Json& message, const char* key) {
	auto found = message.is_object() ? message.find(key) : message.end();
	if (found == message.end() || found->is_null()) return std::nullopt;
	if (found->is_string()) return found->template get<std::string>();
	return found->dump(-1, ' ', false, Json::error_handler_t::replace);
}

template <class Json>
std::optional<int> number(const Json& message, const char* key) {
	auto digits = text(message, key);
	return digits ? parseInt(*digits) : std::nullopt;
}

// An object or a list.
template <class Json>
std::optional<Json> parsed(const Json& message, const char* key) {
	auto json = text(message, key);
	Json value = json ? parse<Json>(*json) : Json();
	if (!value.is_structured()) return std::nullopt;
	return value;
}

}  // namespace MessageValues
