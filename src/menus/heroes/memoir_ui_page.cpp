/*
 * Shows the memoir of a hero as a book with tabs for statistics, diary and introduction, and a
 * further panel for reading one diary entry. Refresh finds the hero by the name in the page's
 * data, empties what was known of the last one and draws; the server's answer then fills diary and
 * datasList, and RiZhi and ReceShuJu draw again. Taking a reward goes through RjLq to the server
 * and ends in a new request for the diary, so entries change their look by the server's word. When
 * no row has the name, hero stays null and requests and drawing are skipped.
 */
#include "heroes/memoir_ui_page.h"

#include "framework/controls/effects.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "heroes/hero_words.h"
#include "net/page_controller.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/own_player.h"
#include "widgets/public_ui_reward_page.h"

namespace {

// Stands in requests and in diary.finish beside the numbers of the entries, which begin at 1.
constexpr int finalReward = 99;
enum Request { ForStatistics = 1, ForDiary = 2 };

// The place of a panel here is its number as a Part, since Turn compares the two. Another order
// would open the wrong page.
constexpr std::string_view panels[] = {"shuju_yemian", "riji_yemian", "jieshao_yemian", "jianjie_yemian"};

// A row of the statistics: its object, the key of its label, and the field of DataMember that
// holds its two numbers as one text.
struct Line {
	std::string_view row, label;
	std::string DataMember::*field;
};
constexpr Line lines[] = {{"ban_leijichuchang", "MemoirUIPage_leiji", &DataMember::total},
                          {"ban_mofaliansai", "MemoirUIPage_mofa", &DataMember::mfls},
                          {"ban_rongyaoduijue", "MemoirUIPage_rongyao", &DataMember::rydj},
                          {"ban_longxizhidi", "MemoirUIPage_longxi", &DataMember::lxzd},
                          {"ban_daodanguipaidui", "MemoirUIPage_daodan", &DataMember::ddgpd},
                          {"ban_yishidechuancang", "MemoirUIPage_yishi", &DataMember::yscc},
                          {"ban_wuyeshike", "MemoirUIPage_wuye", &DataMember::wysc}};

// What the tables number from 1 to 6.
constexpr std::string ValDiary::*tasks[] = {&ValDiary::task1, &ValDiary::task2, &ValDiary::task3,
                                            &ValDiary::task4, &ValDiary::task5, &ValDiary::task6};
constexpr std::string ValDiarytext::*titles[] = {&ValDiarytext::title1, &ValDiarytext::title2, &ValDiarytext::title3,
                                                 &ValDiarytext::title4, &ValDiarytext::title5, &ValDiarytext::title6};
constexpr std::string ValDiarytext::*contents[] = {&ValDiarytext::content1, &ValDiarytext::content2,
                                                   &ValDiarytext::content3, &ValDiarytext::content4,
                                                   &ValDiarytext::content5, &ValDiarytext::content6};

// Goes through the whole table, so the last row wins if a hero has several. The result points into
// the table, or is null when there is none.
template <class Table>
auto* rowOf(Table& table, int hero) {
	decltype(&*table.begin()) found = nullptr;
	for (auto& row : table)
		if (row.hero == hero) found = &row;
	return found;
}

// A part of "12:50" or "3;1;0;0"; 0 for one that isn't there.
std::string partOf(const std::string& text, char separator, size_t place) {
	auto parts = splitText(text, separator);
	// Place 1 of "12:50" is 50. In "12:" that part is there but empty, and it becomes 0 as well.
	return place < parts.size() && !parts[place].empty() ? std::string(parts[place]) : "0";
}

Object* showRole(Object& holder, const std::string& model) {
	// Emptied first, so that roles don't pile up each time the page is drawn. If the model can't
	// be loaded, the holder stays empty.
	holder.destroyChildren();
	auto role = ABManager::LoadResSingle<Template>("roles", model);
	return role ? &instantiate(*role->root, &holder) : nullptr;
}

}  // namespace

// --- the server ---

class MemoirUIPage::Controller : public PageController<MemoirUIPage> {
public:
	using PageController::PageController;

