/*
 * Runs a page where boxes from a column are put into two crystal balls, wait out their time there
 * and are opened. Refresh asks the server for the boxes; the answer fills BoxList and slots, from
 * which cards, balls and countdowns are drawn. Taps go through Ask to the Controller, whose
 * answers end in Put or Opened. An opening runs PlayEffect and EndEffect, and AS3 shows what was
 * won. Meanwhile doubleclick is false, which keeps the balls from sending a second request.
 */
#include "growth/astrology_ui_page.h"

#include <chrono>

#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "framework/framework.h"
#include "framework/state/pref_val_set.h"
#include "framework/utils/text.h"
#include "growth/astrology_item_content.h"
#include "growth/box_item.h"
#include "growth/scroll_bar5_up.h"
#include "net/page_controller.h"
#include "net/records/player.h"
#include "tables/global_configure_table.h"
#include "widgets/help_ui_panel.h"
#include "widgets/home_guide.h"
#include "widgets/item_cell.h"
#include "widgets/own_player.h"
#include "widgets/player_refresh.h"
#include "widgets/public_ui_reward_page.h"

namespace {

// Openings of this kind in the lesson are counted in times, and LoadAllBoxes takes them off the
// server's number.
constexpr int lessonBox = 100177;

// Both pages have one template; this is what belongs to either.
constexpr std::string_view newerParts[] = {"info",      "BoxChangeSwitch", "horoscopeUIReword", "today",
                                           "TodayStar", "close",           "OpenBoxShow"};
constexpr std::string_view ownParts[] = {"horoscope_zhanxing", "horoscope_tu_shoubioff", "horoscope_tu_shoubioff2"};

// The object names of one ball and its hand, with their places. HandHoming puts both back to home
// and handHome; handOut is where the hand goes during an opening. The last two are names of
// sprites, not of objects.
struct Ball {
	std::string_view full, empty, hand;
	Vec2 home, handHome, handOut;
	std::string_view handAtRest, handInUse;
};
constexpr Ball balls[] = {
    {"horoscope_tu_shijianqiu",
     "horoscope_tu_shijianqiu_hui_01",
     "horoscope_tu_shoubioff",
     {-45, -140},
     {15, -96},
     {185, -112},
     "horoscope_tu_shoubioff",
     "horoscope_tu_shoubion"},
    {"horoscope_tu_rongyaoqiu",
     "horoscope_tu_shijianqiu_hui_02",
     "horoscope_tu_shoubioff2",
     {433, -140},
     {368, -92},
     {193, -118},
     "horoscope_tu_shoubioff2",
     "horoscope_tu_shoubion2"},
};
// The slot must be 1 or 2, as nothing is checked here. Callers reach the other ball with 3 -
// number.
const Ball& ballOf(int slot) {
	return balls[slot - 1];
}
std::string in(std::string_view object, std::string_view part) {
	return fmt::format("{}/{}", object, part);
}

SpritePtr art(std::string_view name) {
	return ResourceMgr::Instance().Load<Sprite>(fmt::format("NoHotFix/privateRes/images/horoscope/{}", name));
}

}  // namespace

class AstrologyUIPage::Controller : public PageController<AstrologyUIPage> {
public:
	using PageController::PageController;

