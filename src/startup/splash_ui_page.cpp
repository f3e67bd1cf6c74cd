/*
 * Runs two pages in a row. The notice counts seconds in a routine and then opens the splash page,
 * which asks for the opening story as soon as it awakes. The splash page also has a routine for
 * changing tips and a controller for the version request.
 */
#include "startup/splash_ui_page.h"

#include "engine/core/random.h"
#include "framework/scene_switch.h"
#include "net/page_controller.h"
#include "net/records/account.h"
#include "startup/start_cs.h"
#include "tables/global_configure_table.h"

class SplashUIPage::Controller : public PageController<SplashUIPage> {
public:
	using PageController::PageController;

	// Nothing follows from the answer.
	void reqThirdCheckVersion(bool isRetry) {
		PATCHABLE(SplashUIPage::Controller::reqThirdCheckVersion, this, isRetry);
		if (isRetry)
			retry<ReqThirdCheckVersion>();
		else
			request("/checkversion", ReqThirdCheckVersion {.platform = m_iview->PlatformID}, &Controller::OnVersion);
	}

private:
	void OnVersion(const RespThirdCheckVersion&) {}
};

SplashUIPage::SplashUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/Prefabs/LoadUI/PatchingUIPage";
	PATCHABLE_CONSTRUCTOR(SplashUIPage);
}

SplashUIPage::~SplashUIPage() = default;

void SplashUIPage::Awake(Object& go) {
	PATCHABLE(SplashUIPage::Awake, this, go);
	m_controller = std::make_shared<Controller>(this);
	// The switch is made only where the canvas has the UpdateTable root that is to be left;
	// elsewhere the page just stays.
	Object* canvas = App::instance().findByTag("MainCanvas");
	if (canvas && canvas->find("UpdateTable") && SceneSwitch::Load)
		SceneSwitch::Load(SceneSwitch::UpdateTable, SceneSwitch::Movie);
}

Routine SplashUIPage::Timer() {
	PATCHABLE_ROUTINE(SplashUIPage::Timer, this);
	auto& rows = GlobalConfigureTable::loadingDic;
	// The wait comes after each round, so the first tip shows at once. While the table is empty
	// nothing is picked, but the loop goes on and finds texts that are loaded later.
	for (;; co_await seconds(5))
		if (!rows.empty())
			setText("img_patching/patching_info", (rows.begin() + ptrdiff_t(Random::below(rows.size())))->text);
}

// --- the notice before it ---

LoadNoticeUIPage::LoadNoticeUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "Prefabs/UI/LoadUI/LoadNoticeUIPage";
	PATCHABLE_CONSTRUCTOR(LoadNoticeUIPage);
}

void LoadNoticeUIPage::Refresh() {
	PATCHABLE(LoadNoticeUIPage::Refresh, this);
	fream = 0;
}

void LoadNoticeUIPage::Awake(Object& go) {
	PATCHABLE(LoadNoticeUIPage::Awake, this, go);
	timer = UIRoot::Instance->start(Timer(), "LoadNotice", this);
}

Routine LoadNoticeUIPage::Timer() {
	PATCHABLE_ROUTINE(LoadNoticeUIPage::Timer, this);
	for (;;) {
		co_await seconds(1);
		// Five ticks raise fream from 0 to 5 and the sixth ends the notice, so it stays for about
		// six seconds. Refresh sets the count back to 0.
		if (fream < 5) {
			++fream;
			continue;
		}
		LoadNoticeEnd();
		co_return;
	}
}

void LoadNoticeUIPage::LoadNoticeEnd() {
	PATCHABLE(LoadNoticeUIPage::LoadNoticeEnd, this);
	UIRoot::Instance->stopRoutine(timer);
	ShowPage<SplashUIPage>();
}