	void reqThirdMemoir(int hero, int type) {
		PATCHABLE(MemoirUIPage::Controller::reqThirdMemoir, this, hero, type);
		// One counter serves both types: going quickly from the statistics to the diary drops the
		// answer to the first request.
		request("/memoir", ReqThirdMemoir {.gsid = hero, .type = type}, &Controller::OnMemoir, ++asked);
	}
	void reqThirdReceive(int hero, int reward) {
		PATCHABLE(MemoirUIPage::Controller::reqThirdReceive, this, hero, reward);
		// Rewards count from 1 and entries from 0, so reward 1 has its button in entries[0]. The
		// final reward has a button of its own, as its number would reach far past the end of
		// entries.
		auto& button = reward == finalReward
		                   ? m_iview->at<Button>("riji_yemian/ban_pifu/btn_lingqu")
		                   : m_iview->entries[size_t(reward - 1)]->object().at<Button>("tu_item/Button");
		request("/receive", ReqThreidRecei {.gsid = hero, .sid = reward}, &Controller::OnTaken).lock(button);
	}

private:
	void OnMemoir(const RespThirdMemoir& answer, int number) {
		if (number != asked) return;  // about a hero whose memoir has been closed, or older than what came after it
		// Not the partOf above, which cuts a piece out of a text: this one gives back a value of
		// the type named.
		m_iview->diary = Utils::partOf<Diary>(answer.diary);
		m_iview->datasList = Utils::partOf<std::vector<DataMember>>(answer.data);
		m_iview->RiZhi();
		m_iview->ReceShuJu();
	}
	void OnTaken(const ReceThreidRecei& answer) {
		ShowPage<PublicUIRewardPage>(answer.receiveReward);
		// The dot stays on as long as this hero is still in the server's list.
		auto news = Utils::partOf<std::vector<int>>(answer.redHero);
		m_iview->at("btn_riji/xiaohongdian")
		    .setActive(m_iview->hero && std::ranges::count(news, m_iview->hero->id) > 0);
		// Nothing is marked as taken here. The new answer brings the list in diary.finish from
		// which RiZhi draws it.
		m_iview->Ask(ForDiary);
	}

	int asked = 0;
};

// --- the book ---

MemoirUIPage::MemoirUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/Prefabs/HeroUI/HeroUIBook";
	PATCHABLE_CONSTRUCTOR(MemoirUIPage);
}
MemoirUIPage::~MemoirUIPage() = default;

