#include "net/message_protocol.h"

#include <charconv>
#include <stdexcept>

std::optional<nlohmann::ordered_json> parseObject(std::string_view text) {
	constexpr int deepest = 100;
	auto shallow = [](int depth, nlohmann::ordered_json::parse_event_t, nlohmann::ordered_json&) {
		if (depth > deepest) throw std::length_error("JSON is nested too deep");
		return true;
	};
	auto value = nlohmann::ordered_json::parse(text, shallow, false);
	if (!value.is_object()) return {};
	return value;
}

std::optional<int64_t> numberIn(const nlohmann::ordered_json& object, const char* key) {
	auto value = object.find(key);
	if (value == object.end()) return {};
	if (value->is_number()) return value->get<int64_t>();
	if (!value->is_string()) return {};
	auto& text = value->get_ref<const std::string&>();
	int64_t number = 0;
	auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if (error != std::errc() || rest != text.data() + text.size()) return {};
	return number;
}

std::string writeObject(const nlohmann::ordered_json& object) {
	return object.dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace);
}

MessageProtocol::MessageProtocol(const Json& routes, const Json& serverProtos, const Json& clientProtos)
	: protobuf(clientProtos, serverProtos) {
	for (auto& [route, code] : routes.items()) {
		dict[route] = code.get<uint16_t>();
		abbrs[code.get<uint16_t>()] = route;
	}
}

std::string MessageProtocol::encode(const std::string& route, uint32_t id, const Json& message) {
	if (route.size() > MSG_Route_Limit) throw std::length_error("Route is too long!");
	auto type = id ? MessageType::MSG_REQUEST : MessageType::MSG_NOTIFY;
	std::string out(1, char(int(type) << 1));
	if (id) Varint::append(out, id);
	if (auto code = dict.find(route); code != dict.end()) {
		out[0] |= MSG_Route_Mask;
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
		auto asked = id <= UINT32_MAX ? reqMap.extract(uint32_t(id)) : decltype(reqMap)::node_type {};
		if (!asked) return {};
		message.id = uint32_t(id);
		message.route = std::move(asked.mapped());
	} else if (message.type == MessageType::MSG_PUSH) {
		if (flag & MSG_Route_Mask) {
			int high = byte();
			message.route = abbrs.at(uint16_t(high << 8 | byte()));
		} else message.route = take(byte());
	} else return {};

	if (protobuf.decodes(message.route)) message.data = protobuf.decode(message.route, body);
	else if (auto data = parseObject(body)) message.data = std::move(*data);
	else return {};
	return message;
}