	void reqThirdAstrology() {
		PATCHABLE(AstrologyUIPage::Controller::reqThirdAstrology, this);
		request("/astrology", ReqThirdAstrology(), &Controller::OnBoxes, ++asked);
	}
	void reqThirdGetData() {
		PATCHABLE(AstrologyUIPage::Controller::reqThirdGetData, this);
		request("/getdata", ReqThirdGetData {.user = 1}, &Controller::OnData);
	}
	// Locks the balls until an answer comes. A refusal or a lost answer unlocks them here, Put
	// does so after a box was put in, and after an opening the closing of the reward page does.
	void reqThirdBoxReward(int start, int slot, int box) {
		PATCHABLE(AstrologyUIPage::Controller::reqThirdBoxReward, this, start, slot, box);
		++asked;  // a list on its way doesn't know of it
		m_iview->doubleclick = false;
		request("/unbox", ReqThirdBoxReward {.sid = box, .start = start, .position = slot}, &Controller::OnUnbox, start,
		        slot, box)
		    .onRefused([this](int code) {
			    m_iview->doubleclick = true;
			    showText(codeText(code));
		    })
		    .onLost([this] {
			    m_iview->doubleclick = true;
			    if (m_iview->lesson()) return;  // the server knows nothing of its first box
			    reqThirdAstrology();            // perhaps it was done, and only the answer got lost
			    reqThirdGetData();
		    });
	}

private:
	void OnBoxes(const RespThirdAstrology& answer, int number) {
		if (number == asked)
			m_iview->ShowBoxes(Utils::partOf<std::vector<JsonBOX>>(answer.box),
			                   Utils::partOf<std::vector<JsonOpenBOX>>(answer.openbox));
	}
	void OnData(const RespThirdGetData& answer) {
		PlayerRefresh::Take(answer);
	}
	void OnUnbox(const RespThirdBoxReward& answer, int start, int slot, int box) {
		// An empty fragment is the normal answer to PutIn. After PayNow or Open it means that
		// nothing came out, so the list is fetched again to show how the balls really stand.
		if (answer.fragment.empty() && start == PutIn) return m_iview->Put(slot, box);
		if (answer.fragment.empty()) {
			m_iview->doubleclick = true;
			return reqThirdAstrology();
		}
		reqThirdGetData();
		m_iview->Opened(slot, answer.fragment);
	}
	// The number of the newest step. If list 5 is on its way when a box is put in, asked becomes 6
	// and answer 5 is dropped; otherwise it would draw the ball as empty again.
	int asked = 0;
};

AstrologyUIPage::AstrologyUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/AstrologyUI/AstrologyUIMain";
	PATCHABLE_CONSTRUCTOR(AstrologyUIPage);
}
AstrologyUIPage::~AstrologyUIPage() = default;

// Null when the lesson isn't being held; callers use that as their test.
HomeGuide* AstrologyUIPage::lesson() const {
	return HomeGuide::during(HomeGuide::StarBoxes, *gameObject);
}

void AstrologyUIPage::PointAt(std::string_view path) const {
	if (auto* guide = lesson()) guide->PointAt(at(path));
}

void AstrologyUIPage::Awake(Object& go) {
	PATCHABLE(AstrologyUIPage::Awake, this, go);
	go.setName("AstrologyUIPage");  // others look for the newer one by the template's name
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	for (auto part : newerParts) at(part).destroy();
	for (auto part : ownParts) at(part).setActive(true);
	static constexpr Label labels[] = {
	    {"horoscope_zhanxing/info/horoscope_text_zhanxing", "MainUIPanel_btn_astrology_text"},
	    {"horoscope_tu_shijianqiu_hui_01/lanqiu_02/Text_fangru", "astrology_xianli"},
	    {"horoscope_tu_shijianqiu_hui_02/lanqiu_02/Text_fangru", "astrology_xianli"},
	    {"horoscope_tu_shijianqiu/btn/Text_kaiqi", "AstrologyUIPage_dianJiKaiQi"},
	    {"horoscope_tu_rongyaoqiu/btn/Text_kaiqi", "AstrologyUIPage_dianJiKaiQi"},
	    {"horoscope_btn_help/help_tips/Viewport/slide/Text", "AstrologyUIPage_tips"},
	};
	fillLabels(go, labels);
	setText("horoscope_zhanxing/Text_Star", textOf("AstrologyUIPage_jingriyunshi") + ":");
	doubleclick = true;
	slots = {};
	// Places and sizes are noted before any sign has flown. EndEffect restores them from here, so
	// each opening starts from the same sky.
	Symbols.clear();
	for (auto* symbol : at("horoscope_zhanxing/Symbol").children())
		Symbols.push_back({*symbol, symbol->position(), symbol->scale()});
	BindSlot(1);
	BindSlot(2);
	at<ScrollBar5Up>("bar").chosen.add(this, &AstrologyUIPage::ShowPrice);
	at("ViewUIPackage").getOrAdd<AstrologyItemContent>();
	// Lifts the lock that Opened has set. The event doesn't belong to this page and may fire when
	// the page is gone, hence the Ref and its test.
	PublicUIRewardPage::closing.add([self = Ref<AstrologyUIPage>(this)] {
		if (self) self->doubleclick = true;
	});
	onClick("horoscope_btn_help/ban", [this] { at("horoscope_btn_help/help_tips").setActive(true); });
	onClick("horoscope_btn_help/help_tips/exit", [this] { at("horoscope_btn_help/help_tips").setActive(false); });
	onClick("horoscope_zhanxing/info/introduce", [] { ShowPage("HelpUIPage", "7;1"); });
	onClick("horoscope_zhanxing/info/common_ban_huobi/Add", [] { ShowPage("StoreUIPage", 0); });
	onClick("horoscope_zhanxing/info/common_ban_huobi2/Add", [] { ShowPage("StoreUIPage", 1); });
	onClick("btn_help", this, &AstrologyUIPage::Helps);
	onClick("horoscope_zhanxing/return_btn", this, &AstrologyUIPage::Close);
}

