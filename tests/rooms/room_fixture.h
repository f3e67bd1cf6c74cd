/*
 * Puts the player into the lobby with a line to the game servers and gives the room tests their
 * common steps: open a room, follow a friend into his, read who sits where. The constructor keeps
 * an order, as enter needs the client and the listener to exist already. What depends on the
 * servers is waited for by its result, not by a fixed time.
 */
#pragma once

#include "rooms/listen_looper_plane.h"
#include "rooms/room_ui_prepare.h"
#include "rooms/team_item.h"
#include "tests/lobby/lobby_fixture.h"
#include "tests/picture.h"
#include "tests/rooms/mate.h"

// The player in the lobby, connected to the game servers, with others beside.
class RoomTest : public LobbyTest {
protected:
	RoomTest() {
		// A newcomer is due only after a minute, so no stranger takes a seat during a test. Tests
		// that need strangers or more patience set their own pace.
		servers().rooms.setPace({.newcomer = 60'000, .friendly = 5, .patience = 200});
		SavedContext::s_client = std::make_unique<TamberClient>();
		canvas.at("Login").add<ListenLooperPlane>();
		enter();
		open();
	}
	// Runs before the base fixture is torn down, so the client goes while the rest still stands.
	~RoomTest() override { SavedContext::s_client = nullptr; }

	// Connecting alone isn't enough: the entry request tells the servers which uid is on the line.
	// Tests call this again after a disconnect, with the same client.
	void enter() {
		auto& client = static_cast<TamberClient&>(*SavedContext::s_client);
		bool entered = false;
		std::string uid = SavedData::s_instance->m_user.m_uid;
		client.initClient("127.0.0.1", servers().sockets.connectorPort(), [&] {
			client.connect(JsonObject::object(), [&](auto&) {
				client.request("connector.entryHandler.entry", {{"uid", uid}}, [&](auto&) { entered = true; });
			});
		});
		ASSERT_TRUE(wait([&] { return entered; }));
		canvas.at("Login").get<ListenLooperPlane>()->AddListener();
	}
	// The mate waits with this fixture's wait and holds on to the fixture for it, so he mustn't
	// outlive the test.
	std::unique_ptr<Mate> mate(const std::string& nickname) {
		auto made = std::make_unique<Mate>(
		    servers(), [this](auto holds) { return wait(holds); }, nickname);
		made->enter(servers().sockets.connectorPort());
		return made;
	}

	// Somebody asks the player into his room, and he comes.
	void follow(Mate& host, const std::string& roomNum) {
		ASSERT_EQ(host.code("invite", {{"roomNum", roomNum}, {"uid", SavedData::s_instance->m_user.m_uid}}), 200);
		const std::string accept = "FixedRoot/invite_panel(Clone)/list/rows/content/item(Clone)/btn_accept";
		ASSERT_TRUE(wait([&] { return canvas.find(accept) && canvas.at(accept).isActiveInTree(); }));
		save("room_invitation");
		canvas.at<Button>(accept).click();
		ASSERT_TRUE(wait([&] {
			// The number alone can be there before the page is, so both are waited for.
			return room().roomNum == roomNum && canvas.find("Home/RoomUIDaodanguiB(Clone)") &&
			       roomPage().isActiveInTree();
		}));
		app->run(0.1);
	}

	Room& room() { return SavedData::s_instance->room; }
	// The player's own room of that type, once the server has opened it.
	void openRoom(int type) {
		UIPage::ShowPage<RoomUIPrepare>(type);
		ASSERT_TRUE(wait([&] { return !room().roomNum.empty(); }));
		app->run(0.1);
	}
	Object& roomPage() { return canvas.at("Home/RoomUIDaodanguiB(Clone)"); }
	// Who sits in the shown seats, in their order: "Wisp* Mo+ - " with * the host and + who is ready.
	std::string seats() {
		// Seats in hidden panels are left out, so the number of entries is the size of the shown
		// room. A host gets * even if he is ready too.
		std::vector<TeamItem*> all;
		roomPage().at("HeroKuang").collect(all);
		std::string text;
		for (auto* seat : all) {
			if (!seat->object().isActiveInTree()) continue;
			auto& member = seat->GetData();
			text += (text.empty() ? "" : " ") + (member ? member->nickname + (member->isMaster  ? "*"
			                                                                  : member->isReady ? "+"
			                                                                                    : "")
			                                            : std::string("-"));
		}
		return text;
	}
	bool shown(std::string_view path) { return roomPage().at(path).isActiveInTree(); }
	// For looking at.
	void save(const std::string& name) {
		// Takes a second of app time, which tests with a tight pace have to count in.
		app->run(1);
		savePage(screen, name);
	}
};
