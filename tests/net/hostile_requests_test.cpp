/*
 * Sends malformed and unfinished requests to the local servers and checks that they go on
 * answering. post() sends a body to one API by way of fetch() and keeps the whole answer, so that
 * a test can look at the body after the status. Bodies that can't be read as a JSON object must
 * give 400, odd values inside a readable one 200. Each test starts servers of its own, apart from
 * those that the other network tests share.
 */
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "devserver/devserver.h"
#include "engine/platform/web_request.h"

namespace {

using json = nlohmann::json;

constexpr const char* form = "application/x-www-form-urlencoded";

// Whatever anybody sends: the local servers live on and answer the next one.
class HostileRequests : public testing::Test {
protected:
	std::string signIn() {
		// The servers' threads use the same players, so the lock is held until the token is made.
		std::lock_guard hold(servers.players.lock);
		return servers.players.newToken(servers.players.create());
	}
	int post(const std::string& api, const std::string& body, const char* type = form) {
		answer = fetch(servers.http.apiBase() + api, {.totalSeconds = 20, .postBody = body, .contentType = type});
		return answer.status;
	}
	// Escapes every byte, so that nothing in the text is taken for form syntax: "[]" becomes
	// "params=%5b%5d". The loop variable is unsigned because a byte above 127 would otherwise be
	// formatted as a negative number.
	static std::string params(const std::string& text) {
		std::string body = "params=";
		for (unsigned char c : text) body += fmt::format("%{:02x}", c);
		return body;
	}
	DevServer servers;
	WebAnswer answer;
};

TEST_F(HostileRequests, NoneEndsTheServers) {
	constexpr const char* keys[] = {"Receive",   "account",  "cdk",      "check",     "checkID",  "content",  "day",
	                                "emailID",   "formtype", "fraction", "gender",    "goodsID",  "gsid",     "guide",
	                                "id",        "index",    "isclose",  "ishero",    "lev",      "listid",   "name",
	                                "nickname",  "num",      "number",   "openguide", "password", "position", "sid",
	                                "signature", "stage",    "start",    "taskID",    "thirdId",  "type",     "uid"};
	std::vector<json> values {nullptr,
	                          true,
	                          0,
	                          1,
	                          2,
	                          3,
	                          -1,
	                          INT64_MIN,
	                          UINT64_MAX,
	                          1e308,
	                          "",
	                          "1",
	                          "1:2:3;;,:",
	                          "-99999999999999999999",
	                          std::string(400, '9'),
	                          json::array(),
	                          json::object(),
	                          {{"a", {nullptr}}}};
	for (auto& api : servers.http.apis()) {
		// An empty value, an escape that is cut off, an array where an object belongs, and a byte
		// that isn't UTF-8.
		for (auto& body : {std::string("params="), std::string("params=%"), params("[]"), params("{\"uid\":\"\xff\"}")})
			EXPECT_EQ(post(api, body), 400) << api;
		EXPECT_EQ(post(api, "--x\r\n\r\n", "multipart/form-data; boundary=x"), 400) << api;
		for (auto& nobody : {json::object(), json {{"token", nullptr}}, json {{"token", ""}}, json {{"token", {1}}}})
			EXPECT_EQ(post(api, params(nobody.dump())), 200) << api;
		for (auto& value : values) {
			// The token isn't among the keys, so the loop below leaves it intact and the request
			// gets past the sign-in.
			json request {{"token", signIn()}};
			for (auto key : keys) request[key] = value;
			// The message is cut to 40 characters because one of the values has 400 digits.
			EXPECT_EQ(post(api, params(request.dump())), 200) << api << " " << value.dump().substr(0, 40);
		}
	}
	// A parser that called itself for every bracket would run out of stack here. The brackets go
	// unescaped, as params() would make three characters of each.
	EXPECT_EQ(post("/maintain", "params={\"uid\":" + std::string(900'000, '[')), 400) << "deeper than the stack";
	EXPECT_EQ(post("/nothing", params("{}")), 404);
	EXPECT_EQ(post("/feedback", params(json {{"token", signIn()}, {"content", std::string(4000, '?')}}.dump())), 200);
	EXPECT_NE(answer.body.find("200"), std::string::npos) << "a long letter is none of them";
}

TEST_F(HostileRequests, HalfOfOneHoldsUpNobody) {
	std::vector<int> sockets;
	sockaddr_in address {
	    .sin_family = AF_INET, .sin_port = htons(uint16_t(servers.http.port())), .sin_addr = {htonl(INADDR_LOOPBACK)}};
	for (int i = 0; i < 200; ++i) {
		int one = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
		ASSERT_EQ(connect(one, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
		// These 13 bytes don't even end the request line, so the server has to wait for the rest.
		EXPECT_GT(write(one, "POST /android", 13), 0);
		sockets.push_back(one);
	}
	auto began = std::chrono::steady_clock::now();
	// All 200 connections are still open here; they are closed after the measurement. fetch()
	// alone would be content with 20 seconds, hence the clock.
	EXPECT_EQ(post("/maintain", params("{}")), 200);
	EXPECT_LT(std::chrono::steady_clock::now() - began, std::chrono::seconds(3));
	for (int one : sockets) close(one);
}

}  // namespace
