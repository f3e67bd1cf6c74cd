/*
 * Runs the roster page: choosing an item in heroUIPlane fills the title, the wish panel and the
 * stage, and taps that need the server go through the nested Controller. Its answer handlers write
 * into the page's fields and widgets and redraw what depends on them. HeroChoice holds the chosen
 * hero for other pages too, while zhenrong is the lineup that a hero joins. Awake has to run
 * first, as it makes the controller and finds the widgets that the other methods use without a
 * check.
 */
#include "heroes/package_ui_page.h"

#include "engine/core/random.h"
#include "engine/motion/tween.h"
#include "framework/framework.h"
#include "framework/state/hero_choice.h"
#include "framework/state/pref_val_set.h"
#include "framework/utils/text.h"
#include "heroes/hero_words.h"
#include "net/page_controller.h"
#include "tables/global_configure_table.h"
#include "widgets/help_ui_panel.h"
#include "widgets/home_guide.h"
#include "widgets/models.h"
#include "widgets/own_player.h"

namespace {

constexpr int outfits = 44;

// Born in it, as everybody knows him.
int firstOutfitOf(int hero) {
	// The first fitting row in table order wins. A hero without one gets 0, which Joined takes as
	// a sign to leave the lineup's sid alone.
	for (auto& row : GlobalConfigureTable::collectDic)
		if (row.type == outfits && row.rel == hero && row.isOrigSkin == 1) return row.id;
	return 0;
}

// What an owned hero wears now; one who isn't owned, or whose skin is 0, falls back to his first
// outfit.
int outfitOf(int hero) {
	auto* owned = OwnPlayer::hero(hero);
	return owned && owned->skin ? owned->skin : firstOutfitOf(hero);
}

}  // namespace

// --- the server ---

class PackageUIPage::Controller : public PageController<PackageUIPage> {
public:
	using PageController::PageController;

