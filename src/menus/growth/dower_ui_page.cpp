/*
 * Shows the talent tree, the talent picked in it and what growing it costs, and keeps all that in
 * step with the server. levels is the shared state: a talent in the map is open, its value being
 * the level reached, and one that isn't there is still locked. HaveTF rebuilds the map from the
 * server's data, IntensifyOK and WashOK change it after an answer, and CanLite opens what a learnt
 * talent leads to. clickint is the open talent that can grow; peeked is a locked one being looked
 * at, or 0. The tree has to be shown again after a change of levels.
 */
#include "growth/dower_ui_page.h"

#include "framework/utils/text.h"
#include "net/records/heroes.h"
#include "net/records/player.h"
#include "widgets/help_ui_panel.h"
#include "widgets/home_guide.h"
#include "widgets/own_player.h"
#include "widgets/player_refresh.h"
#include "widgets/talents.h"

namespace {

constexpr int magicStones = 100042;

std::string part(const std::string& list, int place) {
	auto parts = splitText(list, ';');
	return place >= 0 && place < int(parts.size()) ? std::string(parts[size_t(place)]) : std::string();
}

// What a talent does at a level; nothing beyond the last one.
std::string effectOf(const ValTalent& talent, int level) {
	// Levels count from one, so with 5;10;15 level 2 gives 10. Level 0 becomes place -1 and, like
	// a level past the end, gives nothing.
	std::string amount = part(talent.text_num, level - 1);
	return amount.empty() ? amount : talent.text + amount + talent.unit;
}

int washPrice() {
	auto* row = GlobalConfigureTable::GetNum("xiDian");
	return row ? row->num : 0;
}

}  // namespace

// --- the server ---

class DowerUIPage::Controller : public PageController<DowerUIPage> {
public:
	using PageController::PageController;

	void reqThirdGetData() {
		PATCHABLE(DowerUIPage::Controller::reqThirdGetData, this);
		request("/getdata", ReqThirdGetData {.user = 1, .hero = 1}, &Controller::OnData);
	}
	void reqThirdEquipment(int talent, int item, int type) {
		PATCHABLE(DowerUIPage::Controller::reqThirdEquipment, this, talent, item, type);
		// The server gets the talent's item number and one step or all the way; the talent's own
		// number comes along for OnGrown, which needs it as the key of levels.
		Begin(request("/genius", ReqThirdGenius {.gsid = item, .type = type}, &Controller::OnGrown, talent));
	}
	void reqThirdWash() {
		PATCHABLE(DowerUIPage::Controller::reqThirdWash, this);
		Begin(request("/wash", ReqThirdWash {}, &Controller::OnWashed)).lock(m_iview->at<Button>("wash/btn_wash1"));
	}

private:
	// Nothing grows while the tree is turned back, nor the other way round: their answers could overtake each other.
	PageRequest& Begin(PageRequest& request) {
		// Set before ShowButtons, which reads it to disable growing; BtnTrue undoes both on an
		// answer, a refusal or a loss.
		m_iview->isGrowing = true;
		m_iview->ShowButtons();
		return request
		    .onRefused([this](int code) {
			    BtnTrue();
			    showText(codeText(code));
		    })
		    .onLost([this] { BtnTrue(); });
	}
	void OnData(const RespThirdGetData& answer) {
		auto news = PlayerRefresh::Take(answer);
		m_iview->numMove->WashOK();
		// An answer without lineups leaves the levels alone.
		if (!news.lineups) return;
		// The last lineup that has talents counts. If none has, genius stays empty and goes to
		// HaveTF like that.
		std::string genius;
		for (auto& lineup : *news.lineups)
			if (!lineup.genius.empty()) genius = lineup.genius;
		m_iview->HaveTF(genius);
	}
	void OnGrown(const RespThirdGenius& answer, int talent) {
		BtnTrue();
		OwnPlayer::setBalances(answer);
		m_iview->numMove->Show();
		// Without a level in the answer there is nothing to put in the tree, so everything is
		// fetched.
		if (answer.grade < 1) return reqThirdGetData();
		SoundPlay::magician_upgradeTalent();
		m_iview->at("AwakenUIQianghua").setActive(true);
		m_iview->IntensifyOK(talent, answer.grade);
	}
	void OnWashed(const RespThirdWash& answer) {
		BtnTrue();
		OwnPlayer::setBalances(answer);
		OwnPlayer::change(magicStones, -washPrice());
		m_iview->WashOK();
	}
	void BtnTrue() {
		m_iview->isGrowing = false;
		m_iview->ShowButtons();
	}
};

