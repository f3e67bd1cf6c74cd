/*
 * Lays out the places of a match, fills them with the players who come, shows a player's record on
 * a tap, and leads into the fight or back out. DuiXiang builds the places and asks for the
 * members; the answer and the pushed news both change the list of users and set a flag, and the
 * next Update spreads the list over the places anew. The places are thus drawn from the list,
 * which also keeps the records fetched so far. Leaving and starting exclude each other through
 * isStarting.
 */
#include "rooms/room_ui_match_panel.h"

#include <map>

#include "engine/motion/animator.h"
#include "framework/framework.h"
#include "framework/scene_switch.h"
#include "pushes/listen_data_content.h"
#include "rooms/room_ui_match.h"
#include "widgets/home_guide.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"

namespace {

constexpr int ghostCabin = 4, lastLight = 33;  // where nobody has a side to stand on
constexpr int largest = 31;                    // nine against nine
constexpr std::string_view panels[] = {"Panel1", "Panel2", "Panel3"};
constexpr std::string_view startShow[] = {"collider", "room_dh_vs", "room_dh_star"};

// Duels of two teams: the player's own stands on the left.
enum TeamSize { Threes = 1, Fives = 2, Sixes = 4, Nines = 8, All = 15 };
struct Duel {
	int type;
	TeamSize size;
};
constexpr Duel duels[] = {{29, Threes}, {32, Fives}, {30, Sixes}, {largest, Nines}};
// Two places facing each other; sizes is a sum of TeamSize values, one bit for each size of team
// that uses the pair.
struct Pair {
	Vec2 left, right;
	int sizes;
};
// The masks add up to the team: three pairs are for All, two more leave out Threes, one is for
// Sixes alone and four for Nines. That gives 3, 3 + 2 = 5, 3 + 2 + 1 = 6 and 3 + 2 + 4 = 9 pairs.
// The order counts, too, as places are filled from the first pair on.
constexpr Pair pairs[] = {{{-458, -127}, {416, -97}, All},         {{-265, -21}, {227, -2}, All},
                          {{-265, -242}, {258, -209}, All},        {{-366, -186}, {341, -158}, All - Threes},
                          {{-357, -73}, {309, -43}, All - Threes}, {{-184, 19}, {155, 41}, Sixes},
                          {{-183, 16}, {182, -262}, Nines},        {{-184, -277}, {96, 64}, Nines},
                          {{-114, 51}, {164, 29}, Nines},          {{-48, 87}, {30, 98}, Nines}};

// All other matches have three teams.
constexpr Vec2 middle[] = {{176, -76}, {-180, -65}}, left[] = {{-497, -119}, {-408, -222}, {-355, -60}},
               right[] = {{448, -112}, {318, -62}, {350, -207}};

const std::string& ownUid() {
	return OwnPlayer::user().m_uid;
}

}  // namespace

void RoomUIMatchPanel::Awake() {
	PATCHABLE(RoomUIMatchPanel::Awake, this);
	userItem = object().at("Panel1/user__0 (1)").getOrAdd<UserItem>();
	userItem->tapped.add(this, &RoomUIMatchPanel::ItemClick);
	::onClick(object(), "Image", this, &RoomUIMatchPanel::LeaveRoom);
}

void RoomUIMatchPanel::OnEnable() {
	PATCHABLE(RoomUIMatchPanel::OnEnable, this);
	// This image is the button for leaving, so during that step of the guide there is no way out
	// by it.
	object().at("Image").setActive(GlobalVariables::guide != HomeGuide::StarBoxes);
	for (auto part : startShow) object().at(part).setActive(false);
	// Otherwise the next match could not start: ShowPage returns while this is set.
	isStarting = false;
	Clear();
}

// --- the places ---

void RoomUIMatchPanel::Clear() {
	PATCHABLE(RoomUIMatchPanel::Clear, this);
	// News still waiting belongs to the former gathering and would bring its players into the new
	// one.
	ListenDataContent::addPlayerList.clear();
	currentMatchUsers.clear();
	clickId.clear();
	isUpdate = false;
	for (auto* team : {&team1, &team2, &team3}) {
		// In a match of three teams userItem itself stands in the first one. It has to outlive the
		// clearing, as the next places are copied from it.
		for (auto& place : *team)
			if (place && place != userItem) place->object().destroy();
		team->clear();
	}
	userItem->SetData(std::nullopt);
	userItem->UpdateInfo();  // or whoever stood there would stand in all copies
}