	void reqThirdMage() {
		PATCHABLE(PackageUIPage::Controller::reqThirdMage, this);
		// The count goes up before it is sent along, so only the latest request's number equals
		// it. With requests 1 and 2 under way, the answer to 1 finds asked at 2 and is dropped.
		request("/mage", ReqThirdMage {}, &Controller::OnMage, ++asked);
	}
	void reqThirdAwaken(int hero) {
		PATCHABLE(PackageUIPage::Controller::reqThirdAwaken, this, hero);
		// The answer brings a whole list of heroes, so the tapped one goes along for OnAwaken to
		// find his place in it.
		request("/awaken", ReqThirdAwakenHome {}, &Controller::OnAwaken, hero)
		    .lock(m_iview->at<Button>("awaken_btn_kongzhiban/awaken_btn_04"))
		    .whileShown(*m_iview->gameObject)
		    .onRefused([](int) {});
	}
	void reqThirdsynthetize(int piece, int hero, Button& tapped) {
		PATCHABLE(PackageUIPage::Controller::reqThirdsynthetize, this, piece, hero, tapped);
		constexpr int aHero = 1;
		// The message names only the kind of pieces; the hero goes along for OnSynthetized, which
		// needs him to find his item.
		request("/synthetize", ReqThirdSynthetize {.gsid = piece, .ishero = aHero}, &Controller::OnSynthetized, hero)
		    .lock(tapped);
	}
	void reqThirdEquipment(int hero, int lineup, Button& tapped) {
		PATCHABLE(PackageUIPage::Controller::reqThirdEquipment, this, hero, lineup, tapped);
		constexpr int aHero = 1;
		// Reads the old flag and sets it in one step. Joining and switching share it, so either
		// one holds up the other, and every way a request can end must clear it: OnJoined,
		// OnLineup or ChangeFailed. If one didn't, each later change would be refused.
		if (std::exchange(isChanging, true)) return showRefusal(Changes::stillWaiting);
		// The lineup travels with the request so that the answer is applied to the one asked for,
		// even if CatchUp has set zhenrong to another by then.
		request("/equipment", ReqThirdEquipment {.gsid = hero, .type = lineup, .ishero = aHero}, &Controller::OnJoined,
		        hero, firstOutfitOf(hero), lineup)
		    .lock(tapped)
		    .onRefused([this](int code) { ChangeFailed(code); })
		    .onLost([this] { ChangeFailed(); });
	}
	void reqThirdChangecast(int lineup) {
		PATCHABLE(PackageUIPage::Controller::reqThirdChangecast, this, lineup);
		if (std::exchange(isChanging, true)) return showRefusal(Changes::stillWaiting);
		// The bar shows the new lineup before the server has agreed. zhenrong and LineupBar::Use
		// wait for the answer, so after a failure only the bar needs redrawing.
		m_iview->lineups->Mark(lineup);
		request("/changecast", ReqThirdChangecast {.type = lineup}, &Controller::OnLineup, lineup)
		    .onRefused([this](int code) { ChangeFailed(code); })
		    .onLost([this] { ChangeFailed(); });
	}

private:
	// Only the newest: an older answer knows nothing of what has been asked in since.
	void OnMage(const RespThirdMage& answer, int number) {
		if (number != asked) return;
		auto& page = *m_iview;
		page.RedHero = Utils::partOf<std::vector<int>>(answer.redHero);
		// An empty debris string leaves the counts of pieces as they are.
		if (!answer.debris.empty()) page.heroUIPlane->DebrisNum(Utils::StringToT<std::vector<Debris>>(answer.debris));
		if (auto* item = page.heroUIPlane->chosen()) page.ShowWish(*item);
		page.haveAdd = true;
		// Comes after RedHero and the pieces have been taken in, since the dots are drawn from
		// both.
		page.ShowDots();
	}
	void OnAwaken(const RespThirdAwakenHome& answer, int tapped) {
		auto& list = HeroChoice::str_list;
		list.clear();
		// Heroes without a table entry are left out, and the place looked up below counts in this
		// shortened list. If 5, 9 and 12 come in and 9 is unknown, tapping 12 opens the page at 1.
		for (auto& one : Utils::StringToT<std::vector<hero>>(answer.hero))
			if (GlobalConfigureTable::GetGlobalById(one.surface, one.sid)) list.push_back(std::to_string(one.sid));
		HeroChoice::ifFromHome = true;
		auto order = std::ranges::find(list, std::to_string(tapped)) - list.begin();
		// A hero who isn't in the list gives an order equal to its size, and then no page opens.
		if (size_t(order) < list.size()) ShowPage("AwakenUIPage", order);
	}
	void OnSynthetized(const RespThirdSynthetize& answer, int hero) {
		auto& page = *m_iview;
		SoundPlay::magician_compound();
		OwnPlayer::setBalances(answer);
		auto* item = page.heroUIPlane->HcOK(hero);
		// Without an item there is nothing to choose or to fly from, but the experience, the dots
		// and the new request still follow.
		if (item) {
			page.heroUIPlane->Choose(*item);
			JingYanTX::Fly(item->object(), page.level->object());
		}
		page.level->Gain(answer.exp, *page.gameObject);
		page.ShowDots();
		// Fetches the pieces and the memoir news anew. It also raises the count, so a mage answer
		// still on its way from before is dropped.
		reqThirdMage();
	}
	void OnJoined(const RespThirdEquipment&, int hero, int outfit, int lineup) {
		isChanging = false;
		m_iview->Joined(hero, outfit, lineup);
	}
	void OnLineup(const RespThirdChangecast&, int lineup) {
		isChanging = false;
		// The new lineup is noted in both places before the bar and the plane are redrawn for it.
		LineupBar::Use(lineup);
		m_iview->zhenrong = lineup;
		m_iview->lineups->Refresh();
		m_iview->heroUIPlane->SwitchSquad(lineup);
	}

