/*
 * Turns incoming experience into what the player sees. Gain stores the new total through
 * OwnPlayer, writes the new level at once and puts a page of news over the given page for each
 * level gained. The bar follows later in Update, which keeps its own level and catches up with the
 * player's. The spark runs by itself and shares no state with the bar.
 */
#include "widgets/level_up.h"

#include <cmath>

#include "framework/controls/effects.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "widgets/home_guide.h"
#include "widgets/item_cell.h"
#include "widgets/own_player.h"
#include "widgets/player_level.h"

// --- the news ---

void UpLevelPage::Show(Object& page, const ValLev& level) {
	PATCHABLE(UpLevelPage::Show, page, level);
	Object* made = ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/HeroUI/HeroUILevelUp", page);
	if (!made) return;
	auto& news = made->getOrAdd<UpLevelPage>();
	news.SetData(std::to_string(level.id), level.hint);
	auto rewards = splitText(level.reward, ';');
	for (int place = 1; place <= 3; ++place)
		news.Item(place, size_t(place) <= rewards.size() ? rewards[size_t(place) - 1] : "");
}

void UpLevelPage::Awake() {
	PATCHABLE(UpLevelPage::Awake, this);
	::onClick(object(), "Button", this, &UpLevelPage::Des);
	SoundPlay::main_upgrade();
}

void UpLevelPage::Update() {
	constexpr int frames = 24;
	// The page takes a tap from its 25th update on; until then Des returns at once.
	click |= ++i > frames;
}

void UpLevelPage::SetData(const std::string& level, const std::string& tips) {
	PATCHABLE(UpLevelPage::SetData, this, level, tips);
	setText(object(), "HeroUI_ban_level/tu_num", level);
	setText(object(), "text_tips", tips);
}

void UpLevelPage::Item(int place, std::string_view reward) {
	PATCHABLE(UpLevelPage::Item, this, place, reward);
	constexpr int legendary = 5;
	constexpr std::string_view cells[] = {"tu_item_01", "tu_item_02", "tu_item_02 (1)"};
	auto& cell = object().at<ItemCell>(cells[place - 1]);
	if (!cell.Show(reward) || !cell.icon) return;
	// The parts are read only after the cell has accepted the reward, because an empty one has no
	// second part.
	auto parts = splitText(reward, ':');
	auto* item = GlobalConfigureTable::GetGlobalById(parseInt(parts[0]).value_or(0), parseInt(parts[1]).value_or(0));
	if (item && item->star == legendary)
		cell.icon->object().getOrAdd<SetFlowTexMaterial>().SetPower(0.05f, {1, 1, 1, 1}, 20);
}

void UpLevelPage::Des() {
	PATCHABLE(UpLevelPage::Des, this);
	constexpr int made = 1, equip = 2;
	if (!click) return;
	object().destroy();
	Object* pages = UIRoot::Instance ? UIRoot::Instance->normalRoot.get() : nullptr;
	auto* guide = pages ? pages->get<HomeGuide>() : nullptr;
	// The guide moves on only if it stands at exactly this step; closing the news at another time
	// leaves it alone.
	if (guide && GlobalVariables::guide == HomeGuide::Heroes && HomeGuide::Step == made) guide->GoOn(equip);
}

// --- the bar ---

float CollectLvMove::target() const {
	int exp = OwnPlayer::user().m_exp;
	auto reached = PlayerLevel::of(exp);
	// The server may know better than the table; then the bar is empty until the next level begins.
	return reached.row && reached.row->id < OwnPlayer::user().m_level ? 0 : std::clamp(reached.progress(exp), 0.f, 1.f);
}

void CollectLvMove::InitExp() {
	PATCHABLE(CollectLvMove::InitExp, this);
	if (!SavedData::s_instance || !lv || !jd) return;
	// Stops a bar that is still growing, so that Update doesn't go on from the old state.
	isMoving = false;
	level = OwnPlayer::user().m_level;
	lv->setText(std::to_string(level));
	jd->setFillAmount(filled = target());
}

void CollectLvMove::Gain(int exp, Object& page) {
	PATCHABLE(CollectLvMove::Gain, this, exp, page);
	constexpr double sparkOnItsWay = 1;
	if (exp == 0) return;
	int gained = OwnPlayer::gainExp(exp), now = OwnPlayer::user().m_level;
	if (lv) lv->setText(std::to_string(now));
	// From the highest level down, because a page made later lies over the earlier ones. From
	// level 5 to 7, gained is 2 and the pages are made for 7, then 6.
	for (int reached = now; reached > now - gained; --reached)
		if (auto* row = GlobalConfigureTable::GetLevById(reached)) UpLevelPage::Show(page, *row);
	// Only the first gain sets the delay. One that comes while the bar waits or grows just moves
	// its goal.
	if (!std::exchange(isMoving, true)) starts = App::instance().time() + sparkOnItsWay;
	if (gained > 0) levelled.fire();
}

// A full bar is emptied for the next level.
void CollectLvMove::Update() {
	constexpr float aSecond = 0.45f;
	if (!isMoving || App::instance().time() < starts || !jd) return;
	int now = OwnPlayer::user().m_level;
	// While the bar is behind the player's level it heads for its full width. From level 5 to 7 it
	// fills twice, then goes on to target().
	float end = level < now ? 1 : target();
	filled = std::min(end, filled + aSecond * App::instance().deltaTime());
	// Decided before the level is raised below, so that the bar which has just been emptied gets
	// another update to reach its real target.
	isMoving = filled < end || level < now;
	if (filled >= 1 && level < now) filled = 0, ++level;
	jd->setFillAmount(filled);
}

// --- the spark ---

void JingYanTX::Fly(Object& from, Object& to) {
	PATCHABLE(JingYanTX::Fly, from, to);
	Object* made =
	    ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/MainUI/tx_jingyanlizitexiao", from.top());
	if (!made) return;
	made->setWorldPosition(from.worldPosition());
	made->getOrAdd<JingYanTX>().target = to;
}

void JingYanTX::FixedUpdate() {
	constexpr int frames = 24;
	constexpr float aSecond = 3.2f, nearEnough = 0.2f;  // of the way that is left; world units
	// Update counts drawn frames while this runs in physics steps, so the wait depends on the
	// frame rate.
	if (i <= frames) return;
	if (!target) return object().destroy();
	Vec2 way = target->worldPosition() - object().worldPosition();
	// Each step covers a share of what is left, so the spark slows down and would never quite
	// arrive; the distance check ends it.
	object().setWorldPosition(object().worldPosition() + way * (aSecond * float(App::physicsStep)));
	if (std::hypot(way.x, way.y) < nearEnough) object().destroy();
}