void RoomUIMatchPanel::AddPlace(Team& team, Side side, Vec2 place, bool facesRight) {
	PATCHABLE(RoomUIMatchPanel::AddPlace, this, team, side, place, facesRight);
	// The values of Side are the indices of panels, so Middle goes to Panel1, Left to Panel2 and
	// Right to Panel3.
	Object& copy = instantiate(userItem->object(), &object().at(panels[side]));
	copy.setLocalPosition(place);
	constexpr Color rings[] = {{1, .86f, .55f}, {.42f, .76f, 1}, {1, .48f, .5f}};
	bool hasSides = room().type != ghostCabin && room().type != lastLight;
	copy.at<Image>("ring").setColor(rings[hasSides ? side : Middle]);
	// The farthest stand close together: right over their heads a name would lie on the next one's face. So the names
	// stand further out, and climb with the circle.
	float in = place.x < 0 ? 40 : -40;
	Object& name = copy.at("awaken_text_nichen");
	// The shift grows with the height and turns round at y = -100. A place at (-184, 19) moves its
	// name by -40 * 119 / 160 = -29.75, outwards; one at (-184, -277) by -40 * -177 / 160 = 44.25,
	// inwards.
	if (place.y > 0 || room().type == largest)  // there, names in front give way to the inside
		name.setPosition({-in * (place.y + 100) / 160, name.position().y});
	auto& item = *copy.get<UserItem>();
	item.Face(facesRight);
	item.SetData(std::nullopt);
	item.tapped.add(this, &RoomUIMatchPanel::ItemClick);
	team.emplace_back(&item);
}

void RoomUIMatchPanel::DuiXiang(RoomUIMatch& page, int type) {
	PATCHABLE(RoomUIMatchPanel::DuiXiang, this, page, type);
	UIMatch = &page;
	// Has to come before the places are made, since AddPlace appends to the teams.
	Clear();
	auto* duel = std::ranges::find(duels, type, &Duel::type);
	bool isDuel = duel != std::end(duels);
	// The template lies in this panel, so in a duel it is hidden and the player stands on a copy
	// in the left one.
	object().at(panels[Middle]).setActive(!isDuel);
	if (isDuel) {
		for (auto& pair : pairs) {
			if (!(pair.sizes & duel->size)) continue;
			AddPlace(team1, Left, pair.left, true);
			AddPlace(team2, Right, pair.right, false);
		}
	} else {
		// The template is a place of its own here: with the two copies beside it and three on
		// either side there are 9.
		team1.push_back(userItem);
		for (auto place : middle) AddPlace(team1, Middle, place, place.x < 0);
		for (auto place : left) AddPlace(team2, Left, place, true);
		for (auto place : right) AddPlace(team3, Right, place, false);
	}
	// Whoever stands further down is nearer, and in front.
	for (auto panel : panels) {
		auto places = object().at(panel).children();
		// Highest first, then each is moved to the end in turn, so the lowest ends up last and is
		// drawn over the others: of y = 87, 16 and -277 the last one is in front.
		std::ranges::stable_sort(places, std::greater(), [](Object* place) { return place->localPosition().y; });
		for (auto* place : places) place->setAsLastSibling();
	}
	GetRoomMembers();
}

// --- who comes and goes ---

void RoomUIMatchPanel::GetRoomMembers() {
	PATCHABLE(RoomUIMatchPanel::GetRoomMembers, this);
	if (!SavedContext::s_client) return;
	// The room's number travels with the question, so that OnMembers can tell an answer for a room
	// that has been left since.
	ask("area.gloryHandler.getRoomMembers", ReqRoom {room().roomNum}, &RoomUIMatchPanel::OnMembers, room().roomNum)
	    .onRefused([](int) {});
}

