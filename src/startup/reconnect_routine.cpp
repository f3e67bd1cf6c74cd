#include "startup/reconnect_routine.h"

#include "engine/platform/settings.h"
#include "framework/framework.h"
#include "framework/looper/main_looper.h"
#include "framework/scene_switch.h"
#include "match_state/map_data_content.h"
#include "net/push_listener.h"
#include "startup/disconnected_ui_plane.h"

namespace {
constexpr int mostAttempts = 4;
constexpr double breath = 0.6;  // before each attempt
constexpr double rest = 4;      // from one attempt to the next, after the second
}  // namespace

void ReconnectRoutine::Awake() {
	PATCHABLE(ReconnectRoutine::Awake, this);
	link.linked = [this](auto& relink) { onLinked(relink); };
	link.failed = [](int) { MainLooper::instance()->isDisContent = true; };
	MainLooper::startReconnect = [self = Ref(this)] {
		if (self) self->ES();
	};
	MainLooper::showDisconnected = [self = Ref(this)](Object& parent) {
		if (self) self->GiveUp(parent);
	};
}

void ReconnectRoutine::ES() {
	PATCHABLE(ReconnectRoutine::ES, this);
	MapDataContent::isConntctIng = true;
	numBer = 0;
	stopRoutine("HH");
	start(HH(), "HH");
}

Routine ReconnectRoutine::HH() {
	PATCHABLE_ROUTINE(ReconnectRoutine::HH, this);
	for (double began = 0;;) {
		co_await until([] { return MainLooper::instance()->isDisContent; });
		co_await realSeconds(breath);
		// Between two networks connecting fails at once, and the next one takes a while.
		if (numBer > 1 && numBer < mostAttempts) co_await realSeconds(began + rest - Clock::realSeconds());
		if (!std::exchange(MainLooper::instance()->isDisContent, false)) continue;  // he has signed out meanwhile
		++numBer;
		began = Clock::realSeconds();
		logInfo("重连!!!!!!!!!!!{}", numBer);
		if (numBer > mostAttempts)
			GetConnectInged();
		else
			GetConnectIng();
	}
}

void ReconnectRoutine::GetConnectIng() {
	PATCHABLE(ReconnectRoutine::GetConnectIng, this);
	logInfo("去连接");
	if (PushListener::RemoveListener) PushListener::RemoveListener();
	link.start();
}

void ReconnectRoutine::GetConnectInged() {
	PATCHABLE(ReconnectRoutine::GetConnectInged, this);
	MainLooper::instance()->GetConnectIngEd();
}

void ReconnectRoutine::GiveUp(Object& parent) {
	PATCHABLE(ReconnectRoutine::GiveUp, this, parent);
	numBer = 0;
	stopRoutine("HH");
	link.cancel();
	DisconnectedUIPlane::Show(parent);
}

void ReconnectRoutine::onLinked(const JsonReLink& relink) {
	PATCHABLE(ReconnectRoutine::onLinked, this, relink);
	stopRoutine("HH");
	MainLooper::instance()->isDisContent = false;
	if (PushListener::AddListener) PushListener::AddListener();  // at once: a push may be right behind the answer
	isZhanChan = relink.type == JsonReLink::InMatch;
	if (relink.type == JsonReLink::InRoom) ReturnToSearch();
	if (relink.type == JsonReLink::InNoRoom && PushListener::ComeBack) PushListener::ComeBack();
	if (relink.lostMatch) showToast(*UIRoot::Instance->popupRoot, textOf("match_unreadable"));
}

// Who has come and gone meanwhile nobody has told, so the page asks again. While the lobby still loads, it opens that
// page itself.
void ReconnectRoutine::ReturnToSearch() {
	PATCHABLE(ReconnectRoutine::ReturnToSearch, this);
	constexpr std::string_view page = "RoomUIMatch";
	Object* home = object().find("Home");
	if (!home || !home->childCount() || !UIPage::exists(page)) return;
	GlobalVariables::reloadType = 0;  // or the way home from the match would lead there once more
	UIPage::ShowPage(page);
}

void ReconnectRoutine::Update() {
	PATCHABLE(ReconnectRoutine::Update, this);
	link.Update();
	CheckDebugKey();
	if (std::exchange(isZhanChan, false)) ReEnterMatch();
}

// The match may have begun while the player was in the lobby, or still on the way there.
void ReconnectRoutine::ReEnterMatch() {
	PATCHABLE(ReconnectRoutine::ReEnterMatch, this);
	int from = SceneSwitch::Connecting;
	for (auto [scene, name] : {std::pair {SceneSwitch::Home, "Home"}, {SceneSwitch::Game, "Game"}})
		if (Object* root = object().find(name); root && root->childCount()) from = scene;
	SceneSwitch::Load(from, SceneSwitch::Game);
}

// Developers drop the connection with M.
void ReconnectRoutine::CheckDebugKey() {
	PATCHABLE(ReconnectRoutine::CheckDebugKey, this);
	static const bool allowed = Settings::getBool("debug.disconnect_key");
	if (!allowed || !Screen::current()) return;
	bool down = Screen::current()->isKeyDown("M");
	if (down && !keyWasDown) static_cast<TamberClient&>(*SavedContext::s_client).disconnect();
	keyWasDown = down;
}