// Ties up the three buttons of one ball: put in while it is empty, pay while the time runs, open
// when it is over. In the lesson the first ball is filled without the server, while the second one
// asks it as usual.
void AstrologyUIPage::BindSlot(int number) {
	auto& ball = ballOf(number);
	onClick(in(ball.empty, "lanqiu_02/btn"), [this, number] {
		if (!doubleclick) return;
		if (number == 1 && lesson()) return SimulatePutIn();
		Ask(PutIn, number, centreBox());
		if (number == 2) PointAt("horoscope_tu_shijianqiu/time/tu_jiantou");
	});
	// In the lesson the second ball's countdown sells nothing: a tap clears times and takes the
	// guide to its next step.
	onClick(in(ball.full, "time/btn_kaiqi"), [this, number] {
		auto* guide = lesson();
		if (!guide || number == 1) return Pay(number);
		times = 0;
		guide->StopPointing();
		guide->NextStep();
	});
	onClick(in(ball.full, "btn/btn_kaiqi"), [this, number] {
		if (doubleclick) Ask(Open, number, slot(number).boxid);
	});
}

void AstrologyUIPage::Refresh() {
	PATCHABLE(AstrologyUIPage::Refresh, this);
	constexpr int inHere = 2;
	// The countdowns belong to slots that the coming answer replaces; LoadOpenBoxes starts new
	// ones. The column stays disabled until ShowBoxes has given its cards their boxes.
	stopRoutine("Timer");
	FateJuge();
	at<ScrollBar5Up>("bar").setEnabled(false);
	m_controller->reqThirdAstrology();
	if (HelpUIPanel::isFirstVisit(PrefValSet::getHoroscope, PrefValSet::saveHoroscope)) Helps();
	// EndEffect comes through here too. After an opening in the lesson times is above 0, so the
	// guide isn't sent back to this step.
	if (auto* guide = lesson(); guide && times == 0) {
		guide->StopPointing();
		guide->GoOn(inHere);
	}
}

// --- boxes ---

void AstrologyUIPage::ShowBoxes(std::vector<JsonBOX> boxes, const std::vector<JsonOpenBOX>& open) {
	PATCHABLE(AstrologyUIPage::ShowBoxes, this, boxes, open);
	BoxList = std::move(boxes);
	// Emptied first, so that a ball the answer doesn't mention is drawn as empty. Types other than
	// 1 and 2 are passed over, since they would index outside the array.
	slots = {};
	for (auto& one : open)
		if (one.type == 1 || one.type == 2)
			slot(one.type) = {one.sid, parseInt<Milliseconds>(one.openTime).value_or(0), ""};
	LoadAllBoxes();
	LoadOpenBoxes();
	at("bar").setActive(true);
	at("horoscope_ban_xuanzhong").setActive(true);
	at<ScrollBar5Up>("bar").setEnabled(true);
}

