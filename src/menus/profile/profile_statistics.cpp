/*
 * Shows the player's record in three tabs, each backed by its own server request. A tab's click
 * goes through Open to the Controller, and the answer comes back to refreshData together with the
 * type it was asked with, so it lands in the panel of that tab even if another has been opened
 * meanwhile. There it becomes either season cards or a plain list of labelled figures, depending
 * on whether it holds any seasons. The choices table ties tabs, panels and server types together
 * by position, so Awake must have built the tabs before an answer can be shown.
 */
#include "profile/profile_statistics.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "widgets/league_rank.h"
#include "widgets/own_player.h"
#include "widgets/rows.h"

namespace {

struct Choice {
	int panel;
	std::string_view name, path;
	int type;  // as the server is asked
};
// The order matters twice: refreshData uses a position in this table as the position in
// tabControl->entries, and Awake writes the season captions into the panel of the last one.
constexpr Choice choices[] = {{1, "BeginGameBtn_143", "", 1},
                              {2, "BeginGameBtn_145", "", 4},
                              {5, "InfoUIPage_liShi", "NoHotFix/publicRes/Prefabs/TabUI/info/panel/page/panel", 7}};

// Ties a caption to a field of the record through a member pointer, so one function can list
// records of different types. With isTime the number is shown as a duration instead of a plain
// count.
template <class Record>
struct Line {
	std::string_view label;
	int Record::*value;
	bool isTime = false;
};
// The figures appear in this order, whatever the order of the values in the JSON.
constexpr Line<JsonUserInfo0> league[] = {{"InfoUIPage_zongChangShu", &JsonUserInfo0::total},
                                          {"InfoUIPage_shaSiDiFangShu", &JsonUserInfo0::kills},
                                          {"InfoUIPage_lianXuJiShaDuiFang", &JsonUserInfo0::keepKills},
                                          {"InfoUIPage_zuiGaoLianSheng", &JsonUserInfo0::keepWin},
                                          {"InfoUIPage_shouXiShiChang", &JsonUserInfo0::firstTime, true},
                                          {"InfoUIPage_zuiGaoZiYuanFen", &JsonUserInfo0::score},
                                          {"InfoUIPage_leiJiShengChang", &JsonUserInfo0::win}};
constexpr Line<JsonUserInfo3> lastLight[] = {{"InfoUIPage_zongChangShu", &JsonUserInfo3::total},
                                             {"InfoUIPage_liShiMaxFen", &JsonUserInfo3::score},
                                             {"InfoUIPage_liShiMaxHuo", &JsonUserInfo3::keepTimeMax, true},
                                             {"InfoUIPage_liShiMiniHuo", &JsonUserInfo3::keepTimeMin, true},
                                             {"InfoUIPage_liShiMaxSha", &JsonUserInfo3::kill},
                                             {"InfoUIPage_liShiLeiJiSha", &JsonUserInfo3::totalKill},
                                             {"InfoUIPage_liShiMaxSi", &JsonUserInfo3::dayTimes}};

struct Figure {
	std::string label, value;
};

// One for each value that the server sends; one that is new to this client stays blank.
template <class Record, size_t N>
void addFigures(std::vector<Figure>& figures, const std::string& json, const Line<Record> (&lines)[N]) {
	if (json.empty()) return;
	auto record = Utils::StringToT<Record>(json);
	// Commas plus one stands for the number of values: 7 commas give 8 figures, so with the 7
	// lines of a table the eighth stays blank. Twice the table's length, here 14, is the most it
	// can add.
	size_t count = std::min(1 + size_t(std::ranges::count(json, ',')), 2 * N);
	for (size_t i = 0; i < count; ++i) {
		auto& figure = figures.emplace_back();
		// The empty figure has been added already, so skipping here leaves a blank row rather than
		// none.
		if (i >= N) continue;
		int value = record.*lines[i].value;
		figure = {textOf(lines[i].label), lines[i].isTime ? TimeUtils::FormatTime(value, 2) : std::to_string(value)};
	}
}

std::vector<JsonUserInfo1> seasonsIn(const std::string& json) {
	// Text without an array counts as no seasons, and refreshData takes that as the sign to show
	// figures instead.
	if (json.find('[') == json.npos) return {};
	return Utils::StringToT<std::vector<JsonUserInfo1>>(json);
}

// "2019-3" is the third season of that year.
std::string seasonName(const std::string& date) {
	auto cut = date.find('-');
	if (cut == date.npos) return date;
	// Takes what lies between the first dash and the second, so "2019-3-1" gives "3" as well.
	// Without a second dash the length comes out far too large, and substr cuts it at the end of
	// the text.
	auto number = date.substr(cut + 1, date.find('-', cut + 1) - cut - 1);
	return date.substr(0, cut) + textOf("info_di") + number + textOf("info_saiji");
}

void showSeason(Object& card, const JsonUserInfo1& season) {
	auto& badge = card.at<Image>("img/img_head");
	// A section without a rank leaves the picture as it was.
	if (auto rank = LeagueRank::of(season.sectionMax)) badge.setSprite(rankPicture(rank.row));
	badge.setAlpha(1);  // pale until a season fills it
	setText(card, "tx_now", seasonName(season.createDate));
	setText(card, "tx_count", fmt::format("{}: {}", textOf("info_paiweifen"), season.sectionMax));
}

}  // namespace

