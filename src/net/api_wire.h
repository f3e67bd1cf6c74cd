#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/json.h"
#include "engine/platform/web_request.h"

// How requests and answers of the HTTP API travel: a POST with one form field that holds the request's JSON, and
// JSON back, escaped like a form value and sometimes in a pair of quotes. Bodies hold tokens and passwords: none
// of this is ever logged.
namespace ApiWire {
std::string escape(std::string_view text);
std::string unescape(std::string_view text);

// The POST of a request's JSON text.
WebRequest::Options post(std::string_view json);
// The JSON text of an answer's body; none when it can't be one.
std::optional<std::string> decode(std::string_view body);

// Fills the record from an answer's JSON. False when that isn't a JSON object.
template <class T>
bool read(std::string_view json, T& answer) {
	size_t start = json.find_first_not_of(" \t\r\n");
	return start != json.npos && json[start] == '{' && readJson(json, answer);
}
}  // namespace ApiWire