// Those who came while the answer was on its way stand behind the ones it lists.
void RoomUIMatchPanel::OnMembers(const RespRoomMembers& answer, std::string roomNum) {
	PATCHABLE(RoomUIMatchPanel::OnMembers, this, answer, roomNum);
	if (room().roomNum != roomNum) return;
	// Emptied first, so the listed ones get the front positions; AddUser then drops the doubles.
	// If the answer lists A and B while B and C came early, the order is A, B, C.
	auto early = std::exchange(currentMatchUsers, {});
	for (auto& user : answer.user) AddUser(user);
	for (auto& user : early) AddUser(user);
}

void RoomUIMatchPanel::Update() {
	PATCHABLE(RoomUIMatchPanel::Update, this);
	// Filling comes before the news is read, so news taken in this frame shows in the next one.
	// However many users an answer adds, the places are filled once.
	if (std::exchange(isUpdate, false)) FillPlaces();
	if (!ListenDataContent::addPlayerList.empty()) ListenerL();
}

void RoomUIMatchPanel::ListenerL() {
	PATCHABLE(RoomUIMatchPanel::ListenerL, this);
	GatherNews news = ListenDataContent::addPlayerList.take();
	for (auto& user : news.info) {
		if (news.type == GatherNews::Joined) AddUser(user);
		if (news.type == GatherNews::Left) RemoveUser(user.uid);
	}
}

void RoomUIMatchPanel::AddUser(const MatchUser& user) {
	PATCHABLE(RoomUIMatchPanel::AddUser, this, user);
	// The uid is what tells users apart everywhere here, so an entry without one can't be kept.
	if (user.uid.empty() || std::ranges::count(currentMatchUsers, user.uid, &MatchUser::uid)) return;
	currentMatchUsers.push_back(user);
	isUpdate = true;
}

void RoomUIMatchPanel::RemoveUser(const std::string& uid) {
	PATCHABLE(RoomUIMatchPanel::RemoveUser, this, uid);
	if (clickId == uid) clickId.clear();
	if (std::erase_if(currentMatchUsers, [&](auto& user) { return user.uid == uid; })) isUpdate = true;
}

// Seen from the player's own group, the lower of the other two is team2 and the higher team3: for
// group 1 these are 2 and 3, for group 2 they are 1 and 3, for group 3 they are 1 and 2. In a duel
// the other group, 1 or 2, thus lands in team2.
RoomUIMatchPanel::Team& RoomUIMatchPanel::teamOf(const MatchUser& user) {
	int own = room().group;
	if (user.uid == ownUid() || user.group == own) return team1;
	return user.group == 1 || (user.group == 2 && own == 1) ? team2 : team3;
}

// Everybody moves up when somebody has left. The first place of the player's own team is his own.
void RoomUIMatchPanel::FillPlaces() {
	PATCHABLE(RoomUIMatchPanel::FillPlaces, this);
	Team everywhere;
	bool isOneCrowd = room().type == ghostCabin;
	for (auto* team : {&team1, &team2, &team3}) everywhere.insert(everywhere.end(), team->begin(), team->end());
	if (everywhere.empty()) return;  // opened without a layout
	// Points into currentMatchUsers, which must not change until the places are filled.
	std::map<UserItem*, const MatchUser*> standing;
	for (auto& user : currentMatchUsers) {
		Team& team = isOneCrowd ? everywhere : teamOf(user);
		bool isOwn = user.uid == ownUid();
		// The player takes place 0 at once, wherever he is in the list; his companions search from
		// 1 on, even if he isn't listed yet. Opponents search from 0. Where all are one crowd, the
		// places of the three teams count as a single row with the same rule.
		size_t place = isOwn || (&team != &team1 && !isOneCrowd) ? 0 : 1;
		while (!isOwn && place < team.size() && standing.contains(team[place].get())) ++place;
		// Whoever finds no free place stays in the list and moves in when somebody leaves.
		if (place < team.size()) standing[team[place].get()] = &user;
	}
	// Counted before the places change, for the sound is meant for arrivals: it plays when 3 stood
	// here and now 4 do, but not when one has gone and another has come.
	size_t before = size_t(std::ranges::count_if(everywhere, [](auto& place) { return bool(place->GetData()); }));
	if (standing.size() > before) SoundPlay::share_bounceDigital();
	for (auto& place : everywhere) {
		auto found = standing.find(place.get());
		// A place that stays empty or keeps its player is left alone; the others get new data or
		// are emptied.
		if (found == standing.end() ? !place->GetData() : place->isOf(found->second->uid)) continue;
		place->SetData(found == standing.end() ? std::nullopt : std::optional(*found->second));
	}
	setText(object(), "search/count", fmt::format("{} / {}", standing.size(), everywhere.size()));
	// The selected player may have moved to another place, and his record has to move with him.
	Select(clickId);
}

