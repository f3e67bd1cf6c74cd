/*
 * Keeps a pet beside its owner. In each frame of a running game Update chooses the place behind
 * his back, lets step decide how much of the way to go, turns the model and copies his visibility.
 * SetId must come first: the id it stores also serves to find the role again when the old one is
 * gone.
 */
#include "map/pet_data_controller.h"

#include "match/game_controller.h"
#include "match/role_bar_controller.h"

namespace {
// Beside the owner's head, on the side he turns his back to.
constexpr Vec2 naoLeftPosition {-30, 90}, naoRightPosition {110, 90};
}  // namespace

void PetDataController::SetId(int id) {
	PATCHABLE(PetDataController::SetId, this, id);
	this->id = id;
	player = object().getInParents<GameController>()->GetRole(id);
}

void PetDataController::Update() {
	PATCHABLE(PetDataController::Update, this);
	if (!player) SetId(id);  // an owner who came back has a new role
	if (!MapDataContent::isGame || !player) return;
	Vec2 owner = player->object().localPosition(), at = object().localPosition();
	Vec2 place = owner + (facesRight(*player->GetRole()) ? naoLeftPosition : naoRightPosition);
	if (Vec2 way = place - at; way != Vec2()) object().setLocalPosition(at += step(way, App::instance().deltaTime()));
	if (Object* model = object().child(0)) faceRight(*model, owner.x > at.x);
	SyncInvisible();
}

// It hurries when it is far behind, keeps up when near and waits while the owner only shuffles about.
Vec2 PetDataController::step(Vec2 way, float seconds) {
	constexpr float lost = 600, far = 100, behind = 50, near = 10, catchUp = 350;
	float distance = way.length();
	// Set beyond 50 units and cleared only within 10, so a pet that fell behind is remembered as
	// such until it has caught up.
	if (distance > behind) isMove = true;
	// Farther than 600 units away it jumps to its place at once.
	if (distance > lost) return way;
	auto& data = player->GetData();
	auto go = [&](float speed) { return way.normalized() * std::min(speed * seconds, distance); };
	if (distance >= far) return go(catchUp);
	if (distance >= behind) return go(float(data.v));
	bool stands = data.dx == 0 && data.dy == 0;
	// Between 10 and 50 units it closes up only while the owner stands, at four fifths of his
	// speed. While he walks it lets the gap grow to 50.
	if (distance >= near) return stands ? go(float(data.v) * .8f) : Vec2();
	// A pet that had fallen behind covers the last few units in one go; one that hadn't stays
	// where it is.
	return std::exchange(isMove, false) ? way : Vec2();
}

void PetDataController::SyncInvisible() {
	constexpr float alphas[] = {1, 1, .46f, 0, .2f};
	// The state is an index into the table: 2 gives an alpha of .46 and 3 hides the pet. Negative
	// states count as 0, and from 5 on the alpha stays as it was.
	int state = std::max(player->GetData().invisible, 0);
	if (state < int(std::size(alphas))) Transparent(alphas[state]);
}

void PetDataController::Transparent(float alpha) {
	// This runs every frame, so the images are collected only when the alpha changes.
	if (shownAlpha == alpha) return;
	shownAlpha = alpha;
	std::vector<Image*> images;
	object().collect(images);
	for (auto* image : images) image->setColor(Color {}.withAlpha(alpha));
}

void PetDataController::ShowEffect() {
	PATCHABLE(PetDataController::ShowEffect, this);
	auto* row = player ? GlobalConfigureTable::GetPetInfo(player->GetData().pet) : nullptr;
	auto effect = row ? ABManager::LoadResSingle<Template>("perfabpets", row->petEffect) : nullptr;
	if (!effect) return;
	Object& shown = instantiate(*effect->root, &object());
	shown.setLocalPosition({0, -40});
	shown.setActive(true);
	shown.destroyAfter(.5);
}
