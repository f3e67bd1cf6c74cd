/*
 * Shows a set of lessons as cards and starts the one that is tapped. The two pages below differ in
 * the table they hand to the constructor, and the second also in Choose. Awake ties each card to
 * its chapter, Refresh marks what is done and then lights the lesson that is due, and Choose
 * passes the chapter to startLesson.
 */
#include "tutorial/lesson_page.h"

#include "tutorial/lesson_start.h"
#include "widgets/spotlight.h"

using G = GlobalVariables;

// Title and lessons are only views, so what they refer to must outlive the page, as the literals
// and static tables below do.
LessonPage::LessonPage(std::string_view path, std::string_view title, std::span<const Lesson> lessons)
    : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None), title(title), lessons(lessons) {
	uiPath = "NoHotFix/privateRes/Prefabs/RoomUI/" + std::string(path);
}

void LessonPage::Awake(Object& go) {
	PATCHABLE(LessonPage::Awake, this, go);
	for (auto& lesson : lessons) {
		// The chapter is copied, since the tap comes long after the loop. Choose is virtual, so
		// the second page's own version gets the call.
		onClick(lesson.button, [this, chapter = lesson.chapter] { Choose(chapter); });
		setText(std::string(lesson.button) + "/text_name", textOf(lesson.name));
	}
	onClick("return_btn", [] { ShowPage("MainUIPage"); });  // below may lie a story that is over
	setText("ban_title", textOf(title));
	setText("text_tips", textOf("RoomUITraining_suoyouguanka"));
	setText("text_tips2", textOf("lesson_again_free"));
}

void LessonPage::Refresh() {
	PATCHABLE(LessonPage::Refresh, this);
	// Has to come first: it turns the due lesson grey, and the lines below take that away again.
	ShowDone();
	if (G::guidetype == G::skipped) return;
	// After Spells the next stage is the box, for which there is no card, so Traps is due. A
	// lesson of the other set matches no card here, and nothing is lit.
	int due = G::guide == G::Spells ? G::Traps : G::guide + 1;
	for (auto& lesson : lessons) {
		if (lesson.chapter != due) continue;
		Spotlight::Look look;
		look.blocks = false;  // he may choose another one, or go
		Spotlight::pointAt(at(lesson.button), look);
		at(lesson.button).at<Image>("tu_ok1").setMaterial({});
		return;
	}
}

void LessonPage::ShowDone() {
	PATCHABLE(LessonPage::ShowDone, this);
	auto done = finishedLessons();
	for (auto& lesson : lessons) {
		Object& card = at(lesson.button);
		bool isDone = done.contains(lesson.chapter);
		card.at("done").setActive(isDone);
		::setText(card, "text_ok1", isDone ? textOf("RoomUIFirstStart_yiwancgeng") : "");
		// Grey is only a look: the card can still be tapped.
		card.at<Image>("tu_ok1").setMaterial({isDone ? "" : "grey", {}, {}});
	}
}

void LessonPage::Choose(int chapter) {
	PATCHABLE(LessonPage::Choose, this, chapter);
	// startLesson throws when the tables lack the players or a starting place; the player then
	// stays here and gets a notice.
	try {
		startLesson(chapter);
	} catch (const std::exception& error) {
		logError("lesson {} can't begin: {}", chapter, error.what());
		showToast(*gameObject, textOf("UIPage_notOpenYet"));
	}
}

const LessonPage::Lesson RoomUIFirstStart::all[4] = {{G::Walk, "btn_move", "RoomUIFirstStart_yidong"},
                                                     {G::Attack, "btn_attack", "RoomUIFirstStart_gongji"},
                                                     {G::Blink, "btn_flash", "RoomUIFirstStart_shanxian"},
                                                     {G::Spells, "btn_magic", "RoomUIFirstStart_jineng"}};
RoomUIFirstStart::RoomUIFirstStart() : LessonPage("RoomUIFirstStart", "RoomUITraining_xinshoujiaoxue", all) {
	PATCHABLE_CONSTRUCTOR(RoomUIFirstStart);
}

const LessonPage::Lesson RoomUISecondStart::all[4] = {
    {G::Traps, "btn_xianjing", "RoomUIFirstStart_xianjing"},
    {G::Items, "btn_daoju", "RoomUIFirstStart_daoju"},
    {G::Strength, "btn_first", "RoomUIFirstStart_shouxi"},
    {G::StrongerSpells, "btn_upup", "RoomUIFirstStart_jinnegshengji"}};
RoomUISecondStart::RoomUISecondStart() : LessonPage("RoomUISecondStart", "RoomUITraining_gaojiejiaoxue", all) {
	PATCHABLE_CONSTRUCTOR(RoomUISecondStart);
}

// The box between the two sets needn't be opened first.
void RoomUISecondStart::Choose(int chapter) {
	// Raises the stage on the device only; no report is sent from here.
	if (chapter == G::Traps && G::guide == G::Spells) ++G::guide;
	LessonPage::Choose(chapter);
}
