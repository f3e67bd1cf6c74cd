/*
 * Shows how far the player has come in the two sets of lessons, hands out a box for each and leads
 * to the pages where lessons are chosen. Refresh draws bar and boxes from the stage, or from the
 * list of finished chapters once the tutorial has been skipped, and then lights what comes next. A
 * tap on a box goes through the controller, whose answers change the shared player state and call
 * Refresh again.
 */
#include "tutorial/room_ui_training.h"

#include "net/records/heroes.h"
#include "net/records/player.h"
#include "tutorial/lesson_start.h"
#include "widgets/home_guide.h"
#include "widgets/own_player.h"
#include "widgets/spotlight.h"

using G = GlobalVariables;

namespace {

constexpr int firstBox = 1, secondBox = 2;
constexpr int lessonsOfASet = 4;
constexpr std::string_view boxes = "jindu/btn_jiangli/";

// Gives a reference, so that OnBox can set the flag through it.
int& claimedFlag(int box) {
	return box == firstBox ? OwnPlayer::user().m_box1 : OwnPlayer::user().m_box2;
}

// Lessons only: the first box counts among the tutorial's steps, too.
int finished() {
	int count = 0;
	for (int chapter : finishedLessons())
		count += chapter >= G::Walk && chapter <= G::StrongerSpells && chapter != G::FirstBox;
	return count;
}

std::string closedBox(int box) {
	return fmt::format("{}btn_jiangli_0{}", boxes, box);
}
std::string openBox(int box) {
	return fmt::format("{}btn_jiangli_on{}", boxes, box);
}

}  // namespace

class RoomUITraining::Controller : public PageController<RoomUITraining> {
public:
	using PageController::PageController;

	void Boxaward(int box, Button& tapped) {
		PATCHABLE(RoomUITraining::Controller::Boxaward, this, box, tapped);
		request("/boxaward", ReqThirdBoxaward {.type = box}, &Controller::OnBox, box)
		    .lock(tapped)
		    .onRefused([this, box](int code) {
			    showText(codeText(code));
			    // Remembered so that PointAtNext passes this box over; otherwise the light would
			    // go straight back to what has just been refused.
			    m_iview->refused = box;
			    m_iview->PointAtNext();
		    });
	}

private:
	void OnBox(const RespThirdBoxaward& answer, int box) {
		// Set before Refresh, which draws the box from this flag.
		claimedFlag(box) = 1;
		if (box == firstBox) Guide();
		m_iview->Refresh();
		constexpr int firstReward = 15, secondReward = 16;
		// The table row is needed even when the answer names a reward: without it no reward page
		// opens. Its num stands in when the answer names none.
		if (auto* row = GlobalConfigureTable::StrDic.find(box == firstBox ? firstReward : secondReward))
			UIPage::ShowPage("PublicUIRewardPage", answer.reward.empty() ? row->num : answer.reward);
	}

	// The box is a step of the tutorial. Unheard it does no harm: the next lesson can be taken without it.
	void Guide() {
		PATCHABLE(RoomUITraining::Controller::Guide, this);
		request("/guide", ReqThirdGuide {.type = G::guidetype, .guide = G::FirstBox}, &Controller::OnGuide);
	}
	void OnGuide(const RespThirdGuide& answer) {
		// For a player who has skipped, an empty answer leaves the list as it was. Otherwise the
		// stage moves only from Spells to the box, so a late answer can't set back one who is
		// already further on.
		if (G::guidetype == G::skipped)
			G::guides = answer.guide.empty() ? G::guides : answer.guide;
		else if (G::guide == G::Spells)
			G::guide = G::FirstBox;
		m_iview->Refresh();
	}
};

RoomUITraining::RoomUITraining() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/Prefabs/RoomUI/RoomUITraining";
	PATCHABLE_CONSTRUCTOR(RoomUITraining);
}
// The Controller is complete only here, and the unique_ptr needs that to delete it.
RoomUITraining::~RoomUITraining() = default;

