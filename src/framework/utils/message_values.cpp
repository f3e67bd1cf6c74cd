#include "framework/utils/message_values.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "framework/utils/text.h"

namespace MessageValues {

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

template <class Json>
std::optional<Json> parsed(const Json& message, const char* key) {
	auto json = text(message, key);
	Json value = json ? parse<Json>(*json) : Json();
	if (!value.is_structured()) return std::nullopt;
	return value;
}

#define FOR_JSON(Json)                                                        \
	template Json parse<Json>(std::string_view);                              \
	template std::optional<std::string> text<Json>(const Json&, const char*); \
	template std::optional<int> number<Json>(const Json&, const char*);       \
	template std::optional<Json> parsed<Json>(const Json&, const char*);
FOR_JSON(nlohmann::json)
FOR_JSON(nlohmann::ordered_json)
#undef FOR_JSON

}  // namespace MessageValues
