/*
 * Moves a row of items along curves that turn an item's value into its position and scale, and
 * passes items from one end to the other when they cross a limit. A drag moves them directly; its
 * end works out the way to the next slot, which Update then covers over several frames. Items has
 * to stay sorted by rising value, because wrapping continues from its first or last entry.
 * LateUpdate brings the draw order and the large picture in line.
 */
#include "framework/controls/scroll_flow.h"

#include <cmath>

#include "engine/core/app.h"
#include "framework/audio/cues.h"
#include "framework/utils/utils.h"

void UI_Control_ScrollFlow_Item::Drag(float value) {
	v += value;
	// Needs Init first: both curves belong to the parent.
	sv = parent->GetScale(v);
	object().setLocalPosition({parent->GetPosition(v), object().localPosition().y});
	object().setScale(sv);
}

void UI_Control_ScrollFlow_Item::OnDestroy() {
	// The list holds plain pointers, so an item has to take itself out before it goes.
	if (parent) std::erase(parent->Items, this);
}

float UI_Control_ScrollFlow::at(const Curve& curve, float v) {
	if (curve.empty()) return 0;
	for (size_t i = 0; i < curve.size(); ++i) {
		if (v > curve[i].x) continue;
		if (i == 0) break;
		Vec2 from = curve[i - 1], to = curve[i];
		// On the default ScaleCurve, 0.25 lies halfway between {0, 0.4} and {0.5, 1} and gives
		// 0.7. Beyond either end the value of that end holds.
		return from.y + (to.y - from.y) * (v - from.x) / (to.x - from.x);
	}
	return v <= curve.front().x ? curve.front().y : curve.back().y;
}

void UI_Control_ScrollFlow::Start() {
	mainUI = App::instance().findByName("ImageMain");
	auto& pointer = object().getOrAdd<PointerTarget>();
	pointer.onBeginDrag.add(this, &UI_Control_ScrollFlow::OnBeginDrag);
	pointer.onDrag.add(this, &UI_Control_ScrollFlow::OnDrag);
	pointer.onEndDrag.add(this, &UI_Control_ScrollFlow::OnEndDrag);
	Refresh();
}

void UI_Control_ScrollFlow::Refresh() {
	auto children = object().children();
	for (size_t i = 0; i < children.size(); ++i)
		if (auto* item = children[i]->get<UI_Control_ScrollFlow_Item>()) {
			Items.push_back(item);
			item->Init(*this);
			// With the default fields the children stand at 0.2, 0.35, 0.5, 0.65 and 0.8. A child
			// without an item still uses up its place.
			item->Drag(StartValue + AddValue * float(i));
			// True for any value below 0.55. Values rise along the row, so the last item to pass
			// stays: the one at 0.5.
			if (item->v - 0.5f < 0.05f) Current = item;
		}
	// Five places at least, which gives 0.8 by default; seven children give 1.1.
	VMax = StartValue + AddValue * float(children.size() > 4 ? children.size() - 1 : 4);
}

void UI_Control_ScrollFlow::moveAll(float step) {
	for (auto* item : Items) {
		item->Drag(step);
		if (item->v - 0.5f < 0.05f) Current = item;
	}
}

void UI_Control_ScrollFlow::OnDrag(const PointerEvent& e) {
	IfEnd = false;
	if (mainUI) mainUI->setActive(false);
	add_vect = e.screen - start_point;
	float step = e.delta.x / Width;
	for (auto* item : Items) item->Drag(step);
	Check(step);
}

void UI_Control_ScrollFlow::ToLaster(UI_Control_ScrollFlow_Item& item) {
	item.v = Items.back()->v + AddValue;
	std::erase(Items, &item);
	Items.push_back(&item);
}

// Items that have left at one end come back at the other.
void UI_Control_ScrollFlow::Check(float step) {
	SoundPlay::cardClick();
	if (step == 0) return;
	// A copy, because wrapping reorders Items during the loop.
	auto all = Items;
	if (step < 0) {
		for (auto* item : all)
			if (item->v < VMin - AddValue / 2) ToLaster(*item);
	} else {
		// From the highest value down: if two items cross together, the outer one lands next to
		// the old first item and the other before it, which keeps the order of the ring.
		for (auto at = all.rbegin(); at != all.rend(); ++at) {
			if ((*at)->v < VMax) continue;
			(*at)->v = Items.front()->v - AddValue;
			std::erase(Items, *at);
			Items.insert(Items.begin(), *at);
		}
	}
	setDrawOrder();
}

void UI_Control_ScrollFlow::setDrawOrder() {
	struct Band {
		float from, to;
	};
	// From the back to the front.
	static constexpr Band bands[] = {{.15f, .25f}, {.75f, .85f}, {.3f, .4f}, {.6f, .7f}, {.45f, .55f}};
	// An item at 0.5 gets the last index, 4, and is drawn over the others. A value between two
	// bands sets no index.
	for (auto* item : Items)
		for (size_t i = 0; i < std::size(bands); ++i)
			if (item->v >= bands[i].from && item->v <= bands[i].to) item->object().setSiblingIndex(i);
}

void UI_Control_ScrollFlow::OnEndDrag(const PointerEvent&) {
	IfEnd = true;
	float distance = 0;
	for (auto* item : Items) {
		if (item->v < VMin) continue;
		// With the first item at 0.26, over is 0.06: a drag to the left settles by -0.06, one to
		// the right by 0.09.
		float over = std::fmod(item->v - VMin, AddValue);
		distance = add_vect.x < 0 ? -over : AddValue - over;
		break;
	}
	add_vect = {};
	AnimToEnd(distance);
	if (mainUI) mainUI->setActive(true);
}

void UI_Control_ScrollFlow::AnimToEnd(float distance) {
	AddV = distance;
	if (distance == 0) return;
	Vtotal = 0;
	_anim = true;
}

void UI_Control_ScrollFlow::Update() {
	if (!_anim) return;
	float step = std::copysign(App::instance().deltaTime() * _anim_speed, AddV);
	if (std::abs(Vtotal + step) >= std::abs(AddV)) {
		// Cuts the last step to what remains, so that the row stops on its slot whatever the frame
		// time.
		step = AddV - Vtotal;
		_anim = false;
	}
	Vtotal += step;
	moveAll(step);
	Check(step);
}

void UI_Control_ScrollFlow::LateUpdate() {
	if (IfEnd) setDrawOrder();
	if (mainUI && Current) showCurrent();
}

// The large picture takes the "On" versions of what the item in front shows.
void UI_Control_ScrollFlow::showCurrent() {
	auto copy = [](Object* to, Object* from, const char* ending) {
		auto* target = to ? to->get<Image>() : nullptr;
		auto* source = from ? from->get<Image>() : nullptr;
		if (!target || !source || source->spriteName().empty()) return;
		auto name = fmt::format("{}{}", source->spriteName(), ending);
		// Runs every frame, so the sprite is loaded only when the name differs.
		if (target->spriteName() != name)
			target->setSprite(Utils::loadSprite("NoHotFix/privateRes/images/main/" + name));
	};
	Object& item = Current->object();
	copy(mainUI->child(1), item.child(1), "");
	copy(mainUI->child(3), item.child(2), "On");
	copy(mainUI->child(4), item.child(3), "On");
	copy(mainUI.get(), &item, "");
}
