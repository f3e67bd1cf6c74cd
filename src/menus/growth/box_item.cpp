/*
 * Runs a star box card from waiting to reward, and the tapping game while it opens. Setdata stores
 * what the player owns, SetId draws it, and a once-a-second routine keeps the time, price and
 * buttons current. Beginning takes one request; opening takes two, First and Last, with the layer
 * OpenBoxShow between them, on which StartShow collects points that go out with Last. Cards share
 * that layer, and BoxItem holds the hidden stars that StartShow uses up. The requests run on
 * UIRoot and check through a Ref whether the card still lives.
 */
#include "growth/box_item.h"

#include "engine/core/random.h"
#include "engine/motion/animator.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "growth/astrogy_reward.h"
#include "growth/astrology_item_content.h"
#include "growth/astrology_ui_page2.h"
#include "net/http_client.h"
#include "tables/global_configure_table.h"
#include "widgets/home_guide.h"
#include "widgets/item_cell.h"
#include "widgets/notices.h"
#include "widgets/store_fast_panel.h"

namespace {

constexpr std::string_view unlocks[] = {"btn_jiesuokaixiang", "btn_jiesuokaixiang5"};
constexpr std::string_view speedUps[] = {"btn_goumai", "btn_goumai5"};
constexpr std::string_view openNow = "btn_lijikaixiang", bar = "jindutiao", lit = "guang", glow = "xuanzhuanguang",
                           plate = "ban2";
constexpr std::string_view hours = "time_tips";

}  // namespace

int starBoxNumber(std::string_view key) {
	auto* row = GlobalConfigureTable::NumAstrologyDic.find(key);
	return row ? parseInt(row->num).value_or(0) : 0;
}

int speedUpPrice(const ValAstrology& kind, int mode, int secondsLeft) {
	auto prices = splitText(kind.expedite, ';');
	int price = parseInt(prices[mode == 1 || prices.size() < 2 ? 0 : 1]).value_or(0);
	// With a price of 5 and value_time 1, 90 seconds left make 1 full minute plus 1 for the rest,
	// so 10. The max keeps a value_time of 0 from dividing by zero.
	return price * (secondsLeft / 60 / std::max(1, kind.value_time) + (secondsLeft % 60 != 0));
}

void BoxItem::Awake() {
	Object& page = *object().parent()->parent();
	OpenBoxShow = page.at("OpenBoxShow");
	static constexpr Label labels[] = {
	    {"btn_jiesuokaixiang/text_kaixiang", "Astrology_kaiXiang1"},
	    {"btn_jiesuokaixiang5/text_kaixiang", "Astrology_kaiXiang5"},
	    {"btn_goumai/text_goumai", "AstrologyUIMain_speed"},
	    {"btn_goumai5/text_goumai", "AstrologyUIMain_speed2"},
	    {"btn_lijikaixiang/text_kaixiang", "AstrologyUIMain_speed"},
	};
	fillLabels(object(), labels);
	onClick(object(), "ban", this, &BoxItem::Choose);
	onClick(object(), unlocks[0], [this] { Unlock(One); });
	onClick(object(), unlocks[1], [this] { Unlock(Five); });
	onClick(object(), speedUps[0], [this] { SpeedUp(One); });
	onClick(object(), speedUps[1], [this] { SpeedUp(Five); });
	onClick(object(), openNow, [this] { openbox(OpenDue, Style(box.mode)); });
}

// The clock stopped when the page was left.
void BoxItem::OnEnable() {
	if (box.mode) Showbox();
}

void BoxItem::OnHide() {
	// The tip hangs on the popup root, so it wouldn't go away with the card.
	if (xiaotishi) xiaotishi->destroy();
}

void BoxItem::Setdata(const JsonBOX* owned) {
	// Only stores; drawing is left to Showbox, which SetId calls. Null means none owned, and
	// clears what an earlier record left.
	box = owned ? *owned : JsonBOX();
}

void BoxItem::SetId(AstrologyUIPage2& page, int id, int luckyStars) {
	astrologyUIPage2 = page;
	boxid = id;
	startnum = luckyStars;
	Showbox();
}

// --- the card ---

void BoxItem::Init() {
	// Cards are siblings, so choosing one has to clear the others here; find lets a missing card
	// or button pass.
	for (int card = 1; card <= 4; ++card)
		for (auto path : {unlocks[0], unlocks[1], lit})
			if (auto* one = object().parent()->find(fmt::format("box_0{}/{}", card, path))) one->setActive(false);
}

