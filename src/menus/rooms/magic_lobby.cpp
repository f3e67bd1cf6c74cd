/*
 * Fills and drives a lobby page whose prefab, room type, server route and reward table come from a
 * Mode record. Awake wires the widgets once; Refresh and CatchUp then draw from the player's
 * records and ask the server for the section and the entries. Query and start share one route, so
 * the kind of request travels along to OnEntries, which tells them apart by it. A change of lineup
 * reaches the records and the screen only when the server has answered.
 */
#include "rooms/magic_lobby.h"

#include "engine/core/clock.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "net/page_controller.h"
#include "net/records/social.h"
#include "rooms/entry_cost.h"
#include "tables/global_configure_table.h"
#include "widgets/hero_preview.h"
#include "widgets/item_cell.h"
#include "widgets/league_rank.h"
#include "widgets/lineup_bar.h"
#include "widgets/models.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"
#include "widgets/reward_text.h"
#include "widgets/ui_head_add.h"

namespace {

using Rewards = std::vector<Reward>;

Rewards cabinRewards(int rank) {
	for (auto& row : GlobalConfigureTable::valrewardinfos)
		if (row.model == EntryCost::ghostCabin && row.rank == rank) return readRewards(row.reward);
	return {};
}

// Others each day of the week, from Sunday on.
Rewards watchRewards(int rank) {
	auto today = size_t(TimeUtils::weekday());
	for (auto& row : GlobalConfigureTable::EveryDayRewardDic) {
		if (row.rank != rank) continue;
		auto week = readRewardRows(row.reward);
		// The row holds one list of rewards for each day. With six lists, day 6 gets no rewards
		// instead of reading past the end.
		return today < week.size() ? week[today] : Rewards();
	}
	return {};
}

}  // namespace

// What sets one mode apart from another. The page keeps only a reference to its record, so a
// record has to outlive the page, as the static ones below do.
struct MagicLobby::Mode {
	int type;  // of the room
	std::string_view looks;
	const char* route;
	Rewards (*rewards)(int rank);
};
const MagicLobby::Mode MagicLobby::ghostCabin {EntryCost::ghostCabin, "RoomUIYishidechuancang",
                                               "area.gloryHandler.ghost", cabinRewards};
const MagicLobby::Mode MagicLobby::lastLight {EntryCost::lastLight, "RoomUIMofashouwangzhe",
                                              "area.gloryHandler.catcher", watchRewards};

// Fetches the player's section over a request of its own. The answer replaces the badge that
// CatchUp has already drawn from the local record.
class MagicLobby::Controller : public PageController<MagicLobby> {
public:
	using PageController::PageController;

	void reqThirdFriendInfo() {
		request("/friendinfo", ReqThirdFriendInfo {.uid = user().m_uid}, &Controller::OnFriendInfo).noticeOnRefusal();
	}

private:
	void OnFriendInfo(const RespThirdFriendInfo& answer) {
		// The friend info is a string inside the answer, and has to be turned into a record before
		// its section can be read.
		m_iview->at<RankBadge>("ban_roles/xunzhang").Show(Utils::StringToT<JsonFriendInfo>(answer.friendInfo).section);
	}
};

MagicLobby::MagicLobby(const Mode& mode) : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None), mode(mode) {
	uiPath = "NoHotFix/privateRes/prefabs/RoomUI/" + std::string(mode.looks);
}
// Defined here because the header only declares Controller, and unique_ptr needs the whole type to
// delete it.
MagicLobby::~MagicLobby() = default;

void MagicLobby::Awake(Object& go) {
	controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	static constexpr Label labels[] = {{"btn_huanfu/text_duihuan", "PackageUIPage_pifu"},
	                                   {"text_tips", "Mofashouwangzhe_61"},
	                                   {"awaken_dh_jinjiea/text_kaishizhandou", "PackageUIPage_kaishizhand"}};
	fillLabels(go, labels);
	if (auto* row = GlobalConfigureTable::valGameTypes.find(mode.type)) setText("achievement_text_chengjiu", row->name);
	at<Text>("main_ban_touxiangban_01/name").setPlain(true);
	preview = at<HeroPreview>("ban_roles");
	lineups = at<LineupBar>("kuaijiezhenrong");
	lineups->chosen.add(this, &MagicLobby::ChangeLineup);
	outfits = ChangeSkinUIPage::under(go, *this);

	onClick("return_btn", [this] { ClosePage(this); });
	onClick("btn_huanfu", [this] { outfits->Open(at<Button>("btn_huanfu")); });
	onClick("ban_roles/ban_rolesban", [this] { preview->Perform(); });
	onClick("awaken_dh_jinjiea/btn_kaishi", this, &MagicLobby::Start);
	// The button is looked up first, so a prefab without a ranking can be used as well.
	if (go.find("btn_ranking")) onClick("btn_ranking", [] { ShowPage("RankUIPage"); });
}

