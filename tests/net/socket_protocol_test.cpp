/*
 * Checks the wire format in both directions. A PackageCutter takes the stream in pieces of
 * whatever size and hands on whole packages, framed by a type byte and a three-byte length; a
 * MessageProtocol turns a package body into id, route and data and back. The protocol keeps state
 * between calls: encoding a request with an id notes its route, which the answer needs because it
 * carries only the id.
 */
#include <gtest/gtest.h>

#include "net/message_protocol.h"
#include "net/socket_package.h"

namespace {

using Json = nlohmann::ordered_json;
using namespace std::literals;

TEST(SocketPackages, TheCursorReadsBigEndianNumbersAndStopsAtTheEnd) {
	// The names don't tell the widths: GetInt16 takes 3 bytes, GetInt24 4 with a sign, GetNum1 6
	// and GetInt8 2. GetNum fails with one byte left and must not move the cursor, or GetByte
	// wouldn't still find the 7.
	Package p(PackageType::PKG_GAME, "\x12\x34\x56\xFF\xFF\xFF\xFE\x00\x00\x01\x02\x03\x04\x80\x01\x07"sv);
	EXPECT_EQ(p.GetInt16(), 0x123456);
	EXPECT_EQ(p.GetInt24(), -2);
	EXPECT_EQ(p.GetNum1(), 0x01020304);
	EXPECT_EQ(p.GetInt8(), 0x8001);
	EXPECT_THROW(p.GetNum(), std::out_of_range);
	EXPECT_EQ(p.GetByte(), 7);
	EXPECT_THROW(p.GetByte(), std::out_of_range);
}

TEST(SocketPackages, ComeOutWholeHoweverTheStreamWasCut) {
	std::string big(65536, 'x');
	EXPECT_EQ(PackageProtocol::encode(PackageType::PKG_DATA, big).substr(0, 4), "\x04\x01\x00\x00"sv);
	std::string stream;
	std::vector<std::string> sent;
	for (int i = 0; i < 100; ++i) {
		// The body length i * i % 37 is 0 for i = 0, 37 and 74. The type goes in front, so the
		// comparison covers types as well as bodies.
		sent.push_back(char(1 + i % 6) + std::string(size_t(i * i % 37), char('a' + i % 26)));  // some have no body
		stream += PackageProtocol::encode(PackageType(sent.back()[0]), sent.back().substr(1));
	}
	std::vector<std::string> got;
	auto keep = [&](const Package& p) { got.push_back(char(p.type) + std::string(p.body)); };

	PackageCutter(keep).processBytes(stream);
	EXPECT_EQ(got, sent) << "all in one";
	for (size_t cut = 0; cut <= stream.size(); ++cut) {
		got.clear();
		PackageCutter cutter(keep);
		cutter.processBytes(std::string_view(stream).substr(0, cut));
		cutter.processBytes(std::string_view(stream).substr(cut));
		ASSERT_EQ(got, sent) << "cut at " << cut;
	}
	got.clear();
	PackageCutter cutter(keep);
	// The view points at a loop variable, so the cutter has to copy what it keeps for the next
	// call.
	for (char c : stream) cutter.processBytes({&c, 1});
	EXPECT_EQ(got, sent) << "byte by byte";
}

TEST(SocketMessages, AreWrittenWithOrWithoutRouteCodes) {
	MessageProtocol plain;
	std::string route = "area.reloadHandler.reload";
	// Flag, id, route length, route, data: 0x19 is the 25 characters of the route. Ids are written
	// seven bits at a time, low ones first, so 300 becomes 0xAC 0x02; id 0 is left out and makes
	// the flag 2.
	EXPECT_EQ(plain.encode(route, 1, Json::object()), "\x00\x01\x19"s + route + "{}");
	EXPECT_EQ(plain.encode("chat", 300, {{"b", 1}, {"a", "x"}}), "\x00\xAC\x02\x04"s + R"(chat{"b":1,"a":"x"})");
	EXPECT_EQ(plain.encode("chat", 0, Json::object()), "\x02\x04"s + "chat{}");
	EXPECT_NO_THROW(plain.encode(std::string(255, 'r'), 0, Json::object()));
	EXPECT_THROW(plain.encode(std::string(256, 'r'), 0, Json::object()), std::length_error);

	MessageProtocol coded(Json {{route, 258}});
	// The flag's lowest bit says that two bytes of code, 258 = 0x0102, replace the length and text
	// of the route.
	EXPECT_EQ(coded.encode(route, 1, Json::object()), "\x01\x01\x01\x02{}"sv);
	EXPECT_EQ(coded.encode(route, 0, Json::object()), "\x03\x01\x02{}"sv);
	auto push = coded.decode("\x07\x01\x02{\"n\":7}"sv);
	ASSERT_TRUE(push);
	EXPECT_EQ(push->route, route);
	EXPECT_EQ(push->data["n"], 7);
	EXPECT_THROW(coded.decode("\x07\x01\x03{}"sv), std::out_of_range) << "a code nobody gave out";
}

TEST(SocketMessages, AnswersFindTheirRequestOnce) {
	MessageProtocol protocol;
	protocol.encode("one", 1, Json::object());
	protocol.encode("two", 300, Json::object());
	auto answer = protocol.decode("\x04\xAC\x02{\"code\":200}"sv);
	ASSERT_TRUE(answer);
	EXPECT_EQ(answer->route, "two");
	EXPECT_EQ(answer->id, 300u);
	EXPECT_FALSE(protocol.decode("\x04\xAC\x02{\"code\":200}"sv)) << "answered already";
	EXPECT_EQ(protocol.waiting(), 1u);

	// An answer to id 0, a request, an array for data, unfinished JSON: these give an empty
	// result, whereas input that ends before its id or route is complete throws.
	for (auto nonsense : {"\x04\x00{}"sv, "\x00\x01\x01r{}"sv, "\x06\x01r[1]"sv, "\x06\x01r{"sv})
		EXPECT_FALSE(protocol.decode(nonsense)) << nonsense;
	for (auto broken : {""sv, "\x04\xFF\xFF"sv, "\x06\x09r{}"sv}) EXPECT_ANY_THROW(protocol.decode(broken)) << broken;
	// Nested deeply enough to exhaust the stack of a recursive reader, so it has to be refused
	// earlier.
	std::string deep = "\x06\x01r{\"a\":"s + std::string(1000000, '[');
	EXPECT_ANY_THROW(protocol.decode(deep));
}

TEST(SocketMessages, SchemasReplaceTheTextOfSomeRoutes) {
	Json schema = Json::parse(R"({"room": {
		"required id": {"type": "uInt32", "tag": 1}, "optional shift": {"type": "sInt32", "tag": 2},
		"optional debt": {"type": "int32", "tag": 3}, "optional part": {"type": "double", "tag": 4},
		"optional small": {"type": "float", "tag": 5}, "repeated counts": {"type": "uInt32", "tag": 6},
		"repeated users": {"type": "User", "tag": 7},
		"User": {"required name": {"type": "string", "tag": 1}, "optional friend": {"type": "User", "tag": 2}}}})");
	MessageProtocol protocol(Json::object(), schema, schema);
	Json room = Json::parse(R"({"id": 300, "shift": -2, "debt": -5, "part": 0.1, "small": 0.5, "counts": [1, 2, 300],
		"users": [{"name": "Ada"}, {"name": "Bo", "friend": {"name": "Cy"}}]})");

	auto body = protocol.encode("room", 0, room);
	auto content = body.substr(6);
	// A field begins with tag * 8 + wire type: 0x08 is tag 1 with 300, 0x10 is tag 2 with -2,
	// which sInt32 folds to 3 so that small negatives stay short.
	EXPECT_EQ(content.substr(0, 5), "\x08\xAC\x02\x10\x03"sv);
	auto counts = "\x30\x03\x01\x02\xAC\x02"s;  // one tag, how many, the elements
	EXPECT_NE(content.find(counts), std::string::npos);
	auto back = protocol.decode("\x06\x04room"s + content);
	ASSERT_TRUE(back);
	EXPECT_EQ(back->data, room);

	EXPECT_ANY_THROW(protocol.encode("room", 0, Json::object())) << "the id is required";
	for (size_t cut = 1; cut < content.size(); ++cut) {  // ends inside or between fields, never beyond the bytes
		try {
			protocol.decode("\x06\x04room"s + content.substr(0, cut));
		} catch (const std::exception&) {
		}
	}
	// An unknown type, a tag beyond integers and a missing tag are refused on construction, before
	// a message depends on them.
	for (auto senseless : {R"({"type":"Nobody","tag":1})", R"({"type":"uInt32","tag":1e62})", R"({"type":"uInt32"})"})
		EXPECT_ANY_THROW(MessageProtocol({}, {{"r", {{"required x", Json::parse(senseless)}}}})) << senseless;
	EXPECT_ANY_THROW(MessageProtocol(Json {{"r", 1e62}}));
}

}  // namespace
