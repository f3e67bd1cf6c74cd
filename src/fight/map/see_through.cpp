/*
 * Fades pictures while the local player's mage stands where they would hide it, and brings them
 * back when it leaves. Cover or CoverBar sets the area and the list of images; Update compares the
 * mage's place with that area each frame.
 */
#include "map/see_through.h"

#include "match/game_controller.h"

void SeeThrough::Cover(Object& pictures, Rect hidden) {
	PATCHABLE(SeeThrough::Cover, this, pictures, hidden);
	game = object().getInParents<GameController>();
	area = hidden;
	std::vector<Image*> images;
	pictures.collect(images);
	parts.clear();
	for (auto* image : images) parts.emplace_back(*image, image->alpha());
}

void SeeThrough::CoverBar() {
	PATCHABLE(SeeThrough::CoverBar, this);
	// The bar meets the picture sideways while the mage's x lies between low.x - 106 and high.x +
	// 42. For a picture from 0 to 200 that is -106 to 242.
	constexpr Rect bar {{-42, 112}, {106, 150}};  // from a mage's place; names are longer than bars
	auto* picture = object().getInChildren<Image>();
	if (!picture) return;
	Rect local = picture->object().localRect();
	Vec2 low = object().toLocal(picture->object().toWorld(local.min)),
	     high = object().toLocal(picture->object().toWorld(local.max));
	// Those who stand further down are drawn over it.
	Cover(object(), {{low.x - bar.max.x, 0}, {high.x - bar.min.x, high.y - bar.min.y}});
}

void SeeThrough::Update() {
	auto* own = game ? game->mainPlayer.get() : nullptr;
	float wanted = own && area.contains(own->localPosition() - object().localPosition()) ? .4f : 1;
	if (shown == wanted) return;
	// At 4 a second the way from 1 to .4 takes .15 seconds.
	float step = App::instance().deltaTime() * 4;
	shown += std::clamp(wanted - shown, -step, step);
	for (auto& [image, alpha] : parts)
		if (image) image->setAlpha(alpha * shown);
}
