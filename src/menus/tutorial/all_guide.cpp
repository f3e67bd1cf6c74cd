/*
 * Runs the tutorial outside the lessons by reading table rows: G::guide holds the stage, Step the
 * row, and the row's type picks its entry in kinds. JudgeGuide begins or resumes a stage in the
 * lobby, GoOn moves to a row and JudgeDialogue carries it out, often through Lead and LeadTo,
 * which wait for a button and keep the light on it. Report sends a finished stage; once the server
 * agrees, the stage rises by one and JudgeGuide takes over again. Explain borrows all this for
 * other stages, while before keeps the player's own until StopExplaining puts it back.
 */
#include "tutorial/all_guide.h"

#include "engine/platform/preferences.h"
#include "framework/framework.h"
#include "net/http_client.h"
#include "net/records/player.h"
#include "phone/analytics.h"
#include "widgets/guide_talk.h"
#include "widgets/help_ui_panel.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"

using G = GlobalVariables;

namespace {

constexpr std::string_view yard = "MainUIPage(Clone)/btn_main/btn_xunlianchang/btn",
                           duel = "MainUIPage(Clone)/btn_main/btn_rongyaoduijue/main_dh_rongyaoduijue";

// Where each stage begins in the lobby; with words when it has some to begin with.
struct Start {
	int stage;
	std::string_view button;
	bool talks = false;
	float turn = 0;  // of the arrow, where there is no room above the button
	int again = 0;   // the step with which it goes on when the player comes back from where it has led him
};
constexpr Start starts[] = {{HomeGuide::StarBoxes, "MainUIPage(Clone)/btn_astrology"},
                            {HomeGuide::Heroes, "MainUIPage(Clone)/btn_enchanter"},
                            {HomeGuide::Stronger, "MainUIPage(Clone)/btn_up/btn", false, 0, 5},
                            {HomeGuide::Duel, duel, true},
                            {HomeGuide::SignIn, "MainUIPage(Clone)/group_sidebar/bg_signin/btn_signin", false, 90},
                            {HomeGuide::FirstWeek, "", true, 0, 6}};

Object* topPage() {
	auto& pages = UIPage::currentPageNodes();
	return pages.empty() ? nullptr : pages.back()->gameObject.get();
}

// Climbs to the child of Home or PopupRoot, or to the root when neither lies above. The part may
// itself be the page.
const Object& pageOf(const Object& part) {
	const Object* page = &part;
	auto isPage = [&] {
		return !page->parent() || page->parent()->name() == "Home" || page->parent()->name() == "PopupRoot";
	};
	while (!isPage()) page = page->parent();
	return *page;
}

}  // namespace

// What a row does. Most end the talk with a light on a button, some on a part of the thing that the page has picked.
struct AllGuide::Kind {
	// With act set, act does the whole row. With null, Lead goes to button, and turn is used as
	// well.
	int type;
	std::string button;
	void (AllGuide::*act)(const ValGuide& row) = nullptr;
	float turn = 0;  // of the arrow
};
const AllGuide::Kind AllGuide::kinds[] = {
    {1, "", &AllGuide::Talk},
    {18, "", &AllGuide::LightArea},
    {20, "", &AllGuide::ShowTask},
    {21, "", &AllGuide::LightWayOut},
    {23, "*/hero/ban_touxiangkuang"},
    {24, "*/btn_xiangqing"},
    {25, "HeroUICollect(Clone)/btn_main/btn_faqiu"},
    {28, "MainUIPage(Clone)/lefticons/main_btn_7day"},
    {32, "", &AllGuide::LightStep},
    {33, std::string(duel)},
    {34, "", &AllGuide::OpenDetails},
    {35, "", &AllGuide::OpenHelp},
    {37, "MainUIPage(Clone)/btn_awaken"},
    {38, "AwakenUIMain(Clone)/btn_help", nullptr, 90},
    {39, "AwakenUIMain(Clone)/awaken_btn_kongzhiban/awaken_ban_shuxing/awaken_btn_jinjieanniu"},
    {40, "MainUIPage(Clone)/btn_talent"},
    {41, "HeroUIGenius2(Clone)/btn_help", nullptr, 90},
};

void AllGuide::Awake() {
	JudgeGuide();
}

// --- a stage begins, and ends ---

