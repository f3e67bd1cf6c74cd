/*
 * Builds the bodies of outgoing messages and reads incoming ones. A body is a flag byte, a varint
 * id for requests and answers, the route as a code or as text after its length, and the content by
 * schema or as JSON. An answer carries no route, so encode keeps that of a request under its id
 * until decode takes it out.
 */
#include "net/message_protocol.h"

#include <stdexcept>

MessageProtocol::MessageProtocol(const JsonObject& routes, const JsonObject& serverProtos,
                                 const JsonObject& clientProtos)
    : protobuf(clientProtos, serverProtos) {
	for (auto& [route, value] : routes.items()) {
		auto code = uint16_t(numberIn(routes, route.c_str()).value());
		dict[route] = code;
		abbrs[code] = route;
	}
}

std::string MessageProtocol::encode(const std::string& route, uint32_t id, const JsonObject& message) {
	if (route.size() > MSG_Route_Limit) throw std::length_error("Route is too long!");
	auto type = id ? MessageType::MSG_REQUEST : MessageType::MSG_NOTIFY;
	// The type sits above the lowest bit, which marks a route code: a notification starts as 1 <<
	// 1 = 2 and becomes 3 with a code.
	std::string out(1, char(int(type) << 1));
	if (id) Varint::append(out, id);
	if (auto code = dict.find(route); code != dict.end()) {
		out[0] |= MSG_Route_Mask;
		// High byte first, as decode reads it: code 300 goes out as 1 and 44.
		out += char(code->second >> 8);
		out += char(code->second);
	} else {
		out += char(route.size());
		out += route;
	}
	out += protobuf.encodes(route) ? protobuf.encode(route, message) : writeObject(message);
	if (id) reqMap.emplace(id, route);
	return out;
}

std::optional<Message> MessageProtocol::decode(std::string_view body) {
	auto take = [&](size_t count) {
		if (count > body.size()) throw std::out_of_range("a message ends before its content");
		auto part = body.substr(0, count);
		body.remove_prefix(count);
		return part;
	};
	auto byte = [&] { return uint8_t(take(1)[0]); };

	int flag = byte();
	Message message;
	message.type = MessageType(flag >> 1 & MSG_Type_Mask);
	if (message.type == MessageType::MSG_RESPONSE) {
		uint64_t id = Varint::take(body);
		// A larger id must not be cut to 32 bits: 4294967297 would become 1 and take the route of
		// request 1.
		auto asked = id <= UINT32_MAX ? reqMap.extract(uint32_t(id)) : decltype(reqMap)::node_type {};
		if (!asked) return {};
		message.id = uint32_t(id);
		message.route = std::move(asked.mapped());
	} else if (message.type == MessageType::MSG_PUSH) {
		if (flag & MSG_Route_Mask) {
			int high = byte();
			message.route = abbrs.at(uint16_t(high << 8 | byte()));
		} else
			message.route = take(byte());
	} else
		return {};

	if (protobuf.decodes(message.route))
		message.data = protobuf.decode(message.route, body);
	else if (auto data = parseObject(body))
		message.data = std::move(*data);
	else
		return {};
	return message;
}
