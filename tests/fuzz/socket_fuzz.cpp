// Feeds the socket's decoders with whatever libFuzzer thinks of. The first byte picks the decoder. Not built by
// default; see tests/fuzz/CMakeLists.txt.
#include <stdexcept>

#include "engine/core/log.h"
#include "match_state/map_data_content.h"
#include "net/match_decoder.h"
#include "net/message_protocol.h"

namespace {

using Json = nlohmann::ordered_json;

// Has required, optional and repeated fields, and a User that can contain another User, so that
// input may nest.
const Json schema = Json::parse(R"({"r": {
	"required id": {"type": "uInt32", "tag": 1}, "optional shift": {"type": "sInt32", "tag": 2},
	"optional part": {"type": "double", "tag": 4}, "repeated counts": {"type": "int32", "tag": 6},
	"repeated users": {"type": "User", "tag": 7},
	"User": {"required name": {"type": "string", "tag": 1}, "optional friend": {"type": "User", "tag": 2}}}})");

// Cut at every place, the stream must give the same packages.
void frames(std::string_view bytes) {
	std::vector<std::string> whole, parts;
	auto keepIn = [](auto& list) {
		// The type goes in front of the body, so packages that differ only in type count as
		// different.
		return [&list](const Package& p) { list.push_back(char(p.type) + std::string(p.body)); };
	};
	PackageCutter(keepIn(whole)).processBytes(bytes);
	PackageCutter cutter(keepIn(parts));
	for (char c : bytes) cutter.processBytes({&c, 1});
	// An exception would pass for a refusal in the entry function; abort() ends the run.
	if (whole != parts) std::abort();
}

void message(std::string_view bytes) {
	MessageProtocol protocol(Json {{"r", 1}}, schema, schema);
	// Two requests are made first so that answers in the input can refer to their ids, one with a
	// schema and one without.
	protocol.encode("r", 1, {{"id", 1}});
	protocol.encode("plain", 2, Json::object());
	if (auto message = protocol.decode(bytes)) writeObject(message->data);
}

// Here the dictionary and the schemas come from the input and the message is fixed, the reverse of
// message().
void handshake(std::string_view text) {
	auto sys = parseObject(text);
	if (!sys) return;
	auto part = [&](const char* key) { return sys->value(key, Json::object()); };
	MessageProtocol protocol(part("dict"), part("server"), part("client"));
	protocol.encode("r", 1, {{"id", 1}, {"name", "x"}});
	protocol.decode("\x06\x01r\x08\x01\x12\x02\x08\x01");
}

void match(std::string_view bytes) {
	// This state is static, so it is set up anew for each input, with two players and a boss whose
	// ids the input can hit.
	MapDataContent::InitGame();
	for (int id : {0, 1}) MapDataContent::players.emplace_back(std::make_shared<PlayerData>())->id = id;
	MapDataContent::bossData.rId = 2;
	decodeMatch({PackageType::PKG_GAME, bytes}, 0);
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
	if (!size) return 0;
	static void (*const decoders[])(std::string_view) = {frames, message, handshake, match};
	try {
		// The remainder picks the decoder: a first byte of 6 gives 6 % 4 = 2, handshake.
		// Reordering the table changes what saved inputs mean.
		decoders[data[0] % 4]({reinterpret_cast<const char*>(data) + 1, size - 1});
	} catch (const std::exception&) {  // how they refuse; anything worse ends the run
	}
	return 0;
}