// Gives 0 when no card is in the middle or the card has no box assigned. Ask sends nothing for 0.
int AstrologyUIPage::centreBox() const {
	auto found = ScrollBar5Up::Current ? UniqueID.find(&ScrollBar5Up::Current->object()) : UniqueID.end();
	return found == UniqueID.end() ? 0 : found->second;
}

// From the best kind down. The table's last row is the box for won duels, which the lobby opens.
void AstrologyUIPage::LoadAllBoxes() {
	PATCHABLE(AstrologyUIPage::LoadAllBoxes, this);
	// Positions among the card's children: frame is 0, icon 2, name 3 and count 5. They must
	// follow the order in the template.
	enum { frame, icon = 2, name, count = 5 };
	UniqueID.clear();
	BoxNum.clear();
	// Only kinds he owns get an entry, because ShowPrice takes the mere presence of one as owning
	// the box.
	for (auto& box : BoxList)
		if (box.num > 0) BoxNum[box.sid] = box.num;
	std::vector<const ValAstrology*> kinds;
	for (auto& row : GlobalConfigureTable::astrologysDic) kinds.push_back(&row);
	// After the reversal the table's last row stands at 0, and i + 1 steps over it. With five rows
	// card 0 gets the fourth row and card 3 the first; a fifth card would be left alone.
	std::ranges::reverse(kinds);
	auto cards = at("bar").children();
	for (size_t i = 0; i < cards.size() && i + 1 < kinds.size(); ++i) {
		Object& card = *cards[i];
		int id = UniqueID[&card] = kinds[i + 1]->sid;
		auto* item = GlobalConfigureTable::GetGlobalById(ItemKind::Items, id);
		if (!item) continue;
		// Frame pictures count from 1 and stars from 3: an item with three stars gets
		// horoscope_ban_1, and below it only child 0 of "Star" is lit.
		card.child(frame)->get<Image>()->setSprite(art(fmt::format("horoscope_ban_{}", item->star - 2)));
		showItemIcon(*card.child(icon)->get<Image>(), item);
		card.child(name)->get<Text>()->setText(item->name);
		auto stars = card.at("Star").children();
		for (size_t k = 0; k < stars.size(); ++k) stars[k]->setActive(item->star == int(k) + 3);
		int owned = BoxNum.contains(id) ? BoxNum[id] : 0;
		// The server doesn't know of the openings in the lesson. If it reports 2 and one has been
		// opened, the card shows "x 1".
		if (lesson() && id == lessonBox && owned) owned -= times;
		card.child(count)->get<Text>()->setText(owned >= 100 ? "x99+" : fmt::format("x {}", owned));
	}
}

void AstrologyUIPage::LoadOpenBoxes() {
	PATCHABLE(AstrologyUIPage::LoadOpenBoxes, this);
	// Both balls are drawn empty first, then Fill turns over those that hold a box.
	for (int number : {1, 2}) {
		at(ballOf(number).empty).setActive(true);
		at(ballOf(number).full).setActive(false);
		if (slot(number).boxid) Fill(number, slot(number).boxid, slot(number).startTime);
	}
}

// The one way to show a box in a ball, used for the server's list and after putting one in. The
// price stays empty until Timer has worked it out.
void AstrologyUIPage::Fill(int number, int box, Milliseconds since) {
	PATCHABLE(AstrologyUIPage::Fill, this, number, box, since);
	auto& ball = ballOf(number);
	slot(number) = {box, since, ""};
	at(ball.empty).setActive(false);
	at(ball.full).setActive(true);
	at(in(ball.full, "time")).setActive(true);
	at(in(ball.full, "btn")).setActive(false);
	showItemIcon(at<Image>(in(ball.full, "box")), GlobalConfigureTable::GetGlobalById(ItemKind::Items, box));
	start(Timer(number), "Timer");
}

