#include "rooms/listen_looper_plane.h"

#include <nlohmann/json.hpp>

#include "framework/framework.h"
#include "framework/scene_switch.h"
#include "framework/utils/message_values.h"
#include "match_state/map_data_content.h"
#include "net/push_listener.h"
#include "pushes/listen_data_content.h"
#include "rooms/public_ui_invite_page.h"
#include "rooms/room_ui_prepare.h"
#include "tables/global_configure_table.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"

namespace {

constexpr const char* inviteEvent = "InvitePanel";

TamberClient* client() {
	return static_cast<TamberClient*>(SavedContext::s_client.get());
}

// None while the lobby isn't there: its pages are remembered, but one opened now would lie over the next scene.
UIPage* topPage() {
	auto& open = UIPage::currentPageNodes();
	Object* shown = open.empty() ? nullptr : open.back()->gameObject.get();
	return shown && !shown->isDestroyed() ? open.back().get() : nullptr;
}

bool topPageIs(std::string_view name) {
	return topPage() && topPage()->name == name;
}

// A match that the tutorial plays by itself doesn't count.
bool isMatchOn() {
	Object* match = UIRoot::Instance ? UIRoot::Instance->object().find("Game") : nullptr;
	return match && match->childCount() > 0;
}

}  // namespace

const ListenLooperPlane::Route ListenLooperPlane::routes[7] = {
    {"chat", &ListenLooperPlane::Test},       {"notice", &ListenLooperPlane::Notice},
    {"invite", &ListenLooperPlane::Invites},  {"gloryAdd", &ListenLooperPlane::PloryAdd},
    {"start", &ListenLooperPlane::GameStart}, {"roomInfo", &ListenLooperPlane::RoomInfo},
    {"match", &ListenLooperPlane::Match},
};

void ListenLooperPlane::Awake() {
	PushListener::AddListener = [self = Ref(this)] {
		if (self) self->AddListener();
	};
	PushListener::RemoveListener = [self = Ref(this)] {
		if (self) self->RemoveListener();
	};
	PushListener::ComeBack = [self = Ref(this)] {
		if (self) self->ComeBack();
	};
}

void ListenLooperPlane::OnDestroy() {
	RemoveListener();
	PushListener::AddListener = PushListener::RemoveListener = PushListener::ComeBack = nullptr;
}

void ListenLooperPlane::AddListener() {
	PATCHABLE(ListenLooperPlane::AddListener, this);
	RemoveListener();
	if (client())
		for (auto& route : routes) client()->on(route.name, {this, route.handler});
	NotificationDelegCenter::getInstance().AddEventListener(inviteEvent, {this, &ListenLooperPlane::ShowToast});
}

void ListenLooperPlane::RemoveListener() {
	PATCHABLE(ListenLooperPlane::RemoveListener, this);
	if (client())
		for (auto& route : routes) client()->Remove(route.name, {this, route.handler});
	NotificationDelegCenter::getInstance().RemoveEventListener(inviteEvent, {this, &ListenLooperPlane::ShowToast});
	if (client() && client()->netWorkState != NetWorkState::CLOSED) return;  // it will be back
	ListenDataContent::clear();                                              // whoever signs in next wasn't meant
	invitedData.reset();
}

void ListenLooperPlane::ComeBack() {
	PATCHABLE(ListenLooperPlane::ComeBack, this);
	if (isMatchOn() || MapDataContent::isGame || room().roomNum.empty()) return;
	if (topPageIs("RoomUIMatch")) {  // the search is over
		room() = {};
		return UIPage::ShowPage("MainUIPage");
	}
	if (auto* page = dynamic_cast<RoomUIPrepare*>(UIPage::registered("RoomUIPrepare")); page && page->gameObject)
		page->ComeBack();
}

// --- what comes in ---

void ListenLooperPlane::Test(const JsonObject& message) {
	PATCHABLE(ListenLooperPlane::Test, this, message);
	constexpr size_t mostUnread = 50;  // as many as the chat shows of what was said before; it may be closed for hours
	while (ListenDataContent::testList.size() >= mostUnread) ListenDataContent::testList.take();
	readMessage(message, ListenDataContent::testList.append());
}

void ListenLooperPlane::Notice(const JsonObject& message) {
	PATCHABLE(ListenLooperPlane::Notice, this, message);
	constexpr int forTheTicker = 3;
	if (MessageValues::number(message, "type") != forTheTicker) return;
	auto info = MessageValues::parsed(message, "info");
	auto text = info ? MessageValues::text(*info, "text") : std::nullopt;
	auto code = info ? MessageValues::number(*info, "code") : std::nullopt;
	if (!text || text->empty()) return code ? Warning(*code) : void();
	constexpr size_t mostWaiting = 5;  // it stands still while the player is away from the lobby
	auto& waiting = ListenDataContent::noticeList;
	while (waiting.size() >= mostWaiting) waiting.take();
	waiting.push(*text);
}

void ListenLooperPlane::Warning(int code) {
	PATCHABLE(ListenLooperPlane::Warning, this, code);
	if (!topPageIs("MainUIPage")) return NoticeUtils::PromptTip(object(), codeText(code));  // the ticker isn't seen
	ListenDataContent::noticeList.clear();  // it goes before the city's news
	ListenDataContent::noticeList.push(codeText(code));
}

