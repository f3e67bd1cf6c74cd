/*
 * Drives a TamberClient against local servers and checks handshake, requests, pushes, connection
 * states, malformed input and memory use. Connecting takes two steps: initClient opens the socket,
 * and its callback calls connect, which reports back once the handshake is through. waitFor steps
 * the app and so lets the client react, while pollFor only waits for the server. Two tests use
 * that difference to have bytes lying ready before a frame looks at them.
 */
#include <gtest/gtest.h>
#include <malloc.h>

#include <asio.hpp>

#include "devserver/socket_servers.h"
#include "match_state/map_data_content.h"
#include "net/socket_package.h"
#include "tests/net/socket_fixture.h"

namespace {

using namespace std::literals;

class SocketClient : public SocketTest {
protected:
	// Subscribed before the first connection, so states holds the whole sequence from the first
	// CONNECTING on.
	SocketClient() {
		client.NetWorkStateChangedEvent.add([this](NetWorkState state) { states.push_back(state); });
	}

	// A failed ASSERT_TRUE returns from this helper only; the calling test goes on.
	void join(int port) {
		bool ready = false;
		client.initClient("127.0.0.1", port, [&] {
			client.connect({{"uid", "u1"}}, [&](const JsonObject&) { ready = true; });
		});
		ASSERT_TRUE(waitFor([&] { return ready; }));
	}
	void join() { join(servers.connectorPort()); }

