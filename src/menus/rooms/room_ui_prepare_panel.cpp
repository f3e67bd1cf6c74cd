/*
 * Keeps the seats of the player's room in step with the server. Update takes at most one record a
 * frame from each of two queues, and Apply and Move turn them into changes of the seats. To change
 * a member, the methods copy his record, alter the copy and give it back through SetData, which
 * draws the seat anew. SetList must come before members are added, since it provides the seats; a
 * seat's index in userList is its number in the room. Two seats are marked: selected, whose member
 * is on the stage, and opened, whose buttons show.
 */
#include "rooms/room_ui_prepare_panel.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "pushes/listen_data_content.h"
#include "rooms/rank_protection.h"
#include "rooms/room_ui_prepare.h"
#include "widgets/home_guide.h"
#include "widgets/own_player.h"

void RoomUIPreparePanel::Awake() {
	PATCHABLE(RoomUIPreparePanel::Awake, this);
	startBtn = object().at("awaken_dh_jinjiea");
	readBtn = object().at("awaken_dh_zunbei");
	readImg = readBtn->at("text_kaishizhandou");
	readImgOn = readBtn->at("text_kaishizhandouOK");
	::onClick(*startBtn, "", this, &RoomUIPreparePanel::StartButton);
	readBtn->getOrAdd<Button>().onClick(this, &RoomUIPreparePanel::PrepareFight);
}

void RoomUIPreparePanel::Update() {
	PATCHABLE(RoomUIPreparePanel::Update, this);
	bool isHost = room().homeUid == user().m_uid;
	// While no host is known neither button shows; the comparison alone would offer the ready
	// button before the room is open.
	startBtn->setActive(!room().homeUid.empty() && isHost);
	readBtn->setActive(!room().homeUid.empty() && !isHost);
	readImg->setActive(room().isReady == 0);
	readImgOn->setActive(room().isReady == 1);
	ListenerL();
}

// --- what the server tells of the room ---

void RoomUIPreparePanel::ListenerL() {
	PATCHABLE(RoomUIPreparePanel::ListenerL, this);
	if (!ListenDataContent::roomInfoList.empty()) {
		// Taken out before it is judged, so that a record that is dropped doesn't block the queue.
		RoomNews news = ListenDataContent::roomInfoList.take();
		if (!room().roomNum.empty() && !news.info.uid.empty()) Apply(news);  // else it is about a room that was left
	}
	if (ListenDataContent::addPlayerList.empty()) return;
	GatherNews news = ListenDataContent::addPlayerList.take();  // others than seat moves are of a search that was left
	if (news.type == GatherNews::SeatMove && !news.info.empty()) Move(news.info[0].uid, news.info[0].order);
}

void RoomUIPreparePanel::Apply(const RoomNews& news) {
	PATCHABLE(RoomUIPreparePanel::Apply, this, news);
	auto& member = news.info;
	bool isOwn = member.uid == user().m_uid;
	switch (news.type) {
		case RoomNews::Joined:
			if (isOwn || member.skin < 0) break;
			AddUser(member);
			Prepare->RefreshFriends();
			break;
		case RoomNews::NewHost:
			UpdateTeamHome(member.uid);
			break;
		case RoomNews::Left:
			if (isOwn) {
				SoundPlay::btnClick();
				return Prepare->ClosePages();
			}
			RemoveUser(member.uid);
			Prepare->RefreshFriends();
			break;
		case RoomNews::Ready:
			if (member.isReady >= 0) TeamReady(member.uid, member.isReady);
			break;
		case RoomNews::Dressed:
			// The page hears of the player's own change even if the record has no usable skin and
			// the seat stays as it is.
			if (isOwn) Prepare->LineupChanged();
			if (member.skin >= 0) ChangeZr(member);
			break;
		case RoomNews::Skin:
			if (member.skin >= 0) SetNewSkin(member.uid, member.skin);
			break;
		case RoomNews::Removed:
			// Only the one who is removed reacts to this; the seat of another is freed by Left.
			if (isOwn) Prepare->ToClosePage();
			break;
	}
}

// --- the seats ---