void BoxItem::Init2() {
	part(hours).setActive(true);
	for (auto path : {lit, glow, plate, openNow, speedUps[0], speedUps[1], unlocks[0], unlocks[1], bar})
		part(path).setActive(false);
}

void BoxItem::Showbox() {
	// An old clock must stop before the card changes, or two could run side by side.
	stopRoutine("Timer");
	auto* row = GlobalConfigureTable::astrologysDic.find(boxid);
	if (!row) return;
	// Has to be read before Init2 puts the light out; Choose below then toggles it on again.
	bool wasChosen = part(lit).isActive() && !box.mode;
	Init2();
	setText(object(), "text", row->name);
	showItemIcon(object().at<Image>("box"), GlobalConfigureTable::GetGlobalById(ItemKind::Items, boxid));
	setText(object(), "boxnum", fmt::format("+{}", box.num));
	if (auto* anim = part("box").get<Animator>()) anim->setBool("opening", box.mode != 0);
	if (!box.mode) {
		// num is in minutes: 90 shows as 1.5, 120 as 2.
		setText(object(), hours, fillIn(textOf("horoscope_time"), {fmt::format("{:.15g}", row->num / 60.0)}));
		if (wasChosen) Choose();
		return;
	}
	part(hours).setActive(false);
	for (auto path : {bar, plate, glow}) part(path).setActive(true);
	if (isRunning()) start(Timer(), "Timer");
	if (auto* guide = AstrologyUIPage2::lesson(); guide && guide->thing == &object()) PointAtNext();
}

Routine BoxItem::Timer() {
	while (ShowTime()) co_await seconds(1);
}

// False once it is due.
bool BoxItem::ShowTime() {
	constexpr int hour = 3600;
	auto* row = GlobalConfigureTable::astrologysDic.find(boxid);
	if (!row) return false;
	// A num of 60 gives 3600 seconds for one box and 18000 for five.
	int all = row->num * 60 * (box.mode == One ? 1 : 5);
	auto since = parseInt<Milliseconds>(box.openTime).value_or(0);
	// The clamp keeps a start in the future at 0 elapsed; an unreadable openTime counts as 0, far
	// in the past, so the box is due.
	int elapsed = int(std::clamp<Milliseconds>((TimeUtils::GetServerTime() - since) / 1000, 0, all)),
	    left = all - elapsed;
	money = std::to_string(speedUpPrice(*row, box.mode, left));
	// Full hours from one hour up, tenths below: 5400 seconds left read 1, 1800 read 0.5.
	std::string time = left == 0     ? "0"
	                   : left < hour ? fmt::format("{:.1f}", left / float(hour))
	                                 : std::to_string(left / hour);
	setText(part(bar), "time", textOf("giftuipage_shengyu") + time + textOf("AstrologyUIPage_xiaoShi"));
	object().at<Image>(bar).setFillAmount(all ? left / float(all) : 0);
	part(speedUps[0]).setActive(left && box.mode == One);
	part(speedUps[1]).setActive(left && box.mode == Five);
	part(openNow).setActive(!left);
	return left > 0;
}

void BoxItem::Choose() {
	// Read before Init clears the cards, so that a second tap on the chosen card puts it away.
	bool wasChosen = part(lit).isActive();
	Init();
	part(lit).setActive(!wasChosen);
	if (!box.mode)
		for (auto path : unlocks) part(path).setActive(!wasChosen);
	PointAtNext();
}

// Of the lesson, while it wants a box opened.
void BoxItem::PointAtNext() {
	auto* guide = AstrologyUIPage2::lesson();
	if (!guide || HomeGuide::Step != AstrologyUIPage2::OpenOne) return;
	if (box.num || box.mode) guide->thing = object();  // he may pick another one, if he has it
	auto& card = guide->thing ? *guide->thing->get<BoxItem>() : *this;
	// The first visible button wins; if none is, the plate is to be tapped, which brings the
	// unlock buttons.
	for (auto path : {openNow, speedUps[0], speedUps[1], unlocks[0]})
		if (card.part(path).isActive()) return guide->PointAt(card.part(path));
	guide->PointAt(card.part("ban"));
}

