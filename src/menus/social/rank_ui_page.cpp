/*
 * Shows one ranking board at a time: the first three in fixed places, the others in a list below.
 * A click on a tab goes to Choose, which notes the board, sets the tabs and asks the server
 * through the Controller; the answer comes back to Show, or to ShowNothing with a reason. What
 * differs between boards stands in one table, which the tabs, the titles and the entries all read
 * through lookOf. The page's isNew tells a board just chosen from one that is merely asked for
 * again.
 */
#include "social/rank_ui_page.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "widgets/league_rank.h"
#include "widgets/models.h"
#include "widgets/own_player.h"
#include "widgets/ui_head_add.h"

namespace {

// What a board shows, and where it is found: by a main tab, and for two of them by one of the tabs below.
struct BoardLook {
	int board;
	std::string_view tab, below;
	std::string_view title;  // of the column of values
	int RankData::*value;    // none: the tier
	std::string_view empty;
};
constexpr std::string_view noSeason = "rankuipage_shangsaijibucunzai", notYet = "rankuipage_ShangweiKaiqi";
constexpr BoardLook boards[] = {
    {RankUIPage::Season, "btn_paihang_01", "btn_fenye/btn_ben", "NormalRoot_duanWei", nullptr, noSeason},
    {RankUIPage::LastSeason, "btn_paihang_01", "btn_fenye/btn_shang", "NormalRoot_duanWei", nullptr, noSeason},
    {RankUIPage::Fans, "btn_paihang_02", "", "RankUIPage_102", &RankData::fans, noSeason},
    {RankUIPage::Wins, "btn_paihang_03", "", "RankUIPage_103", &RankData::win, noSeason},
    {RankUIPage::Today, "btn_paihang_04", "btn_fenyeSwB/btn_ben", "RankUIPage_Max_Score", &RankData::score, notYet},
    {RankUIPage::Yesterday, "btn_paihang_04", "btn_fenyeSwB/btn_shang", "RankUIPage_Max_Score", &RankData::score,
     notYet},
};
// Each Board value has its row in the table, and a new one needs its own too, since the result of
// the search is dereferenced as it is.
const BoardLook& lookOf(int board) {
	return *std::ranges::find(boards, board, &BoardLook::board);
}

}  // namespace

// --- an entry ---

void RankItem::Awake() {
	object().at<Text>("nichen").setPlain(true);
	::onClick(object(), "ChangeFrameIcon", [this] {
		// A click on the player's own entry does nothing; anybody else's opens his home page.
		if (rankdata.uid != OwnPlayer::user().m_uid) UIPage::ShowPage("HomeUIPage", rankdata.uid);
	});
}

void RankItem::SetData(const RankData& entry, int board, size_t newPlace) {
	rankdata = entry;
	request = board;
	place = newPlace;
	RefreshItem();
}

void RankItem::RefreshItem() {
	Object& entry = object();
	entry.at("ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(rankdata.headframe, rankdata.head);
	setText(entry, "nichen", rankdata.nickname);
	if (Object* own = entry.find("own")) own->setActive(rankdata.uid == OwnPlayer::user().m_uid);
	// Places count from 0, so the best reads "1.".
	if (entry.find("rank")) setText(entry, "rank", fmt::format("{}.", place + 1));

	auto value = lookOf(request).value;
	auto& shield = entry.at<Image>("duanwei");
	// A board without a value shows the tier, as a picture and a title worked out from the
	// section. On the others the picture is off and the text is the number itself, such as the
	// wins.
	shield.setEnabled(!value);
	setText(entry, "duanwei/ranking_duanwei",
	        value ? std::to_string(rankdata.*value) : JudgeSectionName(rankdata.section));
	if (!value) shield.setSprite(rankPicture(LeagueRank::of(rankdata.section).row));
}

std::string RankItem::JudgeSectionName(int points) {
	auto rank = LeagueRank::of(points);
	return rank ? rank->title : "";
}
std::string RankItem::JudgeSectionIcon(int points) {
	auto rank = LeagueRank::of(points);
	return rank ? rank->icon : "";
}

// --- the server ---

class RankUIPage::Controller : public PageController<RankUIPage> {
public:
	using PageController::PageController;

	void reqThirdRank(int board) {
		// Each request gets the next number, and an answer counts only while its number is the
		// newest. If Season is asked as 1 and Fans as 2, a late answer to 1 is dropped, be it a
		// list or an error, and can't cover the fans.
		int list = ++asked;
		request("/rank", ReqThirdRank {.type = board}, &Controller::OnRank, board, list)
		    .onRefused([this, list](int code) {
			    if (list == asked) m_iview->ShowNothing(codeText(code));
		    })
		    .onLost([this, list] {
			    // A lost request is reported only while the chosen board is still to come. When a
			    // board already drawn is merely asked for again, it stays as it is; a refusal
			    // replaces it all the same.
			    if (list == asked && m_iview->isNew) m_iview->ShowNothing(codeText(0));
		    });
	}

private:
	void OnRank(const RespThirdRank& answer, int board, int list) {
		if (list != asked) return;
		m_iview->Show(board, Utils::partOf<std::vector<RankData>>(answer.rankData));
	}
	int asked = 0;  // only the newest board's answer is drawn
};

// --- the page ---

RankUIPage::RankUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/RankingUI/NewRankingUI";
	PATCHABLE_CONSTRUCTOR(RankUIPage);
}
// Stands here because unique_ptr must see the whole Controller to delete it, and the header only
// declares it.
RankUIPage::~RankUIPage() = default;

