#include "net/protobuf.h"

#include <bit>
#include <cstring>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "net/json_object.h"

namespace Varint {

void append(std::string& out, uint64_t value) {
	for (; value >= 0x80; value >>= 7) out += char(value | 0x80);
	out += char(value);
}

uint64_t take(std::string_view& bytes) {
	uint64_t value = 0;
	for (size_t i = 0; i < 10 && i < bytes.size(); ++i) {
		auto byte = uint8_t(bytes[i]);
		value |= uint64_t(byte & 0x7F) << (7 * i);
		if (byte & 0x80) continue;
		bytes.remove_prefix(i + 1);
		return value;
	}
	throw std::out_of_range("a number without an end");
}

}  // namespace Varint

namespace {

enum class ProtoKind { UInt32, SInt32, Int32, Double, Float, Text, Message };
enum class Option { Required, Optional, Repeated };
enum Wire : uint32_t { Number = 0, Eight = 1, Delimited = 2, Four = 5 };

const std::map<std::string_view, ProtoKind> kinds {{"uInt32", ProtoKind::UInt32}, {"sInt32", ProtoKind::SInt32},
                                                   {"int32", ProtoKind::Int32},   {"double", ProtoKind::Double},
                                                   {"float", ProtoKind::Float},   {"string", ProtoKind::Text}};
const std::map<std::string_view, Option> options {
    {"required", Option::Required}, {"optional", Option::Optional}, {"repeated", Option::Repeated}};

constexpr Wire wireOf(ProtoKind kind) {
	switch (kind) {
		case ProtoKind::Double:
			return Eight;
		case ProtoKind::Float:
			return Four;
		case ProtoKind::Text:
		case ProtoKind::Message:
			return Delimited;
		default:
			return Number;
	}
}

// Messages that hold themselves could otherwise be nested without end.
constexpr int deepest = 32;

std::string_view takeBytes(std::string_view& bytes, uint64_t count) {
	if (count > bytes.size()) throw std::out_of_range("a field ends before its content");
	auto part = bytes.substr(0, count);
	bytes.remove_prefix(count);
	return part;
}

template <class T>
void appendRaw(std::string& out, T value) {
	static_assert(std::endian::native == std::endian::little);
	out.append(reinterpret_cast<const char*>(&value), sizeof(value));
}

template <class T>
T takeRaw(std::string_view& bytes) {
	T value;
	std::memcpy(&value, takeBytes(bytes, sizeof(T)).data(), sizeof(T));
	return value;
}

}  // namespace

struct Protobuf::Schema {
	struct Field {
		std::string name;
		Option option;
		ProtoKind kind;
		uint32_t tag;
		const Schema* message = nullptr;
	};
	std::vector<Field> fields;
	std::map<std::string, std::unique_ptr<Schema>, std::less<>> types;

	Schema(const JsonObject& source, const Schema* outer) : outer(outer) {
		if (!source.is_object()) throw std::invalid_argument("a message schema is no object");
		for (auto& [key, value] : source.items())
			if (!isField(key)) types[key] = std::make_unique<Schema>(value, this);
	}

	// Once all types are there, since they may name each other.
	void readFields(const JsonObject& source) {
		for (auto& [key, value] : source.items())
			if (isField(key))
				fields.push_back(readField(key, value));
			else
				types[key]->readFields(value);
	}

	const Schema* find(std::string_view type) const {
		for (auto* scope = this; scope; scope = scope->outer)
			if (auto found = scope->types.find(type); found != scope->types.end()) return found->second.get();
		return nullptr;
	}

	void encode(std::string& out, const JsonObject& message) const {
		for (auto& field : fields) {
			auto value = message.find(field.name);
			if (value == message.end()) {
				if (field.option == Option::Required) throw std::invalid_argument("a message lacks " + field.name);
				continue;
			}
			if (field.option != Option::Repeated) {
				appendTag(out, field);
				appendValue(out, field, *value);
			} else if (field.kind == ProtoKind::Message) {
				for (auto& element : *value) {
					appendTag(out, field);
					appendValue(out, field, element);
				}
			} else if (!value->empty()) {
				appendTag(out, field);
				Varint::append(out, value->size());
				for (auto& element : *value) appendValue(out, field, element);
			}
		}
	}