void BoxItem::Unlock(Style style) {
	if (box.num < (style == One ? 1 : 5)) return goumai(style);
	openbox(Begin, style);
}

void BoxItem::SpeedUp(Style style) {
	// Openbox takes no arguments, so the style has to be kept until the pop-up calls it.
	paying = style;
	UIPage::ShowPage<ViewUIPage>();
	auto* page = UIPage::registered<ViewUIPage>();
	auto* details = page && page->gameObject ? page->gameObject->get<AstrologyItemContent>() : nullptr;
	if (!details) return;
	details->SetCS(*this);
	details->SetDate(boxid, money, style == Five ? 5 : 1);
}

// He has too few: some can be bought at once, others can't.
void BoxItem::goumai(Style style) {
	enum { Sold = 1, Earned };
	constexpr double lifetime = 2;
	auto* row = GlobalConfigureTable::astrologysDic.find(boxid);
	// The number after the colon in sid is matched with the box, so 2:7 sells box 7. Without such
	// goods nothing is offered.
	if (row && row->lack_type == Sold)
		for (auto& goods : GlobalConfigureTable::StoreConDic)
			if (auto parts = splitText(goods.sid, ':'); parts.size() > 1 && parseInt(parts[1]) == boxid)
				return StoreFastPanel::Offer(goods.id, {astrologyUIPage2.get(), &AstrologyUIPage2::Setdata},
				                             style == Five ? 5 : 1);
	if (!row || row->lack_type != Earned || xiaotishi) return;
	xiaotishi = ResourceMgr::Instance().CreateGameObject("NoHotFix/publicRes/prefabs/PublicUI/PublicUISmallTips",
	                                                     *UIRoot::Instance->popupRoot);  // over the guide's dark
	if (xiaotishi) xiaotishi->destroyAfter(lifetime);
}

// --- asking the server ---

void BoxItem::Openbox() {
	openbox(PayNow, paying);
}

void BoxItem::openbox(Start start, Style style) {
	ReqThirdBoxReward request {.sid = boxid, .start = start, .position = start == Begin ? style : 0, .stage = First};
	UIRoot::Instance->start(Ask(Ref<BoxItem>(this), request, style), "Openbox");
}

// On the root, not on the card: what has begun ends also when the page is left.
Routine BoxItem::Ask(Ref<BoxItem> card, ReqThirdBoxReward request, Style style) {
	auto answer = co_await HttpClient::Call<RespThirdBoxReward>("/unbox", request);
	if (card) card->SendOpenBoxPost(answer, request, style);
}

Routine BoxItem::OpenShow(Ref<BoxItem> card, ReqThirdBoxReward request, Style style) {
	// daoJiShi is in milliseconds, and whole seconds are waited: 4500 gives 4.
	co_await seconds(starBoxNumber("daoJiShi") / 1000);
	request.stage = Last;
	// Last goes out even if the card is gone, then without the points tapped.
	if (card) request.fraction = card->startShow->num;
	auto answer = co_await HttpClient::Call<RespThirdBoxReward>("/unbox", request);
	if (!card) co_return;
	// Before the answer is judged, since a refusal returns early there and would leave the layer
	// open.
	card->EndShow();
	card->SendOpenBoxPost(answer, request, style);
}

void BoxItem::SendOpenBoxPost(const RespThirdBoxReward& answer, const ReqThirdBoxReward& request, Style style) {
	constexpr int allBusy = 2076;
	if (answer.code == allBusy) return UIPage::ShowPage("QuanXianUIPage");
	if (answer.code != 200) {
		logWarning("star box {} didn't open: {}", request.sid, answer.code);
		NoticeUtils::PromptTip(object(), codeText(answer.code));
		astrologyUIPage2->Setdata();  // it is still there, or it was done and only the answer got lost
		if (auto* guide = AstrologyUIPage2::lesson()) guide->GoOn(AstrologyUIPage2::WayOut);
		return;
	}
	stopRoutine("Timer");
	astrologyUIPage2->Setdata();
	// First was accepted, so the layer opens; Last follows from OpenShow, with the same request.
	if (request.stage == First && request.start != Begin) return BeginShow(request, style);
	if (request.start == Begin) Init();  // what begins it has no second turn
	if (answer.fragment.empty()) return;
	UIPage::ShowPage("EmailUIRewardPage", answer.fragment + ";1");
	astrologyUIPage2->astrogyReward->Settrans(part(openNow), boxid, style);
}

