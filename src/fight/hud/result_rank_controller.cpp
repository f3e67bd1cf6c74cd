/*
 * Fills the table of a match and the player's own page from MapDataContent::result, and lets
 * buttons switch between the two. Awake finds both views and binds the buttons, shows the table,
 * then fills both, so switching later only turns one view on and the other off. CreateRows sorts
 * the players and passes each to a ResultRankItemController. The best of all is recognised by
 * address, so the sorted pointers and the one from bestOfAll have to refer to the same list. That
 * player's row is marked, and OverallMVP shows the same player on a card in front.
 */
#include "hud/result_rank_controller.h"

#include "hud/battle.h"
#include "widgets/item_cell.h"
#include "widgets/league_rank.h"
#include "widgets/notices.h"
#include "widgets/ui_head_add.h"

namespace {

SpritePtr resultPicture(std::string_view name) {
	return ResourceMgr::Instance().Load<Sprite>(fmt::format("NoHotFix/privateRes/images/qz_page_result/{}", name));
}

// For text that players wrote themselves: the plain setting goes on before the text is put in,
// which setText isn't asked to do for labels.
void setName(const Object& below, std::string_view path, const std::string& nickname) {
	auto& text = below.at<Text>(path);
	text.setPlain(true);
	text.setText(nickname);
}

}  // namespace

void ResultRankController::Awake() {
	PATCHABLE(ResultRankController::Awake, this);
	static constexpr Label labels[] = {
	    {"panel_team/btn_team/Text", "ResultRankController_duiwu"},
	    {"panel_team/btn_one/Text", "ResultRankController_geren"},
	    {"panel_one/btn_team/Text", "ResultRankController_duiwu"},
	    {"panel_one/btn_one/Text", "ResultRankController_geren"},
	    {"btn_close/result_text_tuichu", "ResultRankController_guanbi"},
	    {"panel_one/panel/panel_self/img_chengjiukuang/tx_chengjiu", "ResultRankController_benjupingf"},
	    {"panel_one/panel/panel_score/tx_title", "ResultRankController_defen"},
	    {"panel_one/panel/panel_keepkill/tx_title", "ResultRankController_lianxujibai"},
	    {"panel_one/panel/panel_dead/tx_title", "ResultRankController_siwangcishu"},
	    {"panel_one/panel/panel_kill/tx_title", "ResultRankController_jibairenshu"},
	    {"panel_one/panel/panel_live/tx_title", "ResultRankController_cunhuoshichang"},
	    {"panel_one/panel/panel_time/tx_title", "ResultRankController_shouxishijian"},
	};
	fillLabels(object(), labels);
	team = object().at("panel_team");
	one = object().at("panel_one");
	BindButtons();
	ShowView(true);
	CreateRows();
	ShowOwn();
}

void ResultRankController::BindButtons() {
	PATCHABLE(ResultRankController::BindButtons, this);
	onClick(object(), "btn_close", [this] { object().setActive(false); });
	onClick(object(), "panel_one/btn_team", [this] { ShowView(true); });
	onClick(object(), "panel_team/btn_one", [this] { ShowView(false); });
	constexpr int firstExplanation = 36;
	int row = firstExplanation;
	for (auto column : {"common_tu_jisha", "common_tu_siwang", "common_tu_zhugong", "result_tu_chongwujineng",
	                    "result_tu_ziyuanshu", "result_tu_dianping"}) {
		Object& header = object().at("panel_team/panel/bg").at(column);
		// Each header keeps its own number, taken while binding: the first column explains row 36
		// and the sixth row 41. The position is worked out at the tap and turned into the table's
		// space, because the tip is placed there.
		onClick(header, "",
		        [this, num = row++, &header] { ShowPiblicTip(num, team->toLocal(header.worldPosition())); });
	}
}

void ResultRankController::ShowView(bool ofAll) {
	PATCHABLE(ResultRankController::ShowView, this, ofAll);
	team->setActive(ofAll);
	one->setActive(!ofAll);
}

void ResultRankController::ShowPiblicTip(int num, Vec2 at) {
	PATCHABLE(ResultRankController::ShowPiblicTip, this, num, at);
	ShowPublicUITips::Explain(num, *team, at + Vec2 {0, -50});  // it goes with the table
}

// Groups in the order they came in, and within a group who has most first.
void ResultRankController::CreateRows() {
	PATCHABLE(ResultRankController::CreateRows, this);
	// Off before the early return, so without a result no empty card covers the view.
	object().at("result_dh_mvp").setActive(false);
	if (!MapDataContent::result) return;

	// These point into userList rather than copying it, so the list must not change while they are
	// in use. Players whose group has no place from 1 to 3 get no row.
	std::vector<const FightData*> players;
	for (auto& line : MapDataContent::result->userList)
		if (line.gRanking >= 1 && line.gRanking <= 3) players.push_back(&line);
	// Group 2 with 50 points, group 1 with 10 and group 1 with 30 come out as 1/30, 1/10, 2/50.
	// Equal scores within a group keep the order of userList.
	std::ranges::stable_sort(players, [](auto* a, auto* b) {
		return a->gRanking != b->gRanking ? a->gRanking < b->gRanking : a->score > b->score;
	});
	std::vector<Line> lines;
	// `group` holds the place of the line before, so places 1, 1, 2 give true, false, true. It
	// starts at 0, which no kept player has, and so the very first line counts as first of its
	// group.
	for (int group = 0; auto* player : players)
		lines.push_back({player, std::exchange(group, player->gRanking) != player->gRanking});

	auto* best = bestOfAll();
	// `players` holds no null, so a missing best is counted as absent and is not dereferenced
	// below. A best player left out by the filter gets no card either.
	bool isBestHere = std::ranges::count(players, best);
	object().at("result_dh_mvp").setActive(isBestHere);
	if (isBestHere) object().at("result_dh_mvp").getOrAdd<OverallMVP>().SetDate(*best);
	rows.bind(object().at("panel_team/panel/Viewport/Contect/item0"));
	rows.show(lines, [best](ResultRankItemController& row, const Line& line) {
		// SetData comes before MarkBest, because it hides the badge and sets the ordinary rating
		// picture that MarkBest replaces.
		row.SetData(line.player->gRanking, *line.player, line.isFirst);
		if (line.player == best) row.MarkBest();
	});
}

