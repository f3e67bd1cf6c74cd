#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "devserver/socket_servers.h"
#include "engine/core/app.h"
#include "framework/framework.h"
#include "net/tamber_client.h"

// The game running against local gate and connector servers. Sockets take real time, so tests wait for what they
// expect, a few milliseconds as a rule.
class SocketTest : public testing::Test {
protected:
	~SocketTest() override { resetFramework(); }

	// Runs frames until it holds.
	template <class F>
	bool waitFor(F holds, double limit = 5) {
		return pollFor([&] { return app.step(0.001), holds(); }, limit);
	}
	template <class F>
	bool pollFor(F holds, double limit = 5) {
		auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(limit);
		while (!holds()) {
			if (std::chrono::steady_clock::now() > end) return false;
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
		}
		return true;
	}

	App app;
	SocketServers servers;
	TamberClient& client = static_cast<TamberClient&>(*(SavedContext::s_client = std::make_unique<TamberClient>()));
};
