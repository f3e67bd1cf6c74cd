/*
 * Runs the page on which the player browses a collection in parts, puts pieces together and sends
 * finished things into a lineup. Opening a part draws it at once from the fragments in SavedData;
 * the server's answer draws it again. Taps on the cells arrive in Choose, CollectMsg, Compound and
 * GetIntoBattle, and the last two go out through the Controller, whose answers come back into
 * ChangeState and GetIntoBattleOK. collectType and zhenR say which part and which lineup is meant.
 * Awake has to run first, since it binds the widgets and makes the Controller.
 */
#include "heroes/collect_ui_page.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "net/records/player.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/models.h"
#include "widgets/own_player.h"
#include "widgets/player_refresh.h"

namespace {

// A row type, not a category: CollectMsg compares it with the type of the table row.
constexpr int sprays = 17;

// How much of a kind could be put together now.
int ready(const CollectKind& kind) {
	int count = 0;
	// A material's rel names the thing that it makes, and that thing's sum is the number of pieces
	// needed. With a sum of 30, a stack of 30 or of 60 counts once, and a stack of 29 or a thing
	// already owned counts nothing. Stacks are judged one by one and not added up.
	for (auto& held : SavedData::s_instance->fragments) {
		auto* piece = held.surface == ItemKind::Materials
		                  ? GlobalConfigureTable::GetGlobalById(ItemKind::Materials, held.gsid)
		                  : nullptr;
		auto* row = piece && piece->type == kind.pieces ? GlobalConfigureTable::collectDic.find(piece->rel) : nullptr;
		count += row && held.num >= row->sum && OwnPlayer::owned(ItemKind::Collection, row->id) == 0;
	}
	return count;
}

}  // namespace

// --- the server ---

class CollectUIPage::Controller : public PageController<CollectUIPage> {
public:
	using PageController::PageController;

	void reqThirdGetData() {
		PATCHABLE(CollectUIPage::Controller::reqThirdGetData, this);
		request("/getdata", PlayerRefresh::question(), &Controller::OnData).onRefused([](int) {});
	}
	void reqThirdcollect(int category) {
		PATCHABLE(CollectUIPage::Controller::reqThirdcollect, this, category);
		// The raised number travels with the request and comes back to OnCollect. Two requests
		// from the start carry 1 and 2; when the answer to the first comes late, asked is 2 and
		// the answer is dropped.
		request("/collect", ReqThirdCollect {.type = category}, &Controller::OnCollect, ++asked);
	}
	void reqThirdsynthetize(int piece, int item, Button& tapped) {
		PATCHABLE(CollectUIPage::Controller::reqThirdsynthetize, this, piece, item, tapped);
		constexpr int aThing = 2;
		request("/synthetize", ReqThirdSynthetize {.gsid = piece, .ishero = aThing}, &Controller::OnSynthetized, piece,
		        item)
		    .lock(tapped)
		    .onRefused([this](int code) {
			    showText(codeText(code));
			    m_iview->GuideAfterMaking(0);
		    });
	}
	void reqThirdEquipment(int item, int category, int lineup, Button& tapped) {
		PATCHABLE(CollectUIPage::Controller::reqThirdEquipment, this, item, category, lineup, tapped);
		constexpr int aThing = 2;
		// exchange sets the flag and returns what it was: the first tap gets false and goes on, a
		// second one before the answer gets true and is turned away. An answer, a refusal and a
		// lost request each clear it; a way out that didn't would leave later taps refused.
		if (std::exchange(isEquipping, true)) return showRefusal(Changes::stillWaiting);
		request("/equipment", ReqThirdEquipment {.gsid = item, .type = lineup, .ishero = aThing},
		        &Controller::OnEquipped, item, category, lineup)
		    .lock(tapped)
		    .onRefused([this](int code) {
			    isEquipping = false;
			    showText(codeText(code));
		    })
		    .onLost([this] { isEquipping = false; });
	}

private:
	void OnData(const RespThirdGetData& answer) {
		// ShowDots counts from SavedData and gets nothing of the answer itself, so Take has to
		// come before it.
		PlayerRefresh::Take(answer);
		m_iview->ShowLineup();
		m_iview->ShowDots();
	}
	// About the part that is open: whoever opens another asks anew.
	void OnCollect(const RespThirdCollect& answer, int number) {
		if (number != asked) return;
		OwnPlayer::setBalances(answer);
		// Without data the counts that Fill took from the player's record stay on the cells.
		if (!answer.data.empty()) m_iview->collectPlane->DetrisNum(Utils::StringToT<std::vector<Data>>(answer.data));
		m_iview->Filter();
		m_iview->PointAtReady();
	}
	void OnSynthetized(const RespThirdSynthetize& answer, int piece, int item) {
		OwnPlayer::setBalances(answer);
		// The local record changes first, so that the page shows the thing at once; the two
		// requests at the end then fetch what the server has. The second asks for the part that is
		// open by now, which needn't be the one the thing belongs to.
		m_iview->ChangeState(item, piece);
		m_iview->level->Gain(answer.exp, *m_iview->gameObject);
		m_iview->GuideAfterMaking(item);
		reqThirdGetData();
		reqThirdcollect(m_iview->collectType);
	}
	void OnEquipped(const RespThirdEquipment&, int item, int category, int lineup) {
		isEquipping = false;
		SoundPlay::magician_theBattle();
		// These three are from the time of the tap, so the thing lands in the right slot even when
		// another tab has been opened since.
		m_iview->GetIntoBattleOK(item, category, lineup);
		m_iview->GuideAfterTaking(item);
	}