void RoomUITraining::Awake(Object& go) {
	PATCHABLE(RoomUITraining::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	static constexpr Label labels[] = {{"achievement_text_chengjiu", "RoomUITraining_xunlianchang"},
	                                   {"text_tips", "RoomUITraining_suoyouguanka"},
	                                   {"text_tips2", "RoomUITraining_ps"},
	                                   {"btn_xinshoujiaoxue/text_ban", "RoomUITraining_xinshoujiaoxue"},
	                                   {"btn_gaojiejiaoxue/text_ban", "RoomUITraining_gaojiejiaoxue"},
	                                   {"btn_mofaxunlian/text_ban", "RoomUITraining_mofaxunlian"},
	                                   {"btn_danrenlianxi/text_ban", "RoomUITraining_danrenlianxi"},
	                                   {"jindu/btn_jiangli/text_quanli_03", "strengthen_soon"}};
	fillLabels(go, labels);
	at<Image>("btn_mofaxunlian/btn_image").setMaterial({"grey", {}, {}});
	onClick("btn_xinshoujiaoxue", [] { ShowPage("RoomUIFirstStart"); });
	onClick("btn_gaojiejiaoxue", [] { ShowPage("RoomUISecondStart"); });
	onClick("btn_danrenlianxi", this, &RoomUITraining::Practise);
	onClick("return_btn", this, &RoomUITraining::Leave);
	for (int box : {firstBox, secondBox})
		for (auto& path : {closedBox(box), openBox(box)})
			onClick(path, [this, box, path] { m_controller->Boxaward(box, at<Button>(path)); });
}

void RoomUITraining::Refresh() {
	PATCHABLE(RoomUITraining::Refresh, this);
	// What was being explained in the lobby has a stage of its own.
	if (auto* guide = gameObject->parent()->get<HomeGuide>(); guide && G::guide >= HomeGuide::Hearth)
		guide->StopExplaining();
	// A refused box gets its light back with the next Refresh.
	refused = 0;
	CatchUp();
	PointAtNext();
}

void RoomUITraining::CatchUp() {
	PATCHABLE(RoomUITraining::CatchUp, this);
	ShowProgress();
	for (int box : {firstBox, secondBox}) Show(box);
}

// The choice lies beside the page, over all others.
void RoomUITraining::Hide() {
	PATCHABLE(RoomUITraining::Hide, this);
	if (DifficultyChoice) DifficultyChoice->setActive(false);
	UIPage::Hide();
}

void RoomUITraining::ShowProgress() {
	PATCHABLE(RoomUITraining::ShowProgress, this);
	auto& bar = at<Image>("jindu/jindutiao");
	int count = finished();
	if (G::guidetype == G::skipped) {
		// The first four lessons are worth .05 each, the next ones .07: three give .15, six give
		// .2 + 2 * .07 = .34, and all eight fill the bar to .5.
		bar.setFillAmount(count < lessonsOfASet       ? float(count) * .05f
		                  : count < 2 * lessonsOfASet ? .2f + float(count - lessonsOfASet) * .07f
		                                              : .5f);
		Open("btn_gaojiejiaoxue", count >= lessonsOfASet);
		Open("btn_danrenlianxi", count >= 2 * lessonsOfASet);
		return;
	}
	// The same scale, read from the stage: two stages after FirstBox give .34. Up to Story the bar
	// stays as it is. The buttons are opened and closed only for a player who has skipped.
	if (G::guide > G::StrongerSpells)
		bar.setFillAmount(.5f);
	else if (G::guide >= G::FirstBox)
		bar.setFillAmount(.2f + float(G::guide - G::FirstBox) * .07f);
	else if (G::guide > G::Story)
		bar.setFillAmount(float(G::guide) * .05f);
}

void RoomUITraining::Open(std::string_view button, bool on) {
	at<Button>(button).setInteractable(on);
	at(button).at<Image>("btn_image").setMaterial({on ? "" : "grey", {}, {}});
}

RoomUITraining::BoxState RoomUITraining::stateOf(int box) const {
	// The flag goes before all progress, so a claimed box stays open.
	if (claimedFlag(box) == 1) return Claimed;
	// After skipping, the number of lessons counts and not which ones: 4 for the first box, 8 for
	// the second.
	if (G::guidetype == G::skipped) return finished() >= box * lessonsOfASet ? Claimable : Locked;
	return G::guide >= (box == firstBox ? G::Spells : G::StrongerSpells) ? Claimable : Locked;
}

void RoomUITraining::Show(int box) {
	PATCHABLE(RoomUITraining::Show, this, box);
	constexpr std::string_view lights[] = {"storeUI_dh_baoxianglight", "storeUI_dh_baoxianglight (1)"};
	// Indexed by the state, so the order here and that of BoxState have to agree.
	constexpr std::string_view captions[] = {"RoomUITraining_50", "RoomUITraining_264",
	                                         "PublicUIactivityPage_yiLingQu"};
	auto state = stateOf(box);
	at(closedBox(box)).setActive(state != Claimed);
	at(openBox(box)).setActive(state == Claimed);
	at(std::string(boxes) + std::string(lights[box - 1])).setActive(state == Claimable);
	setText(fmt::format("{}text_quanli_0{}", boxes, box), textOf(captions[state]));
}

void RoomUITraining::PointAtNext() {
	PATCHABLE(RoomUITraining::PointAtNext, this);
	// A refusal may arrive when the page is already hidden; then there must be no light on it.
	if (G::guidetype == G::skipped || G::guide > G::StrongerSpells || !gameObject->isActiveInTree()) return;
	auto isWaiting = [this](int box) { return stateOf(box) == Claimable && refused != box; };
	Spotlight::Look look;
	look.blocks = false;              // he may do something else first
	std::string next = "return_btn";  // the lobby has more to show
	// The order matters: at Spells an unclaimed first box comes before the second set, but once it
	// is claimed or refused the next branch leads on to that set. From StrongerSpells on only the
	// second box is left, and after it the way out.
	if (G::guide < G::Spells)
		next = "btn_xinshoujiaoxue/btn_image";
	else if (G::guide == G::Spells && isWaiting(firstBox))
		next = closedBox(firstBox);
	else if (G::guide < G::StrongerSpells)
		next = "btn_gaojiejiaoxue/btn_image";
	else if (isWaiting(secondBox))
		next = closedBox(secondBox);
	// There is no room above them.
	if (next == "return_btn") look.turn = 180;
	if (next.starts_with(boxes)) look.turn = 90;
	Spotlight::pointAt(at(next), look);
}

void RoomUITraining::Leave() {
	PATCHABLE(RoomUITraining::Leave, this);
	// Just at StrongerSpells the lobby is opened by name; at other stages the page is only closed.
	if (G::guide != G::StrongerSpells) return ClosePage(this);
	ShowPage("MainUIPage");
}

void RoomUITraining::Practise() {
	PATCHABLE(RoomUITraining::Practise, this);
	// Made at the first tap and kept for later ones. If that fails, nothing opens and the next tap
	// tries again.
	if (!DifficultyChoice)
		if (Object* made = ResourceMgr::Instance().CreateGameObject(
		        "NoHotFix/privateRes/Prefabs/RoomUI/RoomUITrainingDifficultyChoice", *gameObject->parent()))
			DifficultyChoice = *made;
	if (!DifficultyChoice) return;
	DifficultyChoice->setActive(true);
	// Pages may have been put over it since the last time, so it is raised at each tap.
	DifficultyChoice->setAsLastSibling();
}