class ProfileStatistics::Controller : public PageController<ProfileStatistics> {
public:
	using PageController::PageController;

	void reqThirdUserinfo(int type) {
		PATCHABLE(ProfileStatistics::Controller::reqThirdUserinfo, this, type);
		// The type travels twice: in the request for the server, and beside it for OnUserInfo,
		// which hands it on to refreshData.
		request("/userinfo", ReqThirdUserInfo {.type = type, .uid = OwnPlayer::user().m_uid}, &Controller::OnUserInfo,
		        type);
	}

private:
	void OnUserInfo(const RespThirdUserInfo& answer, int type) { m_iview->refreshData(type, answer); }
};

void ProfileStatistics::Awake() {
	PATCHABLE(ProfileStatistics::Awake, this);
	m_controller = std::make_shared<Controller>(this);
	tabControl = object().at<TabControl>("tabcontrol");
	for (auto& kind : choices) {
		tabControl->CreateTab(kind.panel, textOf(kind.name), kind.path);
		// CreateTab has just appended this entry, so back() is the tab of the current choice.
		auto& [tab, panel] = tabControl->entries.back();
		tab->get<Button>()->onClick([this, type = kind.type] { Open(type); });
		// Hidden until there is something to show; ShowSeasons switches it on again itself.
		panel->at("item").setActive(false);
	}
	// After the loop back() is the last choice, the seasons. The captions set here remain on the
	// cards that ShowSeasons has no season for.
	Object& seasons = tabControl->entries.back().panel->at("item");
	setText(seasons, "img_car/Text", textOf("info_dianfengshengya"));
	for (auto card : {"img_two/tx_now", "img_three/tx_now", "img_four/tx_now"})
		setText(seasons, card, textOf("info_wucisaiji"));
	type_data = choices[0].type;
}

// It is made together with the page, but most players never look at it: the server is asked from the first time on
// that it is really seen.
void ProfileStatistics::Start() {
	// From now on OnEnable asks again each time the page comes back; an enable before this point
	// asks for nothing.
	isStarted = true;
	Open(type_data);
}

void ProfileStatistics::OnEnable() {
	if (isStarted) Open(type_data);
}

void ProfileStatistics::Open(int type) {
	PATCHABLE(ProfileStatistics::Open, this, type);
	// Kept so that OnEnable asks for the tab that was open last.
	type_data = type;
	m_controller->reqThirdUserinfo(type);
}

void ProfileStatistics::refreshData(int type, const RespThirdUserInfo& answer) {
	PATCHABLE(ProfileStatistics::refreshData, this, type, answer);
	// The index found here picks the panel below; an answer of a type that isn't in the table is
	// dropped.
	auto kind = std::ranges::find(choices, type, &Choice::type);
	if (kind == std::end(choices)) return;
	Object& panel = *tabControl->entries[size_t(kind - choices)].panel;
	Object& item = panel.at("item");
	// Seasons take the whole panel, so the figures below are built only when there are none.
	if (auto seasons = seasonsIn(answer.lsdw); !seasons.empty())
		return ShowSeasons(item, seasons, seasonsIn(answer.maxlsdw));
	// Both records go into one list, and an empty one adds nothing: an answer with just one of
	// them shows just that one.
	std::vector<Figure> figures;
	addFigures(figures, answer.catcher, lastLight);
	addFigures(figures, answer.mfls, league);
	Rows<Object, Figure> rows;
	rows.bind(item);
	rows.show(figures, [](Object& row, const Figure& figure) {
		setText(row, "tx_intro", figure.label);
		setText(row, "tx_num", figure.value);
	});
}

void ProfileStatistics::ShowSeasons(Object& item, const std::vector<JsonUserInfo1>& seasons,
                                    const std::vector<JsonUserInfo1>& best) {
	PATCHABLE(ProfileStatistics::ShowSeasons, this, item, seasons, best);
	item.setActive(true);
	item.at("img_now").setActive(!best.empty());
	if (!best.empty()) showSeason(item.at("img_now"), best.front());
	constexpr std::string_view cards[] = {"img_one", "img_two", "img_three", "img_four"};
	// Stops at the shorter of the two: with two seasons img_three and img_four keep the caption
	// from Awake, and a fifth season isn't shown.
	for (size_t i = 0; i < std::min(std::size(cards), seasons.size()); ++i) showSeason(item.at(cards[i]), seasons[i]);
}