void MagicLobby::Refresh() {
	outfits->object().setActive(false);  // still open when an invitation led away
	CatchUp();
}

// Shows what is known locally at once; the answers to the two requests then bring the badge and
// the entries up to date. Without a client the entries aren't asked for and their texts stay as
// they were.
void MagicLobby::CatchUp() {
	lineups->Refresh();
	ShowMage();
	ShowRewards();
	at<RankBadge>("ban_roles/xunzhang").Show(user().section);
	controller->reqThirdFriendInfo();
	if (SavedContext::s_client)
		ask(mode.route, ReqEntries {ReqEntries::Query}, &MagicLobby::OnEntries, int(ReqEntries::Query));
	outfits->CatchUp();
}

void MagicLobby::ShowMage() {
	TeamUser mage = ownMember(false);
	at("main_ban_touxiangban_01/ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(mage.headframe, mage.head);
	setText("main_ban_touxiangban_01/name", mage.nickname);
	preview->Show(mage);
}

// A row's name ends in the place that it is for.
void MagicLobby::ShowRewards() {
	for (auto* row : at("ban_info").children()) {
		// A row named "row-2" gets the rewards of rank 2. What counts is the text after the first
		// hyphen, or the whole name if there is none, and a name without a readable number asks
		// for rank 0.
		auto rewards = mode.rewards(parseInt(row->name().substr(row->name().find('-') + 1)).value_or(0));
		std::vector<ItemCell*> cells;
		row->collect(cells);
		// Cells beyond the rewards are hidden, and rewards beyond the cells aren't shown: with
		// three cells and two rewards the third cell goes.
		for (size_t i = 0; i < cells.size(); ++i)
			if (i < rewards.size())
				cells[i]->Show(rewards[i]);
			else
				cells[i]->object().setActive(false);
	}
}

// --- going in ---

void MagicLobby::Start() {
	if (!SavedContext::s_client) return;
	ask(mode.route, ReqEntries {ReqEntries::Start}, &MagicLobby::OnEntries, int(ReqEntries::Start))
	    .lock(at<Button>("awaken_dh_jinjiea/btn_kaishi"));
}

// The "match" push may be right behind it, and goes by the room's type.
void MagicLobby::OnEntries(const RespEntries& answer, int request) {
	// ListenLooperPlane takes an empty room of type 0 for one that was left, and gives its match
	// back. So the type has to stand here before the push is handled. Replacing the whole record
	// also drops the number of an earlier room. If the page was closed meanwhile, the record isn't
	// touched.
	if (request == ReqEntries::Start && isActive()) OwnPlayer::room() = {.type = mode.type};
	// If the count can't be read, the texts keep their last values.
	if (auto times = parseInt(answer.times)) ShowTimes(*times);
}

void MagicLobby::ShowTimes(int times) {
	// With 2 of 3 free entries left the page shows "2/3"; with 0 left the price takes its place.
	// Both texts are filled either way, and only one is seen.
	auto next = EntryCost::of(mode.type, times);
	at("text_tips").setActive(next.left > 0);
	at("text_tips_jinbi").setActive(next.left == 0);
	setText("text_tips/text_xiankuang", fmt::format("{}/{}", next.left, next.free));
	setText("text_tips_jinbi", textOf("PublicUIActivityPage_300") + std::to_string(next.price));
}

// --- lineup and outfit ---

void MagicLobby::ChangeLineup(int number) {
	if (!SavedContext::s_client) return;
	ask("area.gloryHandler.switchFlag", ReqLobbySwitchFlag {.uid = user().m_uid, .lineup = number},
	    &MagicLobby::OnLineup, number);
}

void MagicLobby::OnLineup(const SocketAnswer&, int number) {
	// Use comes first, since Refresh draws the buttons from the flags that it sets.
	LineupBar::Use(number);
	lineups->Refresh();
	ShowMage();
}

void MagicLobby::UseSkin(int skin) {
	if (SavedContext::s_client) ask("area.gloryHandler.skin", ReqLobbySkin {.skin = skin}, &MagicLobby::OnWorn, skin);
}

// Changes only the preview; the server hears of a skin through UseSkin.
void MagicLobby::SetNewPfs(int skin) {
	preview->Wear(skin);
}
