/*
 * Runs the page on which a team gathers before a match: it opens or joins a room, lays out the
 * seats for its type, shows the chosen member, and sends changes of lineup, seat and outfit to the
 * server. Refresh picks the way in; both ways call ShowType before members are added, because it
 * gives the panel its columns. The shared room record says where the player sits, and visit counts
 * the comings and goings, so that late answers and delayed calls can tell that they are out of
 * date.
 */
#include "rooms/room_ui_prepare.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "match_state/map_data_content.h"
#include "pushes/listen_data_content.h"
#include "rooms/entry_cost.h"
#include "rooms/friend_tab_control.h"
#include "rooms/public_ui_invite_page.h"
#include "rooms/room_ui_player_info.h"
#include "rooms/room_ui_prepare_controller.h"
#include "rooms/room_ui_prepare_panel.h"
#include "rooms/voice_bridge.h"
#include "tables/global_configure_table.h"
#include "widgets/help_ui_panel.h"
#include "widgets/hero_preview.h"
#include "widgets/home_guide.h"
#include "widgets/league_rank.h"
#include "widgets/lineup_bar.h"
#include "widgets/models.h"
#include "widgets/own_player.h"

namespace {

enum Type { league = 1 };
constexpr std::string_view startButton = "awaken_dh_jinjiea";
// The pause before a lost request for entering or leaving a room is sent again.
constexpr double untilTheLineIsBack = 2;

}  // namespace

// How many sit where. The last one is for every other kind of room.
struct RoomUIPrepare::Layout {
	int type;
	std::string_view panel;
	std::vector<std::string_view> columns;
	std::string_view size;  // shown with the mode's name; empty where that goes without saying
};
// The search in ShowType stops at type 0, so that entry has to stay the last one.
const RoomUIPrepare::Layout RoomUIPrepare::layouts[] = {{32, "panelCuston", {"teamA", "teamB"}, "5V5"},
                                                        {31, "panel9v9", {"teamC", "teamD"}, "9V9"},
                                                        {30, "panel6v6", {"team"}, "6V6"},
                                                        {29, "panelCommon", {"team"}, "3V3"},
                                                        {0, "panelCommon", {"team"}, ""}};

RoomUIPrepare::RoomUIPrepare() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/RoomUI/RoomUIDaodanguiB";
	PATCHABLE_CONSTRUCTOR(RoomUIPrepare);
}
RoomUIPrepare::~RoomUIPrepare() = default;

void RoomUIPrepare::Awake(Object& go) {
	PATCHABLE(RoomUIPrepare::Awake, this, go);
	controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	static constexpr Label labels[] = {{"awaken_dh_jinjiea/text_kaishizhandou", "PackageUIPage_kaishizhand"},
	                                   {"awaken_dh_zunbei/text_kaishizhandou", "RoomUIPrepare_jiesao111"},
	                                   {"awaken_dh_zunbei/text_kaishizhandouOK", "RoomUIPrepare_jiesao112"},
	                                   {"btn_duihuan/text_duihuan", "StoreUIPage_duihuan"},
	                                   {"btn_duihuan/text_jieshao", "RoomUIPrepare_jiesao107"},
	                                   {"btn_huanfu/text_duihuan", "PackageUIPage_pifu"}};
	fillLabels(go, labels);
	script = go.getOrAdd<RoomUIPreparePanel>();
	script->TypeLei(*this);
	go.getOrAdd<ToText>();
	playerInfo = at("RoomUIInfo").getOrAdd<RoomUIPlayerInfo>();
	SkinUIPage = ChangeSkinUIPage::under(go, *this);
	preview = at<HeroPreview>("ban_roles");
	lineups = at("kuaijiezhenrong").getOrAdd<LineupBar>();
	lineups->chosen.add(this, &RoomUIPrepare::ChangeLineup);
	tabControl = at<FriendTabControl>("bg_yaoqing");
	// SelectTab and taps on the tabs thus meet in one place, where the list of that tab is asked
	// for.
	tabControl->selected.add([this](size_t tab) { controller->reqThirdFriend(tab); });

	onClick("return_btn", this, &RoomUIPrepare::Leave);
	onClick("btn_help", this, &RoomUIPrepare::Helps);
	onClick("btn_duihuan", this, &RoomUIPrepare::Exchange);
	onClick("btn_huanfu", [this] { SkinUIPage->Open(at<Button>("btn_huanfu")); });
	onClick("ban_roles/ban_rolesban", [this] { preview->Perform(); });
	// The numbers are positions in the columns of layout 32: 0 is teamA, 1 is teamB.
	onClick("HeroKuang/panelCuston/Image_V/Image/Button", [this] { ChangePlace(0); });
	onClick("HeroKuang/panelCuston/Image_S/Image/Button", [this] { ChangePlace(1); });
}