void AllGuide::JudgeGuide() {
	PATCHABLE(AllGuide::JudgeGuide, this);
	// This comes ahead of the test for skipped, since a player who has skipped the tutorial can be
	// given explanations, too.
	if (G::guide >= Hearth && !isAtWork()) StopExplaining();  // he came back without having heard all of it
	if (G::guidetype == G::skipped || isReporting || G::guide < 1 || G::guide > FirstWeek) return;
	if (begun == G::guide && isAtWork()) return;
	StopExplaining();
	// The row reached decides below whether to resume, but only within the same stage: a row
	// number of the stage before would mean nothing here.
	int reached = std::exchange(Step, 1);
	if (std::exchange(begun, G::guide) != G::guide) reached = 1;
	bool hasHeard = heard == std::pair(OwnPlayer::user().m_uid, G::guide);
	if (G::guide < FirstDuel) return Lead(std::string(yard));
	if (G::guide == FirstDuel) {  // first to the yard, for the box, then off
		// While the box is unclaimed the calls alternate: false turns to true and leads to the
		// yard, the next call turns it back and leads to the duel. Once m_box2 is 1 it is the duel
		// every time.
		toBox = !toBox && OwnPlayer::user().m_box2 != 1;
		area = toBox ? yard : duel;
		return toBox && !hasHeard ? GoOn(Step) : Lead(area);
	}
	// The result is used unchecked, so each stage after FirstDuel up to FirstWeek needs its entry
	// in starts.
	auto& start = *std::ranges::find(starts, G::guide, &Start::stage);
	area = start.button;
	// One row early is enough: again is 5 for Stronger, so whoever had reached row 4 goes on at
	// row 5, and whoever was at row 3 starts over.
	if (start.again && reached >= start.again - 1) return GoOn(start.again);
	start.talks && !hasHeard ? GoOn(Step) : Lead(area, {.turn = start.turn});
}

void AllGuide::Explain(int guide) {
	PATCHABLE(AllGuide::Explain, this, guide);
	// Ends an explanation that is still running. Otherwise its stage would be kept in before, and
	// the player's own would be lost.
	StopExplaining();
	before = G::guidetype == G::skipped ? int(Done) : G::guide;
	G::guide = guide;
	GoOn(1);
}

// Whatever it was about: the player is where he was before.
void AllGuide::StopExplaining() {
	PATCHABLE(AllGuide::StopExplaining, this);
	StopPointing();
	ClosePanel();
	if (Object* help = object().find("main(Clone)")) help->setActive(false);
	// A stage of the tutorial proper keeps its number and its Step, which JudgeGuide needs to
	// resume it.
	if (G::guide < Hearth) return;
	G::guide = std::exchange(before, std::nullopt).value_or(Done);
	Step = 1;
}

void AllGuide::Guide(std::function<void()> next) {
	PATCHABLE(AllGuide::Guide, this, next);
	// While a report is under way no second one starts; next then runs when that one is answered,
	// in place of an earlier next.
	afterReport = std::move(next);
	Report(true);
}

void AllGuide::Report(bool goesOn) {
	if (!isReporting) start(SendGuidePost(G::guide, goesOn));
}

Routine AllGuide::SendGuidePost(int done, bool goesOn) {
	PATCHABLE_ROUTINE(AllGuide::SendGuidePost, this, done, goesOn);
	ReqThirdGuide request;
	if (done > Done)
		request.openguide = done + 1;
	else
		request.type = G::guidetype, request.guide = done + 1;
	isReporting = true;
	auto answer = co_await HttpClient::Call<RespThirdGuide>("/guide", request);
	isReporting = false;
	// Looked up after the wait, because an explanation may have begun or ended meanwhile. While
	// one runs, the player's own stage lies in before, and that is the one to raise.
	int& stage = before ? *before : G::guide;
	if (answer.code != 200)
		NoticeUtils::PromptTip(object(), codeText(answer.code));
	else if (done <= Done && stage == done) {
		if (AnalyticsReporter::instance) AnalyticsReporter::instance->SetCourse(answer.guide);
		// Reached only while the stage is still the one reported, so a late answer can't push a
		// newer stage on.
		++stage;
		Step = 1;
	}
	// Emptied before the call, so that next may ask for another report itself. It runs after a
	// refusal, too.
	if (auto next = std::exchange(afterReport, nullptr)) next();
	constexpr double breath = 8;
	// Without this pause a refused report would soon be repeated: JudgeGuide leads to the missing
	// button again, and LeadTo reports again.
	if (!goesOn && answer.code != 200) co_await seconds(breath);  // nobody asked for this report
	if (lobby()) JudgeGuide();
}

// --- the rows ---

void AllGuide::GoOn(int step) {
	PATCHABLE(AllGuide::GoOn, this, step);
	Step = step;
	StopPointing();
	ClosePanel();
	LoadGuidePanel();
	JudgeDialogue();
}

void AllGuide::NextStep() {
	constexpr int task = 20;
	auto* row = GlobalConfigureTable::GetGuide(G::guide + 1, Step);
	// Counts only while the current row is a task; on another row nothing moves.
	if (row && row->type == task) GoOn(Step + 1);
}

