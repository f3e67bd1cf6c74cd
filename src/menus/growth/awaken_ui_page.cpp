/*
 * Shows one hero's awakening: his attributes and the materials for the next level, his fate slots,
 * and his meditation. ShowHero picks him from HeroChoice::str_list by HeroPos and asks the server;
 * Init stores the answer in card and redraws everything from it. Until then known differs from
 * HeroID, and CanChoose blocks any action based on the previous hero's card. Awakening, changing
 * fate and meditating share one path: a request for a selection, a panel from Offer or
 * OfferSkills, and a second request with the option taken. The page and the garden share str_list,
 * ifFromHome and the hero's level.
 */
#include "growth/awaken_ui_page.h"

#include <ctime>

#include "engine/motion/tween.h"
#include "engine/platform/preferences.h"
#include "framework/state/hero_choice.h"
#include "framework/utils/text.h"
#include "growth/awaken_home_ui_page.h"
#include "growth/awaken_ui_page_controller.h"
#include "widgets/help_ui_panel.h"
#include "widgets/home_guide.h"
#include "widgets/item_cell.h"
#include "widgets/notices.h"

namespace {

constexpr std::string_view prefabs = "NoHotFix/privateRes/prefabs/AwakenUI/";

constexpr std::string_view attributes = "awaken_btn_kongzhiban/awaken_ban_shuxing";
constexpr std::string_view fatePanel = "awaken_btn_kongzhiban/awaken_ban_tianfu";
constexpr std::string_view off = "awaken_btn_kongzhiban/awaken_ban_juexingOff";
constexpr std::string_view on = "awaken_btn_kongzhiban/awaken_ban_juexingOn";

std::string below(std::string_view panel, std::string_view path) {
	return fmt::format("{}/{}", panel, path);
}

// A row that the table lacks counts as 0.
int numberOf(int row) {
	auto* number = GlobalConfigureTable::NumDic.find(row);
	return number ? number->num : 0;
}
int fatePrice(int level) {
	// Changing fate has a price for each awakening level, in consecutive rows: level 0 reads row
	// 14, level 2 reads row 16.
	return numberOf(14 + level);
}
int meditationPrice() {
	return numberOf(22);
}

int stones() {
	return OwnPlayer::user().m_stone;
}

std::string highlighted(int number) {
	return fmt::format("<color=#FFCF4D>{}</color>", number);
}

}  // namespace

AwakenUIPage::AwakenUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/AwakenUI/AwakenUIMain";
	PATCHABLE_CONSTRUCTOR(AwakenUIPage);
}
AwakenUIPage::~AwakenUIPage() = default;