void MemoirUIPage::Awake(Object& go) {
	PATCHABLE(MemoirUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	static constexpr Label labels[] = {
	    {"riji_yemian/ban_title/text_title", "MemoirUIPage_mulu"},
	    {"btn_liuyan/text_liuyan", "MemoirUIPage_ziliao"},
	    {"btn_riji/text_riji", "MemoirUIPage_riji"},
	    {"btn_jianjie/text_jianjie", "MemoirUIPage_jianjie"},
	    {"jianjie_yemian/btn_fanhuimulu/text_fanhui", "MemoirUIPage_fanhuimulu"},
	    {"jieshao_yemian/ban_jibenxinxi/ban_title/text_title", "MemoirUIPage_jibenxingxi"},
	    {"jieshao_yemian/ban_koutouchan/ban_title/text_title", "MemoirUIPage_koutouzhan"},
	    {"jieshao_yemian/ban_jieshao/ban_title/text_title", "MemoirUIPage_jieshao"},
	    {"shuju_yemian/ban_title/text_title", "MemoirUIPage_jiaoseziliao"},
	};
	fillLabels(go, labels);
	setText("shuju_yemian/btn_tishi/text", textOf("MemoirUIPage_huoqugengduosuipian") + "...");
	for (auto& line : lines) {
		Object& row = at("shuju_yemian").at(line.row);
		::setText(row, "text_01", textOf(line.label));
		::setText(row, "text_02", textOf("MemoirUIPage_shenglv"));
	}
	// Begins at 1 to fit the names of the objects: entries[0] is ban_riji_01.
	for (int number = 1; auto& entry : entries) {
		entry = at(fmt::format("riji_yemian/ban_rijis/ban_riji_0{}", number++)).getOrAdd<RewardFlashing>();
		entry->claim.add(this, &MemoirUIPage::RjLq);
		entry->read.add(this, &MemoirUIPage::XiangXi);
	}
	at("TheBook_dh_fanye").getOrAdd<FanYeAnimator>();

	tabs.clear();
	// In the order of Part, because the handler below turns the number of the tab straight into
	// one.
	for (auto tab : {"btn_liuyan", "btn_riji", "btn_jianjie"}) tabs.add(at(tab).getOrAdd<Button>());
	tabs.chosen.clear();
	tabs.chosen.add([this](size_t tab) {
		SoundPlay::magician_diary();
		Turn(Part(tab));
		if (tab == Statistics) Ask(ForStatistics);
		if (tab == DiaryPages) Ask(ForDiary);
		if (tab == Introduction) Jianjie();
	});
	onClick("btn_close", [this] { ClosePage(this); });
	onClick("shuju_yemian/btn_tishi", [this] {
		ClosePage(this);
		ShowPage("AstrologyUIPage2");
	});
	onClick("riji_yemian/ban_pifu/btn_lingqu", [this] { RjLq(finalReward); });
	// Reading has no tab of its own, so the diary's tab is still the current one and only the
	// panel has to be turned back.
	onClick("jianjie_yemian/btn_fanhuimulu", [this] {
		Turn(DiaryPages);
		Ask(ForDiary);
	});
}

// What the last hero has done isn't shown for this one until the server has answered.
void MemoirUIPage::Refresh() {
	PATCHABLE(MemoirUIPage::Refresh, this);
	// Without data the book stays open at the same hero and place, and only the request below goes
	// out.
	if (data()) {
		std::string text = data().text();
		// The data is the name of the hero, with ":True" behind it when the dot is to be shown.
		// text is a variable of its own because the parts may be mere views into it.
		auto parts = splitText(text, ':');
		hero = nullptr;
		for (auto& row : GlobalConfigureTable::EnchanterDic)
			if (row.name == parts[0]) hero = &row;
		at("btn_riji/xiaohongdian").setActive(parts.size() > 1 && parts[1] == "True");
		diary = {};
		datasList.clear();
		tabs.show(Statistics);
		Turn(Statistics);
		// Turn has just switched this on; it goes off again so that the book opens without a page
		// being turned.
		at("TheBook_dh_fanye").setActive(false);
		RiZhi();
		ReceShuJu();
	}
	CatchUp();
}

void MemoirUIPage::CatchUp() {
	PATCHABLE(MemoirUIPage::CatchUp, this);
	// The introduction comes from the tables alone, so on that tab the statistics are asked for.
	Ask(tabs.current() == DiaryPages ? ForDiary : ForStatistics);
}

void MemoirUIPage::Ask(int type) {
	PATCHABLE(MemoirUIPage::Ask, this, type);
	if (hero) m_controller->reqThirdMemoir(hero->id, type);
}

void MemoirUIPage::Turn(Part part) {
	for (size_t i = 0; i < std::size(panels); ++i) at(panels[i]).setActive(i == size_t(part));
	at("TheBook_dh_fanye").setActive(true);
}

// --- the statistics ---

void MemoirUIPage::ReceShuJu() {
	PATCHABLE(MemoirUIPage::ReceShuJu, this);
	constexpr std::string_view counts[] = {"kill_3", "kill_4", "kill_5", "kill_super"};
	if (!hero) return;
	Object& panel = at("shuju_yemian");
	// Only the last element is shown. An empty list gives a fresh DataMember, and partOf makes 0
	// and 0% of its empty fields.
	DataMember last = datasList.empty() ? DataMember() : datasList.back();
	for (auto& line : lines) {
		::setText(panel.at(line.row), "text_03", partOf(last.*line.field, ':', 0));
		::setText(panel.at(line.row), "text_04", partOf(last.*line.field, ':', 1) + "%");
	}
	// "3;1;0;0" puts 3 on kill_3, 1 on kill_4 and 0 on the other two.
	for (size_t i = 0; i < std::size(counts); ++i)
		::setText(panel.at("kill_group").at(counts[i]), "tx_count", partOf(last.killData, ';', i));
	::setText(panel, "ban_hero/text_nicheng", hero->name);
	::setText(panel, "ban_hero/text_chenhao", hero->alias);
	::setText(panel, "ban_hero/text_shifouhuode", OwnPlayer::hero(hero->id) ? "" : textOf("CollectUIPage_weiyongyou"));
	showRole(panel.at("ban_hero/anim"), hero->perfabs);
}

// --- the diary ---

void MemoirUIPage::RiZhi() {
	PATCHABLE(MemoirUIPage::RiZhi, this);
	if (!hero) return;
	// Either row may be missing without the other: no diary row means no tasks or rewards, and no
	// text row means no titles, which hides the entries.
	auto* row = rowOf(GlobalConfigureTable::DiaryDic, hero->id);
	auto* text = rowOf(GlobalConfigureTable::DiarytextDic, hero->id);
	auto awards = splitText(row ? std::string_view(row->award) : "", ';');
	auto taken = splitText(diary.finish, ',');
	for (size_t i = 0; i < entries.size(); ++i) {
		RewardFlashing::Entry entry;
		// A task is the number of its kind and its target: "2:10" is kind 2 with a target of 10.
		// The kind's text gets the target for {1}, while {0} is filled with itself and so stays
		// open for the progress that RewardFlashing::Show puts in.
		auto task = splitText(row ? std::string_view(row->*tasks[i]) : "", ':');
		if (task.size() > 1) {
			entry.target = parseInt(task[1]).value_or(0);
			if (auto* kind = GlobalConfigureTable::DiarytypeDic.find(parseInt(task[0]).value_or(0)))
				entry.task = fillIn(kind->text, {"{0}", task[1]});
		}
		if (text) entry.title = text->*titles[i];
		if (i < awards.size()) entry.reward = awards[i];
		entry.hold = diary.hold;
		// Whole parts are compared: "1,3" marks the first and the third entry, and an 11 wouldn't
		// pass for a 1.
		entry.isTaken = std::ranges::count(taken, std::to_string(i + 1)) > 0;
		entries[i]->object().setActive(!entry.title.empty());
		entries[i]->Show(int(i + 1), entry);
	}
	ShowFinalReward();
}

// It waits behind the last entry.
void MemoirUIPage::ShowFinalReward() {
	PATCHABLE(MemoirUIPage::ShowFinalReward, this);
	// hero is used unchecked, so this may be called only after a check such as the one in RiZhi.
	auto* row = rowOf(GlobalConfigureTable::DiaryDic, hero->id);
	Object& panel = at("riji_yemian/ban_pifu");
	panel.setActive(row != nullptr);
	if (!row) return;
	auto taken = splitText(diary.finish, ',');
	bool isTaken = std::ranges::count(taken, std::to_string(finalReward)) > 0;
	// Ready once the reward of the last entry has been taken: with six entries, 6 has to be in the
	// list and 99 not yet.
	bool isReady = !isTaken && std::ranges::count(taken, std::to_string(entries.size())) > 0;
	panel.at<ItemCell>("item_di").Show(row->reward);
	showRole(panel.at("Anim"), row->perfabs);
	auto& button = panel.at<Button>("btn_lingqu");
	// Only a reward that is taken switches the button off. Before it is ready the button is just
	// grey, and a tap still sends the request.
	button.setInteractable(!isTaken);
	button.object().get<Image>()->setGrey(!isReady);
	::setText(panel, "btn_lingqu/text_fanhui", textOf(isTaken ? "PublicUIactivityPage_yiLingQu" : "global_lingQu"));
}

void MemoirUIPage::RjLq(int reward) {
	PATCHABLE(MemoirUIPage::RjLq, this, reward);
	if (hero) m_controller->reqThirdReceive(hero->id, reward);
}

void MemoirUIPage::XiangXi(int entry) {
	PATCHABLE(MemoirUIPage::XiangXi, this, entry);
	auto* text = hero ? rowOf(GlobalConfigureTable::DiarytextDic, hero->id) : nullptr;
	// Entries count from 1 here, so 0 would reach in front of the tables of titles and contents,
	// and a number that is too high past their end.
	if (!text || entry < 1 || entry > int(entries.size())) return;
	Turn(Reading);
	Object& panel = at("jianjie_yemian");
	::setText(panel, "ban_title/text_title", text->*titles[entry - 1]);
	panel.at<Image>("drawing/portrait").setSprite(ABManager::LoadResSingle<Sprite>("poker", hero->portrayal));
	panel.getOrAdd<ChangePage>().SetDate(text->*contents[entry - 1]);
}

// --- who it is ---

void MemoirUIPage::Jianjie() {
	PATCHABLE(MemoirUIPage::Jianjie, this);
	constexpr std::string_view questions[] = {"MemoirUIPage_514", "MemoirUIPage_515", "MemoirUIPage_516",
	                                          "MemoirUIPage_517", "MemoirUIPage_518"};
	if (!hero) return;
	std::string facts, phrases;
	auto answers = splitText(hero->information, ';');
	// Questions and answers go in pairs, and the shorter list decides: three answers give three
	// lines, and a sixth answer is left out. The line break stands before each line but the first,
	// so none is left over at the end.
	for (size_t i = 0; i < std::min(std::size(questions), answers.size()); ++i)
		facts += fmt::format("{}{}: {}", i ? "\n" : "", textOf(questions[i]), answers[i]);
	// Numbered from 1, each phrase on a line of its own. A hero without any leaves the text empty,
	// which also clears that of the last hero.
	for (int number = 1; auto& phrase : catchphrasesOf(hero->id)) {
		phrases += fmt::format("{}{}. {}", number > 1 ? "\n" : "", number, phrase);
		++number;
	}
	setText("jieshao_yemian/ban_jibenxinxi/text_nicheng", facts);
	setText("jieshao_yemian/ban_jieshao/main/Viewport/slide/Text", hero->text);
	setText("jieshao_yemian/ban_koutouchan/text_nicheng", phrases);
}