void RoomUIPreparePanel::SetList(std::vector<TeamMsg*> rows) {
	PATCHABLE(RoomUIPreparePanel::SetList, this, rows);
	// This still needs the old seats and rows: it closes their buttons and takes the selection
	// away before they are replaced.
	Clear();
	columns.assign(rows.begin(), rows.end());
	userList.clear();
	// Numbers run on from row to row: with two rows of three, the second seat of the second row is
	// number 4. Old handlers are cleared first, because a seat that is listed again would
	// otherwise report each tap twice.
	for (auto* row : rows)
		for (auto* seat : row->seats()) {
			seat->tapped.clear();
			seat->tapped.add(this, &RoomUIPreparePanel::Tapped);
			userList.emplace_back(seat);
		}
}

void RoomUIPreparePanel::Clear() {
	PATCHABLE(RoomUIPreparePanel::Clear, this);
	OpenButtons(nullptr);
	for (auto& seat : userList) {
		seat->SetData(std::nullopt);
		seat->Select(false);
	}
	selected = nullptr;
}

// A seat found here has a member, since isOf is false for a free one. Callers rely on that when
// they dereference GetData without a check.
TeamItem* RoomUIPreparePanel::find(const std::string& uid) const {
	for (auto& seat : userList)
		if (seat->isOf(uid)) return seat.get();
	return nullptr;
}

void RoomUIPreparePanel::AddUser(const TeamUser& data) {
	PATCHABLE(RoomUIPreparePanel::AddUser, this, data);
	TeamItem* place = find(data.uid);
	// Whoever sits already keeps his seat, so that repeated news doesn't seat him twice. Otherwise
	// the first free seat is taken, and after that the loop changes nothing.
	for (auto& seat : userList)
		if (!place && !seat->GetData()) place = seat.get();
	if (!place) return logWarning("nowhere to sit for {}", data.uid);
	TeamUser member = data;
	// A negative state becomes 0, because StartFight holds the duel back only for a state of
	// exactly 0.
	member.isReady = std::max(0, member.isReady);
	place->SetData(member);
	// Takes the host mark from whoever had it before, so that two seats don't carry it.
	if (member.isMaster == 1) UpdateTeamHome(member.uid);
	if (member.uid == user().m_uid) Preview(*place);
}

void RoomUIPreparePanel::SetOthers(const std::vector<TeamUser>& others) {
	PATCHABLE(RoomUIPreparePanel::SetOthers, this, others);
	const std::string own = user().m_uid;
	// Those who have gone are removed first; in a full room the newcomers would find no free seat.
	for (auto& seat : userList) {
		if (!seat->GetData() || seat->isOf(own)) continue;
		// A copy, because RemoveUser wipes the record that the uid comes from.
		std::string uid = seat->GetData()->uid;
		if (!std::ranges::count(others, uid, &TeamUser::uid)) RemoveUser(uid);
	}
	for (auto& member : others) {
		AddUser(member);
		// AddUser takes the first free seat, which needn't be the right one. A newcomer with order
		// 2 may land on 1; the move then puts him on 2 and leaves 1 to whoever was on 2, or free.
		Move(member.uid, member.order);
	}
	// With no host among the others it is the player himself. He starts the duel instead of
	// getting ready, so no ready state is sent.
	if (!std::ranges::count(others, 1, &TeamUser::isMaster)) return UpdateTeamHome(own);
	// On a new seat he wouldn't be ready, and what he tapped last may have got lost.
	ask("area.gloryHandler.prepare", ReqPrepare {room().roomNum, room().isReady}, &RoomUIPreparePanel::OnPrepared,
	    room().roomNum);
}

void RoomUIPreparePanel::RemoveUser(const std::string& uid) {
	PATCHABLE(RoomUIPreparePanel::RemoveUser, this, uid);
	TeamItem* seat = find(uid);
	if (!seat) return;
	// Closed while the seat is still taken, so that opened doesn't stay on an empty one and the
	// row closes up again.
	if (opened == seat) OpenButtons(nullptr);
	seat->SetData(std::nullopt);
	// The stage would go on showing somebody who has left, so the player takes his place there.
	if (selected == seat) ShowOwn();
}

void RoomUIPreparePanel::ShowOwn() {
	PATCHABLE(RoomUIPreparePanel::ShowOwn, this);
	if (auto* own = find(user().m_uid)) Preview(*own);
}

void RoomUIPreparePanel::TeamReady(const std::string& uid, int state) {
	PATCHABLE(RoomUIPreparePanel::TeamReady, this, uid, state);
	if (uid == user().m_uid) room().isReady = state;  // his button and his seat say the same
	TeamItem* seat = find(uid);
	if (!seat) return;
	TeamUser member = *seat->GetData();
	member.isReady = state;
	seat->SetData(member);
}

