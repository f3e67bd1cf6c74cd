/*
 * Plays the rows of the story one by one, with step as the place reached. The talk's events call
 * Next and Skip, which move step and let Dialogue show the row; after the last one the controller
 * reports the story, and the first set of lessons opens when the server accepts.
 */
#include "tutorial/guide_ui_page.h"

#include "net/records/player.h"
#include "widgets/guide_talk.h"
#include "widgets/models.h"

namespace {
constexpr int story = GlobalVariables::Story;
constexpr int light = 1;  // it shines after the first line
}  // namespace

class GuideUIPage::Controller : public PageController<GuideUIPage> {
public:
	using PageController::PageController;

	// One report at a time, and only as long as the story hasn't counted.
	void reqThirdGuide() {
		PATCHABLE(GuideUIPage::Controller::reqThirdGuide, this);
		// The story has counted before, so a player who sees it again goes on without a second
		// report.
		if (GlobalVariables::guide != 0) return UIPage::ShowPage("RoomUIFirstStart");
		if (std::exchange(m_iview->isReporting, true)) return;
		request("/guide", ReqThirdGuide {.type = GlobalVariables::guidetype, .guide = story}, &Controller::OnReported)
		    .onRefused([this](int code) { Failed(code); })
		    .onLost([this] { Failed(500); });
	}

private:
	void OnReported(const RespThirdGuide&) {
		m_iview->isReporting = false;
		GlobalVariables::guide = story;
		UIPage::ShowPage("RoomUIFirstStart");
	}
	void Failed(int code) {
		// Cleared so that the next tap can report again; the page stays on its last line.
		m_iview->isReporting = false;
		showText(codeText(code));
	}
};

GuideUIPage::GuideUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/Prefabs/GuideUI/guideUI";
	PATCHABLE_CONSTRUCTOR(GuideUIPage);
}
// Defined here because the unique_ptr needs the complete Controller to delete it.
GuideUIPage::~GuideUIPage() = default;

void GuideUIPage::Awake(Object& go) {
	PATCHABLE(GuideUIPage::Awake, this, go);
	// Has to exist before Dialogue, which reports at once if no row can be shown.
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	step = 1;
	isReporting = false;
	talk = at("dialog_panel").getOrAdd<GuideTalk>();
	talk->wentOn.add([this] { Next(); });
	talk->skipped.add([this] { Skip(); });
	onClick("yindao_dh_guang/btn_xiayibu", this, &GuideUIPage::LeaveLight);
	showOwnHero(at("yindao_dh_guang/30001_role"));
	setText("yindao_dh_guang/text_tips", textOf("guide_next"));
	Dialogue();
}

// A line that is missing from the tables holds nobody up.
void GuideUIPage::Dialogue() {
	PATCHABLE(GuideUIPage::Dialogue, this);
	auto* row = GlobalConfigureTable::GetGuide(story, step);
	if (row && talk->Show(*row)) return;
	if (step < GlobalConfigureTable::GetGuideStep(story)) {
		++step;
		Dialogue();
	} else
		m_controller->reqThirdGuide();
}

void GuideUIPage::Next() {
	PATCHABLE(GuideUIPage::Next, this);
	if (step >= GlobalConfigureTable::GetGuideStep(story)) return m_controller->reqThirdGuide();
	if (step++ == light) {
		talk->object().setActive(false);
		at("yindao_dh_guang").setActive(true);
	} else
		Dialogue();
}

void GuideUIPage::Skip() {
	PATCHABLE(GuideUIPage::Skip, this);
	auto* row = GlobalConfigureTable::GetGuide(story, step);
	auto* to = row ? GlobalConfigureTable::GetGuideById(row->skip) : nullptr;
	// Without a target the current line simply stays.
	if (!to) return;
	step = to->step;
	Dialogue();
}

void GuideUIPage::LeaveLight() {
	PATCHABLE(GuideUIPage::LeaveLight, this);
	step = 3;
	at("yindao_dh_guang").setActive(false);
	Dialogue();
}