	// A lost request comes with code 0 and shows no text here; a refusal shows the text for its
	// code. Both free the flag and redraw the bar, which takes back the early mark.
	void ChangeFailed(int code = 0) {
		isChanging = false;
		if (code) showText(codeText(code));
		m_iview->lineups->Refresh();
	}

	int asked = 0;
	bool isChanging = false;  // a lineup; one change after the other, or the server might end with an earlier one
};

// --- the page ---

PackageUIPage::PackageUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/Prefabs/HeroUI/HeroUI";
	PATCHABLE_CONSTRUCTOR(PackageUIPage);
}
PackageUIPage::~PackageUIPage() = default;

void PackageUIPage::Awake(Object& go) {
	PATCHABLE(PackageUIPage::Awake, this, go);
	// Made before the events are bound, as their handlers use the controller without a check.
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	haveAdd = false;
	level = at<CollectLvMove>("ban_exp");
	// Experience from a new hero can raise the level while the page is open, so lineups are
	// checked here as well as in CatchUp.
	level->levelled.add(this, &PackageUIPage::PlayerLv);
	lineups = at<LineupBar>("kuaijiezhenrong");
	lineups->chosen.add(this, &PackageUIPage::SwitchLineup);
	filter = at<RarityFilter>("ban_kuang/ban_heikuang_01");
	filter->changed.add(this, &PackageUIPage::Filter);
	stage = at<HeroPreview>("ban_renwukuang");

	heroUIPlane = go.getOrAdd<HeroUIPlane>();
	heroUIPlane->selected.add(this, &PackageUIPage::JuexingLV);
	heroUIPlane->make.add(this, &PackageUIPage::BtnHcheng);
	heroUIPlane->join.add(this, &PackageUIPage::ShangzhengBtning);
	BindButtons();
	Language();
}

void PackageUIPage::Language() {
	PATCHABLE(PackageUIPage::Language, this);
	static constexpr Label labels[] = {
	    {"awaken_btn_kongzhiban/awaken_btn_01/awaken_text_01", "PackageUIPage_yingxiong"},
	    {"awaken_btn_kongzhiban/awaken_btn_02/awaken_text_02", "PackageUIPage_shouji"},
	    {"awaken_btn_kongzhiban/awaken_btn_03/awaken_text_03", "NormalRoot_tianFu"},
	    {"awaken_btn_kongzhiban/awaken_btn_04/awaken_text_03", "NormalRoot_jiaoXing"},
	    {"awaken_btn_kongzhiban/awaken_btn_05/awaken_text_03", "PackageUIPage_shangcheng"},
	    {"btn_zizhuan/text_zizhuan", "PackageUIPage_zizhuan"},
	    {"ban_kaishikuang/btn_kaishi/text_kaishizhandou", "PackageUIPage_kaishizhand"},
	    {"HeroUi_ban_View/text_view", "HeroUIPage_Goon"}};
	fillLabels(*gameObject, labels);
}

void PackageUIPage::BindButtons() {
	PATCHABLE(PackageUIPage::BindButtons, this);
	onClick("return_btn", [this] {
		// The guide sits on the page's parent. Without one, or at another stage of it, the button
		// just closes the page; at the Heroes stage the guide moves on and the main page is opened
		// instead.
		auto* guide = gameObject->parent()->get<HomeGuide>();
		if (!guide || GlobalVariables::guide != HomeGuide::Heroes) return ClosePage(this);
		guide->StopPointing();
		guide->Guide();
		ShowPage("MainUIPage");
	});
	onClick("awaken_btn_kongzhiban/awaken_btn_01", this, &PackageUIPage::GetMagic);
	onClick("awaken_btn_kongzhiban/awaken_btn_02", [this] { ShowPage("CollectUIPage", zhenrong); });
	onClick("awaken_btn_kongzhiban/awaken_btn_03", [] { ShowPage("DowerUIPage"); });
	onClick("awaken_btn_kongzhiban/awaken_btn_04", this, &PackageUIPage::OpenAwakening);
	onClick("awaken_btn_kongzhiban/awaken_btn_05", [] { ShowPage("StoreUIPage", 0); });
	onClick("btn_zizhuan", this, &PackageUIPage::OpenMemoir);
	onClick("ban_kaishikuang/btn_kaishi", [] { ShowPage("BeginGameBtn"); });
	onClick("btn_help", this, &PackageUIPage::Helps);
	onClick("ban_renwukuang/awaken_tu_renwubig", this, &PackageUIPage::ShowLarge);
	onClick("HeroUi_ban_View", [this] { at("HeroUi_ban_View").setActive(false); });
}