void AwakenUIPage::Awake(Object& go) {
	PATCHABLE(AwakenUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	// The view starts with no request under way and no hero known, so nothing in an earlier card
	// can be compared or acted on.
	isOpen = isBusy = false;
	known = 0;
	flag_huangdong = true;
	card = {};
	slots = at(fatePanel).getOrAdd<FateSlots>();
	tabs.clear();
	// Listeners of an earlier Awake must go, or Open would be called more than once for each tab.
	tabs.chosen.clear();
	for (int tab = 1; tab <= 3; ++tab)
		tabs.add(at<Button>(fmt::format("awaken_btn_kongzhiban/awaken_btn_tianfuanniu_0{}", tab)));
	tabs.chosen.add(this, &AwakenUIPage::Open);
	static constexpr Label labels[] = {
	    {"awaken_btn_kongzhiban/awaken_btn_tianfuanniu_01/text", "NormalRoot_shuXing"},
	    {"awaken_btn_kongzhiban/awaken_btn_tianfuanniu_02/text", "NormalRoot_xiangqing"},
	    {"awaken_btn_kongzhiban/awaken_btn_tianfuanniu_03/text", "NormalRoot_mingXiang"},
	    {"awaken_btn_kongzhiban/awaken_ban_shuxing/awaken_zs_tiao/awaken_text_jinjie", "NormalRoot_jinJie"},
	    {"awaken_btn_kongzhiban/awaken_ban_tianfu/awaken_btn_mingyunbianzhi/awaken_text_mingyunbianzhi",
	     "NormalRoot_mingYunKuang"},
	    {"awaken_btn_kongzhiban/awaken_ban_juexingOff/awaken_zs_tiao2/awaken_text_jinjie",
	     "AwakenUIPage_jinengdemingc"},
	    {"awaken_btn_kongzhiban/awaken_ban_juexingOff/awaken_btn_minxiang/awaken_text_minxiang",
	     "AwakenUIPage_mingxiang"},
	    {"awaken_btn_kongzhiban/awaken_ban_juexingOn/awaken_text_xiaoshiwenzi", "AstrologyUIPage_xiaoShi"},
	    {"awaken_btn_kongzhiban/awaken_ban_juexingOn/awaken_text_fenzhongwenzi", "AwakenUIPage_fenz"},
	    {"awaken_btn_kongzhiban/awaken_ban_juexingOn/awaken_text_lengqueshijian", "AwakenUIPage_lengquesj"},
	    {"awaken_btn_kongzhiban/awaken_ban_shuxing/awaken_ban_gongji/awaken_text_gongji", "NormalRoot_gongJi"},
	    {"awaken_btn_kongzhiban/awaken_ban_shuxing/awaken_ban_yisu/awaken_text_yisu", "NormalRoot_yiSu"},
	    {"awaken_btn_kongzhiban/awaken_ban_shuxing/awaken_ban_xueliang/awaken_text_xueliang", "NormalRoot_xueLiang"},
	    {"awaken_btn_kongzhiban/awaken_ban_shuxing/awaken_ban_tili/awaken_text_tili", "NormalRoot_tiLi"},
	    {"awaken_ban_zong/text_juexing", "NormalRoot_jiaoXing"},
	    {"horoscope_btn_help/help_tips/Viewport/slide/Text", "awaken_help"}};
	fillLabels(go, labels);
	BindButtons();
}

void AwakenUIPage::BindButtons() {
	PATCHABLE(AwakenUIPage::BindButtons, this);
	onClick("awaken_ban_zong/btn_help", [] { ShowPage("HelpUIPage", "14;1"); });
	onClick("horoscope_btn_help/icon", [this] { at("horoscope_btn_help/help_tips").setActive(true); });
	onClick("horoscope_btn_help/help_tips/exit", [this] { at("horoscope_btn_help/help_tips").setActive(false); });
	onClick("btn_help", this, &AwakenUIPage::Helps);
	onClick("awaken_btn_xuanzerenwu/awaken_btn_xuanze_left", [this] { Turn(-1); });
	onClick("awaken_btn_xuanzerenwu/awaken_btn_xuanze_right1", [this] { Turn(+1); });
	onClick("awaken_ban_zong/common_ban_mofashi/Button", [] { ShowPage("StoreUIPage", 0); });
	onClick("awaken_ban_zong/common_ban_mofabi/Button", [] { ShowPage("StoreUIPage", 1); });
	onClick(below(attributes, "awaken_btn_jinjieanniu"), this, &AwakenUIPage::Upgrade);
	onClick(below(fatePanel, "awaken_btn_mingyunbianzhi"), this, &AwakenUIPage::ChangeFate);
	onClick(below(off, "awaken_btn_minxiang"), this, &AwakenUIPage::Meditate);
	onClick("return_btn", [this] {
		// Leaving clears isOpen, so a Refresh without page data leads to the garden, and sets
		// ifFromHome, so the next opening with data takes the hero given there.
		isOpen = false;
		HeroChoice::ifFromHome = true;
		ClosePage(this);
	});
}

void AwakenUIPage::Refresh() {
	PATCHABLE(AwakenUIPage::Refresh, this);
	auto& heroes = HeroChoice::str_list;
	// Without page data the page can still go on if it was open before, with the HeroPos it
	// remembers. With neither, or with no heroes at all, there is nobody to show.
	if (heroes.empty() || (!data() && !isOpen)) {
		gameObject->delay(0, [this] {  // this page isn't on the back stack yet
			ClosePage(this);
			ShowPage<AwakenHomeUIPage>();
		});
		return;
	}
	at("horoscope_btn_help/help_tips").setActive(false);
	// What was still offered when he left may have been for another hero.
	for (auto panel : {"AwakenUIDrop2", "AwakenUIDrop", "AwakenUIMuse", "AwakenUIMingyun"})
		if (auto* left = gameObject->find(fmt::format("{}(Clone)", panel))) left->destroy();
	// Turn clears ifFromHome, so refreshing with the old page data keeps the hero the player
	// turned to. Opened at position 2 and turned to 3, the page stays at 3 instead of going back.
	if (data() && HeroChoice::ifFromHome) HeroPos = data().number();
	// The list may have become shorter since HeroPos was set. It isn't empty here, so the upper
	// bound is at least 0.
	HeroPos = std::clamp(HeroPos, 0, int(heroes.size()) - 1);
	isOpen = true;
	tabs.choose(Attributes);
	ShowHero();
	ShowGuide();
}

void AwakenUIPage::CatchUp() {
	PATCHABLE(AwakenUIPage::CatchUp, this);
	m_controller->reqThirdHero(HeroID);
}

void AwakenUIPage::ShowGuide() {
	PATCHABLE(AwakenUIPage::ShowGuide, this);
	constexpr int inHere = 4;
	if (GlobalVariables::guide != HomeGuide::Garden) return;
	// The garden is released even if no guide is found below, since this page has taken over the
	// lesson and nothing in the garden is pointed at any more.
	if (auto* garden = registered<AwakenHomeUIPage>()) garden->LetGo();
	auto* guide = gameObject->parent()->get<HomeGuide>();
	if (!guide) return;
	guide->StopPointing();
	guide->GoOn(inHere);
}

void AwakenUIPage::Helps() {
	PATCHABLE(AwakenUIPage::Helps, this);
	auto* guide = HomeGuide::during(HomeGuide::Garden, *gameObject);
	if (guide) guide->StopPointing();
	HelpUIPanel::over(*gameObject, "awaken");  // and on with the lesson
}

// --- whom it is about ---

void AwakenUIPage::Turn(int by) {
	PATCHABLE(AwakenUIPage::Turn, this, by);
	int next = HeroPos + by;
	// No turning while a request is under way, so its answer still meets the hero it was made for.
	if (next < 0 || next >= int(HeroChoice::str_list.size()) || isBusy) return;
	HeroChoice::ifFromHome = false;
	HeroPos = next;
	ShowHero();
}

void AwakenUIPage::ShowHero() {
	PATCHABLE(AwakenUIPage::ShowHero, this);
	constexpr int fewestStars = 3;
	// From here until Init runs, card still belongs to the hero shown before, and only the
	// difference between known and HeroID tells so.
	HeroID = parseInt(HeroChoice::str_list[size_t(HeroPos)]).value_or(0);
	at("awaken_btn_xuanzerenwu/awaken_btn_xuanze_left").setActive(HeroPos > 0);
	at("awaken_btn_xuanzerenwu/awaken_btn_xuanze_right1").setActive(HeroPos + 1 < int(HeroChoice::str_list.size()));
	if (auto* hero = GlobalConfigureTable::GetGlobalById(ItemKind::Heroes, HeroID)) {
		at<Image>("role/awaken_tu_renwubig").setSprite(ABManager::LoadResSingle<Sprite>("poker", hero->portrayal));
		setText("awaken_ban_titel/awaken_text_nichen", hero->name);
		// One badge at most is lit: three stars light 01, four light 02 and five light 03.
		for (int i = 1; i <= 3; ++i)
			at(fmt::format("awaken_ban_titel/awaken_tu_pinzhi_0{}", i)).setActive(hero->star == fewestStars + i - 1);
	}
	CatchUp();
}

void AwakenUIPage::Init(const RespThirdHero& answer) {
	PATCHABLE(AwakenUIPage::Init, this, answer);
	// He has taken one of those offered, and only the answer got lost.
	bool isTaken = known == HeroID && (card.lev != answer.lev || card.skills != answer.skills);
	if (isTaken && TalentSelect) TalentSelect->object().destroy();
	card = answer;
	known = HeroID;
	// The garden's canAwaken reads this level, so it must follow the server's for the lesson to
	// pick the right pupil.
	if (auto* own = OwnPlayer::hero(HeroID)) own->level = card.lev;
	skills = HeroBonus::listOf(card.skills);
	// Amounts from the previous answer mustn't linger: a material that is no longer listed counts
	// as 0.
	AwakenMaterials.clear();
	if (!card.items.empty())
		for (auto& item : Utils::StringToT<std::vector<Items>>(card.items)) AwakenMaterials[item.gsid] = item.num;
	at("awaken_ban_titel/awaken_ban_juexingnum").setActive(card.lev > 0);
	setText("awaken_ban_titel/awaken_ban_juexingnum/awaken_text_num", fmt::format("+{}", card.lev));
	ShowAttributes();
	LoadMaterial();
	// Opening the current tab again redraws it from the new card. On the meditation tab this is
	// also what switches between the panel for choosing and the one for a skill in use.
	Open(tabs.current());
}

// --- the tabs ---

void AwakenUIPage::Open(size_t tab) {
	PATCHABLE(AwakenUIPage::Open, this, tab);
	constexpr int meditationButton = 4;
	// The level is asked for only on the way in, so redrawing an open meditation tab brings no
	// toast. When the level is too low, the tab bar is set back to the tab still on show.
	if (tab == Meditation && shownTab != Meditation && !isOpenFrom(meditationButton)) return tabs.show(shownTab);
	shownTab = tab;
	at(attributes).setActive(tab == Attributes);
	at(fatePanel).setActive(tab == Fate);
	bool isMeditating = MeditationLeft() > 0;
	at(on).setActive(tab == Meditation && isMeditating);
	at(off).setActive(tab == Meditation && !isMeditating);
	if (tab == Fate) TianFu();
	if (tab == Meditation) isMeditating ? SkillDisPlay() : MingXiang();
}

bool AwakenUIPage::isOpenFrom(int button) {
	PATCHABLE(AwakenUIPage::isOpenFrom, this, button);
	auto* gate = GlobalConfigureTable::GetOpenBybuttonId(button);
	// A button without a row in the table has no level to reach and counts as open.
	if (!gate || OwnPlayer::user().m_level >= gate->num) return true;
	toast().showToast(opensAtLevel(gate->num));
	return false;
}

// The value that a duel begins with, and in brackets what talents and awakening add to it.
void AwakenUIPage::ShowAttributes() {
	PATCHABLE(AwakenUIPage::ShowAttributes, this);
	constexpr std::string_view rows[] = {"awaken_ban_gongji", "awaken_ban_xueliang", "awaken_ban_yisu",
	                                     "awaken_ban_tili"};
	auto entries = HeroBonus::listOf(card.attr);  // in the order of the attributes, each with its value first
	for (int i = 0; i < int(std::size(rows)); ++i) {
		// The list is read by the same parser as the bonuses, so here the field attribute holds
		// the value itself and amount what is added to it. A value of 120 with amount 10, and two
		// skills of 5 and 3 for this row, shows 120 and (+18). A missing entry falls back to a
		// default HeroBonus.
		HeroBonus entry = size_t(i) < entries.size() ? entries[size_t(i)] : HeroBonus();
		int bonus = entry.amount;
		for (auto& skill : skills)
			if (skill.attribute == i) bonus += skill.amount;
		setText(below(attributes, fmt::format("{}/value", rows[i])), std::to_string(entry.attribute));
		setText(below(attributes, fmt::format("{}/bonus", rows[i])), bonus ? fmt::format("(+{})", bonus) : "");
	}
}

void AwakenUIPage::LoadMaterial() {
	PATCHABLE(AwakenUIPage::LoadMaterial, this);
	auto* row = GlobalConfigureTable::awakenDic.find(HeroID);
	auto stages = splitText(row ? std::string_view(row->items) : std::string_view(), ',');
	// Stages are split by commas and the materials in each by semicolons. The level is the index
	// of the next stage; at the top it is held at top - 1, so the cells still show a stage
	// although nothing more is needed.
	auto materials = splitText(stages[std::min(size_t(std::clamp(card.lev, 0, top - 1)), stages.size() - 1)], ';');
	bool isTop = card.lev >= top;
	// Starts as true below the top, and any material that falls short turns it off. Upgrade relies
	// on this result, so it has to be worked out anew whenever card or AwakenMaterials changes.
	ifEnough = !isTop;
	for (int i = 0; i < 4; ++i) {
		auto& cell = at<ItemCell>(below(attributes, fmt::format("awaken_ban_pinzhi_0{}", i + 1)));
		std::string material(size_t(i) < materials.size() ? materials[size_t(i)] : std::string_view());
		if (!cell.Show(material)) continue;
		// The id is the second part and the amount the last. For 7:205:3 with two owned, the cell
		// shows 2/3 with the 2 in the warning colour, and ifEnough becomes false.
		auto parts = splitText(material, ':');
		int needed = parseInt(parts.back()).value_or(0), owned = AwakenMaterials[parseInt(parts[1]).value_or(0)];
		if (owned < needed) ifEnough = false;
		auto count = fmt::format("<color={}>{}</color>/{}", owned < needed ? "#FF8494" : "#FFFFFF", owned, needed);
		cell.count->setText(isTop ? "" : count);
	}
	auto& button = at(below(attributes, "awaken_btn_jinjieanniu"));
	// At the top ifEnough is false too, but the button isn't greyed; it only loses its glow and
	// gets another text.
	button.get<Image>()->setGrey(!ifEnough && !isTop);
	button.at("awaken_dh_jinjiea").setActive(ifEnough);
	::setText(button, "awaken_text_jinjie", textOf(isTop ? "DowerUIPage_1241" : "AwakenUIPage_jinjie"));
}

void AwakenUIPage::TianFu() {
	PATCHABLE(AwakenUIPage::TianFu, this);
	slots->Show(skills);
	setText(below(fatePanel, "awaken_text_yiqianghua"),
	        fillIn(textOf("NormalRoot_tianFuYiQiangHua"), {highlighted(int(skills.size()))}));
	// The flag goes through an int parameter, so the text shows 1 while a meditation lasts and 0
	// otherwise.
	setText(below(fatePanel, "awaken_text_juexingyikaiqi"),
	        fillIn(textOf("NormalRoot_jiaoXingYiKaiQi"), {highlighted(MeditationLeft() > 0)}));
}

// The clocks may change before it ends.
Milliseconds AwakenUIPage::MeditationLeft() const {
	// A time that can't be read, such as that of a hero who has never meditated, counts as no
	// meditation.
	auto until = TimeUtils::parseDateTime(card.awakenTime);
	if (!until) return 0;
	std::time_t seconds = *until / 1000;
	std::tm date {};
	// The parsed value is taken apart into calendar fields, which mktime then reads as local time.
	// With tm_isdst at -1 mktime finds out for itself whether summer time holds on that date,
	// rather than using today's offset. A moment already past gives 0, never a negative rest.
	gmtime_r(&seconds, &date);
	date.tm_isdst = -1;
	return std::max<Milliseconds>(0, Milliseconds(std::mktime(&date)) * 1000 - TimeUtils::utcNowMs());
}

void AwakenUIPage::MingXiang() {
	PATCHABLE(AwakenUIPage::MingXiang, this);
	auto& button = at(below(off, "awaken_btn_minxiang"));
	// This only decides how the button looks. Meditate checks the same two conditions again and
	// tells the player which one fails.
	bool isReady = card.lev >= top && stones() >= meditationPrice();
	button.get<Image>()->setGrey(!isReady);
	button.at("awaken_dh_minxiang").setActive(isReady);
	::setText(button, "awaken_tu_jiage/awaken_text_jiage", std::to_string(meditationPrice()));
}

void AwakenUIPage::SkillDisPlay() {
	PATCHABLE(AwakenUIPage::SkillDisPlay, this);
	constexpr Milliseconds minute = 60'000, hour = 60 * minute;
	auto* skill = GlobalConfigureTable::MediDic.find(card.mSkills);
	if (!skill) return;
	// Taken once per call, so the hours and minutes stand still until the tab is drawn again. With
	// 9,000,000 ms left they read 2 and 30; seconds are dropped, so the last minute reads 0 and 0.
	Milliseconds left = MeditationLeft();
	Object& panel = at(on);
	::setText(panel, "awaken_zs_tiao2/awaken_text_jinjie", skill->name);
	panel.at<Image>("awaken_tu_icon").setSprite(ABManager::LoadResSingle<Sprite>("rewards", skill->icon));
	::setText(panel, "awaken_text_shifafangshi",
	          textOf(skill->type == 0 ? "AwakenUIPage_shunFa" : "AwakenUIPage_chiXu"));
	::setText(panel, "awaken_text_miaoshuwenzi", skill->text1);
	::setText(panel, "awaken_text_lengquetime", fmt::format("{:g}", skill->cd / 1000.));
	::setText(panel, "awaken_text_xiaoshi", std::to_string(left / hour));
	::setText(panel, "awaken_text_fenzhong", std::to_string(left % hour / minute));
}

// --- what the player does ---

// A refusal is told once, and again when it has been read.
void AwakenUIPage::Refuse(int code) {
	PATCHABLE(AwakenUIPage::Refuse, this, code);
	constexpr double toastLasts = 1.5;
	// The flag falls with the first refusal and rises when the toast has had its time, so quick
	// taps in between add no further toasts.
	if (!std::exchange(flag_huangdong, false)) return;
	toast().showToast(codeText(code));
	gameObject->delay(toastLasts, [this] { flag_huangdong = true; });
}

void AwakenUIPage::Upgrade() {
	PATCHABLE(AwakenUIPage::Upgrade, this);
	constexpr int missing = 1044, anotherTime = 13;
	if (!CanChoose()) return;
	auto* guide = HomeGuide::during(HomeGuide::Garden, *gameObject);
	if (guide) {
		// The lesson moves on before the materials are checked, because it must also continue when
		// they are missing; in that case it goes to a step of its own.
		guide->StopPointing();
		Preferences::setInt("jx_" + OwnPlayer::user().m_uid, 1);
		guide->Guide();
		if (!ifEnough) guide->GoOn(anotherTime);
	}
	if (!ifEnough && card.lev < top) return Refuse(missing);
	// This asks only for the bonuses to choose from. Offer shows them, and the upgrade itself is
	// requested once one is taken.
	m_controller->reqThirdSelectSkill(HeroID, ABonus, 0);
}

void AwakenUIPage::ChangeFate() {
	PATCHABLE(AwakenUIPage::ChangeFate, this);
	constexpr int fateButton = 5;
	auto* bonus = slots->chosen();
	// The order decides what the player hears: nothing without a chosen slot, perhaps a refusal
	// from CanChoose, and the level needed only when the rest is in order.
	if (!bonus || !CanChoose() || !isOpenFrom(fateButton)) return;
	fate = ResourceMgr::Instance().CreateGameObject(fmt::format("{}AwakenUIMingyun", prefabs), *gameObject);
	if (!fate) return;
	// The price is fixed here and handed to the confirm button, so the amount checked on
	// confirming is the one shown.
	int price = fatePrice(card.lev);
	::setText(*fate, "content/tx_title", textOf("NormalRoot_mingYunKuang"));
	::setText(*fate, "content/tx_desc", textOf("NormalRoot_jinRu"));
	::setText(*fate, "content/btn_cancel/img_cancel", textOf("AwakenUIPage_quxiao"));
	::setText(*fate, "content/btn_confirm/awaken_text_jiage", std::to_string(price));
	::setText(*fate, "awaken_tu_tianfu/awaken_text_tianfuvalue", bonus->words());
	fate->at<Image>("awaken_tu_tianfu/awaken_tu_tianfu_icon")
	    .setSprite(ResourceMgr::Instance().Load<Sprite>(bonus->icon()));
	fate->at<Image>("content/btn_confirm").setGrey(stones() < price);
	::onClick(*fate, "content/btn_cancel", [this] {
		if (fate) fate->destroy();
	});
	::onClick(*fate, "content/btn_confirm", [this, price] { AskForFate(price); });
}

void AwakenUIPage::AskForFate(int price) {
	PATCHABLE(AwakenUIPage::AskForFate, this, price);
	constexpr int tooFewStones = 1021;
	// The stones are counted anew, as they may have changed while the panel was open. If they
	// don't suffice the panel stays, and the player can still cancel.
	if (stones() < price) return toast().showToast(codeText(tooFewStones));
	if (fate) fate->destroy();
	if (!isBusy) m_controller->reqThirdSelectSkill(HeroID, AFate, slots->place());
}

void AwakenUIPage::Meditate() {
	PATCHABLE(AwakenUIPage::Meditate, this);
	constexpr int tooEarly = 1057, tooFewStones = 1021;
	if (!CanChoose()) return;
	// Meditation is only for heroes at the top level, so this comes before the question of stones.
	if (card.lev < top) return toast().showToast(codeText(tooEarly));
	if (stones() < meditationPrice()) return Refuse(tooFewStones);
	m_controller->reqThirdSelectSkill(HeroID, AMeditation, 0);
}

// One thing at a time, and not by what is known of another hero.
bool AwakenUIPage::CanChoose() {
	// Asking again doesn't make this call succeed: the tap is turned down, and a later one works
	// once Init has set known.
	if (known != HeroID) m_controller->reqThirdHero(HeroID);  // perhaps the answer got lost
	bool isFree = known == HeroID && !isBusy && !TalentSelect && !fate;
	// The player is told only when a change still awaits its answer. An open panel or a card that
	// hasn't arrived turns the tap down silently.
	if (!isFree && Changes::all().isWaiting()) Refuse(Changes::stillWaiting);
	return isFree;
}

void AwakenUIPage::Choosing(bool isWaiting) {
	isBusy = isWaiting;
	// The bonus panel is locked along with the page, and unlocked again after a refusal so that
	// another option can be tried.
	if (TalentSelect) TalentSelect->SetWaiting(isWaiting);
}

// --- what comes of it ---

// Nothing is lost when he has gone on meanwhile: the server offers the same again.
void AwakenUIPage::Offer(int hero, int kind, int slot, const std::string& points) {
	PATCHABLE(AwakenUIPage::Offer, this, hero, kind, slot, points);
	if (hero != HeroID || !isActive()) return;
	if (kind == AMeditation) return OfferSkills(hero, points);
	auto* panel = ResourceMgr::Instance().CreateGameObject(fmt::format("{}AwakenUIDrop2", prefabs), *gameObject);
	if (!panel) return;
	TalentSelect = panel->getOrAdd<BonusChoice>();
	TalentSelect->Show(HeroBonus::listOf(points));
	// Hero, kind and slot are kept as they were when the offer was made, so the answer goes to
	// that hero and that slot whatever the page shows by then. The check of isBusy keeps a second
	// tap from sending another request.
	TalentSelect->chosen.add([this, hero, kind, slot](int option) {
		if (isBusy) return;
		if (kind == AFate)
			m_controller->reqThirdFate(hero, slot, option);
		else
			m_controller->reqThirdUpgrade(hero, option);
	});
}

void AwakenUIPage::OfferSkills(int hero, const std::string& points) {
	PATCHABLE(AwakenUIPage::OfferSkills, this, hero, points);
	std::vector<int> offered;
	for (auto id : splitText(points, ';'))
		if (int skill = parseInt(id).value_or(0); GlobalConfigureTable::MediDic.find(skill)) offered.push_back(skill);
	if (offered.empty()) return;
	auto* panel = ResourceMgr::Instance().CreateGameObject(fmt::format("{}AwakenUIDrop", prefabs), *gameObject);
	if (!panel) return;
	auto& choice = panel->getOrAdd<MeditationChoice>();
	choice.Show(offered);
	choice.chosen.add([this, hero](int option) { m_controller->reqThirdMeditation(hero, option); });
	// The panel is filled first and hidden afterwards; LoadPanel::Load later finds it by name
	// under the same parent and shows it.
	panel->setActive(false);  // until the player has calmed down
	ResourceMgr::Instance().CreateGameObject(fmt::format("{}AwakenUIMuse", prefabs), *gameObject);
}

// A panel that celebrates, and goes when it is tapped.
Object* AwakenUIPage::Success(std::string_view panel, std::string_view key) {
	PATCHABLE(AwakenUIPage::Success, this, panel, key);
	SoundPlay::awaken_meditation();
	auto* news = ResourceMgr::Instance().CreateGameObject(fmt::format("{}{}", prefabs, panel), *gameObject);
	if (news)
		::setText(*news, "awaken_dh_title/awaken_dh_zhuangshi_title/achievement_text_chengjiudacheng (1)", textOf(key));
	// Null when the panel couldn't be created, so callers have to check before they attach a
	// click.
	return news;
}

void AwakenUIPage::Awakened() {
	PATCHABLE(AwakenUIPage::Awakened, this);
	if (TalentSelect) TalentSelect->object().destroy();
	// Asked for before the celebration, so the new level arrives even if that panel can't be
	// created or is never tapped.
	m_controller->reqThirdHero(HeroID);
	auto* news = Success("AwakenUIJinjie", "AwakenUIPage_jinjiechengg");
	if (!news) return;
	::onClick(*news, "shade", [this, news = Ref<Object>(news)] {
		constexpr int awakened = 11;
		if (news) news->destroy();
		m_controller->reqThirdGetData();
		auto& glow = at<Image>("awaken_btn_kongzhiban/awaken_btn_tianfuanniu_02/awaken_dh_guangmang_02");
		// The image may be gone by the time the fade ends, so the last step holds a Ref and checks
		// it.
		Tween::fade(glow, 1, 1).then([glow = Ref<Image>(glow)] {
			if (glow) glow->setAlpha(0);
		});
		auto* guide = HomeGuide::during(HomeGuide::Garden, *gameObject);
		if (guide) guide->GoOn(awakened);
	});
}

// Unlike Awakened, this asks for nothing until the panel is tapped.
void AwakenUIPage::Meditated() {
	PATCHABLE(AwakenUIPage::Meditated, this);
	auto* news = Success("AwakenUIMingxiang", "AwakenUIPage_mingxxiangchengg");
	if (!news) return;
	::onClick(*news, "shade", [this, news = Ref<Object>(news)] {
		m_controller->reqThirdGetData();
		if (news) news->destroy();
	});
}
