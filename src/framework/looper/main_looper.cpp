/*
 * Brings work from other threads to the main thread and watches the game connection. A sender
 * takes a message from a shared pool and puts it in a list sorted by due time; LooperPump calls
 * frame on each update, which takes out what is due, runs it and gives the messages back to the
 * pool. Before that, frame shows a pending disconnect dialog and checks the connection, which can
 * hold the messages back for that frame. Pool and list have a lock each, and handlers run under
 * neither.
 */
#include "framework/looper/main_looper.h"

#include <algorithm>
#include <deque>
#include <stdexcept>

#include "engine/core/app.h"
#include "engine/core/patch.h"
#include "framework/pages/ui_root.h"
#include "framework/state/match_flags.h"
#include "framework/state/saved_context.h"
#include "framework/state/saved_data.h"

const char* toText(NetWorkState state) {
	static constexpr const char* names[] = {"CLOSED", "CONNECTING", "CONNECTED", "DISCONNECTED", "TIMEOUT", "ERROR"};
	// The names follow the order of NetWorkState; a new state needs its name at the same place.
	return names[int(state)];
}

// Runs the looper once a frame.
class LooperPump : public Component {
public:
	static inline Ref<LooperPump> current;

private:
	void Awake() override { current = this; }
	void Update() override { MainLooper::instance()->frame(); }
};

namespace {
std::mutex poolLock;
std::deque<HandlerMessagePtr> pool;
}  // namespace

void MainLooper::setup() {
	if (!s_instance) s_instance = new MainLooper;  // for good: a worker may still send while the program ends
	App::instance().root().addChild("GlobalMainLooper").add<LooperPump>();
}

void MainLooper::checkSetup() {
	// The pump lives in the App's object tree and goes with it, while the looper stays. For a new
	// App, setup therefore adds just a pump.
	if (!LooperPump::current) setup();
}

void MainLooper::reset() {
	if (!s_instance) return;
	s_instance->isDisContent = s_instance->reConnect = s_instance->iskicking = false;
	std::lock_guard lock(s_instance->m_pendingLock);
	s_instance->m_pendingRunMsgList.clear();
}

// --- the pool ---

HandlerMessagePtr MainLooper::obtainMessage(int what) {
	HandlerMessagePtr msg;
	{
		std::lock_guard lock(poolLock);
		if (!pool.empty()) {
			msg = std::move(pool.front());
			pool.pop_front();
		}
	}
	// Allocates outside the lock, and only when the pool had nothing to give.
	if (!msg) msg = std::make_unique<HandlerMessage>();
	msg->m_createMs = Clock::utcMs();
	msg->m_what = what;
	return msg;
}

HandlerMessagePtr MainLooper::obtainMessage(MessageHandler handler, int what) {
	auto msg = obtainMessage(what);
	msg->m_handler = std::move(handler);
	return msg;
}

HandlerMessagePtr MainLooper::obtainMessage(MessageHandler toExecute) {
	auto msg = obtainMessage(0);
	msg->m_toExecute = std::move(toExecute);
	return msg;
}

void MainLooper::recycleMessage(HandlerMessagePtr msg) {
	*msg = {};
	// The message is emptied before the lock is taken, so destroying its payload doesn't keep
	// other threads from the pool. With the pool full, the message is freed on return.
	std::lock_guard lock(poolLock);
	if (pool.size() < s_maxMsgPoolSize) pool.push_back(std::move(msg));
}

size_t MainLooper::poolSize() {
	std::lock_guard lock(poolLock);
	return pool.size();
}

// --- sending ---

void MainLooper::sendMessage(MessageHandler handler, int what) {
	enqueueMessage(obtainMessage(std::move(handler), what));
}

void MainLooper::sendMessage(MessageHandler toExecute) {
	enqueueMessage(obtainMessage(std::move(toExecute)));
}

void MainLooper::sendMessage(HandlerMessagePtr msg) {
	enqueueMessage(std::move(msg));
}

void MainLooper::postMessageDelay(HandlerMessagePtr msg, Milliseconds delayMs) {
	postMessageAt(std::move(msg), Clock::utcMs() + delayMs);
}

void MainLooper::postMessageAt(HandlerMessagePtr msg, Milliseconds atMs) {
	msg->m_when = atMs;
	enqueueMessage(std::move(msg));
}

void MainLooper::enqueueMessage(HandlerMessagePtr msg) {
	if (msg->m_handler && msg->m_toExecute) throw std::invalid_argument("Message's m_handler and m_toExecute all set");
	if (!msg->m_handler && !msg->m_toExecute) throw std::invalid_argument("Message's m_handler or m_toExecute not set");
	std::lock_guard lock(m_pendingLock);
	// Finds the place behind all messages with the same due time, so equal ones run in the order
	// they were sent. With 0, 0 and 500 waiting, a new 0 goes third.
	auto after = std::upper_bound(m_pendingRunMsgList.begin(), m_pendingRunMsgList.end(), msg->m_when,
	                              [](Milliseconds when, auto& other) { return when < other->m_when; });
	m_pendingRunMsgList.insert(after, std::move(msg));
}

void MainLooper::removeMessages(const MessageHandler& handler) {
	remove(&HandlerMessage::m_handler, handler);
}