void PackageUIPage::Refresh() {
	PATCHABLE(PackageUIPage::Refresh, this);
	at("HeroUi_ban_View").setActive(false);
	// Reset before CatchUp, which applies the filter to the items. CatchUp called by itself keeps
	// the player's filter and leaves the large view alone.
	filter->Reset();
	CatchUp();
	ShowGuide();
}

void PackageUIPage::CatchUp() {
	PATCHABLE(PackageUIPage::CatchUp, this);
	constexpr double untilItIsSeen = 0.5;
	PlayerLv();
	if (auto* current = OwnPlayer::lineup()) zhenrong = current->id;
	// The plane is told today's hero before its items are set up, and Filter comes after that
	// because it goes through those items.
	TiYan();
	heroUIPlane->InitItems();
	Filter();
	ShowDots();
	// Until this request is answered, the dots show what was known before; OnMage draws them
	// again.
	gameObject->delay(untilItIsSeen, [this] { GetMagic(); });
}

void PackageUIPage::GetMagic() {
	PATCHABLE(PackageUIPage::GetMagic, this);
	m_controller->reqThirdMage();
}

// The server opens them just so.
void PackageUIPage::PlayerLv() {
	PATCHABLE(PackageUIPage::PlayerLv, this);
	// A lineup is added only when exactly those before it exist. With one lineup and a level high
	// enough for both, id 2 makes the size 2, which lets id 3 pass as 3 - 1 = 2. Another call
	// finds 3 and adds nothing.
	const LineupData opened[] = {{.id = 2, .sid = 161, .footprint = 61}, {.id = 3, .sid = 161, .attackSkin = 41}};
	auto& lineupDatas = SavedData::s_instance->lineupDatas;
	for (auto& lineup : opened)
		if (OwnPlayer::user().m_level >= LineupBar::levelFor(lineup.id) && int(lineupDatas.size()) == lineup.id - 1)
			lineupDatas.push_back(lineup);
	lineups->Refresh();
}

void PackageUIPage::TiYan() {
	PATCHABLE(PackageUIPage::TiYan, this);
	// On a weekday without a row TyHero keeps its value, which is 0 at first.
	if (auto* today = GlobalConfigureTable::TrailDic.find(TimeUtils::weekday())) TyHero = today->hero;
	heroUIPlane->ExperienceHero(TyHero);
}

void PackageUIPage::ShowGuide() {
	PATCHABLE(PackageUIPage::ShowGuide, this);
	auto* guide = gameObject->parent()->get<HomeGuide>();
	if (HelpUIPanel::isFirstVisit(PrefValSet::getHero, PrefValSet::saveHero)) Helps();
	// The first visit's help comes before this return, so it is shown without a guide too.
	if (!guide) return;
	if (GlobalVariables::guide == HomeGuide::Heroes && HomeGuide::Step == 1)
		guide->PointAt(at("awaken_btn_kongzhiban/awaken_btn_02"));
	else if (GlobalVariables::guide == HomeGuide::Heroes)  // he has been in the collection
		guide->PointAt(at("return_btn"), {.turn = -90});
	if (GlobalVariables::guide == HomeGuide::Stronger) guide->PointAt(at("ban_kaishikuang/btn_kaishi"));
}

void PackageUIPage::Helps() {
	PATCHABLE(PackageUIPage::Helps, this);
	HelpUIPanel::over(*gameObject, "hero");
}

