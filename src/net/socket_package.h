#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// Everything on the game-server socket travels as packages: one byte that says what it is, three bytes of body
// length (big-endian), then the body.
enum class PackageType : uint8_t {
	PKG_HANDSHAKE = 1,
	PKG_HANDSHAKE_ACK = 2,
	PKG_HEARTBEAT = 3,
	PKG_DATA = 4,  // one message: a request, an answer, a push
	PKG_KICK = 5,
	PKG_GAME = 6,  // records of a running match, or the player's own actions in it
};

// A received package and a cursor that reads its body. Every reader moves the cursor; reading past the end
// throws std::out_of_range. All numbers are big-endian.
class Package {
public:
	Package() = default;
	Package(PackageType type, std::string_view body) : type(type), body(body) {}

	PackageType type {};
	std::string_view body;  // belongs to whoever made the package
	size_t offset = 0;

	bool atEnd() const { return offset >= body.size(); }
	// The names are the protocol's own and say one byte less than they read.
	uint8_t GetByte() { return uint8_t(number<1>()); }
	int GetInt8() { return int(number<2>()); }
	int GetNum() { return int(number<2>()); }
	int GetInt16() { return int(number<3>()); }
	int32_t GetInt24() { return int32_t(uint32_t(number<4>())); }
	int64_t GetNum1() { return int64_t(number<6>()); }  // a time in milliseconds, mostly
	std::string_view GetByte(size_t count) { return {take(count), count}; }

private:
	const char* take(size_t count) {
		if (count > body.size() - offset) pastTheEnd();
		const char* from = body.data() + offset;
		offset += count;
		return from;
	}
	template <int Width>
	uint64_t number() {
		auto* from = reinterpret_cast<const unsigned char*>(take(Width));
		uint64_t value = 0;
		for (int i = 0; i < Width; ++i) value = value << 8 | from[i];
		return value;
	}
	[[noreturn]] static void pastTheEnd();
};

namespace PackageProtocol {
constexpr size_t HeadLength = 4;
constexpr size_t MaxBody = 0xFFFFFF;

// Throws std::length_error for a body that no header can announce.
std::string encode(PackageType type, std::string_view body = {});
// Of one whole package, header included. Throws std::out_of_range when it is shorter than a header.
Package decode(std::string_view bytes);
}  // namespace PackageProtocol

// Cuts the incoming stream back into packages, however the network split or joined them. Each is handed on as
// soon as its last byte is there.
class PackageCutter {
public:
	using Processer = std::function<void(const Package&)>;
	explicit PackageCutter(Processer processer) : processer(std::move(processer)) {}

	// What the processer throws ends the call; the stream can't be read on after that.
	void processBytes(std::string_view bytes);

private:
	std::string pending;  // the beginning of a package whose end hasn't come yet
	Processer processer;
};
