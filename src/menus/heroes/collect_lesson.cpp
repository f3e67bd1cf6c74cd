// The lesson about pets: put one together, take it along, read about it, and the same with an orb.

#include "framework/framework.h"
#include "heroes/collect_ui_page.h"
#include "widgets/home_guide.h"

namespace {
// These are the numbers that HomeGuide::Step is compared with, from 1 to 8; one put in between
// would shift all that follow.
enum Step { First = 1, Made, Take, Taken, Read, Second, AllTaken, WayOut };
enum Category { pets = 1, orbs = 2 };
}  // namespace

HomeGuide* CollectUIPage::lesson() const {
	return HomeGuide::during(HomeGuide::Heroes, *gameObject);
}

void CollectUIPage::BeginLesson() {
	PATCHABLE(CollectUIPage::BeginLesson, this);
	// Forgets what an earlier visit made, since the later steps react only to this number.
	made = 0;
	if (!lesson() || !ComponentClass::find("GuideJumpController")) return;
	auto isJumper = [](auto& part) { return part->className() == "GuideJumpController"; };
	// Added at most once, and only during the lesson.
	if (std::ranges::none_of(gameObject->components(), isJumper)) gameObject->add("GuideJumpController");
}

// Who has nothing to put together is through with it.
void CollectUIPage::PointAtReady() {
	PATCHABLE(CollectUIPage::PointAtReady, this);
	auto* guide = lesson();
	int step = HomeGuide::Step;
	if (!guide || !(step == First ? collectType == pets : step == Second && collectType == orbs)) return;
	// Once the thing is made and owned, the other handlers lead on. find looks only through the
	// kind on show, so the pet made before doesn't stop the step with the orb.
	if (auto* mine = collectPlane->find(made); mine && mine->entry().ishave) return;
	for (size_t i = 0; i < collectPlane->size(); ++i)
		if (auto& item = collectPlane->items[i]; item->entry().CanHc())
			return guide->PointAt(item->object().at("btn_hecheng"));
	guide->GoOn(WayOut);
}

void CollectUIPage::GuideAfterMaking(int item) {
	PATCHABLE(CollectUIPage::GuideAfterMaking, this, item);
	auto* guide = lesson();
	auto* cell = collectPlane->find(item);
	if (!guide || (HomeGuide::Step != First && HomeGuide::Step != Second)) return;
	if (!cell) return guide->GoOn(WayOut);
	// Remembered before anything is pointed at: GuideAfterChoice and GuideAfterTaking ignore every
	// other item.
	made = item;
	guide->thing = cell->object();
	if (HomeGuide::Step == Second) return guide->PointAt(cell->object().at("hero/ban_touxiangkuang"));
	guide->StopPointing();
	if (!gameObject->getInChildren<UpLevelPage>()) guide->GoOn(Made);  // that one goes on when it is closed
}

void CollectUIPage::GuideAfterChoice(CollectPlaneItem& item) {
	PATCHABLE(CollectUIPage::GuideAfterChoice, this, item);
	auto* guide = lesson();
	auto& button = item.object().at("ban_shangzhen");
	// The button is active only on a chosen cell whose thing is owned and not in use, so this has
	// to run after the cells are redrawn.
	if (guide && item.entry().row->id == made && button.isActive()) guide->PointAt(button);
}

void CollectUIPage::GuideAfterTaking(int item) {
	PATCHABLE(CollectUIPage::GuideAfterTaking, this, item);
	auto* guide = lesson();
	if (!guide || item != made) return;
	// Arrange hands the entries to other cells, so the cell is looked up again.
	if (auto* cell = collectPlane->find(item)) guide->thing = cell->object();  // it has moved up
	if (HomeGuide::Step == Take) guide->GoOn(Taken);
	if (HomeGuide::Step == Second) guide->GoOn(AllTaken);
}

void CollectUIPage::GuideToItsStory() {
	PATCHABLE(CollectUIPage::GuideToItsStory, this);
	if (auto* guide = lesson(); guide && HomeGuide::Step == Read)
		guide->PointAt(at("HeroUIDetails/ban_paper/btn_zhidaole"), {.turn = -90, .darkens = false});
}

void CollectUIPage::GuideAfterStory() {
	PATCHABLE(CollectUIPage::GuideAfterStory, this);
	auto* guide = lesson();
	// The mark on the orbs' tab decides whether the lesson goes on with an orb or ends, so it must
	// be up to date by now.
	if (guide && HomeGuide::Step == Read)
		guide->GoOn(at(CollectKind::of(orbs).tab).at("xiaohongdian").isActive() ? Second : WayOut);
}