void PackageUIPage::Filter() {
	PATCHABLE(PackageUIPage::Filter, this);
	// Switches each item on or off, so a wider filter brings back those hidden before.
	for (auto& item : heroUIPlane->items) item->object().setActive(!filter->hides(item->heroData->star));
}

void PackageUIPage::ShowDots() {
	PATCHABLE(PackageUIPage::ShowDots, this);
	at("awaken_btn_kongzhiban/awaken_btn_01/xiaohongdian").setActive(heroUIPlane->ready() > 0);
	at("awaken_btn_kongzhiban/awaken_btn_02/xiaohongdian").setActive(OwnPlayer::user().isCollect);
	// This dot depends on the chosen hero, which is why JuexingLV also sets it on every selection.
	ZiZhuan(HeroChoice::hero);
}

void PackageUIPage::ZiZhuan(int hero) {
	PATCHABLE(PackageUIPage::ZiZhuan, this, hero);
	// OpenMemoir reads this dot back to tell the memoir whether there is news, so it must be right
	// before the button is tapped.
	at("btn_zizhuan/xiaohongdian").setActive(std::ranges::count(RedHero, hero) > 0);
}

// --- the one on the stage ---

void PackageUIPage::FillTitle(Object& title, const ValEnchanter& hero) {
	PATCHABLE(PackageUIPage::FillTitle, this, title, hero);
	constexpr int fewestStars = 3;
	::setText(title, "awaken_text_nichen", hero.name);
	::setText(title, "text_chenhao", hero.alias);
	auto* owned = OwnPlayer::hero(hero.id);
	title.at("awaken_ban_juexingnum").setActive(owned && owned->level > 0);
	::setText(title, "awaken_ban_juexingnum/awaken_text_num", fmt::format("+{}", owned ? owned->level : 0));
	// Stars 3, 4 and 5 light pictures 01, 02 and 03: for 4 stars i is 1, so 02 shows. Any other
	// number shows none.
	for (int i = 0; i < 3; ++i)
		title.at(fmt::format("awaken_tu_pinzhi_0{}", i + 1)).setActive(hero.star == fewestStars + i);
}

void PackageUIPage::JuexingLV(HeroUIItem& item) {
	PATCHABLE(PackageUIPage::JuexingLV, this, item);
	auto& hero = *item.heroData;
	// Compared before Wear changes the stage. Choosing the same hero again redraws everything but
	// doesn't make him perform or speak again.
	bool isNew = stage->heroId() != hero.id;
	HeroChoice::hero = hero.id;
	HeroChoice::isHave = item.isHave;
	FillTitle(at("awaken_ban_titel"), hero);
	ZiZhuan(hero.id);
	at<Image>("ban_guang")
	    .setSprite(ABManager::LoadResSingle<Sprite>("poker", fmt::format("hero_light_{}", hero.star)));
	ShowWish(item);
	stage->Wear(outfitOf(hero.id));
	if (!isNew) return;
	stage->Perform();
	// Asks the stage whose phrases to use, so it has to follow Wear.
	Speak();
}

void PackageUIPage::ShowWish(HeroUIItem& item) {
	PATCHABLE(PackageUIPage::ShowWish, this, item);
	at("ban_weiyongyou").setActive(!item.isHave);
	// isHc goes before isTiyan, so an item with both gets the hero_ready text. The numbers filled
	// in are the pieces and the sum, such as 30 and 50.
	setText("ban_weiyongyou/text", fillIn(textOf(item.isHc      ? "hero_ready"
	                                             : item.isTiyan ? "hero_try"
	                                                            : "hero_wanted"),
	                                      {std::to_string(item.pieces), std::to_string(item.heroData->sum)}));
}