Routine AstrologyUIPage::Timer(int number) {
	constexpr int hour = 3600, timeText = 2;
	// The start time serves as the countdown's mark: when the slot is emptied or gets a box with
	// another start, the loop ends by itself.
	Milliseconds since = slot(number).startTime;
	auto* row = GlobalConfigureTable::astrologysDic.find(slot(number).boxid);
	while (row && slot(number).startTime == since) {
		// The table gives minutes, the rest is in seconds: 60 makes 3600, and ten seconds later
		// 3590 are left, shown as "59m50s". The clamp keeps a start that lies ahead of the
		// server's clock from showing more than the full time.
		int all = row->num * 60;
		int left = all - int(std::clamp<Milliseconds>((TimeUtils::GetServerTime() - since) / 1000, 0, all));
		Object& panel = at(in(ballOf(number).full, "time"));
		// When nothing is left the time panel gives way to the button for opening, and the
		// countdown is done.
		if (!left) {
			panel.setActive(false);
			at(in(ballOf(number).full, "btn")).setActive(true);
			co_return;
		}
		// The price follows the time left. An open details panel reads it from the slot through
		// the callback given in Pay, so it changes there as well.
		slot(number).money = std::to_string(speedUpPrice(*row, 1, left));
		panel.child(timeText)->get<Text>()->setText(left >= hour
		                                                ? fmt::format("{:02}h{:02}m", left / hour, left % hour / 60)
		                                                : fmt::format("{:02}m{:02}s", left / 60, left % 60));
		co_await seconds(1);
	}
}

void AstrologyUIPage::ShowPrice(Object& card) {
	PATCHABLE(AstrologyUIPage::ShowPrice, this, card);
	auto found = UniqueID.find(&card);
	bool owned = found != UniqueID.end() && BoxNum.contains(found->second);
	// Empty balls offer to take a box only while the card in the middle is one he owns. Filled
	// balls are not touched.
	for (int number : {1, 2})
		if (!slot(number).boxid) at(in(ballOf(number).empty, "lanqiu_02")).setActive(owned);
}

void AstrologyUIPage::Ask(Start start, int number, int box) {
	PATCHABLE(AstrologyUIPage::Ask, this, start, number, box);
	if (box) m_controller->reqThirdBoxReward(start, number, box);
}

// Follows the step on the page's own data instead of fetching the list. Rebuilding the cards also
// drops a kind whose last box was used, and only then can ShowPrice hide the offer on the other
// ball. Fill comes before it because ShowPrice judges by the slot.
void AstrologyUIPage::Put(int number, int box) {
	PATCHABLE(AstrologyUIPage::Put, this, number, box);
	doubleclick = true;
	for (auto& owned : BoxList)
		if (owned.sid == box) --owned.num;
	LoadAllBoxes();
	Fill(number, box, TimeUtils::GetServerTime());
	if (ScrollBar5Up::Current) ShowPrice(ScrollBar5Up::Current->object());
}

void AstrologyUIPage::Pay(int number) {
	PATCHABLE(AstrologyUIPage::Pay, this, number);
	auto& details = at<AstrologyItemContent>("ViewUIPackage");
	// Set before SetDate, which shows the panel: from then on the button and the price must belong
	// to this ball.
	details.SetPayer([this, number] { GetBtnDown(number); }, [this, number] { return slot(number).money; });
	details.SetDate(slot(number).boxid, slot(number).money);
	PointAt("ViewUIPackage/btn_goumai");
}

void AstrologyUIPage::GetBtnDown(int number) {
	PATCHABLE(AstrologyUIPage::GetBtnDown, this, number);
	constexpr int lessonRewards = 22;
	// Callers from outside may pass another number, which would reach beyond the slots.
	if (number != 1 && number != 2) return;
	auto* guide = number == 1 ? lesson() : nullptr;
	if (!guide) {
		if (doubleclick) Ask(PayNow, number, slot(number).boxid);
		return;
	}
	// The first ball in the lesson is opened without the server: its rewards come from a row of
	// StrDic and take the same way as an answer would. Counting comes first, since Refresh and
	// LoadAllBoxes look at times after the effect.
	++times;
	guide->StopPointing();
	auto* row = GlobalConfigureTable::StrDic.find(lessonRewards);
	Opened(number, row ? row->num : "");
}