// --- the opening ---

void BoxItem::BeginShow(const ReqThirdBoxReward& request, Style style) {
	if (auto* guide = AstrologyUIPage2::lesson()) guide->thing = nullptr;  // nothing is left to be done with the card
	request.start == PayNow ? SoundPlay::OpenPayBox() : SoundPlay::OpenTimeBox();
	showItemIcon(OpenBoxShow->at<Image>("box"), GlobalConfigureTable::GetGlobalById(ItemKind::Items, boxid));
	OpenBoxShow->setAsLastSibling();
	OpenBoxShow->setActive(true);
	LoadBaoji(style);
	startShow = OpenBoxShow->getOrAdd<StartShow>();
	startShow->setEnabled(true);
	// StartShow is shared by the cards on this layer, so it must forget the previous card and its
	// points.
	startShow->Setdata(*this);
	UIRoot::Instance->start(OpenShow(Ref<BoxItem>(this), request, style), "OpenShow");
}

void BoxItem::EndShow() {
	startShow->setEnabled(false);
	OpenBoxShow->setActive(false);
	BaojiDel();
}

// The better the box, the more stars hide.
void BoxItem::LoadBaoji(Style style) {
	BaojiDel();
	auto* item = GlobalConfigureTable::GetGlobalById(ItemKind::Items, boxid);
	int stars = item ? item->star : 0;
	// 3 and 4 have their own count; any other, also that of an unknown item, takes baoJi_cheng.
	int star = starBoxNumber(stars == 3 ? "baoJi_lan" : stars == 4 ? "baoJi_zi" : "baoJi_cheng");
	// With startnum 2, star 3 and five boxes, 2 + 3 * 5 = 17 stars hide.
	for (int left = startnum + star * (style == One ? 1 : 5); left > 0; --left)
		vec2.push_back({Random::between(-630, 630), Random::between(-350, 350)});
}

void BoxItem::BaojiDel() {
	for (auto& mark : Items)
		if (mark) mark->destroy();
	Items.clear();
	vec2.clear();
}

// --- tapping ---

void StartShow::Awake() {
	// score2 is for finding a star, score1 for a tap that misses; a missing key makes either 0.
	score1 = starBoxNumber("xingYunFen1");
	score2 = starBoxNumber("xingYunFen2");
}

void StartShow::Setdata(BoxItem& card) {
	boxItem = card;
	num = j = 0;
	object().at("horoscope_dh_renpinbaofa").setActive(false);
	ShowBar();
}

void StartShow::feel(PointerStep, const PointerEvent& event) {
	constexpr float near = 50;
	if (!boxItem) return;
	Vec2 at = object().toLocal(event.world);
	auto& hidden = boxItem->vec2;
	// The star must lie less than 50 from the tap, in the layer's own coordinates. Searching from
	// the back takes one star, the latest added that fits.
	auto found = std::find_if(hidden.rbegin(), hidden.rend(), [&](Vec2 star) { return (star - at).length() < near; });
	if (found != hidden.rend()) {
		boxItem->Items.emplace_back(Put("star", at));
		Put("AstrologyUIMain_Particle_Star", at).destroyAfter(2);
		SoundPlay::astrology_symbolAppear();
		// A reverse iterator's base is one element further on, so next comes first to hit the star
		// itself.
		hidden.erase(std::next(found).base());
		num += score2;
	} else {
		Put("AstrologyUIMain_Particle_touch", at).destroyAfter(2);
		num += score1;
	}
	if (num / 100 > j) {
		// j holds the hundreds already celebrated: from 90 a tap worth 20 gives 110, so j goes
		// from 0 to 1 and the bar restarts at 10 percent. Switching off and on replays the burst.
		j = num / 100;
		Object& burst = object().at("horoscope_dh_renpinbaofa");
		burst.setActive(false);
		burst.setActive(true);
	}
	ShowBar();
}

Object& StartShow::Put(std::string_view what, Vec2 at) {
	Object& effect = instantiate(object().at(what), object().parent());
	effect.setLocalPosition(at);
	effect.setActive(true);
	return effect;
}

void StartShow::ShowBar() {
	object().at<Image>("ranking_ban_jingyantiao/jingyantiao").setFillAmount(float(num % 100) / 100);
}