void PackageUIPage::Speak() {
	PATCHABLE(PackageUIPage::Speak, this);
	constexpr float popsUp = .3f;
	auto phrases = catchphrasesOf(stage->heroId());
	Object& bubble = at("ban_koutouchan");
	bubble.setActive(!phrases.empty());
	// Leaves before a phrase is drawn at random, as there is none to pick from an empty list.
	if (phrases.empty()) return;
	::setText(bubble, "text", phrases[Random::below(phrases.size())]);
	// Ends a tween still running from the last hero, so that two don't scale the bubble at once.
	Tween::stop(bubble);
	bubble.setScale(.3f);
	Tween::scaleTo(bubble, {1, 1}, popsUp).ease(Ease::OutBack);
}

void PackageUIPage::ShowLarge() {
	PATCHABLE(PackageUIPage::ShowLarge, this);
	auto* item = heroUIPlane->chosen();
	// Taps do nothing until the first mage answer has come and an item is chosen.
	if (!haveAdd || !item) return;
	auto& hero = *item->heroData;
	Object& view = at("HeroUi_ban_View");
	FillTitle(view.at("awaken_ban_titel"), hero);
	// Without a row for the outfit, the hero's own portrayal is shown.
	auto* outfit = GlobalConfigureTable::GetGlobalById(ItemKind::Collection, outfitOf(hero.id));
	view.at<Image>("ban_renwu")
	    .setSprite(ABManager::LoadResSingle<Sprite>("poker", outfit ? outfit->portrayal : hero.portrayal));
	view.at<Image>("ban_diban").setSprite(ABManager::LoadResSingle<Sprite>("poker", hero.bg));
	::setText(view, "text_jieshao", hero.text);
	showModel(view.at("role"), outfitOf(hero.id));
	view.setActive(true);
	// Puts the view over its siblings, which would otherwise be drawn on top of it.
	view.setAsLastSibling();
}

// --- what the player does ---

void PackageUIPage::SwitchLineup(int number) {
	PATCHABLE(PackageUIPage::SwitchLineup, this, number);
	m_controller->reqThirdChangecast(number);
}

// Every kind of pieces that makes him is offered.
void PackageUIPage::BtnHcheng(HeroUIItem& item) {
	PATCHABLE(PackageUIPage::BtnHcheng, this, item);
	constexpr int heroPieces = 1;
	for (auto& piece : GlobalConfigureTable::globalmaterials)
		if (piece.type == heroPieces && piece.rel == item.heroData->id)
			m_controller->reqThirdsynthetize(piece.id, item.heroData->id, item.object().at<Button>("btn_hecheng"));
}

void PackageUIPage::ShangzhengBtning(HeroUIItem& item) {
	PATCHABLE(PackageUIPage::ShangzhengBtning, this, item);
	m_controller->reqThirdEquipment(item.heroData->id, zhenrong, item.object().at<Button>("ban_shangzhen"));
}

void PackageUIPage::Joined(int hero, int outfit, int number) {
	PATCHABLE(PackageUIPage::Joined, this, hero, outfit, number);
	SoundPlay::magician_theBattle();
	for (auto& lineup : SavedData::s_instance->lineupDatas)
		if (lineup.id == number && outfit != 0) lineup.sid = outfit;
	lineups->Refresh();
	// The plane shows the lineup at hand, so a hero who joined another one leaves it as it is.
	if (number == zhenrong) heroUIPlane->SwitchSquad(number);
}

void PackageUIPage::OpenMemoir() {
	PATCHABLE(PackageUIPage::OpenMemoir, this);
	auto* item = heroUIPlane->chosen();
	if (!item) return;
	bool hasNews = at("btn_zizhuan/xiaohongdian").isActive();
	ShowPage("MemoirUIPage", fmt::format("{}:{}", item->heroData->name, hasNews ? "True" : "False"));
}

void PackageUIPage::OpenAwakening() {
	PATCHABLE(PackageUIPage::OpenAwakening, this);
	// For an owned hero the server is asked first, and OnAwaken opens AwakenUIPage at his place;
	// otherwise AwakenHomeUIPage opens at once.
	if (HeroChoice::isHave)
		m_controller->reqThirdAwaken(HeroChoice::hero);
	else
		ShowPage("AwakenHomeUIPage");
}
