/*
 * Tests the main looper's message queue, its watch over the game connection, and the notification
 * centre. Messages sent to the looper wait until a frame is run, so the tests send, step the stage
 * and then read what Listener wrote down. Watch adds a client whose network state is set by hand,
 * and replaces the reconnect and dialog hooks with records of their calls.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "framework/looper/notification_deleg_center.h"
#include "framework/state/match_flags.h"
#include "stage.h"

using testing::ElementsAre;

namespace {

struct Listener : Trackable {
	std::vector<int> got;
	void take(HandlerMessage& msg) { got.push_back(msg.m_what); }
	// Negated, so the list tells which of the two handlers took a message.
	void other(HandlerMessage& msg) { got.push_back(-msg.m_what); }
};

struct Looper : testing::Test {
	Stage stage;
	MainLooper& looper = *MainLooper::instance();
	Listener listener;
	MessageHandler take {&listener, &Listener::take}, other {&listener, &Listener::other};

	void post(int what, Milliseconds delay) { looper.postMessageDelay(MainLooper::obtainMessage(take, what), delay); }
};

TEST_F(Looper, RunsWhatIsDueInOrderOfTimeAndThenOfSending) {
	post(3, 500);
	post(1, 0);
	post(2, 0);
	// A negative delay lies before the others, so the message sent last runs first; 1 and 2 are
	// due together and keep their order.
	post(0, -1000);
	stage.frames(1);
	EXPECT_THAT(listener.got, ElementsAre(0, 1, 2));
	// Just short of the 500 ms; the next step of 0.02 s passes them.
	stage.app.step(0.47);
	EXPECT_EQ(listener.got.size(), 3u);
	stage.app.step(0.02);
	EXPECT_THAT(listener.got, ElementsAre(0, 1, 2, 3));
}

TEST_F(Looper, AFailingHandlerStopsNoOtherAndWhatItSendsRunsAFrameLater) {
	looper.sendMessage([&](HandlerMessage&) {
		// Sent before the throw, so it must survive the failure, but it waits for a later frame.
		// The message 1, already queued, still runs in this one.
		looper.sendMessage(take, 2);
		throw std::runtime_error("broken page");
	});
	looper.sendMessage(take, 1);
	stage.frames(1);
	EXPECT_THAT(listener.got, ElementsAre(1));
	stage.frames(2);
	EXPECT_THAT(listener.got, ElementsAre(1, 2));
}

TEST_F(Looper, RemovesOneHandlersMessagesAndRefusesMisfilledOnes) {
	post(1, 0);
	post(2, 300);
	looper.sendMessage(other, 7);
	// Removal goes by handler, not by listener: both messages for take vanish, the delayed one
	// too, while other keeps its own.
	looper.removeMessages(take);
	stage.frames(60);
	EXPECT_THAT(listener.got, ElementsAre(-7));

	EXPECT_THROW(looper.sendMessage(MainLooper::obtainMessage(1)), std::invalid_argument);
	// A message with both a handler and something to execute is refused, just like one with
	// neither.
	auto both = MainLooper::obtainMessage(take, 1);
	both->m_toExecute = other;
	EXPECT_THROW(looper.sendMessage(std::move(both)), std::invalid_argument);
}

TEST_F(Looper, TakesMessagesFromThreadsWhileItRuns) {
	constexpr int threads = 4, each = 500;
	std::vector<std::thread> workers;
	// The handlers are copied here on the main thread; the workers just move out of their own
	// copies.
	for (int t = 0; t < threads; ++t)
		workers.emplace_back([&, handlers = std::vector<MessageHandler>(each, take)]() mutable {
			for (auto& handler : handlers) looper.sendMessage(MainLooper::obtainMessage(std::move(handler), 1));
		});
	for (int i = 0; i < 50; ++i) stage.frames(1);
	for (auto& worker : workers) worker.join();
	// Picks up what was sent after the last frame of the loop. All 4 * 500 = 2000 messages must
	// arrive, while the pool stops at its maximum.
	stage.frames(1);
	EXPECT_EQ(listener.got.size(), size_t(threads * each));
	EXPECT_EQ(MainLooper::poolSize(), MainLooper::s_maxMsgPoolSize);
}

struct Watch : Looper {
	int reconnects = 0;
	std::vector<std::string> dialogs;
	GameConnection* client;

	Watch() {
		SavedData::s_instance = std::make_unique<SavedData>();
		SavedData::s_instance->m_user.m_token = "t";
		SavedContext::s_client = std::make_unique<GameConnection>();
		client = SavedContext::s_client.get();
		MainLooper::startReconnect = [this] { ++reconnects; };
		MainLooper::showDisconnected = [this](Object& parent) { dialogs.push_back(parent.name()); };
	}
	~Watch() override {
		// The hooks are static and hold this fixture's address, so they must be cleared before it
		// is gone.
		MainLooper::startReconnect = nullptr;
		MainLooper::showDisconnected = nullptr;
	}
	// Builds the UIPanel below the scene's map, where the dialog is then shown; without a scene it
	// goes to PopupRoot.
	void enter(const char* scene) { stage.canvas.at(scene).addChild("map").addChild("UIPanel"); }
};

TEST_F(Watch, ReconnectsOnceForADropAndHoldsMessagesWhileThatFails) {
	enter("Home");
	client->netWorkState = NetWorkState::TIMEOUT;
	stage.frames(2);
	EXPECT_EQ(reconnects, 0) << "nothing was connected before";

	client->netWorkState = NetWorkState::DISCONNECTED;
	stage.frames(3);
	EXPECT_EQ(reconnects, 1);
	EXPECT_TRUE(looper.isDisContent && looper.reConnect);

	// While the reconnecting fails, messages are held back, not dropped: the 1 arrives once the
	// state is CONNECTED.
	MatchFlags::isConntctIng = true;
	client->netWorkState = NetWorkState::TIMEOUT;
	looper.sendMessage(take, 1);
	stage.frames(3);
	EXPECT_TRUE(listener.got.empty());
	client->netWorkState = NetWorkState::CONNECTED;
	stage.frames(1);
	EXPECT_THAT(listener.got, ElementsAre(1));
	EXPECT_EQ(reconnects, 1);
}

TEST_F(Watch, StaysQuietBeforeLoginAndNeverReconnectsATutorial) {
	enter("GuideGame");
	client->netWorkState = NetWorkState::DISCONNECTED;
	SavedData::s_instance->m_user.m_token.clear();
	stage.frames(2);
	EXPECT_TRUE(dialogs.empty());
	// The connection is still down; the token alone makes the difference, and in this scene it
	// brings the dialog instead of a reconnect.
	SavedData::s_instance->m_user.m_token = "t";
	stage.frames(2);
	EXPECT_THAT(dialogs, ElementsAre("UIPanel"));
	EXPECT_EQ(reconnects, 0);
}

TEST_F(Watch, AKickShowsTheDialogOnceWhereThePlayerIs) {
	looper.Kicking();
	stage.frames(2);
	enter("Game");
	looper.Kicking();
	stage.frames(2);
	EXPECT_THAT(dialogs, ElementsAre("PopupRoot", "UIPanel"));
}

TEST(NotificationDelegCenter, CallsEachListenerOfANameAndKeepsTheNameAfterTheLast) {
	struct Panel : Trackable {
		std::string heard;
		void hear(const Notification& note) { heard += note.name; }
	} panel;
	NotificationDelegCenter center;
	OnNotificationDelegate hear(&panel, &Panel::hear);
	center.DispatchEvent("InvitePanel", {"nobody"});
	center.AddEventListener("InvitePanel", hear);
	// Adding twice counts twice and a removal takes one away, so the panel hears the event once: 2
	// - 1.
	center.AddEventListener("InvitePanel", hear);
	center.RemoveEventListener("InvitePanel", hear);
	center.DispatchEvent("InvitePanel", {"inviteData"});
	EXPECT_EQ(panel.heard, "inviteData");
	center.RemoveEventListener("InvitePanel", hear);
	center.DispatchEvent("InvitePanel", {"late"});
	EXPECT_EQ(panel.heard, "inviteData");
	EXPECT_TRUE(center.HasEventListener("InvitePanel"));
	// Without a delegate the name itself is removed; taking away the last listener had left it in
	// place.
	center.RemoveEventListener("InvitePanel");
	EXPECT_FALSE(center.HasEventListener("InvitePanel"));
}

}  // namespace
