/*
 * Hosts the panel in which a match gathers and fetches the records of its players. Refresh has the
 * panel lay out its places as long as there is a room; a tap on a place comes back through
 * GetMatchUserInfo, and the server's answer ends in the panel's AddMatchData.
 */
#include "rooms/room_ui_match.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "net/records/social.h"
#include "rooms/room_ui_match_panel.h"
#include "widgets/own_player.h"

class RoomUIMatch::Controller : public PageController<RoomUIMatch> {
public:
	using PageController::PageController;

	void ReqThirdUserInfo(const std::string& uid) {
		::ReqThirdUserInfo record {.type = OwnPlayer::room().type, .uid = uid};
		// A refusal stays silent, and no record opens.
		request("/getinfo", record, &Controller::OnInfo).onRefused([](int) {});
	}

private:
	void OnInfo(const RespThirdMatchUserInfo& answer) {
		m_iview->script->AddMatchData(Utils::StringToT<JsonUserInfo2>(answer.data1));
	}
};

RoomUIMatch::RoomUIMatch() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/RoomUI/RoomUIMatch";
	PATCHABLE_CONSTRUCTOR(RoomUIMatch);
}
RoomUIMatch::~RoomUIMatch() = default;

void RoomUIMatch::Awake(Object& go) {
	PATCHABLE(RoomUIMatch::Awake, this, go);
	controller = std::make_unique<Controller>(this);
	script = go.getOrAdd<RoomUIMatchPanel>();
}

void RoomUIMatch::Refresh() {
	PATCHABLE(RoomUIMatch::Refresh, this);
	auto& room = OwnPlayer::room();
	// A type given as data goes before the room's own: with 30 as data the places are made for
	// type 30, whatever the room says.
	if (!room.roomNum.empty()) return script->DuiXiang(*this, data() ? data().number() : room.type);
	// The search has ended meanwhile: an invitation led elsewhere.
	gameObject->delay(0, [this] {
		// By then this page may have been left, and the one that is open now must stay.
		if (isActive()) ShowPage("MainUIPage");
	});
}

void RoomUIMatch::GetMatchUserInfo(const std::string& uid) {
	PATCHABLE(RoomUIMatch::GetMatchUserInfo, this, uid);
	controller->ReqThirdUserInfo(uid);
}