	JsonObject decode(std::string_view bytes, int depth = 0) const {
		if (depth > deepest) throw std::out_of_range("a message is nested too deep");
		JsonObject message = JsonObject::object();
		while (!bytes.empty()) {
			uint64_t head = Varint::take(bytes);
			const Field* field = nullptr;
			for (auto& f : fields)
				if (f.tag == head >> 3) field = &f;
			if (!field) {
				skip(bytes, head & 7);
				continue;
			}
			if (wireOf(field->kind) != (head & 7))
				throw std::invalid_argument("a field of another kind: " + field->name);
			if (field->option != Option::Repeated) {
				message[field->name] = takeValue(bytes, *field, depth);
				continue;
			}
			JsonObject& list = message[field->name];
			uint64_t count = field->kind == ProtoKind::Message ? 1 : Varint::take(bytes);
			if (count > bytes.size()) throw std::out_of_range("a list ends before its elements");
			while (count--) list.push_back(takeValue(bytes, *field, depth));
		}
		return message;
	}

private:
	static bool isField(std::string_view key) { return options.contains(key.substr(0, key.find(' '))); }

	Field readField(std::string_view key, const JsonObject& value) const {
		Field field;
		field.option = options.at(key.substr(0, key.find(' ')));
		field.name = key.substr(std::min(key.size(), key.find(' ') + 1));
		auto type = value.at("type").get<std::string>();
		field.tag = uint32_t(numberIn(value, "tag").value());
		auto simple = kinds.find(type);
		field.kind = simple == kinds.end() ? ProtoKind::Message : simple->second;
		if (field.kind == ProtoKind::Message && !(field.message = find(type)))
			throw std::invalid_argument("a schema names no such type: " + type);
		return field;
	}

	static void appendTag(std::string& out, const Field& field) {
		Varint::append(out, uint64_t(field.tag) << 3 | wireOf(field.kind));
	}

	static void appendValue(std::string& out, const Field& field, const JsonObject& value) {
		switch (field.kind) {
			case ProtoKind::UInt32:
				return Varint::append(out, value.get<uint32_t>());
			case ProtoKind::Int32:
				return Varint::append(out, uint64_t(int64_t(value.get<int32_t>())));
			case ProtoKind::SInt32: {
				auto number = value.get<int32_t>();
				return Varint::append(out, uint32_t(number) << 1 ^ uint32_t(number >> 31));
			}
			case ProtoKind::Double:
				return appendRaw(out, value.get<double>());
			case ProtoKind::Float:
				return appendRaw(out, value.get<float>());
			case ProtoKind::Text:
			case ProtoKind::Message: {
				std::string content;
				if (field.message)
					field.message->encode(content, value);
				else
					content = value.get<std::string>();
				Varint::append(out, content.size());
				out += content;
			}
		}
	}

	static JsonObject takeValue(std::string_view& bytes, const Field& field, int depth) {
		switch (field.kind) {
			case ProtoKind::UInt32:
				return uint32_t(Varint::take(bytes));
			case ProtoKind::Int32:
				return int32_t(uint32_t(Varint::take(bytes)));
			case ProtoKind::SInt32: {
				auto number = uint32_t(Varint::take(bytes));
				return int32_t(number >> 1 ^ (0 - (number & 1)));
			}
			case ProtoKind::Double:
				return takeRaw<double>(bytes);
			case ProtoKind::Float:
				return takeRaw<float>(bytes);
			default:
				break;
		}
		auto content = takeBytes(bytes, Varint::take(bytes));
		if (field.message) return field.message->decode(content, depth + 1);
		return std::string(content);
	}

	// A field that a newer server knows and this schema doesn't.
	static void skip(std::string_view& bytes, uint64_t wire) {
		switch (wire) {
			case Number:
				Varint::take(bytes);
				return;
			case Eight:
				takeBytes(bytes, 8);
				return;
			case Four:
				takeBytes(bytes, 4);
				return;
			case Delimited:
				takeBytes(bytes, Varint::take(bytes));
				return;
			default:
				throw std::invalid_argument("a field of no known kind");
		}
	}

	const Schema* outer;
};

Protobuf::Protobuf(const JsonObject& encodeProtos, const JsonObject& decodeProtos)
    : encoders(std::make_shared<Schema>(encodeProtos, nullptr)),
      decoders(std::make_shared<Schema>(decodeProtos, nullptr)) {
	encoders->readFields(encodeProtos);
	decoders->readFields(decodeProtos);
}

bool Protobuf::encodes(std::string_view route) const {
	return encoders->types.contains(route);
}
bool Protobuf::decodes(std::string_view route) const {
	return decoders->types.contains(route);
}

std::string Protobuf::encode(std::string_view route, const JsonObject& message) const {
	std::string out;
	encoders->types.find(route)->second->encode(out, message);
	return out;
}

JsonObject Protobuf::decode(std::string_view route, std::string_view bytes) const {
	return decoders->types.find(route)->second->decode(bytes);
}