void RoomUIPrepare::Refresh() {
	PATCHABLE(RoomUIPrepare::Refresh, this);
	MapDataContent::isGuide = false;  // it would hold back every request
	// A number as data is the type of a room to open. Other data is the list of members that comes
	// with an invitation. Without data the room is kept if it has a number; if not, one is opened
	// of the type last used, or of the league when there is none: type 30 without a number opens a
	// room of type 30.
	if (int type = data().number())
		EnterRoom(type);
	else if (data())
		JoinRoom(Utils::StringToT<std::vector<TeamUser>>(data().text()));
	else if (room().roomNum.empty())
		EnterRoom(room().type ? room().type : league);
	tabControl->SelectTab(0);
	CatchUp();
	ShowGuide();
}

void RoomUIPrepare::CatchUp() {
	PATCHABLE(RoomUIPrepare::CatchUp, this);
	lineups->Refresh();
	// Empty until ShowHero has put somebody on the stage of this room.
	if (!onStage.empty()) controller->reqThirdRank(onStage);
	SkinUIPage->CatchUp();
	AskForVisits();
	// An open card may be out of date by now, so its player is asked for again.
	if (playerInfo->object().isActive()) controller->reqThirdCard(playerInfo->shownUid());
}

// --- coming and going ---

void RoomUIPrepare::EnterRoom(int type) {
	PATCHABLE(RoomUIPrepare::EnterRoom, this, type);
	// This drops the old number as well, and until OnEntered sets a new one the room counts as not
	// yet open.
	room() = {.type = type};
	ShowType();
	if (!SavedContext::s_client) return;
	// The invitation page may run this much later. By then the page may be gone or closed, or
	// another visit may have begun; in those cases no room must be opened.
	auto open = [self = Ref(this), type, now = ++visit] {
		if (self && now == self->visit && self->isActive()) self->OpenRoom(type);
	};
	if (auto* invitations = UIPage::registered<PublicUIInvitePage>())
		invitations->OtherwiseDo(open);
	else
		OpenRoom(type);
}

void RoomUIPrepare::OpenRoom(int type) {
	PATCHABLE(RoomUIPrepare::OpenRoom, this, type);
	// The current visit goes along and comes back as entered, to be compared with the visit of
	// that moment.
	ask("area.gloryHandler.enterRoom", ReqEnterRoom {type}, &RoomUIPrepare::OnEntered, visit)
	    .onLost([this, type, now = visit] {
		    // Tried again as a whole through EnterRoom, but not if the player has gone elsewhere
		    // during the pause.
		    gameObject->delay(untilTheLineIsBack, [=, this] {
			    if (now == visit && isActive()) EnterRoom(type);
		    });
	    });
}

void RoomUIPrepare::OnEntered(const RespEnterRoom& answer, int entered) {
	PATCHABLE(RoomUIPrepare::OnEntered, this, answer, entered);
	if (answer.roomNum.empty()) return;
	// If visit was 5 when the room was asked for and leaving has made it 6, the answer still
	// carries 5.
	if (entered != visit) {  // left again before the server had opened it
		// With another room at hand by now, no request to leave is sent for the late one.
		if (room().roomNum.empty()) GiveUpSeat(answer.roomNum);
		return;
	}
	ListenDataContent::forgetRoom();
	room().roomNum = answer.roomNum;
	script->AddUser(ownMember(true));
}