void MainLooper::removeMessagesByToExecute(const MessageHandler& toExecute) {
	remove(&HandlerMessage::m_toExecute, toExecute);
}

// Reaches only messages still in the list. Those that runMessages has already taken out for this
// frame run anyway, even if a handler removes them meanwhile.
void MainLooper::remove(MessageHandler HandlerMessage::*kind, const MessageHandler& equal) {
	std::lock_guard lock(m_pendingLock);
	auto& list = m_pendingRunMsgList;
	// Stable, because the messages that stay have to remain sorted by due time.
	auto removed = std::stable_partition(list.begin(), list.end(), [&](auto& msg) {
		auto& own = (*msg).*kind;
		return !own || !(own == equal);
	});
	// Takes poolLock while holding m_pendingLock. Code that holds poolLock must never ask for
	// m_pendingLock, or two threads could block each other.
	for (auto at = removed; at != list.end(); ++at) recycleMessage(std::move(*at));
	list.erase(removed, list.end());
}

// --- the frame ---

void MainLooper::frame() {
	PATCHABLE(MainLooper::frame, this);
	if (iskicking) guarded("disconnected dialog", [&] { GetConnectIngEd(); });
	iskicking = false;
	// When the watch returns false, the messages stay in the list and are looked at again next
	// frame.
	if (watchConnection()) runMessages();
}

void MainLooper::runMessages() {
	// The due messages move to a list of their own, so handlers can send and remove without
	// meeting the held lock. What a handler sends, even with due time 0, waits for the next frame.
	std::vector<HandlerMessagePtr> due;
	{
		std::lock_guard lock(m_pendingLock);
		auto& list = m_pendingRunMsgList;
		Milliseconds now = Clock::utcMs();
		// The list is sorted, so everything before the first later message is due.
		auto later = std::find_if(list.begin(), list.end(), [&](auto& msg) { return msg->m_when > now; });
		due.assign(std::make_move_iterator(list.begin()), std::make_move_iterator(later));
		list.erase(list.begin(), later);
	}
	for (auto& msg : due) {
		guarded("looper message", [&] { (msg->m_toExecute ? msg->m_toExecute : msg->m_handler)(*msg); });
		recycleMessage(std::move(msg));
	}
}

// --- the connection watch ---

namespace {
bool hasChildren(const Object* scene) {
	return scene && scene->childCount() > 0;
}

Object* battleScreen(const Object* scene) {
	return hasChildren(scene) ? scene->child(0)->find("UIPanel") : nullptr;
}
}  // namespace

void MainLooper::Kicking() {
	// Just leaves a mark; the dialog opens the next time frame runs.
	iskicking = true;
}

bool MainLooper::watchConnection() {
	PATCHABLE(MainLooper::watchConnection, this);
	auto* player = SavedData::s_instance.get();
	auto* client = SavedContext::s_client.get();
	// Without a player, a client or a token there is no session to restore, and messages run as
	// usual.
	if (!player || !client || player->m_user.m_token.empty()) return true;
	NetWorkState state = client->netWorkState;
	// The first drop sets reConnect. From then on DISCONNECTED no longer counts, and only ERROR or
	// TIMEOUT leads to another try.
	bool dropped = state == NetWorkState::DISCONNECTED && !reConnect;
	bool failedAgain = reConnect && (state == NetWorkState::ERROR || state == NetWorkState::TIMEOUT);
	if (!dropped && !failedAgain) return true;

	reConnect = true;
	// An attempt is already under way: starts no second one and holds the messages back.
	if (MatchFlags::isConntctIng) return false;
	isDisContent = true;
	logInfo("重连{}", toText(state));
	guarded("reconnection", [&] { handleDrop(); });
	return true;
}

// A match and the lobby come back by themselves. A tutorial match runs on this device only and can't be re-entered.
void MainLooper::handleDrop() {
	PATCHABLE(MainLooper::handleDrop, this);
	Object* canvas = App::instance().findByTag("MainCanvas");
	if (!canvas) return;
	bool inMatch = hasChildren(canvas->find("Game"));
	// A running match takes precedence; the tutorial counts only without one. It gets the dialog
	// and never reaches startReconnect.
	if (Object* tutorial = canvas->find("GuideGame"); !inMatch && hasChildren(tutorial)) {
		if (Object* screen = battleScreen(tutorial); screen && showDisconnected) showDisconnected(*screen);
		return;
	}
	Object* loading = canvas->find("Loading");
	// The loading screen counts only while its first child is active; for the other scenes it is
	// enough to have a child.
	bool isLoading = hasChildren(loading) && loading->child(0)->isActive();
	if ((inMatch || hasChildren(canvas->find("Home")) || isLoading) && startReconnect) startReconnect();
}

void MainLooper::GetConnectIngEd() {
	PATCHABLE(MainLooper::GetConnectIngEd, this);
	// Looks for a place for the dialog: the battle screen of the tutorial, then that of the match,
	// then the popup root. With none of them, no dialog appears.
	Object* parent = nullptr;
	if (Object* canvas = App::instance().findByTag("MainCanvas"))
		for (auto scene : {"GuideGame", "Game"})
			if (!parent) parent = battleScreen(canvas->find(scene));
	if (!parent && UIRoot::Instance) parent = UIRoot::Instance->popupRoot.get();
	if (parent && showDisconnected) showDisconnected(*parent);
}