	int asked = 0;             // only the newest answer counts
	bool isEquipping = false;  // one after the other, or the server might end with the earlier one
};

// --- the page ---

CollectUIPage::CollectUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/Prefabs/HeroUI/HeroUICollect";
	PATCHABLE_CONSTRUCTOR(CollectUIPage);
}
CollectUIPage::~CollectUIPage() = default;

void CollectUIPage::Awake(Object& go) {
	PATCHABLE(CollectUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	static constexpr Label labels[] = {{"HeroUIDetails/ban_paper/btn_zhidaole/text_zhidaole", "PopupRoot_zhiDao"},
	                                   {"HeroUIDetailsview/ban_paper/btn_zhidaole/text_zhidaole", "PopupRoot_zhiDao"},
	                                   {"awaken_ban_zong/text_shouji", "PackageUIPage_shouji"},
	                                   {"HeroUIDetailsview/ban_paper/text_tips", "hero_xiaoguoyulan"}};
	fillLabels(go, labels);
	collectPlane = go.getOrAdd<CollectPlane>();
	level = at<CollectLvMove>("ban_exp");
	filter = at<RarityFilter>("ban_kuang/ban_heikuang_01");
	filter->changed.add(this, &CollectUIPage::Filter);

	// Tabs and handlers are emptied before they are filled, so that running this again doesn't
	// double them.
	tabs.clear();
	for (auto& kind : CollectKind::all) {
		tabs.add(at<Button>(kind.tab));
		at(kind.tab).at<Text>("text").setText(textOf(kind.key));
	}
	tabs.chosen.clear();
	// tab counts from 0 and categories from 1, so the first tab opens category 1. This holds as
	// long as CollectKind::all is in the order of the categories.
	tabs.chosen.add([this](size_t tab) {
		SoundPlay::btnClick();
		Open(int(tab) + 1);
		GetCollect();
	});

	onClick("return_btn", [this] {
		Leave();
		ClosePage(this);
	});
	for (auto [path, tab] : {std::pair("mofabi/Button", 1), {"mofashi/Button", 0}})
		onClick(std::string("awaken_ban_zong/texts/") + path, [this, tab = tab] {
			Leave();
			ShowPage("StoreUIPage", tab);
		});
	onClick("awaken_ban_zong/btn_help", [] { ShowPage("HelpUIPage", "6;1"); });
	onClick("HeroUIDetailsview/ban_paper/btn_zhidaole", [this] { at("HeroUIDetailsview").setActive(false); });
	onClick("HeroUIDetails/ban_paper/btn_zhidaole", [this] {
		at("HeroUIDetails").setActive(false);
		GuideAfterStory();
	});
}

void CollectUIPage::Refresh() {
	PATCHABLE(CollectUIPage::Refresh, this);
	// Opened without data, the page keeps the lineup of the last visit, or 1 if there was none.
	if (data()) zhenR = data().number(1);
	BeginLesson();
	for (auto panel : {"HeroUIDetails", "HeroUIDetailsview"}) at(panel).setActive(false);
	Open(collectType);
	CatchUp();
}

void CollectUIPage::CatchUp() {
	PATCHABLE(CollectUIPage::CatchUp, this);
	constexpr double untilItIsSeen = 0.5;
	ShowDots();
	m_controller->reqThirdGetData();
	// The part is asked for only after the delay, and GetCollect reads collectType at that moment,
	// so a tab tapped in the meantime is the one that is asked for.
	gameObject->delay(untilItIsSeen, [this] { GetCollect(); });
}

void CollectUIPage::Open(int category) {
	PATCHABLE(CollectUIPage::Open, this, category);
	collectType = category;
	// category has to be 1 to 4: 1 shows tab 0, while 0 would wrap round to a huge index.
	tabs.show(size_t(category - 1));
	filter->Reset();
	// The cells must belong to the new part before Fill puts counts on them, and the filter is
	// reset before Fill ends by applying it.
	collectPlane->TypeForClick(category, zhenR);
	Fill();
}

// As far as the player's own record knows.
void CollectUIPage::Fill() {
	PATCHABLE(CollectUIPage::Fill, this);
	std::vector<Data> known;
	// Put into the form of the server's rows, so that DetrisNum serves both this and OnCollect.
	for (auto& held : SavedData::s_instance->fragments) known.push_back({held.gsid, held.num, held.surface});
	collectPlane->DetrisNum(known);
	Filter();
}

void CollectUIPage::GetCollect() {
	PATCHABLE(CollectUIPage::GetCollect, this);
	m_controller->reqThirdcollect(collectType);
}

void CollectUIPage::Leave() {
	PATCHABLE(CollectUIPage::Leave, this);
	// Refresh opens whatever collectType holds, so without this the page would come back with the
	// part seen last.
	collectType = 1;
}

// The first one stays, so that there is always something to look at.
void CollectUIPage::Filter() {
	PATCHABLE(CollectUIPage::Filter, this);
	// Cells past size() aren't touched: one that was never filled has no row, and reading its star
	// would fail.
	for (size_t i = 0; i < collectPlane->size(); ++i) {
		auto& item = collectPlane->items[i];
		item->object().setActive(i == 0 || !filter->hides(item->entry().row->star));
	}
}

void CollectUIPage::ShowDots() {
	PATCHABLE(CollectUIPage::ShowDots, this);
	// The same pass gathers the user's own mark: isCollect becomes true when at least one part has
	// something ready.
	bool isAny = false;
	for (auto& kind : CollectKind::all) {
		bool isReady = ready(kind) > 0;
		at(kind.tab).at("xiaohongdian").setActive(isReady);
		isAny |= isReady;
	}
	OwnPlayer::user().isCollect = isAny;
}

// --- what the player does ---

void CollectUIPage::Choose(CollectPlaneItem& item) {
	PATCHABLE(CollectUIPage::Choose, this, item);
	SoundPlay::btnClick();
	collectPlane->Choose(item.entry().row->id);
	GuideAfterChoice(item);
}

void CollectUIPage::CollectMsg(CollectPlaneItem& item) {
	PATCHABLE(CollectUIPage::CollectMsg, this, item);
	auto& row = *item.entry().row;
	SoundPlay::magician_information();
	collectPlane->Choose(row.id);
	// Sprays have a panel with a model and no story; the other things get their text and picture
	// in the other panel.
	bool isSpray = row.type == sprays;
	Object& panel = at(isSpray ? "HeroUIDetailsview" : "HeroUIDetails");
	::setText(panel, "ban_paper/text_title", row.name);
	if (!isSpray) {
		::setText(panel, "ban_paper/Introduction/Viewport/Content/text_duanluo", row.text);
		showCollected(panel.at("ban_paper"), row);
	} else
		showModel(panel.at("ThePObj"), row.id);
	panel.setActive(true);
	panel.setAsLastSibling();
	GuideToItsStory();
}

// Every kind of pieces that makes it is offered.
void CollectUIPage::Compound(CollectPlaneItem& item) {
	PATCHABLE(CollectUIPage::Compound, this, item);
	int id = item.entry().row->id;
	auto& button = item.object().at<Button>("btn_hecheng");
	SoundPlay::btnClick();
	collectPlane->Choose(id);
	// One request goes out for each material of the open part whose rel is this thing, so two such
	// materials mean two requests and two answers. The player's count isn't looked at here; the
	// server accepts or refuses.
	for (auto& piece : GlobalConfigureTable::globalmaterials)
		if (piece.type == CollectKind::of(collectType).pieces && piece.rel == id)
			m_controller->reqThirdsynthetize(piece.id, id, button);
}

// Changes the player's record before it checks which part is open, so a thing made in a part that
// has been left since is there when that part is opened again.
void CollectUIPage::ChangeState(int id, int piece) {
	PATCHABLE(CollectUIPage::ChangeState, this, id, piece);
	auto* row = GlobalConfigureTable::collectDic.find(id);
	if (!row) return;
	SoundPlay::magician_compound();
	auto& mine = SavedData::s_instance->fragments;
	// The lower bound covers a record that is behind the server: with a sum of 30, 50 pieces
	// become 20 and 10 become 0.
	for (auto& held : mine)
		if (held.surface == ItemKind::Materials && held.gsid == piece) held.num = std::max(0, held.num - row->sum);
	mine.push_back({.surface = ItemKind::Collection, .gsid = id, .num = 1});
	if (row->type != CollectKind::of(collectType).type) return;  // another part is open by now
	Fill();
	collectPlane->Choose(id);
	// Looked up only after Fill, which may move the thing to another cell now that it is owned.
	// find may come back with nothing.
	if (auto* item = collectPlane->find(id)) item->object().at("hecheng_ok").setActive(true);
}

void CollectUIPage::JingYanTx(Object& from) {
	PATCHABLE(CollectUIPage::JingYanTx, this, from);
	JingYanTX::Fly(from, level->object());
}

void CollectUIPage::GetIntoBattle(CollectPlaneItem& item) {
	PATCHABLE(CollectUIPage::GetIntoBattle, this, item);
	m_controller->reqThirdEquipment(item.entry().row->id, collectType, zhenR,
	                                item.object().at<Button>("ban_shangzhen"));
}

void CollectUIPage::GetIntoBattleOK(int item, int category, int number) {
	PATCHABLE(CollectUIPage::GetIntoBattleOK, this, item, category, number);
	// slot points to a member, so the one assignment serves all categories by writing the field
	// that belongs to this one. A number that no lineup has changes nothing.
	for (auto& lineup : SavedData::s_instance->lineupDatas)
		if (lineup.id == number) lineup.*CollectKind::of(category).slot = item;
	ShowLineup();
}

void CollectUIPage::ShowLineup() {
	PATCHABLE(CollectUIPage::ShowLineup, this);
	collectPlane->ShangzIng();
	// Hiding goes by what a cell holds, so it is decided anew once the lineup has changed the
	// cells.
	Filter();
}
