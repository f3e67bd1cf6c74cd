#pragma once

#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "net/json_object.h"
#include "net/protobuf.h"

enum class MessageType { MSG_REQUEST, MSG_NOTIFY, MSG_RESPONSE, MSG_PUSH };

struct Message {
	MessageType type {};
	std::string route;  // "connector.entryHandler.entry", or the name of a push
	uint32_t id = 0;    // of the request that is answered; 0 for pushes
	JsonObject data;
};

// Turns requests into the bodies of data packages and received bodies back into messages. Each connection has
// its own: the handshake may bring short codes for routes, and schemas that replace the JSON text of some.
class MessageProtocol {
public:
	static constexpr size_t MSG_Route_Limit = 255;  // longest route sent as text, in bytes
	static constexpr int MSG_Route_Mask = 1;        // the route travels as a code
	static constexpr int MSG_Type_Mask = 7;         // after shifting the flags by one

	explicit MessageProtocol(const JsonObject& dict = JsonObject::object(),
	                         const JsonObject& serverProtos = JsonObject::object(),
	                         const JsonObject& clientProtos = JsonObject::object());

	// With id 0 a notification, which nobody answers.
	std::string encode(const std::string& route, uint32_t id, const JsonObject& message);
	// None for what makes no sense: an answer nobody waits for, a request from the server, text that is no object.
	// Broken bytes throw as well.
	std::optional<Message> decode(std::string_view body);

	size_t waiting() const { return reqMap.size(); }  // requests without an answer so far

private:
	std::unordered_map<std::string, uint16_t> dict;
	std::unordered_map<uint16_t, std::string> abbrs;
	std::unordered_map<uint32_t, std::string> reqMap;
	Protobuf protobuf;
};