// The invitation has made it the player's room already.
void RoomUIPrepare::JoinRoom(const std::vector<TeamUser>& members) {
	PATCHABLE(RoomUIPrepare::JoinRoom, this, members);
	// Makes a late answer to an earlier enterRoom count as outdated, or it would replace the room
	// just joined.
	++visit;
	ShowType();
	for (auto& member : members) script->AddUser(member);
	script->AddUser(ownMember(false));
}

// To somebody who sits there already the server only lists the others. Seats aren't kept for ever: whoever comes later
// gets a new one, or a room of his own when the others have gone, too. Any other refusal says nothing about the room.
void RoomUIPrepare::ComeBack() {
	PATCHABLE(RoomUIPrepare::ComeBack, this);
	// A copy, for the room may change before the answer comes; both the answer and the refusal are
	// compared with it.
	std::string number = room().roomNum;
	ask("area.gloryHandler.invited", ReqRoomUser {number, user().m_uid}, &RoomUIPrepare::OnBack, number)
	    .onRefused([this, number](int code) {
		    constexpr int isGone = 2002;
		    if (code == isGone && room().roomNum == number && gameObject) EnterRoom(room().type);
	    });
}

void RoomUIPrepare::OnBack(const RespReturned& answer, std::string number) {
	PATCHABLE(RoomUIPrepare::OnBack, this, answer, number);
	// One entry without a uid makes the whole list unfit, and the members shown now stay as they
	// are.
	bool isTold = std::ranges::count(answer.user, "", &TeamUser::uid) == 0;
	if (isTold && room().roomNum == number && gameObject) script->SetOthers(answer.user);
}

void RoomUIPrepare::Leave() {
	PATCHABLE(RoomUIPrepare::Leave, this);
	// Has to be read before ClosePages empties the room. GiveUpSeat in turn has to come after it,
	// because it does nothing for a number that is still the current one.
	std::string number = room().roomNum;
	ClosePages();
	GiveUpSeat(number);
}

// Until the server knows it: to the others he would still sit there, and they would begin without him.
void RoomUIPrepare::GiveUpSeat(const std::string& number) {
	PATCHABLE(RoomUIPrepare::GiveUpSeat, this, number);
	// Checked anew at each attempt: if the player has come back to the same room during the pause,
	// the repeated request must not take his seat away.
	if (!SavedContext::s_client || number.empty() || room().roomNum == number) return;
	ask("area.gloryHandler.leaveRoom", ReqRoom {number}, &RoomUIPrepare::OnLeft)
	    .onRefused([](int) {})
	    .onLost([this, number] {
		    if (gameObject) gameObject->delay(untilTheLineIsBack, [this, number] { GiveUpSeat(number); });
	    });
}

void RoomUIPrepare::ClosePages() {
	PATCHABLE(RoomUIPrepare::ClosePages, this);
	// From here on answers for the room just left no longer fit, including one for a room that is
	// still being opened.
	++visit;
	room() = {};
	script->Clear();
	ClosePage(this);
}

// Gives up the room like ClosePages, but goes to the main page with a number for it, and sends the
// server no request to leave.
void RoomUIPrepare::ToClosePage() {
	PATCHABLE(RoomUIPrepare::ToClosePage, this);
	++visit;
	room() = {};
	script->Clear();
	SoundPlay::btnClick();
	ShowPage("MainUIPage", "2072");
}

// The room waits below the shop: the others still see the player in it.
void RoomUIPrepare::Exchange() {
	PATCHABLE(RoomUIPrepare::Exchange, this);
	ShowPage("StoreUIPage", 2);
}

// --- what is shown ---

