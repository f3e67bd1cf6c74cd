/*
 * Reads and writes the JSON objects of the game-server socket with nlohmann::json, giving none
 * instead of a value that has the wrong kind.
 */
#include "net/json_object.h"

#include <charconv>
#include <nlohmann/json.hpp>

#include "framework/utils/message_values.h"

std::optional<JsonObject> parseObject(std::string_view text) {
	auto value = MessageValues::parse<JsonObject>(text);
	if (!value.is_object()) return {};
	return value;
}

std::optional<int64_t> numberIn(const JsonObject& object, const char* key) {
	auto value = object.find(key);
	if (value == object.end()) return {};
	if (value->is_number_integer()) return value->get<int64_t>();
	if (!value->is_string()) return {};
	auto& text = value->get_ref<const std::string&>();
	int64_t number = 0;
	auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	// The whole text has to be a number: "12" gives 12, while "12a", " 12", an empty text and
	// values beyond 64 bits give none.
	if (error != std::errc() || rest != text.data() + text.size()) return {};
	return number;
}

std::string writeObject(const JsonObject& object) {
	return object.dump(-1, ' ', false, JsonObject::error_handler_t::replace);
}
