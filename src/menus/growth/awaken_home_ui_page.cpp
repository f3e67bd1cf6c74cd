/*
 * Runs the garden: it asks the server which heroes the player has, shows and moves their figures,
 * and lets them and a cat chatter. Each answer rewrites HeroChoice::str_list, and ShowHeroes then
 * updates the figures, restarts the one-second timer and lets a running lesson point at somebody.
 * The order of that list matters beyond this page, because Open passes a hero's position in it to
 * AwakenUIPage. Dragging is separate and can be held still while the lesson points.
 */
#include "growth/awaken_home_ui_page.h"

#include "engine/core/random.h"
#include "framework/state/hero_choice.h"
#include "framework/utils/text.h"
#include "net/records/heroes.h"
#include "tables/global_configure_table.h"
#include "widgets/home_guide.h"
#include "widgets/own_player.h"
#include "widgets/reward_text.h"

namespace {

constexpr std::string_view catsBubble = "garden/build/maps_dh_mao/bubble";

std::string anyOf(std::string_view lines) {
	auto all = splitText(lines, ';');
	return std::string(all[Random::below(all.size())]);
}

bool isOwned(int hero) {
	return std::ranges::count(HeroChoice::str_list, std::to_string(hero)) > 0;
}

// Whether everything for his next level is there.
bool canAwaken(int hero) {
	// The items column has one entry per level, split by commas, and the present level is the
	// index of the next one. With three entries, level 2 reads the last and level 3 finds none, so
	// the answer is no. A hero the player lacks is given the index past the end for the same
	// result.
	auto* own = OwnPlayer::hero(hero);
	auto* row = GlobalConfigureTable::awakenDic.find(hero);
	auto levels = splitText(row ? std::string_view(row->items) : std::string_view(), ',');
	size_t level = own ? size_t(std::max(0, own->level)) : levels.size();
	if (level >= levels.size()) return false;
	auto needed = readRewards(std::string(levels[level]));
	return !needed.empty() && std::ranges::all_of(needed, [](auto& material) {
		// A single stack must cover the whole amount; smaller stacks of the same material aren't
		// added up.
		return std::ranges::any_of(SavedData::s_instance->fragments, [&](auto& item) {
			return item.surface == material.m_surface && item.gsid == material.id && item.num >= material.m_count;
		});
	});
}

}  // namespace

// --- dragging ---

void MoveGarden::feel(PointerStep step, const PointerEvent& event) {
	// The first drag event only records where the finger is, since there is no earlier point to
	// measure from. Both exchanges come before the check for isHeld, so last stays current and the
	// garden doesn't jump when it is released in the middle of a drag.
	bool goesOn = std::exchange(isDragged, step == PointerStep::Drag);
	Vec2 from = std::exchange(last, event.screen);
	if (!isDragged || !goesOn || isHeld) return;
	MoveTo(object().localPosition() + event.screen - from);
}

void MoveGarden::Show(const Object& part) {
	// A part at (300, -100) is centred by moving the garden to (-300, 100); one at x = 1200 gets
	// only as far as -935. Being held doesn't prevent this, as only feel looks at isHeld.
	MoveTo(Vec2 {} - object().toLocal(part.worldPosition()));
}

void MoveGarden::MoveTo(Vec2 at) {
	constexpr Vec2 reach {935, 540};
	object().setLocalPosition({std::clamp(at.x, -reach.x, reach.x), std::clamp(at.y, -reach.y, reach.y)});
}

// --- the server ---

class AwakenHomeUIPage::Controller : public PageController<AwakenHomeUIPage> {
public:
	using PageController::PageController;

	void reqThirdAwaken() {
		PATCHABLE(AwakenHomeUIPage::Controller::reqThirdAwaken, this);
		// A refusal is swallowed, so the garden simply stays as it was.
		request("/awaken", ReqThirdAwakenHome {}, &Controller::OnHeroes).onRefused([](int) {});
	}

private:
	void OnHeroes(const RespThirdAwakenHome& answer) {
		auto& list = HeroChoice::str_list;
		auto heroes = Utils::partOf<std::vector<hero>>(answer.hero);
		list.clear();
		// Heroes without a row in the tables are left out, so their figures stay hidden and can't
		// be opened.
		for (auto& one : heroes)
			if (GlobalConfigureTable::GetGlobalById(one.surface, one.sid)) list.push_back(std::to_string(one.sid));
		m_iview->ShowHeroes();
	}
};

// --- the page ---

AwakenHomeUIPage::AwakenHomeUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "garden/garden_ban_ditu";
	isAssetBundle = true;
	PATCHABLE_CONSTRUCTOR(AwakenHomeUIPage);
}
AwakenHomeUIPage::~AwakenHomeUIPage() = default;