void RoomUIPrepare::ShowType() {
	PATCHABLE(RoomUIPrepare::ShowType, this);
	for (auto overlay : {"RoomUIInfo", "HeroUIhuanfu(Clone)", "fight(Clone)"})  // still open when the last room ended
		if (auto* open = gameObject->find(overlay)) open->setActive(false);
	// Whoever is shown next then counts as new, even the same member as before, and gets his rank
	// drawn.
	onStage.clear();
	preview->Show(ownMember(false));
	ShowRank(user().section);
	// Type 29 stops at the fourth entry; type 1 has none of its own and runs on to the last. Both
	// use panelCommon, but just the first has a size to show.
	auto* layout = layouts;
	while (layout->type && layout->type != room().type) ++layout;
	// Compared by panel name, not by entry: panelCommon is listed twice, and for type 29 the last
	// entry would otherwise hide it again.
	for (auto& other : layouts) at("HeroKuang").at(other.panel).setActive(other.panel == layout->panel);
	std::vector<TeamMsg*> columns;
	for (auto column : layout->columns) columns.push_back(&at("HeroKuang").at(layout->panel).at<TeamMsg>(column));
	script->SetList(columns);

	at("text_tips").setActive(!layout->size.empty());
	at("btn_duihuan").setActive(!layout->size.empty());
	at("duanweibaohu").setActive(room().type == league);
	setText("text_tips/text_xiankuang", std::string(layout->size));
	// Hiding is done here, showing in OnVisits, when the number of visits is known.
	if (room().type != EntryCost::ghostCabin) at("visits").setActive(false);
	auto* mode = GlobalConfigureTable::valGameTypes.find(room().type);
	// For a type that isn't in the table the former names stay.
	if (!mode) return;
	gameTypeName = mode->name;
	setText("achievement_text_chengjiu", mode->name);
	setText("text_tips", mode->name);
}

// Whoever goes to the Ghost Cabin pays for himself, host or guest.
void RoomUIPrepare::AskForVisits() {
	PATCHABLE(RoomUIPrepare::AskForVisits, this);
	if (room().type == EntryCost::ghostCabin && SavedContext::s_client)
		ask("area.gloryHandler.ghost", ReqEntries {ReqEntries::Query}, &RoomUIPrepare::OnVisits).onRefused([](int) {});
}

void RoomUIPrepare::OnVisits(const RespEntries& answer) {
	PATCHABLE(RoomUIPrepare::OnVisits, this, answer);
	auto times = parseInt(answer.times);
	// The count comes as text and may not be a number; and the room may have changed its type
	// since the question.
	if (!times || room().type != EntryCost::ghostCabin) return;
	auto next = EntryCost::of(room().type, *times);
	at("visits").setActive(true);
	// The coin goes with the price. With 2 free visits left of 3 the text ends in 2/3 and the coin
	// is hidden; with 0 left the price stands there beside the coin.
	at("visits/coin").setActive(next.left == 0);
	setText("visits/text", next.left ? fmt::format("{}: {}/{}", textOf("Mofashouwangzhe_61"), next.left, next.free)
	                                 : textOf("PublicUIActivityPage_300") + std::to_string(next.price));
}

void RoomUIPrepare::ShowHero(const TeamUser& member) {
	PATCHABLE(RoomUIPrepare::ShowHero, this, member);
	preview->Show(member);
	constexpr int unknown = -1;
	// For a new member the rank of the one before must go. The player's own is known at once,
	// another's stays unknown until the server answers. When the same member is shown again, his
	// badge is left alone, though his rank is asked for anew.
	if (std::exchange(onStage, member.uid) != member.uid)
		ShowRank(member.uid == user().m_uid ? user().section : unknown);
	controller->reqThirdRank(onStage);
}

void RoomUIPrepare::ShowRank(int section) {
	PATCHABLE(RoomUIPrepare::ShowRank, this, section);
	at<RankBadge>("ban_roles/xunzhang").Show(section);
}

void RoomUIPrepare::SetUseInfoDate(const TeamUser& member) {
	PATCHABLE(RoomUIPrepare::SetUseInfoDate, this, member);
	// Opened before the request, so that the card already bears his uid when the answer comes.
	playerInfo->Open(member.uid, member.nickname, member.head, gameTypeName);
	controller->reqThirdCard(member.uid);
}

void RoomUIPrepare::LookForFriends() {
	PATCHABLE(RoomUIPrepare::LookForFriends, this);
	tabControl->Nudge();
	tabControl->Reload();
}

void RoomUIPrepare::RefreshFriends() {
	PATCHABLE(RoomUIPrepare::RefreshFriends, this);
	constexpr double untilTheServerKnows = 0.5;
	// A waiting reload is replaced by a later one, so a burst of calls ends in a single reload:
	// calls at 0 and 0.3 give one at 0.8.
	gameObject->cancelDelay(std::exchange(refreshing, 0));
	refreshing = gameObject->delay(untilTheServerKnows, [this] { tabControl->Reload(); });
}