// A row that is missing leaves the player to himself.
void AllGuide::JudgeDialogue() {
	PATCHABLE(AllGuide::JudgeDialogue, this);
	if (hasEnded()) return;
	// Rows are kept under the stage plus one: with G::guide at 3, those of guide 4 are read. A
	// missing row is looked up as type 0, which kinds doesn't have, and so ends at the warning.
	auto* row = GlobalConfigureTable::GetGuide(G::guide + 1, Step);
	auto* kind = std::ranges::find(kinds, row ? row->type : 0, &Kind::type);
	if (kind != std::end(kinds)) return kind->act ? (this->*kind->act)(*row) : Lead(kind->button, {.turn = kind->turn});
	logWarning("the guide has no row {}.{}", G::guide + 1, Step);
	StopPointing();
	ClosePanel();
}

bool AllGuide::hasEnded() {
	constexpr struct { int stage, step; } ends[] = {{FirstWeek, 12}, {Hearth, 5}, {Garden, 14}, {Strength, 8}};
	if (std::ranges::none_of(ends, [](auto& end) { return end.stage == G::guide && end.step == Step; })) return false;
	if (G::guide == Strength) {
		Preferences::setInt("qh_" + OwnPlayer::user().m_uid, 1);
		Preferences::save();
	}
	// Report takes its number from G::guide, so it has to come before StopExplaining, which may
	// put another stage there.
	if (G::guide == Strength || G::guide == FirstWeek) Report(false);
	StopExplaining();
	if (lobby()) JudgeGuide();
	return true;
}

void AllGuide::Talk(const ValGuide& row) {
	PATCHABLE(AllGuide::Talk, this, row);
	StopPointing();
	if (!panel) LoadGuidePanel();
	// Step moves on before the words are shown: while row 3 is read, Step is 4. JudgeDialogue can
	// then simply go on when the talk ends, and SkipTalk looks at Step - 1. A row that can't be
	// shown gives way to the next at once.
	++Step;
	if (!panel || !panel->at<GuideTalk>("dialog_panel").Show(row)) return JudgeDialogue();
	panel->at("renwukuang").setActive(false);
}

// To the row that the one which is being read names.
void AllGuide::SkipTalk() {
	auto* row = GlobalConfigureTable::GetGuide(G::guide + 1, Step - 1);
	auto* to = row ? GlobalConfigureTable::GetGuideById(row->skip) : nullptr;
	// The jump stays within the stage. Without a valid target it goes on with the row after the
	// one being read.
	if (to && to->guide == row->guide) Step = to->step;
	JudgeDialogue();
}

void AllGuide::LightArea(const ValGuide&) {
	// Kept in a static, so it outlives this component, and JudgeGuide can go straight to the light
	// next time.
	heard = {OwnPlayer::user().m_uid, G::guide};
	Lead(area);
}

void AllGuide::ShowTask(const ValGuide& row) {
	PATCHABLE(AllGuide::ShowTask, this, row);
	// Lead closes the panel, so the one with the task has to be made afterwards.
	Lead("*/ban");
	if (!panel) LoadGuidePanel();
	if (!panel) return;
	panel->at("dialog_panel").setActive(false);
	panel->at("renwukuang").setActive(true);
	setText(*panel, "renwukuang/Text", row.target);
	setText(*panel, "renwukuang/targettext", "0");
	setText(*panel, "renwukuang/shuliang", "/1");
}

void AllGuide::LightWayOut(const ValGuide&) {
	// In other stages the light falls on the area that was set before.
	if (G::guide == StarBoxes) area = "AstrologyUIMain(Clone)/close";
	if (G::guide == Heroes) area = "HeroUICollect(Clone)/return_btn";
	Lead(area, {.turn = -90});
}

void AllGuide::OpenDetails(const ValGuide&) {
	if (Object* way = find("AstrologyUIMain(Clone)/ViewUIPackage/guideexit")) way->setActive(true);
	Lead("AstrologyUIMain(Clone)/ViewUIPackage/exit");
}

// The one that the player has come to; it may lead anywhere.
void AllGuide::LightStep(const ValGuide&) {
	StopPointing();
	ClosePanel();
	// LeadTo asks this in each frame, so the light moves when another step becomes the first one
	// visible. Step 1 is looked for under 01, step 7 under 07.
	auto shown = [this]() -> Object* {
		for (int step = 1; step <= 7; ++step)
			if (Object* go = find(fmt::format("PopupRoot/MainUIUpQuest(Clone)/0{}/go", step));
			    go && go->isActiveInTree())
				return go;
		return nullptr;
	};
	start(LeadTo(shown, {}, NextRow), "Lead");
}

// It brings its own light.
void AllGuide::OpenHelp(const ValGuide&) {
	ClosePanel();
	HelpUIPanel::over(object(), "main");
}

// --- what it shows ---

