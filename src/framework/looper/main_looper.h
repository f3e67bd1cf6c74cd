#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "engine/core/object.h"
#include "framework/looper/handler_message.h"

// The one place where work from anywhere reaches the main thread: HTTP workers, downloads, delayed work of pages.
// Once a frame it runs every message that is due, in order of due time. Before that it watches the game-server
// connection, and while a failing reconnection runs it holds the messages back.
//
// It exists for the whole program, so any thread may send to it at any time. Socket events don't come this way:
// they have an inbox of their own.
class MainLooper : public Trackable {
public:
	static constexpr size_t s_maxMsgPoolSize = 10;

	static void setup();
	static void checkSetup();                             // setup, unless it runs already
	static void reset();                                  // drops what is pending
	static MainLooper* instance() { return s_instance; }  // none before setup

	// --- messages: from any thread ---
	static HandlerMessagePtr obtainMessage(int what);
	static HandlerMessagePtr obtainMessage(MessageHandler handler, int what);
	static HandlerMessagePtr obtainMessage(MessageHandler toExecute);
	static void recycleMessage(HandlerMessagePtr msg);
	static size_t poolSize();

	// Each throws std::invalid_argument for a message that hasn't exactly one of handler and action.
	void sendMessage(MessageHandler handler, int what);
	void sendMessage(MessageHandler toExecute);
	void sendMessage(HandlerMessagePtr msg);
	void postMessageDelay(HandlerMessagePtr msg, Milliseconds delayMs);
	void postMessageAt(HandlerMessagePtr msg, Milliseconds atMs);
	void removeMessages(const MessageHandler& handler);
	void removeMessagesByToExecute(const MessageHandler& toExecute);

	// --- the connection watch: main thread ---
	bool isDisContent = false;  // an attempt failed and waits to be counted
	bool reConnect = false;     // a reconnection was started for the current drop
	bool iskicking = false;     // the server has sent this client away

	void Kicking();          // the next frame shows the disconnected dialog
	void GetConnectIngEd();  // shows it now

	// What the watch starts lives in libraries above; they register it.
	static inline std::function<void()> startReconnect;
	static inline std::function<void(Object& parent)> showDisconnected;

private:
	friend class LooperPump;
	void frame();
	bool watchConnection();  // false when no message may run in this frame
	void handleDrop();
	void runMessages();
	void enqueueMessage(HandlerMessagePtr msg);
	void remove(MessageHandler HandlerMessage::*kind, const MessageHandler& equal);

	static inline MainLooper* s_instance = nullptr;
	std::mutex m_pendingLock;
	std::vector<HandlerMessagePtr> m_pendingRunMsgList;  // by m_when; the first sent comes first among equals
};