void RoomUIPrepare::ShowGuide() {
	PATCHABLE(RoomUIPrepare::ShowGuide, this);
	constexpr int lessons[] = {HomeGuide::Stronger, HomeGuide::Duel};
	auto* guide = gameObject->parent()->get<HomeGuide>();
	// In this step the help comes first, and closing it points at the start button; for the two
	// lessons the pointer comes at once. In other steps nothing happens here.
	if (GlobalVariables::guide == HomeGuide::FirstDuel && GlobalVariables::guidetype != GlobalVariables::skipped) {
		if (guide) guide->StopPointing();
		Helps();
	} else if (std::ranges::count(lessons, GlobalVariables::guide))
		PointAtStart();
}

void RoomUIPrepare::PointAtStart() {
	PATCHABLE(RoomUIPrepare::PointAtStart, this);
	if (auto* guide = gameObject->parent()->get<HomeGuide>()) guide->PointAt(at(startButton));
}

void RoomUIPrepare::Helps() {
	PATCHABLE(RoomUIPrepare::Helps, this);
	auto* help = HelpUIPanel::over(*gameObject, "fight");
	if (!help) return;
	// Listeners from an earlier opening would otherwise run along with the new one.
	help->closed.clear();
	help->closed.add([this] {
		// Asked when the help closes, as it can also be opened by its button, outside the guide.
		if (GlobalVariables::guide == HomeGuide::FirstDuel) PointAtStart();
	});
}

// --- lineup, outfit, seat ---

void RoomUIPrepare::ChangeLineup(int number) {
	PATCHABLE(RoomUIPrepare::ChangeLineup, this, number);
	if (!SavedContext::s_client) return;
	// Set ahead of the answer, as LineupChanged takes the number from here and not from its
	// caller.
	lineup = number;
	ask("area.gloryHandler.switchFlag", ReqSwitchFlag {room().roomNum, user().m_uid, number}, &RoomUIPrepare::OnLineup,
	    number);
}

// Of two that were asked for, the later one may be refused.
void RoomUIPrepare::OnLineup(const SocketAnswer&, int number) {
	PATCHABLE(RoomUIPrepare::OnLineup, this, SocketAnswer(), number);
	// With 1 and then 2 asked for, lineup is 2 already. The answer for 1 sets it back to 1, where
	// it stays if 2 is refused; if 2 is granted, its own answer sets 2 again.
	lineup = number;
	LineupChanged();
}

// The room has been told of it.
void RoomUIPrepare::LineupChanged() {
	PATCHABLE(RoomUIPrepare::LineupChanged, this);
	LineupBar::Use(lineup);
	lineups->Refresh();
}

void RoomUIPrepare::ChangePlace(size_t column) {
	PATCHABLE(RoomUIPrepare::ChangePlace, this, column);
	// An empty order means there is nothing to ask for, and the player keeps his seat.
	auto order = script->FreeSeat(column);
	if (!order.empty() && SavedContext::s_client)
		ask("area.gloryHandler.exchange", ReqExchange {room().roomNum, order}, &RoomUIPrepare::OnMoving);
}

void RoomUIPrepare::UseSkin(int skin) {
	PATCHABLE(RoomUIPrepare::UseSkin, this, skin);
	if (SavedContext::s_client)
		ask("area.gloryHandler.skin", ReqSkin {room().roomNum, skin}, &RoomUIPrepare::OnWorn, skin);
}

void RoomUIPrepare::OnWorn(const SocketAnswer&, int skin) {
	PATCHABLE(RoomUIPrepare::OnWorn, this, SocketAnswer(), skin);
	// The outfit counts as worn when the server has agreed, so the number asked for travels with
	// the request.
	SkinUIPage->UsingSkinOk(skin);
}

void RoomUIPrepare::SetNewPfs(int skin) {
	PATCHABLE(RoomUIPrepare::SetNewPfs, this, skin);
	script->ShowOwn();  // the stage may hold somebody else
	preview->Wear(skin);
}
