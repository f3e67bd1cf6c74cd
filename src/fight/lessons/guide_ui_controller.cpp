/*
 * Runs a lesson as a chain of table rows. next() clears the last row through init(), looks for the
 * following step and gives it to load(), which begins it; Update() then asks each frame, through
 * UpdateData(), whether it is done, and the buttons wired in Start() can end it too. When no row
 * is left, endChapter() reports and either leaves or goes on with the next chapter. step and
 * val_guide say where the lesson stands.
 */
#include "lessons/guide_ui_controller.h"

#include "engine/canvas/screen.h"
#include "framework/controls/long_press.h"
#include "framework/utils/time_utils.h"
#include "hud/battle.h"
#include "hud/leave_match.h"
#include "hud/lesson_report.h"
#include "match/place.h"
#include "match/role_bar_controller.h"
#include "match/window_controller.h"
#include "widgets/spotlight.h"

using G = GlobalVariables;
using Match = MapDataContent;

// Not in Awake: the screen that this lies over isn't known to the fight yet.
void GuideUIController::Start() {
	PATCHABLE(GuideUIController::Start, this);
	gameController = object().getInParents<GameController>();
	gameUI = gameController->GetWindowController().GetGameUI();
	arrow = gameUI->at("arrow");
	renwukuang = object().at("renwukuang");
	hint = object().at("hint");
	startTime = TimeUtils::GetServerTime();
	talk = object().at("dialog_panel").getOrAdd<GuideTalk>();
	talk->wentOn.add([this] { next(); });
	talk->skipped.add([this] { skip(); });
	onClick(object(), "GuideUIView/btn_queding", this, &GuideUIController::next);
	onClick(object(), "btn_leave", this, &GuideUIController::ask);
	onClick(object(), "leave/btn_yes", this, &GuideUIController::tuichu);
	onClick(object(), "leave/btn_no", [this] { object().at("leave").setActive(false); });
	onClick(*gameUI, "zhezhao", this, &GuideUIController::endPan);
	for (auto [button, use] : {std::pair("btn_change", Lock), {"btn_pugong", Attack}, {"btn_flash", Flash}})
		gameUI->at(button).getOrAdd<Button>().onClick([this, use = use] { Pressed(use); });
	gameUI->at("btn_skill_01").getOrAdd<LongPressOrClickEventTrigger>().onClick.add([this] { Pressed(Skill); });
	// A flash always ends at the same place here, so it is there for the one lesson about it.
	gameUI->at("btn_flash").setActive(false);
	gameUI->at("btn_flash1").setActive(true);
	for (auto part : {"btn_qianming", "btn_chat"}) gameUI->at(part).setActive(false);

	struct Fence {
		Vec2 at;
		float turn;
	};
	auto build = [this](Fence fence) {
		Object& made = placeAsset("fight_item", "zhalan", *gameController->petPanel);
		made.setLocalPosition(fence.at);
		made.setRotation(fence.turn);
		fences.emplace_back(made);
	};
	// Built once, for the chapter the lesson starts with; load() only switches them on and off,
	// row by row.
	if (G::currentguide < G::FirstBox) {
		build({{360, 1352}, 90});
		build({{896, 2154}, 0});
	} else
		build({{1433, 2518}, 0});
	// Last, because the first row may use the panels, the talk and the fences at once.
	next();
}

RoleBarController& GuideUIController::own() const {
	return *gameController->mainController;
}

RoleBarController* GuideUIController::opponent(int id) const {
	return gameController->GetRole(id);
}

// The window moves with the player; this keeps to the edges of the screen.
void GuideUIController::Update() {
	// Set only when it differs, not in every frame.
	if (auto* canvas = object().getInParents<Canvas>(); canvas && canvas->size() != object().size())
		object().setSize(canvas->size());
	UpdateData();
}

void GuideUIController::next() {
	PATCHABLE(GuideUIController::next, this);
	// After the match is over, a late button or answer can't start another row.
	if (!Match::isGame) return;
	init();
	// Steps may have gaps: with rows 1, 2 and 4, step 3 is passed over.
	while (++step <= GlobalConfigureTable::GetGuideStep(G::currentguide))
		if (auto* row = GlobalConfigureTable::GetGuide(G::currentguide, step)) return load(*row);
	endChapter();
}

void GuideUIController::skip() {
	PATCHABLE(GuideUIController::skip, this);
	auto* to = val_guide ? GlobalConfigureTable::GetGuideById(val_guide->skip) : nullptr;
	// One less, as next() counts up first: from step 3 to a row at step 8, step becomes 7. A
	// target in another chapter or further back is ignored, and the talk just goes on to the next
	// row.
	if (to && to->guide == G::currentguide && to->step > step) step = to->step - 1;
	next();
}

// Nothing of a row outlasts it.
void GuideUIController::init() {
	PATCHABLE(GuideUIController::init, this);
	// While this is null UpdateData() does nothing, so the lesson rests until load() sets it
	// again, for instance while a report is on its way.
	val_guide = nullptr;
	haveTarget = None;
	waited = 0;
	if (Spotlight::current()) Spotlight::end();
	for (auto panel : {"dialog_panel", "renwukuang", "hint", "GuideUIView"}) object().at(panel).setActive(false);
	arrow->setActive(false);
	// Some may be gone already, taken away with their box.
	for (auto& mark : marks)
		if (mark) mark->destroy();
	marks.clear();
	boxMarks.clear();
}

// Between his last word and the first row of the next chapter the player waits for nothing but the server.
void GuideUIController::endChapter() {
	PATCHABLE(GuideUIController::endChapter, this);
	if (!LessonReport::isDue()) return tuichu();
	LessonReport::send(object(), [this] {
		constexpr int lasts[] = {G::Spells, G::StrongerSpells};
		// The chapter is counted up only after this check: the two last ones end in the match's
		// end, and a lesson done by skipping covers a single chapter.
		if (G::guidetype == G::skipped || std::ranges::count(lasts, G::currentguide)) return tuichu();
		++G::currentguide;
		beginChapter();
	});
}

void GuideUIController::beginChapter() {
	PATCHABLE(GuideUIController::beginChapter, this);
	step = 0;
	// Before next(), since the first row may want to mark these boxes.
	if (G::currentguide == G::Attack || G::currentguide == G::Strength) LoadBoxes();
	next();
}

void GuideUIController::LoadBoxes() {
	PATCHABLE(GuideUIController::LoadBoxes, this);
	constexpr int box = 1;
	for (auto& placement : Match::mapBuilds) {
		auto* type = GlobalConfigureTable::builds.find(placement.buildId);
		if (!type || type->typeid_ != box) continue;
		// Boxes still standing from an earlier chapter are kept. If one can't be built, its entry
		// stays empty, and markBoxes() passes over it.
		if (auto& known = gameController->boxList[placement.id]; !known)
			if (Object* made = gameController->GetBuildController().BuildClone(placement, *type)) known = *made;
	}
}

void GuideUIController::ask() {
	PATCHABLE(GuideUIController::ask, this);
	object().at("leave").setActive(true);
	object().at("leave").setAsLastSibling();
}

void GuideUIController::tuichu() {
	PATCHABLE(GuideUIController::tuichu, this);
	// The flag is global and would outlast this match.
	G::isTriggerEnter = false;
	leaveMatch(object());
}