void RoomUIPreparePanel::UpdateTeamHome(const std::string& uid) {
	PATCHABLE(RoomUIPreparePanel::UpdateTeamHome, this, uid);
	room().homeUid = uid;
	for (auto& seat : userList) {
		if (!seat->GetData()) continue;
		TeamUser member = *seat->GetData();
		int isHost = member.uid == uid;
		// The exchange yields the former mark, so only seats whose mark changes are drawn again:
		// when the host passes from one member to another, those are two, however many sit here.
		if (std::exchange(member.isMaster, isHost) != isHost) seat->SetData(member);
	}
}

// The record of a lineup says nothing of who is ready or host.
void RoomUIPreparePanel::ChangeZr(TeamUser data) {
	PATCHABLE(RoomUIPreparePanel::ChangeZr, this, data);
	TeamItem* seat = find(data.uid);
	if (!seat) return;
	data.isReady = seat->GetData()->isReady;
	data.isMaster = seat->GetData()->isMaster;
	seat->SetData(data);
	// The stage got its hero from the old record and has to be given the new one.
	if (selected == seat) Preview(*seat);
}

void RoomUIPreparePanel::SetNewSkin(const std::string& uid, int skin) {
	PATCHABLE(RoomUIPreparePanel::SetNewSkin, this, uid, skin);
	TeamItem* seat = find(uid);
	if (!seat) return;
	TeamUser member = *seat->GetData();
	member.skin = skin;
	seat->SetData(member);
	if (selected == seat) Preview(*seat);
}

// Where somebody sits already the two change places: a newcomer learns the moves of the others one after the other.
void RoomUIPreparePanel::Move(const std::string& uid, const std::string& order) {
	PATCHABLE(RoomUIPreparePanel::Move, this, uid, order);
	TeamItem* from = find(uid);
	auto number = parseInt(order);
	// An order that is no number, is negative or lies past the last seat moves nobody: with six
	// seats, 5 is the highest accepted.
	if (!from || !number || *number < 0 || size_t(*number) >= userList.size()) return;
	TeamItem& to = *userList[size_t(*number)];
	if (&to == from) return;
	// The open buttons belong to a person, and after the exchange another may sit beside them.
	OpenButtons(nullptr);
	// Both records are copied before either seat changes. With references, the second SetData
	// would put back the member that the first has just brought.
	auto moved = from->GetData(), other = to.GetData();
	from->SetData(other);
	to.SetData(moved);
	// The selection follows the member, not the seat: if the one selected on 0 changes places with
	// somebody on 3, then 3 is selected.
	if (selected == from)
		Preview(to);
	else if (selected == &to && other)
		Preview(*from);
}

std::string RoomUIPreparePanel::FreeSeat(size_t column) const {
	PATCHABLE(RoomUIPreparePanel::FreeSeat, this, column);
	if (column >= columns.size()) return {};
	auto seats = columns[column]->seats();
	if (std::ranges::any_of(seats, [](auto* seat) { return seat->isOf(user().m_uid); })) return {};
	// Goes through all seats, because the result is the number in the room that Move understands,
	// not the place in the column. If the second column holds seats 3 to 5 and 3 is taken, the
	// answer is "4".
	for (size_t i = 0; i < userList.size(); ++i)
		if (!userList[i]->GetData() && std::ranges::count(seats, userList[i].get())) return std::to_string(i);
	return {};
}

// The stage shows whose seat is selected.
void RoomUIPreparePanel::Preview(TeamItem& seat) {
	PATCHABLE(RoomUIPreparePanel::Preview, this, seat);
	// Off before on: if this seat is selected already, the other order would leave it unmarked.
	if (selected) selected->Select(false);
	selected = &seat;
	seat.Select(true);
	if (seat.GetData()) Prepare->ShowHero(*seat.GetData());
}

// --- taps on them ---

void RoomUIPreparePanel::Tapped(TeamItem& seat, TeamItem::Tap what) {
	PATCHABLE(RoomUIPreparePanel::Tapped, this, seat, what);
	// On a free seat every tap means an invitation, whichever part was hit.
	if (!seat.GetData()) {
		OpenButtons(nullptr);
		return Prepare->LookForFriends();
	}
	if (what == TeamItem::Tap::Info) return Prepare->SetUseInfoDate(*seat.GetData());
	if (what == TeamItem::Tap::Kick) return KickUser(seat);
	// A second tap on the same seat closes its buttons, and the player's own seat opens none. Both
	// still bring the member onto the stage.
	OpenButtons(seat.isOf(user().m_uid) || opened == &seat ? nullptr : &seat);
	Preview(seat);
}

