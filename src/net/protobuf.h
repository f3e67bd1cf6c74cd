#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "net/json_object.h"

// Numbers of seven bits a byte, least significant first, bit 7 set on all bytes but the last.
namespace Varint {
void append(std::string& out, uint64_t value);
// Takes one from the front of `bytes`. Throws std::out_of_range when it has no end or is too long.
uint64_t take(std::string_view& bytes);
}  // namespace Varint

// The compact form of messages whose routes the server gave a schema for. A schema names its fields like
//
//	{"required uid": {"type": "string", "tag": 1}, "repeated goods": {"type": "Item", "tag": 2},
//	 "Item": {"required id": {"type": "uInt32", "tag": 1}}}
//
// and the bytes follow the wire format of protocol buffers, except that a repeated field of a simple type is one
// tag, a count and the elements.
class Protobuf {
public:
	// Both are objects of schemas by route. Throws std::invalid_argument for one that makes no sense.
	Protobuf(const JsonObject& encodeProtos, const JsonObject& decodeProtos);

	bool encodes(std::string_view route) const;
	bool decodes(std::string_view route) const;
	// Throws when a required field is missing or a value is of another kind.
	std::string encode(std::string_view route, const JsonObject& message) const;
	// Throws when the bytes don't fit the schema.
	JsonObject decode(std::string_view route, std::string_view bytes) const;

	struct Schema;

private:
	std::shared_ptr<Schema> encoders, decoders;  // the routes are their nested types
};
