/*
 * Runs a page with a card for each kind of box and a bar of points with chests. Refresh first
 * draws the cards from what is already known, then asks the server; the answer fills BoxNum, and
 * cards and bar are drawn from it. Each card is a BoxItem that gets its record, its kind and the
 * day's number of stars. During the lesson one card is chosen for the guide as well.
 */
#include "growth/astrology_ui_page2.h"

#include "framework/framework.h"
#include "framework/state/pref_val_set.h"
#include "framework/utils/text.h"
#include "growth/astrology_item_content.h"
#include "net/page_controller.h"
#include "net/records/player.h"
#include "tables/global_configure_table.h"
#include "widgets/help_ui_panel.h"
#include "widgets/home_guide.h"
#include "widgets/item_cell.h"
#include "widgets/own_player.h"
#include "widgets/player_refresh.h"

class AstrologyUIPage2::Controller : public PageController<AstrologyUIPage2> {
public:
	using PageController::PageController;

	// Each request gets the next number, and OnBoxes compares it with the latest one given out.
	void reqThirdAstrology() { request("/astrology", ReqThirdAstrology(), &Controller::OnBoxes, ++asked); }
	void reqThirdGetData() { request("/getdata", ReqThirdGetData {.user = 1}, &Controller::OnData); }

private:
	// Only the newest: what was asked before the last step would undo it.
	void OnBoxes(const RespThirdAstrology& answer, int number) {
		if (number != asked) return;
		auto boxes = Utils::partOf<std::vector<JsonBOX>>(answer.box);
		// Cleared, so that a kind missing from the answer counts as not owned. The cards were
		// given pointers to the old records, so LoadAllBoxes has to follow at once with new ones.
		m_iview->BoxNum.clear();
		for (auto& box : boxes) m_iview->BoxNum[box.sid] = box;
		m_iview->LoadAllBoxes();
		m_iview->astrogyReward->ShowData(answer.integral, answer.Receive);
	}
	void OnData(const RespThirdGetData& answer) { PlayerRefresh::Take(answer); }
	int asked = 0;
};

AstrologyUIPage2::AstrologyUIPage2() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/AstrologyUI/AstrologyUIMain";
	PATCHABLE_CONSTRUCTOR(AstrologyUIPage2);
}
AstrologyUIPage2::~AstrologyUIPage2() = default;

// Static, so that AstrologyItemContent can ask without knowing the page. Null unless the guide is
// at the star boxes and this page has been built; the guide itself sits on the page's parent.
HomeGuide* AstrologyUIPage2::lesson() {
	if (GlobalVariables::guide != HomeGuide::StarBoxes) return nullptr;
	auto* page = registered<AstrologyUIPage2>();
	return page && page->gameObject ? page->gameObject->parent()->get<HomeGuide>() : nullptr;
}

