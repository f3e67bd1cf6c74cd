/*
 * Runs an endless picker in which one number per slot, its v, decides everything: curves turn v
 * into place and scale. Dragging and gliding both shift all slots through MoveAll, and Check then
 * carries those past an end round to the other, keeping Items sorted by v. Letting go starts a
 * glide in Update, which picks Current anew and tells the listeners in each frame.
 */
#include "growth/scroll_bar5_up.h"

#include <cmath>

#include "framework/framework.h"

void ScrollBar5UpItem::Drag(float value) {
	PATCHABLE(ScrollBar5UpItem::Drag, this, value);
	v += value;
	if (!parent) return;
	object().setLocalPosition({parent->GetPositionX(v), parent->GetPosition(v)});
	object().setScale(parent->GetScale(v));
}

// Goes in a straight line between neighbouring pairs and stays flat beyond the ends. With "0,-1,
// 0.5,0, 1,1" a v of 0.25 gives -0.5. The first numbers of the pairs must rise, since the code
// divides by their distance.
float ScrollBar5Up::at(const std::vector<float>& curve, float v) {
	if (curve.size() < 2) return 0;
	size_t i = 0;
	while (i + 4 < curve.size() && curve[i + 2] < v) i += 2;
	if (i + 3 >= curve.size()) return curve[i + 1];
	float part = (std::clamp(v, curve[i], curve[i + 2]) - curve[i]) / (curve[i + 2] - curve[i]);
	return curve[i + 1] + (curve[i + 3] - curve[i + 1]) * part;
}

void ScrollBar5Up::Start() {
	PATCHABLE(ScrollBar5Up::Start, this);
	ifReEnable = false;
	zikuang = object().parent()->at("horoscope_ban_xuanzhong");
	Refresh();
}

void ScrollBar5Up::Refresh() {
	PATCHABLE(ScrollBar5Up::Refresh, this);
	Items.clear();
	for (auto* child : object().children()) {
		auto& item = child->getOrAdd<ScrollBar5UpItem>();
		item.Init(*this);
		// Drag adds to v, so the old value is taken off to land exactly on the slot's start: 0.1,
		// 0.3, 0.5 and so on by default.
		item.Drag(StartValue + AddValue * float(Items.size()) - item.v);
		Items.emplace_back(item);
		Choose(item);
	}
	VMax = StartValue + AddValue * (float(Items.size()) - 1);
	Tell();
}

// The last one that isn't above the middle.
void ScrollBar5Up::Choose(ScrollBar5UpItem& item) {
	// Relies on being called in the order of Items: each slot below 0.55 replaces the one before,
	// so the highest of them stays.
	if (item.v - .5f < .05f) Current = item;
}

void ScrollBar5Up::Tell() {
	if (Current) chosen.fire(Current->object());
}

void ScrollBar5Up::MoveAll(float by, bool choose) {
	for (auto& item : Items) {
		item->Drag(by);
		if (choose) Choose(*item);
	}
}

bool ScrollBar5Up::wants(PointerStep step) const {
	return step == PointerStep::BeginDrag || step == PointerStep::Drag || step == PointerStep::EndDrag;
}

void ScrollBar5Up::feel(PointerStep step, const PointerEvent& event) {
	if (step == PointerStep::BeginDrag) {
		add_vect = 0;
		_anim = false;
	} else if (step == PointerStep::Drag) {
		SoundPlay::astrology_drag();
		if (zikuang) zikuang->setActive(false);
		add_vect += event.delta.y;
		float moved = event.delta.y / Height;
		MoveAll(moved, false);
		Check(moved);
	} else {
		if (zikuang) zikuang->setActive(true);
		auto first = std::ranges::find_if(Items, [this](auto& item) { return item->v >= VMin; });
		float beyond = first == Items.end() ? 0 : std::fmod((*first)->v - VMin, AddValue);
		// Glides on in the direction of the whole drag. With the default steps and the first slot
		// at 0.16, it is 0.06 past its place: upwards 0.14 remain, downwards -0.06.
		AnimToEnd(first == Items.end() ? 0 : add_vect >= 0 ? AddValue - beyond : -beyond);
		add_vect = 0;
	}
}

// Who leaves at one end comes back at the other.
void ScrollBar5Up::Check(float moved) {
	PATCHABLE(ScrollBar5Up::Check, this, moved);
	if (Items.size() < 2) return;
	for (size_t left = Items.size(); moved < 0 && left && Items.front()->v < VMin - AddValue / 2; --left) {
		Items.front()->v = Items.back()->v + AddValue;
		std::rotate(Items.begin(), Items.begin() + 1, Items.end());
	}
	// With five slots by default VMax is 0.9. After a move up by 0.05 the last is at 0.95 and the
	// first at 0.15, so the last goes to -0.05 and becomes the first.
	for (size_t left = Items.size() - 1; moved > 0 && left && Items.back()->v >= VMax; --left) {
		Items.back()->v = Items.front()->v - AddValue;
		std::rotate(Items.begin(), Items.end() - 1, Items.end());
	}
}

void ScrollBar5Up::AnimToEnd(float distance) {
	PATCHABLE(ScrollBar5Up::AnimToEnd, this, distance);
	AddV = distance;
	Vtotal = 0;
	_anim = distance != 0;
}

void ScrollBar5Up::Update() {
	PATCHABLE(ScrollBar5Up::Update, this);
	if (std::exchange(ifReEnable, false)) Tell();
	if (!_anim) return;
	float by = std::copysign(float(App::instance().deltaTime()), AddV);
	// The glide covers one unit of v per second, and its last step is cut to what remains, so that
	// the slots stop exactly in place.
	if (std::abs(Vtotal + by) >= std::abs(AddV)) {
		_anim = false;
		by = AddV - Vtotal;
	}
	MoveAll(by, true);
	Check(by);
	Vtotal += by;
	Tell();
}
