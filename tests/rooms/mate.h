#pragma once

#include <gtest/gtest.h>

#include <map>
#include <vector>

#include "devserver/devserver.h"
#include "net/tamber_client.h"

// Another player at the local servers, who speaks for himself: he asks, gets his answers and keeps what he is told.
class Mate {
public:
	using Json = JsonObject;
	using Run = std::function<bool(std::function<bool()>)>;  // runs frames until it holds

	Mate(DevServer& server, Run waitFor, const std::string& nickname) : waitFor(std::move(waitFor)) {
		std::lock_guard hold(server.players.lock);
		auto& player = server.players.create();
		player.hasName = true;
		player.state["userData"]["nickname"] = nickname;
		uid = player.uid;
	}
	void enter(int port) {
		bool entered = false;
		client.initClient("127.0.0.1", port, [&] { client.connect(Json::object(), [&](auto&) { entered = true; }); });
		ASSERT_TRUE(waitFor([&] { return entered; }));
		for (std::string route : {"invite", "roomInfo", "gloryAdd", "match", "start", "chat"})
			client.on(route, [this, route](const Json& message) { told[route].push_back(message); });
		ask("connector.entryHandler.entry", {{"uid", uid}});
		ask("area.reloadHandler.reload");
	}
	Json ask(const std::string& route, Json message = Json::object()) {
		Json answer;
		client.request(route.find('.') == route.npos ? "area.gloryHandler." + route : route, std::move(message),
		               [&](const Json& got) { answer = got; });
		waitFor([&] { return !answer.is_null(); });
		return answer;
	}
	int code(const std::string& route, Json message = Json::object()) { return ask(route, message).value("code", 0); }
	// Opens a room and answers its number.
	std::string open(int type) { return ask("enterRoom", {{"type", type}}).value("roomNum", ""); }
	// The next thing he is told on that route; it counts as read.
	Json next(const std::string& route) {
		size_t& read = seen[route];
		if (!waitFor([&] { return told[route].size() > read; })) return Json::object();
		return told[route][read++];
	}

	std::string uid;
	std::map<std::string, std::vector<Json>> told;

private:
	Run waitFor;
	std::map<std::string, size_t> seen;
	TamberClient client;
};