// --- the opening ---

void AstrologyUIPage::Opened(int number, const std::string& fragment) {
	PATCHABLE(AstrologyUIPage::Opened, this, number, fragment);
	// Kept in a static because AS3 belongs to another component, which shows them when the effect
	// is over.
	rewards = fragment;
	doubleclick = false;  // until the rewards have been seen
	for (auto path : {"horoscope_bj_yinhe", "Mask", "guideMask2"}) at(path).setActive(true);
	for (int one : {1, 2}) {
		at(in(ballOf(one).empty, "lanqiu_02")).setActive(false);
		at(in(ballOf(one).full, "time")).setActive(false);
		at(in(ballOf(one).full, "btn")).setActive(false);
	}
	// A countdown that ran out now would switch the button for opening on again in the middle of
	// the effect.
	stopRoutine("Timer");
	PlayEffect(number);
}

// The signs in the sky fly into the ball.
void AstrologyUIPage::PlayEffect(int number) {
	PATCHABLE(AstrologyUIPage::PlayEffect, this, number);
	constexpr Vec2 middle {195, -140};
	auto& ball = ballOf(number);
	Object& target = at(ball.full);
	// Only the opened ball and its hand stay. LoadOpenBoxes brings the other ball back with the
	// next list, HandHoming its hand.
	at(ballOf(3 - number).full).setActive(false);
	at(ballOf(3 - number).empty).setActive(false);
	at(ballOf(3 - number).hand).setActive(false);
	// The animator is off while the ball stands in the middle; HandHoming turns it on again.
	if (auto* anim = target.get<Animator>()) anim->setEnabled(false);
	target.setPosition(middle);
	auto& hand = at<Image>(ball.hand);
	hand.setSprite(art(ball.handInUse));
	hand.setNativeSize();
	hand.object().setPosition(ball.handOut);
	SoundPlay::astrology_symbolAppear();
	for (size_t i = 0; i < Symbols.size(); ++i) {
		Object& symbol = *Symbols[i].object;
		symbol.setActive(true);
		auto& image = *symbol.get<Image>();
		image.setAlpha(0);
		Tween::fade(image, 1, 1);
		// A sign's position counts from its own parent, so the ball's place is converted first.
		// Each sign sets out 0.2 seconds after the one before: the first after 1 second, the sixth
		// after 2.
		auto& flight =
		    Tween::moveTo(symbol, symbol.parent()->toLocal(target.worldPosition()), 1).after(1 + .2f * float(i));
		// The last sign starts last and flies as long as the others, so its arrival ends the
		// flight for all of them. The page may be gone by then, hence the Ref.
		if (i + 1 == Symbols.size())
			flight.then([self = Ref<AstrologyUIPage>(this)] {
				if (self) self->EndEffect();
			});
	}
}

void AstrologyUIPage::EndEffect() {
	PATCHABLE(AstrologyUIPage::EndEffect, this);
	SoundPlay::astrology_symbolFly();
	at("horoscope_dh_nenglianghuiju").setActive(true);
	// Put back to the places noted in Awake and hidden until the next opening.
	for (auto& symbol : Symbols) {
		symbol.object->setPosition(symbol.place);
		symbol.object->setScale(symbol.scale);
		symbol.object->setActive(false);
	}
	HandHoming();
	at("Mask").setActive(false);
	// Asks for the list anew, which redraws the balls that Opened and PlayEffect have stripped.
	// The balls stay locked until the rewards have been closed.
	Refresh();
}