void RoomUIPreparePanel::OpenButtons(TeamItem* seat) {
	PATCHABLE(RoomUIPreparePanel::OpenButtons, this, seat);
	if (opened) opened->ShowButtons(false, false);
	opened = seat;
	if (seat) seat->ShowButtons(true, room().homeUid == user().m_uid);
	// Only the row that holds the seat finds it and makes room; the others get -1 and go back to
	// rest. With no seat given, that is so for all rows.
	for (auto& column : columns) {
		auto seats = column->seats();
		auto place = std::ranges::find(seats, seat);
		column->SetMove(place == seats.end() ? -1 : int(place - seats.begin()));
	}
}

// The seat becomes free when the server says so.
void RoomUIPreparePanel::KickUser(TeamItem& seat) {
	PATCHABLE(RoomUIPreparePanel::KickUser, this, seat);
	ask("area.gloryHandler.leaveRoom", ReqRoomUser {room().roomNum, seat.GetData()->uid},
	    &RoomUIPreparePanel::OnKicked);
	OpenButtons(nullptr);
}

// --- ready, and off ---

void RoomUIPreparePanel::PrepareFight() {
	PATCHABLE(RoomUIPreparePanel::PrepareFight, this);
	if (!SavedContext::s_client) return;
	// Asks for the opposite of the present state. Nothing changes on the screen yet: TeamReady
	// does that once the server has answered.
	ask("area.gloryHandler.prepare", ReqPrepare {room().roomNum, room().isReady == 0 ? 1 : 0},
	    &RoomUIPreparePanel::OnPrepared, room().roomNum)
	    .lock(*readBtn->get<Button>());
}

void RoomUIPreparePanel::OnPrepared(const RespPrepare& answer, std::string roomNum) {
	PATCHABLE(RoomUIPreparePanel::OnPrepared, this, answer, roomNum);
	// The player may be in another room by now, where this answer must not mark him ready.
	if (room().roomNum == roomNum) TeamReady(user().m_uid, answer.isReady != 0);
}

void RoomUIPreparePanel::StartButton() {
	PATCHABLE(RoomUIPreparePanel::StartButton, this);
	constexpr int lessons[] = {HomeGuide::FirstDuel, HomeGuide::Stronger, HomeGuide::Duel};
	if (GlobalVariables::guidetype != GlobalVariables::skipped && std::ranges::count(lessons, GlobalVariables::guide))
		if (auto* guide = object().parent()->get<HomeGuide>()) {
			// The lesson comes first and the start follows from its callback. The panel may be
			// gone by then, so the callback holds a Ref and checks it.
			guide->StopPointing();
			return guide->Guide([self = Ref(this)] {
				if (self) self->OfferAndStart();
			});
		}
	OfferAndStart();
}

void RoomUIPreparePanel::OfferAndStart() {
	PATCHABLE(RoomUIPreparePanel::OfferAndStart, this);
	if (room().roomNum.empty()) return;
	// Once in a run, whoever wants protection and has none left is asked before the first duel.
	bool isBare = user().ProtectionCard == 0 && user().isProtection == 2 && !user().isStartGame;
	// Set whatever he decides about the offer, and only after isBare has been worked out, which
	// depends on its old value.
	user().isStartGame = true;
	if (isBare)
		RankProtection::Offer({this, &RoomUIPreparePanel::StartFight});
	else
		StartFight();
}

void RoomUIPreparePanel::StartFight() {
	PATCHABLE(RoomUIPreparePanel::StartFight, this);
	// Checked again, because the room may have been left or the connection lost while the offer
	// was open.
	if (room().roomNum.empty() || !SavedContext::s_client) return;
	// One member who isn't ready is enough to stop the start. The player's own seat is passed
	// over, since the host has no ready button; alone in the room he can start at once.
	for (auto& seat : userList)
		if (seat->GetData() && !seat->isOf(user().m_uid) && seat->GetData()->isReady == 0)
			return Prepare->toast().showToast(textOf("RoomUIPreparePanel_193"));
	ask("area.gloryHandler.match", ReqRoom {room().roomNum}, &RoomUIPreparePanel::OnSearching)
	    .lock(*startBtn->get<Button>());
}