void AwakenHomeUIPage::Awake(Object& go) {
	PATCHABLE(AwakenHomeUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	flag2 = true;
	mages.clear();
	std::vector<GardenMage*> all;
	at("garden/renwu").collect(all);
	for (auto* mage : all) {
		mage->tapped.add(this, &AwakenHomeUIPage::Open);
		mage->Show(false);
		mages.emplace_back(mage);
	}
	onClick("btn_return", [this] { ClosePage(this); });
}

void AwakenHomeUIPage::LetGo() {
	PATCHABLE(AwakenHomeUIPage::LetGo, this);
	// AwakenUIPage calls this too, and the view may not exist then.
	if (gameObject) at<MoveGarden>("garden").Hold(false);
}

void AwakenHomeUIPage::Refresh() {
	PATCHABLE(AwakenHomeUIPage::Refresh, this);
	LetGo();
	CatchUp();
}

void AwakenHomeUIPage::CatchUp() {
	PATCHABLE(AwakenHomeUIPage::CatchUp, this);
	m_controller->reqThirdAwaken();
}

void AwakenHomeUIPage::ShowHeroes() {
	PATCHABLE(AwakenHomeUIPage::ShowHeroes, this);
	for (auto& mage : mages) {
		mage->Show(isOwned(mage->hero));
		// A figure with a companion walks only if the player has both. Since flag2 falls after
		// this loop, a hero who first turns up in a later answer is shown but not sent walking.
		bool setsOut = isOwned(mage->hero) && (!mage->companion || isOwned(mage->companion));
		if (flag2 && setsOut) mage->Walk();
	}
	flag2 = false;
	// Without stopping the old routine a second one would run beside it and the clocks in Talk
	// would go twice as fast.
	stopRoutine("Timer");
	if (isActive()) start(Timer(), "Timer");
	ContinueGuide();
}

// The lesson is about somebody who can awaken right now.
void AwakenHomeUIPage::ContinueGuide() {
	PATCHABLE(AwakenHomeUIPage::ContinueGuide, this);
	auto* guide = HomeGuide::during(HomeGuide::Garden, *gameObject);
	if (!guide || !isActive()) return;
	GardenMage* pupil = nullptr;
	// The first hero owned is the fallback, and the first who can awaken replaces him for good. If
	// A can't but B and C can, the pupil is B.
	for (auto& mage : mages)
		if (isOwned(mage->hero) && (!pupil || (!canAwaken(pupil->hero) && canAwaken(mage->hero)))) pupil = mage.get();
	if (!pupil) return;
	auto& garden = at<MoveGarden>("garden");
	garden.Show(pupil->object());
	garden.Hold(true);
	guide->PointAt(pupil->object().at("touch"));
}

void AwakenHomeUIPage::Open(int hero) {
	PATCHABLE(AwakenHomeUIPage::Open, this, hero);
	auto& list = HeroChoice::str_list;
	auto order = std::ranges::find(list, std::to_string(hero)) - list.begin();
	if (size_t(order) >= list.size()) return;
	// AwakenUIPage takes the position from the page data only while this is set.
	HeroChoice::ifFromHome = true;
	ShowPage("AwakenUIPage", order);
}

// --- small talk ---

Routine AwakenHomeUIPage::Timer() {
	for (;;) {
		Talk();
		co_await seconds(1);
	}
}

// Heroes and the cat take turns by clocks of their own, so that now and then they talk at once.
void AwakenHomeUIPage::Talk() {
	PATCHABLE(AwakenHomeUIPage::Talk, this);
	constexpr int pause = 5, line = 5, catsPause = 10, catsRow = 16;
	// With all clocks at 0 and heroes to choose from, a hero starts on call 6, falls silent on
	// call 10 and the next starts on call 16. The cat starts on call 11, stops on call 16 and
	// starts again on call 26, together with a hero.
	if (time1 >= pause) SayHero();
	++(speaker ? time2 : time1);
	if (time2 >= line) {
		if (speaker) speaker->Quiet();
		speaker = nullptr;
		time2 = 0;
	}
	if (time3 >= line) {
		at(catsBubble).setActive(false);
		time3 = time4 = 0;
		isCatSpeaking = false;
	}
	auto* cat = GlobalConfigureTable::tagDic.find(catsRow);
	if (time4 >= catsPause && cat) {
		::setText(at(catsBubble), "text", anyOf(cat->text));
		at(catsBubble).setActive(true);
		isCatSpeaking = true;
		time4 = 0;
	}
	++(isCatSpeaking ? time3 : time4);
}

void AwakenHomeUIPage::SayHero() {
	PATCHABLE(AwakenHomeUIPage::SayHero, this);
	std::vector<GardenMage*> here;
	for (auto& mage : mages)
		if (isOwned(mage->hero)) here.push_back(mage.get());
	if (here.empty()) return;
	auto& mage = *here[Random::below(here.size())];
	std::string lines;
	for (auto& row : GlobalConfigureTable::tagDic)
		if (auto sid = splitText(row.sid, ':'); sid.size() > 1 && parseInt(sid[1]) == mage.hero) lines = row.text;
	if (!lines.empty()) mage.Say(anyOf(lines));
	// He holds the turn even if he has no lines, so the usual pause follows. With nobody here
	// time1 isn't reset, and the next call tries again.
	speaker = mage;
	time1 = 0;
}