void RankUIPage::Awake(Object& go) {
	PATCHABLE(RankUIPage::Awake, this, go);
	constexpr int moth = 27;
	m_controller = std::make_unique<Controller>(this);
	for (size_t i = 0; i < best.size(); ++i)
		best[i] = at(fmt::format("best/ranking_title0{}", i + 1)).getOrAdd<RankItem>();
	others.bind(at("ScrollPanel2/SlidePanel/ranking_ban_duanwei_title_04"));
	showModel(at("pet"), moth);

	static constexpr Label labels[] = {
	    {"btn_main/btn_paihang_01/text_btn", "NormalRoot_duanWei"},
	    {"btn_main/btn_paihang_02/text_btn", "RankUIPage_94"},
	    {"btn_main/btn_paihang_03/text_btn", "RankUIPage_95"},
	    {"btn_main/btn_paihang_04/text_btn", "RankUIPage_sWBang"},
	    {"text_title", "MainUIPanel_group_sidebar_bg_rank_img_tx"},
	    {"btn_fenye/btn_ben/text_btn", "RankUIPage_96"},
	    {"btn_fenye/btn_shang/text_btn", "RankUIPage_97"},
	    {"btn_fenyeSwB/btn_ben/text_btn", "RankUIPage_jinRi"},
	    {"btn_fenyeSwB/btn_shang/text_btn", "RankUIPage_zuoRi"},
	    {"ban_info/ranking_ban_duanwei_title/ranking_tx_title_duanweipaiming", "RankUIPage_101"},
	    {"ban_info/ranking_ban_duanwei_title/ranking_tx_title_duanweinichen", "NormalRoot_niCheng"},
	};
	fillLabels(go, labels);

	onClick("But_close", [] { ClosePage(); });
	for (auto& board : boards) {
		// Two boards can share a main tab, which then opens the one under "btn_ben":
		// "btn_paihang_01" leads to Season, and LastSeason is reached only by the lower tab. The
		// handlers may keep a reference to the row, since the table lives as long as the program.
		bool isFirst = board.below.empty() || board.below.ends_with("btn_ben");
		if (isFirst) onClick(fmt::format("btn_main/{}", board.tab), [this, &board] { Choose(board.board); });
		if (!board.below.empty()) onClick(board.below, [this, &board] { Choose(board.board); });
	}
}

void RankUIPage::Refresh() {
	PATCHABLE(RankUIPage::Refresh, this);
	Choose(Season);
}

void RankUIPage::CatchUp() {
	PATCHABLE(RankUIPage::CatchUp, this);
	// Asks for the same board without touching isNew, so one already drawn is refreshed rather
	// than opened afresh.
	m_controller->reqThirdRank(request);
}

void RankUIPage::Choose(int board) {
	PATCHABLE(RankUIPage::Choose, this, board);
	request = board;
	// Must be set before the request goes out, for the answer's handlers read it.
	isNew = true;
	ShowTabs();
	CatchUp();
}

void RankUIPage::ShowTabs() {
	PATCHABLE(RankUIPage::ShowTabs, this);
	auto& now = lookOf(request);
	for (auto& board : boards) {
		// The tab of the open board can't be clicked again. Boards that share a tab set it twice,
		// to the same value.
		at<Button>(fmt::format("btn_main/{}", board.tab)).setInteractable(board.tab != now.tab);
		if (!board.below.empty()) at<Button>(board.below).setInteractable(board.below != now.below);
	}
	// The slash matters: "btn_fenyeSwB/btn_ben" also starts with "btn_fenye", and without it both
	// groups would show for Today. Fans and Wins have no lower tabs, so both groups are hidden.
	for (auto group : {"btn_fenye", "btn_fenyeSwB"})
		at(group).setActive(now.below.starts_with(fmt::format("{}/", group)));
}

// Until then the last board stays, with its own title.
void RankUIPage::Show(int board, std::vector<RankData> entries) {
	PATCHABLE(RankUIPage::Show, this, board, entries);
	if (entries.empty()) return ShowNothing(textOf(lookOf(board).empty));
	setText("ban_info/ranking_ban_duanwei_title/ranking_tx_title_duanweiming", textOf(lookOf(board).title));
	at("kongSj").setActive(false);
	for (size_t i = 0; i < best.size(); ++i) {
		best[i]->object().setActive(i < entries.size());
		if (i < entries.size()) best[i]->SetData(entries[i], board, i);
	}
	// Takes out those already shown above, at most three. Of five entries two are left for the
	// list; of two none, and the list's heading is hidden.
	entries.erase(entries.begin(), entries.begin() + long(std::min(entries.size(), best.size())));
	at("ban_info").setActive(!entries.empty());
	// isNew falls only here, once a board with entries is drawn. After an empty answer or an error
	// it stays set, so the next filled one still counts as the first.
	others.show(
	    std::move(entries),
	    [this, board](RankItem& row, RankData& entry) {
		    // The place is worked out from where the entry lies in the list's own storage, so it
		    // must be a reference into that list and not a copy. The first one gets 3 + 0 and
		    // reads "4.".
		    row.SetData(entry, board, best.size() + size_t(&entry - others.list().data()));
	    },
	    !std::exchange(isNew, false));
}

// Clears the first three as well as the list, so that nobody from the last board stands beside the
// message. Show undoes all of this.
void RankUIPage::ShowNothing(const std::string& why) {
	PATCHABLE(RankUIPage::ShowNothing, this, why);
	for (auto& entry : best) entry->object().setActive(false);
	others.clear();
	at("ban_info").setActive(false);
	at("kongSj").setActive(true);
	setText("kongSj/fight_ban_duihuaxinxi/Text", why);
}