void ResultRankController::ShowOwn() {
	PATCHABLE(ResultRankController::ShowOwn, this);
	auto* own = ownResult();
	// Without an own result the page keeps what the layout has in it.
	if (!own) return;
	Object& panel = object().at("panel_one/panel");
	auto& user = SavedData::s_instance->m_user;
	panel.at("panel_self/ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(user.m_headframe, user.m_head);
	setText(panel, "panel_self/tx_kda", own->KDA);

	struct Figure {
		std::string_view group;
		// A pointer to the member lets one loop read the same figure from the player's line and
		// from everybody's.
		int FightData::*value;
		bool isTime = false, fewIsGood = false;
	};
	static constexpr Figure figures[] = {
	    {"panel_score", &FightData::score},
	    {"panel_keepkill", &FightData::keepKill},
	    {"panel_dead", &FightData::dead, false, true},
	    {"panel_kill", &FightData::kill},
	    {"panel_live", &FightData::keepTime, true},
	    {"panel_time", &FightData::firstTime, true},
	};
	auto& lines = MapDataContent::result->userList;
	for (auto& figure : figures) {
		Object& group = panel.at(figure.group);
		int value = own->*figure.value;
		// Wider than the figures themselves, so adding up many of them doesn't overflow an int.
		int64_t sum = 0;
		for (auto& line : lines) sum += line.*figure.value;
		// Whole division drops the fraction: a sum of 11 over 4 players gives an average of 2.
		int64_t average = sum / int64_t(lines.size());
		// Being level with the average counts as good either way. With an average of 3, 2 deaths
		// are good and 2 kills are not.
		bool isGood = figure.fewIsGood ? average >= value : average <= value;
		setText(group, "tx_count", figure.isTime ? TimeUtils::FormatTime2(value) : std::to_string(value));
		group.at("img_desc").setActive(isGood);
		group.at("img_asc").setActive(!isGood);
	}
}

void ResultRankItemController::SetData(int id, const FightData& fd, bool stati) {
	PATCHABLE(ResultRankItemController::SetData, this, id, fd, stati);
	static constexpr std::string_view backs[] = {"result_ban_red", "result_ban_yellow", "result_ban_blue"};
	Object& row = object();
	// `id` must be 1 to 3, or the index leaves the array; CreateRows has already dropped other
	// places.
	row.get<Image>()->setSprite(resultPicture(backs[id - 1]));
	row.at("img_no").setActive(stati);
	row.at<Image>("img_no").setSprite(resultPicture(fmt::format("result_tu_paiming{}", id)));
	row.at<Image>("img_kda").setSprite(resultPicture(fmt::format("result_ban_pingjia{}", id)));
	row.at("self").setActive(fd.uid == SavedData::s_instance->m_user.m_uid);
	row.at("tu_mvp (1)").setActive(false);
	row.at("ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(fd.headframe, fd.head);
	// A pet that isn't in the table gets a stock portrait instead of an empty picture.
	auto* pet = GlobalConfigureTable::GetGlobalById(ItemKind::Collection, fd.pet);
	row.at<Image>("img_qiu").setSprite(
	    ABManager::LoadResSingle<Sprite>("rewards", pet ? pet->icon : std::string("portrait_30000")));
	setName(row, "tx_name", fd.nickname);
	setText(row, "img_kda/tx_kda", fd.KDA);
	for (auto [path, count] :
	     {std::pair {"tx_kill", fd.kill}, {"tx_dead", fd.dead}, {"tx_assist", fd.assists}, {"tx_score", fd.score}})
		setText(row, path, std::to_string(count));
}

void ResultRankItemController::MarkBest() {
	PATCHABLE(ResultRankItemController::MarkBest, this);
	// Places end at 3, so the picture numbered 4 belongs to the best player alone.
	object().at<Image>("img_kda").setSprite(resultPicture("result_ban_pingjia4"));
	object().at("tu_mvp (1)").setActive(true);
}

void OverallMVP::Awake() {
	PATCHABLE(OverallMVP::Awake, this);
	fillLabel(object(), {"text_suoxuan", "fight_suoxuanyinxiong"});
	onClick(object(), "back", [this] { object().setActive(false); });
}

void OverallMVP::SetDate(const FightData& best) {
	PATCHABLE(OverallMVP::SetDate, this, best);
	for (auto path : {"text_name", "text_name_02"}) setName(object(), path, best.nickname);
	object().at("desc/ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(best.headframe, best.head);
	// An unknown hero leaves the layout's text standing, and the same goes for a section without a
	// rank below.
	if (auto* hero = GlobalConfigureTable::EnchanterDic.find(best.hero))
		setText(object(), "text_suoxuanname", hero->name);
	if (auto rank = LeagueRank::of(best.section)) {
		object().at<Image>("img_stats").setSprite(rankPicture(rank.row));
		setText(object(), "img_stats/img_tx", rank->title);
	}
	// A player without a signature gets a stock line, so the card has no gap.
	setName(object(), "text_sign", best.signature.empty() ? textOf("OverallMVP_70") : best.signature);
}