void ListenLooperPlane::Invites(const JsonObject& message) {
	PATCHABLE(ListenLooperPlane::Invites, this, message);
	readMessage(message, ListenDataContent::inviteList.append());
}

void ListenLooperPlane::PloryAdd(const JsonObject& message) {
	PATCHABLE(ListenLooperPlane::PloryAdd, this, message);
	logInfo("gloryAdd {}", MessageValues::text(message, "type").value_or("?"));
	ListenDataContent::addPlayerList.push(GatherNews::of(message));
}

void ListenLooperPlane::GameStart(const JsonObject& message) {
	PATCHABLE(ListenLooperPlane::GameStart, this, message);
	ListenDataContent::startList.push(std::make_shared<const JsonObject>(message));
}

void ListenLooperPlane::RoomInfo(const JsonObject& message) {
	PATCHABLE(ListenLooperPlane::RoomInfo, this, message);
	readMessage(message, ListenDataContent::roomInfoList.append());
}

void ListenLooperPlane::Match(const JsonObject& message) {
	PATCHABLE(ListenLooperPlane::Match, this, message);
	readMessage(message, ListenDataContent::matchList.append());
}

void ListenLooperPlane::ShowToast(const Notification& notification) {
	PATCHABLE(ListenLooperPlane::ShowToast, this, notification);
	readJson(notification.data, invitedData.emplace());
	if (invitedData->code == 200) ListenDataContent::forgetRoom();
}

// --- what it does about it ---

void ListenLooperPlane::Update() {
	PATCHABLE(ListenLooperPlane::Update, this);
	if (!SavedData::s_instance) return;
	InvitePlayer();
	if (invitedData) {
		if (invitedData->code == 200 && !topPage()) return;  // until there is one
		HandleInvited();
	}
	if (!ListenDataContent::matchList.empty()) HandleMatch();
	if (!ListenDataContent::startList.empty()) HandleStart();
}

void ListenLooperPlane::InvitePlayer() {
	PATCHABLE(ListenLooperPlane::InvitePlayer, this);
	auto& invitations = ListenDataContent::inviteList;
	if (invitations.empty() || !topPage()) return;
	if (isMatchOn()) return void(invitations.take());
	// One into the room where the player sits waits until he has left it. Those behind it pass.
	if (!room().roomNum.empty() && invitations.front().roomNum == room().roomNum)
		return invitations.push(invitations.take());

	Invitation invitation = invitations.take();
	if (invitation.roomNum.empty() || invitation.uid.empty()) return;
	auto* page = UIPage::registered<PublicUIInvitePage>();
	if (!page || !page->isActive()) UIPage::ShowPage<PublicUIInvitePage>();
	UIPage::registered<PublicUIInvitePage>()->AddInvite(invitation);
}

void ListenLooperPlane::HandleInvited() {
	PATCHABLE(ListenLooperPlane::HandleInvited, this);
	RespInvited answer = *std::exchange(invitedData, std::nullopt);
	if (answer.code != 200) return NoticeUtils::PromptTip(object(), codeText(answer.code));
	UIPage::ShowPage("RoomUIPrepare", writeJson(answer.user));
}

void ListenLooperPlane::HandleMatch() {
	PATCHABLE(ListenLooperPlane::HandleMatch, this);
	MatchFound match = ListenDataContent::matchList.take();
	if (match.roomNum.empty() || match.group < 0) return logError("a \"match\" push without a room");
	// He has just left the room that it was found for, and may be on his way into another one.
	bool isLeft = room().roomNum.empty() && (room().type == 0 || topPageIs("RoomUIPrepare"));
	if (isMatchOn() || isLeft)
		return void(ask("area.gloryHandler.leaveMatchRoom", ReqRoom {match.roomNum}, &ListenLooperPlane::OnLeft)
		                .onRefused([](int) {}));
	room().roomNum = match.roomNum;
	room().group = match.group;
	logInfo("room type {}", room().type);
	if (topPage()) UIPage::ShowPage("RoomUIMatch", room().type);  // else the start is soon enough
}

void ListenLooperPlane::HandleStart() {
	PATCHABLE(ListenLooperPlane::HandleStart, this);
	auto start = ListenDataContent::startList.take();
	bool wasLesson = std::exchange(MapDataContent::isGuide, false);  // a duel goes before
	try {
		MapDataContent::InitData(*start);
	} catch (const std::exception& error) {
		logError("the match can't begin: {}", error.what());
		MapDataContent::isGuide = wasLesson;
		showToast(*UIRoot::Instance->popupRoot, textOf("match_unreadable"));
		if (!topPage() || topPage()->name != "RoomUIMatch") return;
		room() = {};  // the server takes nobody out of a match that has begun: there would be no way back
		return UIPage::ShowPage("MainUIPage");
	}
	ListenDataContent::addPlayerList.clear();
	// The matching page shows who fights whom first.
	if (topPageIs("RoomUIMatch"))
		callMethod(*topPage()->gameObject, "RoomUIMatchPanel.ShowPage");
	else if (SceneSwitch::Load)
		SceneSwitch::Load(SceneSwitch::Home, SceneSwitch::Game);
}