// --- the page ---

DowerUIPage::DowerUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/Prefabs/HeroUI/HeroUIGenius2";
	PATCHABLE_CONSTRUCTOR(DowerUIPage);
}
// Stands here because the unique_ptr can delete a Controller only where the class is complete.
DowerUIPage::~DowerUIPage() = default;

void DowerUIPage::Awake(Object& go) {
	PATCHABLE(DowerUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	levels = {{DowerUIPlane::root, 0}};
	isGrowing = false;
	numMove = at("awaken_ban_zong/common_ban_huobi (7)/shengbei").getOrAdd<NumMove>();
	tree = go.getOrAdd<DowerUIPlane>();
	tree->open.add(this, &DowerUIPage::ClickShowSomething);
	tree->locked.add(this, &DowerUIPage::ShowHui);
	static constexpr Label labels[] = {
	    {"awaken_ban_zong/text_shouji", "NormalRoot_tianFu"},
	    {"ban_xiangqing/text_dangqianxiaoguo", "NormalRoot_dangQianQiangHua"},
	    {"ban_xiangqing/text_xiajixiaoguo", "PackageUIPage_xiaJiQiangHua"},
	    {"wash/Text", "DowerUIPage_chongzhineirong"},
	    {"wash/btn_wash1/ban_jiagedi/text_goumai", "DowerUIPage_chongzhi"},
	    {"HeroGenius_tu_tianfu/btn_xidian/text_xidian/Text", "NormalRoot_PackageUIMain_xiDian"},
	    {"wash/bg/title/enchanter_text_xidfian", "NormalRoot_PackageUIMain_xiDian"},
	    {"AwakenUIQianghua/awaken_dh_title/awaken_dh_zhuangshi_title/achievement_text_chengjiudacheng (1)",
	     "DowerUIPage_qianghuacheng"},
	    {"ban_xiangqing/tu_tianfuxiaohao/text_qianghua", "DowerUIPage_useTianfu"},
	    {"ban_xiangqing/tu_jinbixiaohao/text_qianghua", "DowerUIPage_useJinbi"},
	    {"ban_xiangqing/btn_max/text_max", "DowerUIPage_CtsQianghua"},
	    {"horoscope_btn_help/help_tips/Viewport/slide/Text", "genius_help"}};
	fillLabels(go, labels);
	BindButtons();
}

void DowerUIPage::BindButtons() {
	PATCHABLE(DowerUIPage::BindButtons, this);
	// The paths are captured as views, which fits literals; a temporary string would be gone by
	// the time of the tap.
	auto shows = [this](std::string_view button, std::string_view panel, bool on) {
		onClick(button, [this, panel, on] { at(panel).setActive(on); });
	};
	shows("AwakenUIQianghua", "AwakenUIQianghua", false);
	shows("wash/btn_return", "wash", false);
	shows("horoscope_btn_help/icon", "horoscope_btn_help/help_tips", true);
	shows("horoscope_btn_help/help_tips/exit", "horoscope_btn_help/help_tips", false);
	onClick("return_btn", [this] { ClosePage(this); });
	onClick("btn_help", this, &DowerUIPage::Helps);
	onClick("awaken_ban_zong/common_ban_huobi (6)/Button", [] { ShowPage("StoreUIPage", 0); });
	onClick("awaken_ban_zong/common_ban_huobi (8)/Button", [] { ShowPage("StoreUIPage", 1); });
	onClick("ban_xiangqing/btn_danci", [this] { Intensify(One); });
	onClick("ban_xiangqing/btn_max", [this] { Intensify(ToTheTop); });
	onClick("HeroGenius_tu_tianfu/btn_xidian", this, &DowerUIPage::WashBegin);
	onClick("wash/btn_wash1", [this] {
		// ShowButtons doesn't disable this button, so a growth still under way is checked here.
		if (isGrowing) return;
		SoundPlay::magician_resetTalent();
		m_controller->reqThirdWash();
	});
}

void DowerUIPage::Refresh() {
	PATCHABLE(DowerUIPage::Refresh, this);
	constexpr int inHere = 4;
	for (auto panel : {"horoscope_btn_help/help_tips", "wash", "AwakenUIQianghua"}) at(panel).setActive(false);
	numMove->Show();
	tree->Show(levels);
	// Shows what is known already; CatchUp then asks for the server's levels.
	ClickShowSomething(DowerUIPlane::root);
	CatchUp();
	auto* guide = HomeGuide::during(HomeGuide::Strength, *gameObject);
	if (!guide) return;
	guide->StopPointing();
	guide->GoOn(inHere);
}

void DowerUIPage::CatchUp() {
	PATCHABLE(DowerUIPage::CatchUp, this);
	m_controller->reqThirdGetData();
}

void DowerUIPage::Helps() {
	PATCHABLE(DowerUIPage::Helps, this);
	auto* guide = HomeGuide::during(HomeGuide::Strength, *gameObject);
	if (guide) guide->StopPointing();
	HelpUIPanel::over(*gameObject, "genius");  // and on with the lesson
}

// --- looking at a talent ---

int DowerUIPage::level(int talent) const {
	auto found = levels.find(talent);
	// 0 stands for locked as well as for open but not learnt; levels.contains tells them apart.
	return found == levels.end() ? 0 : found->second;
}

void DowerUIPage::ClickShowSomething(int id) {
	PATCHABLE(DowerUIPage::ClickShowSomething, this, id);
	auto* talent = GlobalConfigureTable::talentDic.find(id);
	if (!talent) return;
	clickint = id;
	// Must be cleared first, since ShowTalent and ShowButtons grey things by it.
	peeked = 0;
	tree->Mark(id);
	ShowTalent(*talent, level(id));
	AllXuanZ();
}

void DowerUIPage::ShowHui(int id) {
	PATCHABLE(DowerUIPage::ShowHui, this, id);
	auto* talent = GlobalConfigureTable::talentDic.find(id);
	if (!talent) return;
	// clickint stays on the talent picked before, and that is what Intensify would grow; so the
	// buttons are disabled while peeked is set.
	peeked = id;
	tree->Mark(id);
	ShowTalent(*talent, 0);
	ShowButtons();
}

void DowerUIPage::ShowTalent(const ValTalent& talent, int level) {
	PATCHABLE(DowerUIPage::ShowTalent, this, talent, level);
	auto* item = GlobalConfigureTable::globalDic.find(talentItem(talent));
	auto& icon = at<Image>("ban_xiangqing/tu_huan/tu_icon");
	if (item) icon.setSprite(ResourceMgr::Instance().Load<Sprite>("NoHotFix/privateRes/images/talent/" + item->icon));
	icon.setGrey(peeked != 0);
	setText("ban_xiangqing/tu_huan/text_icon", talent.name);
	setText("ban_xiangqing/text_dangqianxiaoguo/text_xiaoguo",
	        level > 0 ? effectOf(talent, level) : textOf("DowerUIPage_1308"));
	setText("ban_xiangqing/text_xiajixiaoguo/text_xiaoguo", effectOf(talent, level + 1));
}

// What the next level costs, if there is one.
void DowerUIPage::AllXuanZ() {
	PATCHABLE(DowerUIPage::AllXuanZ, this);
	auto* talent = GlobalConfigureTable::talentDic.find(clickint);
	int now = level(clickint);
	bool isGrown = now >= DowerUIPlane::top;
	for (auto cost : {"ban_xiangqing/tu_tianfuxiaohao", "ban_xiangqing/tu_jinbixiaohao"}) at(cost).setActive(!isGrown);
	if (!isGrown && talent) {
		// The price lists count from zero, so the current level is the place of the next one's
		// price: with 10;20;30 and level 2, growing to 3 costs 30.
		setText("ban_xiangqing/tu_tianfuxiaohao/text_value", part(talent->inc, now));
		setText("ban_xiangqing/tu_jinbixiaohao/text_value", part(talent->inc_gold, now));
	}
	ShowButtons();
}

void DowerUIPage::ShowButtons() {
	PATCHABLE(DowerUIPage::ShowButtons, this);
	constexpr Vec2 aside {-90, -257.15f}, alone {0, -257.15f};
	// clickint is another talent than the one peeked at, so its level mustn't decide the look
	// then.
	bool isGrown = !peeked && level(clickint) >= DowerUIPlane::top;
	auto& one = at<Button>("ban_xiangqing/btn_danci");
	one.object().setLocalPosition(isGrown ? alone : aside);
	one.object().get<Image>()->setSprite(ResourceMgr::Instance().Load<Sprite>(
	    fmt::format("NoHotFix/publicRes/images/share_ui/common_btn_{}", isGrown ? "blue" : "orange")));
	setText("ban_xiangqing/btn_danci/text_danci", textOf(isGrown ? "DowerUIPage_1241" : "AwakenUIMain_qiangHua"));
	at("ban_xiangqing/btn_max").setActive(!isGrown);
	for (auto path : {"ban_xiangqing/btn_danci", "ban_xiangqing/btn_max"}) {
		at<Image>(path).setGrey(peeked != 0);
		at<Button>(path).setInteractable(!peeked && !isGrowing);
	}
}

// --- what the server says ---

void DowerUIPage::HaveTF(const std::string& genius) {
	PATCHABLE(DowerUIPage::HaveTF, this, genius);
	// From nothing, so that talents lost meanwhile are locked again. The learnt levels go in
	// before CanLite, which fills in only what is absent.
	levels = {{DowerUIPlane::root, 0}};
	auto learnt = talentLevels(genius);
	for (auto& talent : GlobalConfigureTable::talentDic)
		if (auto found = learnt.find(talentItem(talent)); found != learnt.end())
			levels[talent.id] = std::min(found->second, int(DowerUIPlane::top));
	CanLite(DowerUIPlane::root);
	tree->Show(levels);
	// A peeked talent that is still locked stays on show. If it has been opened it becomes the
	// pick; otherwise the old pick stays if still open, and the root is the last resort.
	if (peeked && !levels.contains(peeked)) return ShowHui(peeked);
	ClickShowSomething(peeked ? peeked : levels.contains(clickint) ? clickint : int(DowerUIPlane::root));
}

void DowerUIPage::CanLite(int id) {
	PATCHABLE(DowerUIPage::CanLite, this, id);
	if (level(id) < 1) return;
	for (auto& talent : GlobalConfigureTable::talentDic)
		if (talent.deblocking == id) {
			// try_emplace keeps a level that is already there. With the root at 1 and its child at
			// 2, the child stays 2 and the grandchild enters at 0, where the descent ends. The
			// table must have no loop of learnt talents, or this wouldn't end.
			levels.try_emplace(talent.id, 0);
			CanLite(talent.id);
		}
}

// --- growing ---

void DowerUIPage::Intensify(Step step) {
	PATCHABLE(DowerUIPage::Intensify, this, step);
	auto* talent = GlobalConfigureTable::talentDic.find(clickint);
	if (!talent || level(clickint) >= DowerUIPlane::top) return;
	// levels stays as it is until the answer, which tells the level reached.
	m_controller->reqThirdEquipment(clickint, talentItem(*talent), step);
}

void DowerUIPage::IntensifyOK(int talent, int grade) {
	PATCHABLE(DowerUIPage::IntensifyOK, this, talent, grade);
	levels[talent] = std::min(grade, int(DowerUIPlane::top));
	CanLite(talent);
	tree->Show(levels);
	// The player may have gone to another talent meanwhile. His view is redrawn if the locked one
	// he peeks at has just opened, or if he still looks at the one that grew; otherwise it is left
	// alone.
	if (peeked ? levels.contains(peeked) : clickint == talent) ClickShowSomething(peeked ? peeked : talent);
}

void DowerUIPage::WashBegin() {
	PATCHABLE(DowerUIPage::WashBegin, this);
	// The others open from the root down, so at 0 there is nothing to turn back.
	if (level(DowerUIPlane::root) < 1) return toast().showToast(textOf("DowerUIPage_1345"));
	setText("wash/btn_wash1/ban_jiagedi/text_value", std::to_string(washPrice()));
	at("wash").setActive(true);
}

void DowerUIPage::WashOK() {
	PATCHABLE(DowerUIPage::WashOK, this);
	// The new state is known without asking the server: just the root, at 0. Selecting the root
	// below also clears peeked.
	levels = {{DowerUIPlane::root, 0}};
	tree->Show(levels);
	numMove->WashOK();
	SoundPlay::share_bounceDigital();
	at("wash").setActive(false);
	ClickShowSomething(DowerUIPlane::root);
}