void AstrologyUIPage::HandHoming() {
	PATCHABLE(AstrologyUIPage::HandHoming, this);
	// Both balls are restored, whichever was opened, as PlayEffect moves one and hides the hand of
	// the other. The size is set again because the sprite has changed.
	for (auto& ball : balls) {
		if (auto* anim = at(ball.full).get<Animator>()) anim->setEnabled(true);
		at(ball.full).setPosition(ball.home);
		auto& hand = at<Image>(ball.hand);
		hand.object().setActive(true);
		hand.setSprite(art(ball.handAtRest));
		hand.setNativeSize();
		hand.object().setPosition(ball.handHome);
	}
}

void assist3::AS3() {
	PATCHABLE(assist3::AS3, this);
	// Ends what Opened has switched on; "Mask" is already off since EndEffect. The object switches
	// itself off, so that it can be switched on again for the next opening.
	Object& page = *object().parent();
	page.at("horoscope_bj_yinhe").setActive(false);
	page.at("guideMask2").setActive(false);
	object().setActive(false);
	UIPage::ShowPage<PublicUIRewardPage>(AstrologyUIPage::rewards);
}

// --- the lesson, and the rest ---

void assist1::Ass1() {
	PATCHABLE(assist1::Ass1, this);
	if (auto* boxes = object().parent()->find("btn_astrology"))
		if (auto* button = boxes->getInChildren<Button>()) button->setEnabled(true);
	UIPage::ShowPage<AstrologyUIPage>();
	object().destroy();
}

// The first box is only for practice: the server hears nothing of it.
void AstrologyUIPage::SimulatePutIn() {
	PATCHABLE(AstrologyUIPage::SimulatePutIn, this);
	// Takes the same way as the server's answer to a real one, so the ball fills and the count
	// falls, but only in the page's own data.
	Put(1, centreBox());
	PointAt("horoscope_tu_shijianqiu_hui_02/lanqiu_02/btn");
}

// Three stars when month and day match those of createDate. Otherwise month, day and the last
// digit of that date are added: with a 7 at its end, month 4 and day 5 give 16 and two stars,
// month 5 and day 8 give 20 and three, month 4 and day 4 give 15 and one. An empty date adds 0.
int AstrologyUIPage::fortune(const std::string& createDate, int month, int day) {
	PATCHABLE(AstrologyUIPage::fortune, createDate, month, day);
	std::string date = createDate.substr(0, createDate.find(' '));
	auto parts = splitText(date, '-');
	if (parts.size() > 2 && parseInt(parts[1]) == month && parseInt(parts[2]) == day) return 3;
	int sum = month + day + (date.empty() ? 0 : parseInt(date.substr(date.size() - 1)).value_or(0));
	return sum % 10 == 0 ? 3 : sum % 2 == 0 ? 2 : 1;
}

void AstrologyUIPage::FateJuge() {
	PATCHABLE(AstrologyUIPage::FateJuge, this);
	// The day is taken in UTC, so the stars change at the same moment everywhere.
	std::chrono::sys_time<std::chrono::milliseconds> now {std::chrono::milliseconds(TimeUtils::GetUtcTime())};
	std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(now));
	int stars = fortune(OwnPlayer::user().m_createDate, int(unsigned(date.month())), int(unsigned(date.day())));
	for (int star = 0; star < 3; ++star)
		at("horoscope_zhanxing/Text_Star").child(size_t(star))->setActive(star < stars);
}

void AstrologyUIPage::Helps() {
	PATCHABLE(AstrologyUIPage::Helps, this);
	HelpUIPanel::over(*gameObject, "horoscope");
}

void AstrologyUIPage::Close() {
	PATCHABLE(AstrologyUIPage::Close, this);
	stopRoutine("Timer");
	auto* guide = lesson();
	// Cleared on every way out, so that Refresh starts the guide at its step in here next time. In
	// the lesson the way leads to the main page instead of just closing this one.
	times = 0;
	if (!guide) return ClosePage();
	guide->Guide();
	guide->StopPointing();
	ShowPage("MainUIPage");
}