void AstrologyUIPage2::Awake(Object& go) {
	PATCHABLE(AstrologyUIPage2::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	static constexpr Label labels[] = {
	    {"info/horoscope_text_zhanxing", "MainUIPanel_btn_astrology_text"},
	    {"TodayStar", "horoscope_lucky"},
	    {"horoscope_btn_help/help_tips/Viewport/slide/Text", "AstrologyUIPage_tips"},
	    {"OpenBoxShow/text_tips", "Astrology_qiaojipmzjxy"},
	};
	fillLabels(go, labels);
	constexpr int chests = 3;
	for (int chest = 1; chest <= chests; ++chest) {
		auto* row = GlobalConfigureTable::AstrologyBoxDic.find(chest);
		// A chest without a row keeps the picture and number of the template.
		if (!row) continue;
		std::string path = fmt::format("horoscopeUIReword/rewords/0{}/", chest);
		if (auto icon = ABManager::LoadResSingle<Sprite>("rewards", row->icon)) at<Image>(path + "box").setSprite(icon);
		setText(path + "num/num", std::to_string(row->score));
	}
	// Refresh and OnBoxes use this without a test, so it must be set before either runs.
	astrogyReward = at("horoscopeUIReword").getOrAdd<AstrogyReward>();
	at("ViewUIPackage").getOrAdd<AstrologyItemContent>();
	// The panel's name is a string of its own because the handler keeps it beyond this call; the
	// button's is needed only here.
	auto shows = [this](std::string_view button, std::string panel, bool on) {
		onClick(button, [this, panel, on] {
			at(panel).parent()->setAsLastSibling();  // over everything else
			at(panel).setActive(on);
		});
	};
	shows("horoscope_btn_help/ban", "horoscope_btn_help/help_tips", true);
	shows("horoscope_btn_help/help_tips/exit", "horoscope_btn_help/help_tips", false);
	shows("TodayStar", "TodayStar/help_tips", true);
	shows("TodayStar/help_tips/exit", "TodayStar/help_tips", false);
	onClick("btn_help", this, &AstrologyUIPage2::Helps);
	onClick("info/common_ban_huobi/Add", [] { ShowPage("StoreUIPage", 0); });
	onClick("info/common_ban_huobi2/Add", [] { ShowPage("StoreUIPage", 1); });
	onClick("close", this, &AstrologyUIPage2::Close);
}

void AstrologyUIPage2::Refresh() {
	PATCHABLE(AstrologyUIPage2::Refresh, this);
	hasPicked = false;
	at("horoscope_btn_help/help_tips").setActive(false);
	at("TodayStar/help_tips").setActive(false);
	// Shows the boxes known from the last answer until the new one arrives. Begin has to come
	// before the request, since it prepares the bar for that answer.
	LoadAllBoxes();
	astrogyReward->Begin();
	CatchUp();
	if (HelpUIPanel::isFirstVisit(PrefValSet::getHoroscope, PrefValSet::saveHoroscope)) Helps();
	if (auto* guide = lesson()) {
		guide->thing = nullptr;
		guide->GoOn(Welcome);
	}
}

void AstrologyUIPage2::CatchUp() {
	PATCHABLE(AstrologyUIPage2::CatchUp, this);
	Setdata();
}

void AstrologyUIPage2::Setdata() {
	PATCHABLE(AstrologyUIPage2::Setdata, this);
	m_controller->reqThirdAstrology();
	m_controller->reqThirdGetData();
}

void AstrologyUIPage2::ShowLuckyStars() {
	PATCHABLE(AstrologyUIPage2::ShowLuckyStars, this);
	// The key ends in the weekday's number, such as "xingYun3". A value of 2 lights star_01 and
	// star_02.
	startnum = starBoxNumber(fmt::format("xingYun{}", TimeUtils::weekday()));
	for (int star = 1; star <= 3; ++star) at(fmt::format("TodayStar/star_0{}", star)).setActive(startnum >= star);
}

// One card a kind; the last one is the box for won duels, which the lobby opens.
void AstrologyUIPage2::LoadAllBoxes() {
	PATCHABLE(AstrologyUIPage2::LoadAllBoxes, this);
	// Must come first: it sets startnum, which each card gets below.
	ShowLuckyStars();
	auto cards = at("BoxChangeSwitch").children();
	auto& kinds = GlobalConfigureTable::astrologysDic;
	auto kind = kinds.begin();
	// The bound leaves out the last row: five kinds fill four cards. Cards beyond that are not
	// touched.
	for (size_t i = 0; i < cards.size() && i + 1 < kinds.size(); ++i, ++kind) {
		auto& card = cards[i]->getOrAdd<BoxItem>();
		auto owned = BoxNum.find(kind->sid);
		// Null tells the card that the server reported no box of its kind.
		card.Setdata(owned == BoxNum.end() ? nullptr : &owned->second);
		card.SetId(*this, kind->sid, startnum);
	}
	PickForLesson();
}

// One that is opening already, or else the quickest: hurrying that one costs coins, which he has.
void AstrologyUIPage2::PickForLesson() {
	PATCHABLE(AstrologyUIPage2::PickForLesson, this);
	auto* guide = lesson();
	// The order of the tests matters: while no boxes are known hasPicked stays false, so the
	// drawing before the first answer doesn't use up the one choice.
	if (!guide || BoxNum.empty() || std::exchange(hasPicked, true)) return;
	// The first round looks for a mode above 0, the second for a num above 0. If card 1 has four
	// boxes but only card 2 has a mode of 1, card 2 is taken.
	for (bool isOpening : {true, false})
		for (auto* card : at("BoxChangeSwitch").children()) {
			auto owned = BoxNum.find(card->get<BoxItem>()->boxid);
			if (owned != BoxNum.end() && (isOpening ? owned->second.mode : owned->second.num) > 0)
				return void(guide->thing = *card);
		}
}

void AstrologyUIPage2::Helps() {
	PATCHABLE(AstrologyUIPage2::Helps, this);
	HelpUIPanel::over(*gameObject, "horoscope");
}

void AstrologyUIPage2::Close() {
	PATCHABLE(AstrologyUIPage2::Close, this);
	// In the lesson the guide moves on and the way leads to the main page; otherwise the page just
	// closes.
	if (auto* guide = lesson()) {
		guide->Guide();
		guide->StopPointing();
		ShowPage("MainUIPage");
	} else {
		ClosePage();
	}
	if (auto* anyCard = at("BoxChangeSwitch").getInChildren<BoxItem>()) anyCard->Init();
}