	std::vector<NetWorkState> states;
};

TEST_F(SocketClient, ShakesHandsAsksAndHears) {
	servers.setDictionary({"echo", "news"});
	servers.handle("echo", [](auto& message) { return message; });
	std::vector<std::string> heard;
	auto hear = [&](const char* what) {
		return TamberClient::Callback([&heard, what](const JsonObject& data) { heard.push_back(what + data.dump()); });
	};
	join();
	EXPECT_EQ(servers.lastMessage("handshake").dump(),
	          R"({"sys":{"version":"0.3.0","type":"quillo-socket"},"user":{"uid":"u1"}})");

	auto second = hear("second ");
	client.on("news", hear("first "));
	client.on("news", second);
	client.on("other", second);
	client.Remove("other", second);
	client.request("echo", {{"n", 1}}, hear("answer "));
	client.request("echo", hear("never, since nothing comes back "));
	ASSERT_TRUE(waitFor([&] { return heard.size() == 1 && servers.requests("echo") == 2; }));
	// Sent ahead of the news on the same connection: once the news is heard, a listener still
	// attached to "other" would have added its line too.
	servers.push("other", {{"n", 2}});
	servers.push("news", {{"n", 3}});
	ASSERT_TRUE(waitFor([&] { return heard.size() == 3; }));
	EXPECT_EQ(heard, (std::vector {R"(answer {"n":1})"s, R"(first {"n":3})"s, R"(second {"n":3})"s}));

	// True although "news" has listeners: a "match" listener is what turns it false. Removing that
	// listener doesn't turn it back, but disconnecting does.
	EXPECT_TRUE(client.GetEvenKeys());
	client.on("match", second);
	client.Remove("match", second);
	EXPECT_FALSE(client.GetEvenKeys());
	client.disconnect();
	EXPECT_TRUE(client.GetEvenKeys());

	MapDataContent::isGuide = true;
	client.request("echo", second);
	MapDataContent::isGuide = false;
	EXPECT_EQ(servers.requests("echo"), 2);
}

TEST_F(SocketClient, AnAnswerIsInForceBeforeThePushBehindIt) {
	join();
	std::string order;
	client.request("connector.entryHandler.entry", [&](const JsonObject&) {
		order += "answer ";
		client.on("start", [&](const JsonObject&) { order += "start"; });
	});
	// The push is sent before a frame has handled the answer, though its listener is only added by
	// the answer's callback. Handling both before running that callback would lose the push.
	ASSERT_TRUE(pollFor([&] { return servers.requests("connector.entryHandler.entry") == 1; }));  // no frame runs yet
	servers.push("start", {{"map", "m"}});
	EXPECT_TRUE(waitFor([&] { return order.size() > 7; }));
	EXPECT_EQ(order, "answer start");
}

TEST_F(SocketClient, AHopToTheNextServerIsNoDisconnect) {
	join(servers.gatePort());
	// No frame runs between this request and the next join, so its answer belongs to a connection
	// already replaced.
	client.request("gate.gateHandler.queryEntry", [&](const JsonObject&) { FAIL() << "of the old connection"; });
	ASSERT_TRUE(pollFor([&] { return servers.requests("gate.gateHandler.queryEntry") == 1; }));
	join();
	EXPECT_EQ(states, (std::vector {NetWorkState::CONNECTING, NetWorkState::CONNECTED, NetWorkState::CONNECTING,
	                                NetWorkState::CONNECTED}));
	servers.disconnectAll();
	EXPECT_TRUE(waitFor([&] { return client.netWorkState == NetWorkState::DISCONNECTED; }));
}

TEST_F(SocketClient, TellsWhyThereIsNoConnection) {
	auto stateAfter = [&](const char* host, int port) {
		client.initClient(host, port, [] { FAIL() << "nobody is there"; });
		// Ends at the first state other than CONNECTING, so initClient must have set that by the
		// first check; else the second call would read the ERROR left by the first.
		waitFor([&] { return client.netWorkState != NetWorkState::CONNECTING; });
		return client.netWorkState;
	};
	int port = servers.gatePort();
	servers.setListening(false);
	EXPECT_EQ(stateAfter("127.0.0.1", port), NetWorkState::ERROR);
	EXPECT_EQ(stateAfter("no such host", port), NetWorkState::ERROR);

	// A full queue of connections that nobody accepts lets further ones hang.
	asio::io_context context;
	asio::ip::tcp::acceptor deaf(context, asio::ip::tcp::v4());
	deaf.bind({asio::ip::address_v4::loopback(), 0});
	deaf.listen(0);
	std::vector<asio::ip::tcp::socket> waiting;
	for (int i = 0; i < 3; ++i) {
		waiting.emplace_back(context, asio::ip::tcp::v4());
		// The context never runs; the call itself starts the connection, and the vector keeps the
		// sockets open so that they hold their places in the queue.
		waiting.back().async_connect(deaf.local_endpoint(), [](auto) {});
	}
	client.times.connect = 100;
	EXPECT_EQ(stateAfter("127.0.0.1", deaf.local_endpoint().port()), NetWorkState::TIMEOUT);
}

TEST_F(SocketClient, ASilentConnectionIsLostABeatingOneStays) {
	client.times.heartbeat = 20;
	join();
	ASSERT_TRUE(waitFor([&] { return servers.requests("heartbeat") >= 8; }));
	EXPECT_EQ(client.netWorkState, NetWorkState::CONNECTED);
	// The server stays connected but no longer answers the beats, so the client has to notice the
	// loss by itself.
	servers.fail("heartbeat", {.silent = true});
	EXPECT_TRUE(waitFor([&] { return client.netWorkState == NetWorkState::DISCONNECTED; }));
}

TEST_F(SocketClient, WhatMakesNoSenseEndsTheConnection) {
	// Type 4, then the body length in three bytes, high byte first; with the upper two fixed at 0
	// a body may have at most 255 bytes.
	auto message = [](std::string body) { return "\x04\0\0"s + char(body.size()) + body; };
	const std::string nonsense[] = {
	    message("\x04\x63{\"code\":200}"),  // answers a request that nobody made
	    message("\x06\x04news[1]"), message(""),
	    "\x06\0\0\x04\0\x07\x01\x01"s,  // a match record that ends too early
	};
	for (auto& bytes : nonsense) {
		join();
		servers.raw(bytes);
		EXPECT_TRUE(waitFor([&] { return client.netWorkState == NetWorkState::DISCONNECTED; }));
	}
	servers.fail("handshake", {.code = 500});
	client.initClient("127.0.0.1", servers.connectorPort(),
	                  [&] { client.connect(JsonObject::object(), [](const JsonObject&) { FAIL() << "refused"; }); });
	EXPECT_TRUE(waitFor([&] { return client.netWorkState == NetWorkState::DISCONNECTED; }));
}

TEST_F(SocketClient, MatchPackagesTravelBothWays) {
	join();
	client.request(PackageProtocol::encode(PackageType::PKG_GAME, "123456789"));
	EXPECT_TRUE(waitFor([&] { return servers.requests("game") == 1; }));
	EXPECT_EQ(servers.lastMessage("game"), 9);
	MapDataContent::statusAttributeList.clear();
	servers.game("\0\x07\x09\x03"s);
	ASSERT_TRUE(waitFor([&] { return !MapDataContent::statusAttributeList.empty(); }));
	EXPECT_EQ(MapDataContent::statusAttributeList.take().invisible, 3);
}

TEST_F(SocketClient, TenThousandRequestsLeaveNothingBehind) {
	join();
	int answered = 0;
	auto ask = [&](int count) {
		int target = answered + count;
		for (int i = 0; i < count; ++i)
			client.request("connector.entryHandler.entry", [&](const JsonObject&) { ++answered; });
		return waitFor([&] { return answered == target; }, 20);
	};
	// Warms up first, so that buffers which grow once don't count as memory left behind.
	for (int i = 0; i < 5; ++i) ASSERT_TRUE(ask(1000));
	auto before = mallinfo2().uordblks;
	for (int i = 0; i < 10; ++i) ASSERT_TRUE(ask(1000));
	// Converted to double because the counters are unsigned: if less is in use than before, the
	// difference would wrap to a huge number.
	EXPECT_LT(double(mallinfo2().uordblks) - double(before), 100000);  // ten bytes a request
}

}  // namespace