// --- who is he? ---

void RoomUIMatchPanel::ItemClick(UserItem& place) {
	PATCHABLE(RoomUIMatchPanel::ItemClick, this, place);
	auto& user = place.GetData();
	// A tap on an empty place, on oneself or on the player whose record is open closes the record.
	if (!user || user->uid == ownUid() || user->uid == clickId) return Select({});
	// A record is fetched once. The first tap asks for it, and AddMatchData selects the player
	// when it arrives.
	if (user->isGet)
		Select(user->uid);
	else
		UIMatch->GetMatchUserInfo(user->uid);
}

void RoomUIMatchPanel::Select(std::string uid) {
	PATCHABLE(RoomUIMatchPanel::Select, this, uid);
	// Taken by value because FillPlaces passes clickId itself.
	clickId = std::move(uid);
	for (auto* team : {&team1, &team2, &team3})
		for (auto& place : *team) place->ShowRecord(place->isOf(clickId));
}

void RoomUIMatchPanel::AddMatchData(const JsonUserInfo2& info) {
	PATCHABLE(RoomUIMatchPanel::AddMatchData, this, info);
	auto user = std::ranges::find(currentMatchUsers, info.uid, &MatchUser::uid);
	// He may have left while the record was on its way.
	if (user == currentMatchUsers.end()) return;
	user->win = info.win;
	user->lose = info.lose;
	user->kills = info.kills;
	user->keepWin = info.keepWin;
	user->firstTime = info.firstTime;
	// Kept in the list as well as in the place, since FillPlaces copies from the list when players
	// move up.
	user->isGet = true;
	for (auto* team : {&team1, &team2, &team3})
		for (auto& place : *team)
			if (place->isOf(info.uid)) place->UpdateData(*user);
	Select(info.uid);
}

// --- away, or into the fight ---

void RoomUIMatchPanel::LeaveRoom() {
	PATCHABLE(RoomUIMatchPanel::LeaveRoom, this);
	if (!SavedContext::s_client) return;
	ask("area.gloryHandler.leaveMatchRoom", ReqRoom {room().roomNum}, &RoomUIMatchPanel::OnLeft, room().roomNum)
	    .lock(object().at<Button>("Image"))
	    .onRefused([this, roomNum = room().roomNum](int code) {
		    constexpr int thereIsNone = 2002;  // nothing would ever begin here
		    if (code == thereIsNone) return OnLeft({}, roomNum);
		    NoticeUtils::PromptTip(object(), codeText(code));
	    });
}

void RoomUIMatchPanel::OnLeft(const SocketAnswer&, std::string roomNum) {
	PATCHABLE(RoomUIMatchPanel::OnLeft, this, SocketAnswer(), roomNum);
	if (room().roomNum != roomNum || isStarting) return;  // in the next match already
	// Emptied before the main page opens, so that no page takes the room for one the player is
	// still in.
	room() = {};
	Clear();
	UIPage::ShowPage("MainUIPage");
}

void RoomUIMatchPanel::ShowPage() {
	PATCHABLE(RoomUIMatchPanel::ShowPage, this);
	constexpr double toTakeItIn = 2;
	// A second call while the start is running would play it again and change the scene twice.
	if (std::exchange(isStarting, true)) return;
	for (auto part : startShow) object().at(part).setActive(true);
	object().get<Animator>()->play("start");
	SoundPlay::magician_theBattle();
	object().delay(toTakeItIn, [this] { ChangePage(); });
}

void RoomUIMatchPanel::ChangePage() {
	PATCHABLE(RoomUIMatchPanel::ChangePage, this);
	ListenDataContent::addPlayerList.clear();
	// Load may be unset; then the scene stays as it is.
	if (SceneSwitch::Load) SceneSwitch::Load(SceneSwitch::Home, SceneSwitch::Game);
}
