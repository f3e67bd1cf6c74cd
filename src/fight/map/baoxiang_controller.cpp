/*
 * Turns hits on a box into a shrinking bar, a breaking animation and, in lessons, a load of
 * crystals. Explode with nothing left, or HurtData, leads to breakOpen, which starts the Des
 * routine once. Des ends the box in a fixed order: collider, crystals, report to the watch screen,
 * destruction. In lessons OnCollisionEnter answers a spell by queueing a drop record in
 * MapDataContent::boxCrystalDataList; the drop that HurtData gets is kept in hurtDatas until the
 * crystals fall.
 */
#include "map/baoxiang_controller.h"

#include "map/crystal_scatter.h"
#include "map/exp_controller.h"
#include "match/build_data_controller.h"
#include "match/game_controller.h"

using G = GlobalVariables;

namespace {

constexpr const char* hitBar = "maps_dh_baoxiang_rolebar";
constexpr const char* breaking = "maps_dh_baoxiangsuilie";

// What the boxes of the lessons hold: so many points in crystals with the numbers after `numStart`, which the lessons
// know. In the lesson about attacks two boxes look alike; the first one that is hit has the first load.
struct Load {
	int lesson;
	std::string_view box;
	int boxId, sNum, numStart;
};
// The number ranges join without gap or overlap, as ExpController refuses an id it already has. In
// the attack lesson 121 points from 111 make 1 + 2 + 1 crystals, 112 to 115, and the 22 points of
// laterTwin go on with 116 to 119.
constexpr Load loads[] = {
    {G::Strength, "maps_dh_baoxiang_style_01(Clone)", 6, 220, 8},
    {G::Strength, "maps_dh_baoxiang_style_02(Clone)", 7, 130, 0},
    {G::Strength, "maps_dh_baoxiang_style_03(Clone)", 8, 130, 12},
    {G::Strength, "maps_dh_baoxiang_style_04(Clone)", 9, 40, 4},
    {G::Attack, "maps_dh_baoxiang_style_01(Clone)", 1, 121, 111},
    {G::Attack, "maps_dh_baoxiang_style_02(Clone)", 5, 13, 99},
    {G::Attack, "maps_dh_baoxiang_style_03(Clone)", 4, 31, 107},
    {G::Attack, "maps_dh_baoxiang_style_04(Clone)", 3, 31, 103},
};
constexpr Load laterTwin {G::Attack, "maps_dh_baoxiang_style_01(Clone)", 2, 22, 115};

const Load* loadOf(std::string_view box) {
	for (auto& load : loads) {
		if (load.lesson != G::currentguide || load.box != box) continue;
		// The table knows the twins only as box 1. OnCollisionEnter has raised G::num before it
		// asks, so 1 means that this hit brought the count to one.
		return load.boxId == 1 && G::num != 1 ? &laterTwin : &load;
	}
	return nullptr;
}

}  // namespace

void BaoxiangController::Awake() {
	PATCHABLE(BaoxiangController::Awake, this);
	animator = object().getInChildren<Animator>();
	gameController = object().getInParents<GameController>();
}

int BaoxiangController::placementId() const {
	auto* data = object().get<BuildDataController>();
	return data ? data->GetData().id : 0;
}

void BaoxiangController::Explode(float hold) {
	PATCHABLE(BaoxiangController::Explode, this, hold);
	if (hold <= 0) {
		breakOpen();
		return;
	}
	constexpr float fullBar = 93;
	auto* data = object().get<BuildDataController>();
	float full = data ? float(data->GetData().hp) : 0;
	Object& bar = object().at(hitBar);
	bar.setActive(true);
	// With 200 hit points in full and 50 left the bar is 0.25 * 93 = 23.25 wide; without a known
	// full value it is shown whole.
	bar.at("ban_hongxue").setSize({full > 0 ? std::min(hold / full, 1.f) * fullBar : fullBar, 20});
	// A new hit restarts the half second; the earlier routine would otherwise hide the bar too
	// soon.
	stopRoutine("GameFalse");
	start(GameFalse(), "GameFalse");
}

void BaoxiangController::HurtData(const CrystalData& drop) {
	PATCHABLE(BaoxiangController::HurtData, this, drop);
	hurtDatas = drop;
	breakOpen();
}

Routine BaoxiangController::GameFalse() {
	PATCHABLE_ROUTINE(BaoxiangController::GameFalse, this);
	co_await seconds(.5);
	object().at(hitBar).setActive(false);
}

void BaoxiangController::breakOpen() {
	if (std::exchange(isBroken, true)) return;
	if (animator) animator->setBool("Triggerbox", true);
	start(Des(), "Des");
}

// In pieces: nobody bumps into it any more, things fall out, and it is gone.
Routine BaoxiangController::Des() {
	PATCHABLE_ROUTINE(BaoxiangController::Des, this);
	co_await nextFrame();
	if (auto* collider = object().get<BoxCollider>()) object().remove(*collider);
	// The state is asked first, because the time of the animation before it may already be past
	// the mark. A box without an animator waits for nothing.
	auto played = [this](float part) {
		return !animator || (animator->isIn(breaking) && animator->normalizedTime() >= part);
	};
	co_await until([&] { return played(.6f); });
	if (MapDataContent::isGuide) dropCrystals();
	co_await until([&] { return played(1); });
	auto* screen = gameController ? gameController->GetScreen() : nullptr;
	if (screen && SavedData::s_instance->room.type == MapDataContent::WatchRoom) screen->HitBox(placementId());
	object().destroy();
}

void BaoxiangController::dropCrystals() {
	auto& ground = *gameController->expPanel->get<ExpController>();
	scatterCrystals(hurtDatas.sNum, hurtDatas, object().localPosition(), 75,
	                [&](Vec2 at, int id, int score) { ground.GetShuiJData(at, id, score); });
}

void BaoxiangController::OnCollisionEnter(Collider& other) {
	PATCHABLE(BaoxiangController::OnCollisionEnter, this, other);
	if (!MapDataContent::isGuide || !other.object().tag().starts_with("skill")) return;
	++G::num;
	auto* load = loadOf(object().name());
	if (!load) return;
	G::boxId = load->boxId;
	auto& drop = MapDataContent::boxCrystalDataList.append();
	drop.rId = placementId();
	drop.sNum = load->sNum;
	drop.numStart = load->numStart;
}
