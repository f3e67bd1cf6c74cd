/*
 * Leads the player through the steps, one page at a time. Refresh shows none until the server has
 * answered; ShowStep then puts up the step it names, with its count, and either opens the reward
 * page or lets the tutorial go on. dataId is the step the player is on and pageId the one he sees,
 * which Turn moves ahead and back. The closing of a reward page also leads to ContinueGuide, so
 * the tutorial waits until the reward has been seen.
 */
#include "profile/main_ui_up_quest.h"

#include "engine/platform/preferences.h"
#include "framework/framework.h"
#include "net/page_controller.h"
#include "tables/global_configure_table.h"
#include "widgets/home_guide.h"
#include "widgets/own_player.h"
#include "widgets/public_ui_reward_page.h"

class MainUIUPQuest::Controller : public PageController<MainUIUPQuest> {
public:
	using PageController::PageController;

	void reqThirdGift() {
		PATCHABLE(MainUIUPQuest::Controller::reqThirdGift, this);
		if (isLost) return;  // a lost change makes all pages catch up, at once
		request("/strong", ReqValStrong {}, &Controller::OnStrong).onLost([this] {
			// Further losses during the pause are ignored, so one retry is waiting at a time.
			// tries isn't set back after a success, so the pause is worked out from all losses of
			// this controller.
			if (std::exchange(isLost, true)) return;
			m_iview->gameObject->delay(Changes::pauseAfter(++tries), [this] {
				// Has to be cleared before asking again, or reqThirdGift would return at once.
				isLost = false;
				reqThirdGift();
			});
		});
	}

private:
	void OnStrong(const RespValStrong& answer) { m_iview->ShowStep(answer); }
	bool isLost = false;
	int tries = 0;
};

MainUIUPQuest::MainUIUPQuest() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "NoHotFix/privateRes/prefabs/MainUI/MainUIUpQuest";
	// Added once for the life of the page, so the call may come while it is hidden; ContinueGuide
	// checks isActive for that reason.
	PublicUIRewardPage::closing.add(this, &MainUIUPQuest::ContinueGuide);
	PATCHABLE_CONSTRUCTOR(MainUIUPQuest);
}

MainUIUPQuest::~MainUIUPQuest() = default;

void MainUIUPQuest::Awake(Object& go) {
	PATCHABLE(MainUIUPQuest::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	for (int step = 1; auto& item : pageGame) {
		item = go.at<MainUIUPQuestItem>(fmt::format("0{}", step));
		item->SetData(step++);
	}
	onClick("But_close", this, &MainUIUPQuest::Close);
	onClick("next", [this] {
		if (pageId <= dataId) Turn(+1);
	});
	onClick("return", [this] {
		if (pageId > dataId) Turn(-1);
	});
}

void MainUIUPQuest::Refresh() {
	PATCHABLE(MainUIUPQuest::Refresh, this);
	// A dataId of 0 has no page of its own, so the first stands in for it.
	pageId = std::max(1, dataId);
	PageAllFlase();
	CatchUp();
}

void MainUIUPQuest::CatchUp() {
	PATCHABLE(MainUIUPQuest::CatchUp, this);
	m_controller->reqThirdGift();
}

// Every opening begins afresh.
void MainUIUPQuest::Hide() {
	PATCHABLE(MainUIUPQuest::Hide, this);
	UIPage::Hide();
	if (gameObject) gameObject->destroy();
}

MainUIUPQuestItem* MainUIUPQuest::page(int step) const {
	return step >= 1 && step <= int(pageGame.size()) ? pageGame[size_t(step - 1)].get() : nullptr;
}

void MainUIUPQuest::PageAllFlase() {
	PATCHABLE(MainUIUPQuest::PageAllFlase, this);
	for (auto& item : pageGame) item->object().setActive(false);
	for (auto part : {"tishi", "return"}) at(part).setActive(false);
}

void MainUIUPQuest::ShowStep(const RespValStrong& answer) {
	PATCHABLE(MainUIUPQuest::ShowStep, this, answer);
	int last = int(pageGame.size());
	// Worked out before both numbers are overwritten. With dataId 3 and pageId 4, an answer of 3
	// sets the page back to 3 and Turn leads to the preview of 4 again; an answer of 4 shows step
	// 4 as the player's own.
	bool looksAhead = dataId != 0 && pageId > dataId && answer.type == dataId;
	dataId = answer.type;
	if (dataId != 0) pageId = dataId;
	PageAllFlase();
	at("next").setActive(dataId < last);
	if (auto* shown = page(pageId)) {
		shown->object().setActive(true);
		shown->Preview(false);
	}
	if (auto* own = page(dataId)) own->ShowJind(answer.num);
	if (looksAhead) Turn(+1);
	if (answer.reward.empty()) return ContinueGuide();
	ShowPage<PublicUIRewardPage>(answer.reward);
	auto* step = GlobalConfigureTable::UpStrongerDic.find(dataId);
	// If the last step needs 5, a reward that comes with a count of 0 was for the step before, and
	// the button to go there stays.
	bool isOver = dataId == last && step && answer.num >= step->num;  // or it was the step before that was paid
	if (isOver) page(last)->object().at("go").setActive(false);
}

void MainUIUPQuest::Turn(int by) {
	PATCHABLE(MainUIUPQuest::Turn, this, by);
	bool isAhead = by > 0;
	PageAllFlase();
	// Kept between 1 and 7, the range in which page() has a slot to return.
	pageId = std::clamp(pageId + by, 1, int(pageGame.size()));
	auto* shown = page(pageId);
	shown->object().setActive(true);
	shown->Preview(isAhead);
	for (auto part : {"tishi", "return"}) at(part).setActive(isAhead);
	at("next").setActive(!isAhead);
}

// It doesn't open by itself again today.
void MainUIUPQuest::Close() {
	PATCHABLE(MainUIUPQuest::Close, this);
	// Must come before Hide: lesson() finds the guide by climbing from gameObject, which Hide
	// destroys.
	if (auto* guide = lesson()) guide->StopExplaining();
	Hide();
	// The uid in the key keeps players who share a device apart.
	Preferences::setInt("Stronger_" + OwnPlayer::user().m_uid, TimeUtils::dayOfMonth());
	ShowPage("MainUIPage");
}

// One lesson of the tutorial begins in the lobby and goes on in here, once the player has his reward.
HomeGuide* MainUIUPQuest::lesson() const {
	Object* canvas =
	    gameObject && GlobalVariables::guide == HomeGuide::Stronger ? gameObject->parent()->parent() : nullptr;
	Object* home = canvas ? canvas->find("Home") : nullptr;
	return home ? home->get<HomeGuide>() : nullptr;
}

void MainUIUPQuest::ContinueGuide() {
	PATCHABLE(MainUIUPQuest::ContinueGuide, this);
	constexpr int stepInHere = 2;
	if (auto* guide = isActive() ? lesson() : nullptr) guide->GoOn(stepInHere);
}
