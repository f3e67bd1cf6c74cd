/*
 * Draws two small maps centred on the local player, by turning distances on the fight map into
 * minimap units. Each controller starts a routine when it is enabled, which refreshes at once and
 * then at a fixed interval. The first follows players, boss and crystal mine from the match data;
 * the second follows treasure boxes and reuses their markers. Both move the ground against the
 * player, so that the player's place stays in the middle.
 */
#include "hud/mini_map_controller.h"

#include "hud/battle.h"

using Match = MapDataContent;

namespace {

constexpr float size = 100;         // units of the minimap that stand for its range
constexpr float usualRange = 4050;  // map units

// Where something on the fight map is seen by the player, in units of the minimap.
Vec2 placeOf(const Object& thing, const Object& player, float range) {
	constexpr float mapUnits = 100;  // of a world unit
	return (thing.worldPosition() - player.worldPosition()) * (mapUnits * size / range);
}

// The arena itself lies below the markers.
void layGround(Object& ground, const Object& player, float range) {
	if (!Match::map) return;
	float scale = size / range;
	ground.setSize(Vec2 {float(Match::map->width), float(Match::map->height)} * scale);
	// The ground moves the opposite way to the player. localPosition is already in map units here,
	// so it needs no factor of 100.
	ground.setPosition(-player.localPosition() * scale);
}

}  // namespace

void MiniMapController::Awake() {
	PATCHABLE(MiniMapController::Awake, this);
	for (auto [marker, name] :
	     {std::pair {&role, "role"}, {&team, "team"}, {&mowang, "mowang"}, {&enemy, "enemy"}, {&ground, "ground"}})
		*marker = object().at(name);
	// The mine's marker comes from an asset of its own and stays empty if that can't be loaded,
	// hence the checks before each use.
	if (auto mine = ABManager::LoadResSingle<Template>("gameui", "Fight_dh_kuangshi"))
		crystalMine = instantiate(*mine->root, &object());
	for (auto& marker : {team, mowang, enemy, crystalMine})
		if (marker) marker->setActive(false);
}

Routine MiniMapController::UpdatePlayer() {
	PATCHABLE_ROUTINE(MiniMapController::UpdatePlayer, this);
	for (;; co_await seconds(.1)) Refresh();
}

void MiniMapController::Refresh() {
	PATCHABLE(MiniMapController::Refresh, this);
	auto& game = gameOf(object());
	if (!game.mainPlayer) return;
	Object& player = *game.mainPlayer;
	layGround(*ground, player, usualRange);
	auto show = [&](Object& marker, const Object* thing) {
		marker.setActive(thing != nullptr);
		if (thing) marker.setPosition(placeOf(*thing, player, usualRange));
	};

	const Object* strongest = nullptr;
	for (auto& record : Match::players) {
		auto found = game.playersDic.find(record->id);
		Object* thing = found == game.playersDic.end() ? nullptr : found->second.get();
		// An empty strongUid means that nobody leads, so it must not match a record.
		bool isStrongest = !Match::strongUid.empty() && record->uid == Match::strongUid;
		if (isStrongest) strongest = thing;
		// A team-mate in the lead loses the usual marker, as "mowang" stands in that place
		// instead. One without an object on the map is hidden.
		if (isFriend(*record) && !isOwn(*record)) show(markerOf(record->uid), isStrongest ? nullptr : thing);
	}
	show(*mowang, strongest);
	// When the local player leads, "mowang" takes the middle in place of "role".
	role->setActive(strongest != &player);

	auto* boss = game.bossController ? game.bossController->GetData() : nullptr;
	show(*enemy, boss && boss->hp > 0 ? game.boss.get() : nullptr);
	if (crystalMine) show(*crystalMine, showYjDh ? game.GetExpController().GetCrystalMine() : nullptr);
}

Object& MiniMapController::markerOf(const std::string& uid) {
	auto& marker = roleInverts[uid];
	if (!marker) marker = instantiate(*team, &object());
	return *marker;
}

void MiniMapWatchController::Awake() {
	PATCHABLE(MiniMapWatchController::Awake, this);
	object().at("role").setActive(true);
	box = object().at("box");
	ground = object().at("ground");
	for (auto name : {"box", "team", "mowang", "enemy"}) object().at(name).setActive(false);
	auto* row = GlobalConfigureTable::OverlookList.find<&ValOverLook::key>("banJing");
	range = row ? std::atoi(row->num.c_str()) : 0;
	// Guards the division by range: a missing row, text that is no number, or 0 falls back to
	// 4050.
	if (range <= 0) range = int(usualRange);
}

// Also called by Refresh for boxes out of reach. A box without a marker is ignored, so repeated
// calls do no harm.
void MiniMapWatchController::HitBox(int boxId) {
	auto marker = showBoxList.extract(boxId);
	if (!marker) return;
	marker.mapped()->setActive(false);
	spare.push_back(marker.mapped());
}

Routine MiniMapWatchController::UpdateBox() {
	for (;; co_await seconds(.05)) Refresh();
}

void MiniMapWatchController::Refresh() {
	auto& game = gameOf(object());
	if (!game.mainPlayer) return;
	layGround(*ground, *game.mainPlayer, float(range));
	for (auto& [id, thing] : game.boxList) {
		// A box whose object is gone gets a distance of 200, beyond the 100 that are shown, and so
		// gives its marker back. HitBox changes showBoxList, not the boxList being walked.
		Vec2 place = thing ? placeOf(*thing, *game.mainPlayer, float(range)) : Vec2 {2 * size, 0};
		if (place.length() > size)
			HitBox(id);
		else
			markerOf(id).setPosition(place);
	}
}

// Takes a spare marker before making a new one, so the number of copies follows the most boxes
// ever near at once.
Object& MiniMapWatchController::markerOf(int boxId) {
	auto& marker = showBoxList[boxId];
	if (marker) return *marker;
	if (spare.empty())
		marker = instantiate(*box, &object());
	else {
		marker = spare.back();
		spare.pop_back();
	}
	marker->setActive(true);
	return *marker;
}
