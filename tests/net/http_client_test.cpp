/*
 * Checks the awaited HTTP calls, the account APIs, the update files, the addresses and the cipher
 * against a real local server. A request travels in a routine that run() drives frame by frame
 * until it has ended; then the test reads the record that the routine has filled in. Nothing here
 * stores a token on its own: after a login the test puts it into SavedData, from where later
 * requests take it.
 */
#include "net/http_client.h"

#include "net/crypt_utils.h"
#include "net/records/account.h"
#include "net/records/player.h"
#include "tests/net/http_fixture.h"

namespace {

// The address and the request are taken by value because they have to live in the coroutine until
// the answer comes. The answer is a reference, so the caller's record has to outlive the routine.
template <class T>
Routine ask(std::string api, auto request, T& answer) {
	answer = co_await HttpClient::Call<T>(api, request);
}

TEST_F(HttpTest, AnAwaitedPostAlwaysAnswers) {
	signIn();
	struct Case {
		const char* what;
		HttpServer::Script script;
		int code;
		std::string content;
	};
	// An answer that can't be read or never comes counts as code 500 with no content, while an
	// HTTP error keeps its status and a result code keeps its text. In the second case the body is
	// form-encoded but has no quotes around it: its "x+y" has to arrive as "x y".
	const Case cases[] = {
	    {"success", {.answer = {{"content", "a+b & 100% \"日本\"\n"}}}, 200, "a+b & 100% \"日本\"\n"},
	    {"without quotes", {.raw = "%7B%22code%22:200,+%22content%22:%22x+y%22,%22more%22:[1]}"}, 200, "x y"},
	    {"a result code", {.answer = {{"code", 2077}, {"content", "Back at noon"}}}, 2077, "Back at noon"},
	    {"a lone quote", {.raw = "\""}, 500, ""},
	    {"not JSON", {.raw = "<html>"}, 500, ""},
	    {"not an object", {.raw = "[1]"}, 500, ""},
	    {"HTTP status", {.status = 503}, 503, ""},
	    {"cut off", {.drop = true}, 500, ""},
	};
	for (auto& c : cases) {
		server().script("/maintain", c.script);
		RespThirdMaintain answer;
		ASSERT_TRUE(run(ask("/maintain", ReqThirdMaintain(), answer))) << c.what;
		EXPECT_EQ(answer.code, c.code) << c.what;
		EXPECT_EQ(answer.content, c.content) << c.what;
	}
	// Nobody is expected to listen on port 1, so here the connection itself fails.
	Settings::set("api.base", "http://127.0.0.1:1");
	RespThirdMaintain answer;
	ASSERT_TRUE(run(ask("/maintain", ReqThirdMaintain(), answer)));
	EXPECT_EQ(answer.code, 500) << "nobody there";
}

TEST_F(HttpTest, WhileAPostIsAwaitedFramesGoOnAndInputIsHeld) {
	// One second for the client against 30 for the server: the call has to end by its time-out.
	Settings::set("api.timeout", "1");
	server().script("/maintain", {.delay = 30});
	RespThirdMaintain answer;
	struct Host : Component {};
	auto& host = app->root().addChild("host").add<Host>();
	// Not by run(), which would come back only after the end; the taps have to happen while the
	// call is under way.
	host.start(ask("/maintain", ReqThirdMaintain(), answer));
	uint64_t before = app->frame();
	Screen screen({.width = 320, .height = 180});
	int clicks = 0;
	Object& button = app->root().addChild("button");
	button.add<Image>();
	button.add<Button>().onClick([&] { ++clicks; });
	screen.tap(Vec2());
	EXPECT_EQ(clicks, 0);
	EXPECT_TRUE(InputHold::active());
	// The code stays 0 until the routine assigns the answer, which makes it the sign that the call
	// is over.
	ASSERT_TRUE(wait([&] { return answer.code != 0; })) << "a silent server is given up";
	EXPECT_EQ(answer.code, 500);
	// Had the call blocked the game's thread, hardly a frame would have passed in that second.
	EXPECT_GT(app->frame(), before + 10);
	screen.tap(Vec2());
	EXPECT_EQ(clicks, 1);

	host.start(ask("/maintain", ReqThirdMaintain(), answer));
	// The server is still silent, so it can't be an answer that lifts the hold.
	host.object().destroy();
	app->run(0.02, 0.01);
	EXPECT_FALSE(InputHold::active()) << "ends with its routine";
}

TEST_F(HttpTest, AGuestSignsInNamesItselfAndLoadsItsState) {
	RespThirdLogin login;
	ASSERT_TRUE(run(ask("/login", ReqThirdLogin {.thirdId = "device 1/ä", .platform = 1}, login)));
	EXPECT_EQ(login.code, 200);
	EXPECT_EQ(login.isFirst, 1);
	EXPECT_EQ(login.thirdId, "device 1/ä");
	// The requests below are made in the name of this token.
	SavedData::s_instance->m_user.m_token = login.token;

	RespThirdCreateName named;
	ASSERT_TRUE(run(ask("/createname", ReqThirdCreateName {.name = "Zoë & \"Co\" +1"}, named)));
	EXPECT_EQ(named.code, 200);

	RespThirdGetData data;
	ASSERT_TRUE(run(ask("/getdata", ReqThirdGetData {.user = 1, .hero = 1, .Lng = 139, .Lat = 35}, data)));
	EXPECT_EQ(server().lastRequest("/getdata")["Lng"], 139.0);
	JsonThirdUserData user;
	std::vector<HeroData> heroes;
	std::vector<MflsBox> boxes;
	// These fields are JSON texts inside the JSON answer and have to be parsed a second time.
	ASSERT_TRUE(readJson(data.userData, user) && readJson(data.heroData, heroes) && readJson(data.mflsbox, boxes));
	EXPECT_EQ(user.nickname, "Zoë & \"Co\" +1");
	EXPECT_FALSE(heroes.empty());
	EXPECT_EQ(boxes.at(0).boxnum, 3);

	ASSERT_TRUE(run(ask("/login", ReqThirdLogin {.thirdId = "device 1/ä"}, login)));
	EXPECT_EQ(login.isFirst, 0) << "it is known now";
	// The second login's token was not stored, so this request still carries the first one.
	ASSERT_TRUE(run(ask("/getdata", ReqThirdGetData(), data)));
	EXPECT_EQ(data.code, 1000) << "a new login ends the old token";
}

TEST_F(HttpTest, AccountsAreRegisteredOnceAndMoveWithTheirTransferCode) {
	RespThirdRegister account;
	ASSERT_TRUE(run(ask("/register", ReqThirdRegister {.type = 2, .account = "nell", .password = "0a1b"}, account)));
	EXPECT_EQ(account.code, 200);
	ASSERT_TRUE(run(ask("/register", ReqThirdRegister {.type = 2, .account = "nell", .password = "ffff"}, account)));
	EXPECT_EQ(account.code, 1004);

	RespThirdLogin login, wrong;
	// This is the password of the refused registration. That it doesn't fit shows that the refusal
	// left the account as it was.
	ASSERT_TRUE(run(ask("/login", ReqThirdLogin {.account = "nell", .password = "ffff"}, wrong)));
	EXPECT_EQ(wrong.code, 1003);
	ASSERT_TRUE(run(ask("/login", ReqThirdLogin {.account = "nell", .password = "0a1b"}, login)));
	SavedData::s_instance->m_user.m_token = login.token;

	RespThirdTransfer moved;
	// Type 1 sets the code and password for the player who is signed in; type 2, below, hands that
	// player to the device named in thirdId.
	ReqThirdTransfer request {.type = 1, .account = "moth77", .password = "garden"};
	ASSERT_TRUE(run(ask("/transfer", request, moved)));
	EXPECT_EQ(moved.code, 200);
	EXPECT_TRUE(server().lastRequest("/transfer")["thirdId"].is_null()) << "what isn't filled in travels as null";
	request.type = 2;
	request.thirdId = "new phone";
	ASSERT_TRUE(run(ask("/transfer", request, moved)));
	RespThirdLogin there;
	ASSERT_TRUE(run(ask("/login", ReqThirdLogin {.thirdId = "new phone"}, there)));
	EXPECT_EQ(there.uid, login.uid);
}

TEST_F(HttpTest, UpdateFilesComeOutOfTheirFolderOnly) {
	// The length is given because the text begins with a zero byte, at which a plain literal would
	// end: 1 + 2 + 5 = 8 bytes.
	server().publish("rewards", std::string("\0\r\nbytes", 8));
	auto get = [&](const std::string& name) { return fetch(server().updateBase() + name, {}); };
	EXPECT_EQ(get("rewards").body, std::string("\0\r\nbytes", 8));
	EXPECT_TRUE(get("MD5.txt").body.starts_with("version:"));
	EXPECT_EQ(get("absent").status, 404);
	// An escaped "../", so that the client doesn't resolve it before the server sees it.
	EXPECT_EQ(get("%2e%2e%2fCMakeLists.txt").status, 404);
}

TEST_F(HttpTest, AddressesAndCipherFollowTheSettings) {
	Settings::set("api.base", "https://api.example/android/main");
	EXPECT_EQ(ServerAddress::getApiUrl("getdata"), "https://api.example/android/main/getdata");
	EXPECT_EQ(ServerAddress::getApiUrl("/getdata"), ServerAddress::getApiUrl("getdata"));

	EXPECT_FALSE(CryptUtils::EncryptText("tea")) << "without a key";
	Settings::set("crypt.key", "a key of 24 characters!!");
	for (std::string text : {"", "tea", "tea for eight and a half people, 茶"}) {
		auto secret = CryptUtils::EncryptText(text);
		ASSERT_TRUE(secret);
		EXPECT_EQ(CryptUtils::DecryptText(*secret), text);
	}
	EXPECT_FALSE(CryptUtils::DecryptText("AAAAAAAAAAA="));
	// The fixture sets the API's address and time-out anew for each test, but not this key.
	Settings::set("crypt.key", "");
}

}  // namespace
