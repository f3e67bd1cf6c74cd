/*
 * Leads through a page's help one step per tap, with a light on what each step is about. over
 * finds or creates the overlay and starts it; Next moves n through the children, and at the end
 * hides the panel and lets a running lesson go on. Each HelpNote follows its target in LateUpdate,
 * where it also finds room for its words.
 */
#include "widgets/help_ui_panel.h"

#include <optional>

#include "engine/canvas/widgets.h"
#include "framework/pages/binding.h"
#include "framework/resources/resource_mgr.h"
#include "framework/state/global_variables.h"
#include "framework/utils/text.h"
#include "widgets/home_guide.h"

namespace {
// The lessons that lead to a help, and go on after it.
struct Lesson {
	int stage;
	std::string_view help;
};
constexpr Lesson lobby {HomeGuide::FirstWeek, "main(Clone)"},
    lessons[] = {lobby, {HomeGuide::Garden, "awaken(Clone)"}, {HomeGuide::Strength, "genius(Clone)"}};
}  // namespace

HelpUIPanel* HelpUIPanel::over(Object& page, std::string_view name) {
	// Closing only hides the overlay, so one from an earlier call is found here by its name and
	// used again.
	Object* overlay = page.find(fmt::format("{}(Clone)", name));
	if (!overlay) {
		auto path = fmt::format("NoHotFix/privateRes/prefabs/HelpUI/{}", name);
		overlay = ResourceMgr::Instance().CreateGameObject(path, page);
	}
	if (!overlay) return nullptr;
	overlay->setActive(true);
	overlay->setAsLastSibling();
	auto& panel = overlay->getOrAdd<HelpUIPanel>();
	panel.Setdata();
	return &panel;
}

bool HelpUIPanel::isFirstVisit(int (*seen)(), void (*save)(int)) {
	// Nothing is saved while the lessons are still running, so the first visit after them still
	// counts as the first.
	if (GlobalVariables::guide != HomeGuide::Done || seen() != 0) return false;
	save(1);
	return true;
}

size_t HelpUIPanel::pages() const {
	// The last two children aren't steps: of 5 children, 0 to 2 are. Both must be there, as the
	// result is unsigned.
	return object().childCount() - 2;
}

void HelpUIPanel::Awake() {
	onClick(object(), "button", this, &HelpUIPanel::Next);
	setText(object(), "reward_text_dianjirenyi", textOf("PopupRoot_dianJi"));
}

void HelpUIPanel::Setdata() {
	n = 0;
	for (size_t i = 0; i < pages(); ++i) object().child(i)->setActive(i == n);
}

void HelpUIPanel::Next() {
	object().child(n)->setActive(false);
	while (++n < pages()) {
		Object& step = *object().child(n);
		step.setActive(true);
		auto* note = step.getInChildren<HelpNote>();
		// The step had to be switched on before this question: OnEnable runs LateUpdate, which
		// sets the light that isOfUse looks at. A step without a note is always shown.
		if (!note || note->isOfUse()) return;
		step.setActive(false);
	}
	Setdata();
	object().setActive(false);
	GoOnWithLesson();
	closed.fire();
}

void HelpUIPanel::GoOnWithLesson() {
	constexpr int afterTheHelp = 6;
	auto* lesson = std::ranges::find(lessons, GlobalVariables::guide, &Lesson::stage);
	// Both the stage and the help must fit, so that another help opened during a lesson doesn't
	// move it on.
	if (lesson == std::end(lessons) || object().name() != lesson->help) return;
	auto* home = object().parent()->getInParents<HomeGuide>();  // the lobby's own help lies beside the pages
	if (!home) return;
	Object* week = object().parent()->find("MainUIPage(Clone)/lefticons/main_btn_7day");
	// In the first week the lesson goes on in the page only while the seven-day button can be
	// seen; otherwise it is ended through Guide.
	if (lesson->stage == lobby.stage && !(week && week->isActiveInTree())) return home->Guide();
	home->GoOn(afterTheHelp);
}

// --- a step ---

// Where something is seen, in the help's units: its picture with what is written on it, or all its parts.
static void addSeen(const Object& thing, const Object& help, std::optional<Rect>& all) {
	if (!thing.isActiveInTree()) return;
	if (!thing.get<Graphic>()) {
		for (auto* part : thing.children()) addSeen(*part, help, all);
		return;
	}
	Rect rect = thing.localRect();
	Vec2 a = help.toLocal(thing.toWorld(rect.min)), b = help.toLocal(thing.toWorld(rect.max));
	// Turned or mirrored things can swap their corners on the way into the help's units, so low
	// and high are sorted out again.
	Vec2 low {std::min(a.x, b.x), std::min(a.y, b.y)}, high {std::max(a.x, b.x), std::max(a.y, b.y)};
	// Grows the rectangle to hold both: (0,0)-(10,10) and (5,-5)-(20,8) become (0,-5)-(20,10).
	if (all)
		low = {std::min(low.x, all->min.x), std::min(low.y, all->min.y)},
		high = {std::max(high.x, all->max.x), std::max(high.y, all->max.y)};
	all = Rect {low, high};
	for (auto* part : thing.children())
		if (part->get<Text>()) addSeen(*part, help, all);
}

void HelpNote::LateUpdate() {
	auto* panel = object().getInParents<HelpUIPanel>();
	Object& help = panel ? panel->object() : object().top();
	Object* page = help.parent();
	std::optional<Rect> part;
	for (auto path : splitText(target, ','))
		if (Object* found = page && !path.empty() ? page->find(path) : nullptr) addSeen(*found, help, part);
	light->setActive(part.has_value());
	// With nothing to be seen, a small square around the origin stands in for the part; the light
	// is off by then, which makes Place put the words in the middle.
	Place(part.value_or(Rect {{-1, -1}, {1, 1}}), help.localRect());
	constexpr float fromBelow = 24;
	// Comes after Place, since it is measured from where the words now stand.
	if (Object* hint = help.find("reward_text_dianjirenyi"))  // at the foot of the words
		hint->setLocalPosition(help.toLocal(ban->toWorld({0, fromBelow - ban->size().y / 2})));
}

// The words stand where there is most room for them: below, above, or at a side of what they are about.
void HelpNote::Place(Rect part, Rect page) {
	constexpr float gap = 30, edge = 16;
	Object& note = object();
	note.setSize(part.size());
	note.setLocalPosition(part.center());
	Vec2 words = ban->size(), half = words / 2, middle = part.center(), at = middle;
	// For a page from -360 to 360, a part from 100 to 200 and words 150 high, below is 460 and
	// above 160. 460 is more than 150 + 30 + 16, so the words are centred at 100 - 30 - 75 = -5.
	float below = part.min.y - page.min.y, above = page.max.y - part.max.y;
	if (!light->isActive())
		at = {};
	else if (std::max(below, above) > words.y + gap + edge)
		at.y = below >= above ? part.min.y - gap - half.y : part.max.y + gap + half.y;
	else if (std::max(part.min.x - page.min.x, page.max.x - part.max.x) > words.x + gap)
		at.x = middle.x > page.center().x ? part.min.x - gap - half.x : part.max.x + gap + half.x;
	// Keeps the words on the page even if that covers the part. std::clamp needs its lower bound
	// not to exceed the upper one, so the words and both edges must fit into the page.
	at.x = std::clamp(at.x, page.min.x + edge + half.x, page.max.x - edge - half.x);
	at.y = std::clamp(at.y, page.min.y + edge + half.y, page.max.y - edge - half.y);
	// The position is relative to the note, which itself stands at the middle of the part.
	ban->setLocalPosition(at - middle);
}
