#include "startup/splash_ui_page.h"

#include <filesystem>
#include <random>

#include "engine/platform/settings.h"
#include "engine/platform/web_request.h"
#include "framework/scene_switch.h"
#include "net/page_controller.h"
#include "net/records/account.h"
#include "startup/start_cs.h"
#include "startup/update_manifest.h"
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
	Object* canvas = App::instance().findByTag("MainCanvas");
	if (canvas && canvas->find("UpdateTable") && SceneSwitch::Load)
		SceneSwitch::Load(SceneSwitch::UpdateTable, SceneSwitch::Movie);
}

Routine SplashUIPage::Timer() {
	PATCHABLE_ROUTINE(SplashUIPage::Timer, this);
	std::minstd_rand dice(std::random_device {}());
	auto& rows = GlobalConfigureTable::loadingDic;
	for (;; co_await seconds(5))
		if (!rows.empty())
			setText("img_patching/patching_info", (rows.begin() + ptrdiff_t(dice() % rows.size()))->text);
}

void SplashUIPage::Qudao() {
	PATCHABLE(SplashUIPage::Qudao, this);
	downloadPath = Settings::get("splash.patches", "http://127.0.0.1:3003/images/");
}

Routine SplashUIPage::DownloadResources() {
	PATCHABLE_ROUTINE(SplashUIPage::DownloadResources, this);
	std::string folder = Paths::persistentData();
	auto list = WebRequest::get(downloadPath + "/MD5.txt");
	while (!list->isDone()) co_await nextFrame();
	if (!list->ok()) co_return;
	auto changed =
	    UpdateManifest(list->body()).changedSince(UpdateManifest(Paths::readWhole(folder + "/MD5.txt")), folder);
	TotalLoaded = 0;
	for (auto& file : changed) {
		auto download = WebRequest::get(downloadPath + "/AssetBundles/" + file.name);
		while (!download->isDone()) co_await nextFrame();
		if (!download->ok() || !Paths::writeWhole(folder + "/" + file.name, download->body())) continue;
		++TotalLoaded;
		showProgress(changed.size());
	}
}

void SplashUIPage::showProgress(size_t of) {
	float part = float(TotalLoaded) / float(of);
	setText("img_patching/text_num", fmt::format("{:.0f}%", part * 100));
	at<Image>("img_patching/img_bar").setFillAmount(part);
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