void AllGuide::LoadGuidePanel() {
	PATCHABLE(AllGuide::LoadGuidePanel, this);
	Object& over = UIRoot::Instance && UIRoot::Instance->popupRoot ? *UIRoot::Instance->popupRoot : object();
	Object* made = ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/GuideUI/homeGuide", over);
	if (!made) return;
	// A panel that is still there isn't destroyed here, so callers close it first or check that
	// there is none. Update fills in ground with the page then on top.
	panel = *made;
	ground = nullptr;
	auto& talk = panel->at<GuideTalk>("dialog_panel");
	talk.wentOn.add(this, &AllGuide::JudgeDialogue);
	talk.skipped.add(this, &AllGuide::SkipTalk);
}

void AllGuide::ClosePanel() {
	if (panel) panel->destroy();
	panel = nullptr;
}

// Whatever hides the page takes along what was said about it. Which one that is shows after it has been opened.
void AllGuide::Update() {
	if (!panel) return;
	if (!ground) ground = topPage();
	if (ground && !ground->isActiveInTree()) ClosePanel();
}

void AllGuide::PointAt(Object& target, const Spotlight::Look& look) {
	PATCHABLE(AllGuide::PointAt, this, target, look);
	if (panel && panel->at("dialog_panel").isActive()) return;  // he shall hear it out
	if (!pageOf(target).isActive()) return;                     // its answer came when he had left
	StopPointing();
	// With Nothing, a button that doesn't show in time changes neither row nor stage.
	start(LeadTo([button = Ref(target)] { return button.get(); }, look, Nothing), "Lead");
}

void AllGuide::Light(Object& target, const Spotlight::Look& look) {
	Spotlight::Look mine = look;
	mine.blocks = false;
	if (UIRoot::Instance) mine.over = UIRoot::Instance->popupRoot;
	Spotlight::pointAt(target, mine);
	if (!panel) return;
	panel->at("dialog_panel").setActive(false);
	panel->setAsLastSibling();  // the task stays readable
}

void AllGuide::StopPointing() {
	PATCHABLE(AllGuide::StopPointing, this);
	stopRoutine("Lead");
	Spotlight::end();
}

void AllGuide::Lead(std::string path, Spotlight::Look look) {
	PATCHABLE(AllGuide::Lead, this, path, look);
	StopPointing();
	ClosePanel();
	// A missing button of the lobby ends the stage; elsewhere the next row is tried. An empty
	// path, as FirstWeek has in starts, is found nowhere and so leads to the next row after the
	// wait.
	auto otherwise = path.starts_with("MainUIPage(Clone)") ? EndStage : NextRow;
	start(LeadTo([this, path = std::move(path)] { return find(path); }, look, otherwise), "Lead");
}

// A page may still be filling, and lists move what they hold.
Routine AllGuide::LeadTo(std::function<Object*()> find, Spotlight::Look look, Otherwise otherwise) {
	constexpr double patience = 1.5;
	auto isThere = [&] {
		Object* button = find();
		return button && button->isActiveInTree();
	};
	// Noted before the wait: if another page is on top afterwards, the player has gone elsewhere,
	// and the row mustn't move on behind his back.
	auto* page = topPage();
	bool wasThere = co_await until(isThere, patience);
	// Looks the button up in each frame, but lights it only when it is a different object from the
	// last. The loop ends once the button is gone or hidden.
	for (Object* lit = nullptr; isThere(); co_await nextFrame())
		if (Object* button = find(); std::exchange(lit, button) != button) Light(*button, look);
	// A button that was lit and then went doesn't move the row on; only one that failed to show
	// within 1.5 seconds does.
	if (otherwise == NextRow && !wasThere && page == topPage()) GoOn(Step + 1);
	// This also holds for a button that was lit and has gone while the lobby stayed.
	if (otherwise != EndStage || !lobby()) co_return;
	if (G::guide >= Hearth)
		StopExplaining();
	else if (G::guide >= FirstDuel)  // those count when they have been taken
		Report(false);
}

Object* AllGuide::find(std::string_view path) const {
	if (path.starts_with("*/")) return thing ? thing->find(path.substr(2)) : nullptr;
	if (path.empty()) return nullptr;
	// PopupRoot is looked for beside this object, hence from its parent.
	Object* root = path.starts_with("PopupRoot/") ? object().parent() : &object();
	return root ? root->find(path) : nullptr;
}

Object* AllGuide::lobby() const {
	Object* page = object().find("MainUIPage(Clone)");
	return page && page->isActiveInTree() ? page : nullptr;
}

// In the lobby.
bool AllGuide::isAtWork() const {
	if (!lobby()) return false;
	// A panel without a ground hasn't been through Update yet and is taken to lie on the lobby.
	if (panel && (!ground || ground == lobby())) return true;
	auto* light = Spotlight::current();
	for (Object* o = light ? light->target() : nullptr; o; o = o->parent())
		if (o == lobby()) return o->isActiveInTree();
	return false;
}
