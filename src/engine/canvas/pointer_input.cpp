/*
 * Follows one pointer from its press over its moves to its release and tells objects what happens
 * to them. A press picks the objects that may feel the click and the drag, and later steps go to
 * these rather than to what the pointer has reached since. Hovering is worked out anew on press
 * and move. Every step passes through tell(), which skips what another finger holds, what is
 * hidden and parts that don't want the step.
 */
#include "engine/canvas/pointer_input.h"

#include <algorithm>

#include "engine/canvas/widgets.h"
#include "engine/core/app.h"

namespace {

bool wants(const Object& o, PointerStep step) {
	for (auto& part : o.components())
		if (auto* h = dynamic_cast<const PointerHandler*>(part.get()); h && part->isEnabled() && h->wants(step))
			return true;
	return false;
}

}  // namespace

Object* PointerInput::handlerOf(Object* from, PointerStep step) {
	while (from && !wants(*from, step)) from = from->parent();
	return from;
}

// What another finger could drag is still free until its drag has begun; what it pressed is held
// from the start.
bool PointerInput::isTaken(const Object* o) const {
	auto holdsIt = [&](auto& entry) {
		const PointerInput& other = entry.second;
		return &other != this && other.down && (other.pressed == o || (other.isDragging && other.dragging == o));
	};
	return o && std::ranges::any_of(all, holdsIt);
}

void PointerInput::tell(Object* target, PointerStep step) {
	if (isTaken(target)) return;
	// Whoever feels a drag feels its end too, even when it was hidden meanwhile.
	if (!target || !(target->isActiveInTree() || step == PointerStep::EndDrag)) return;
	// A handler may remove components or destroy the object.
	std::vector<Ref<Component>> parts;
	for (auto& part : target->components()) parts.emplace_back(part.get());
	PointerEvent event = latest;
	event.pressed = under.get();
	for (auto& part : parts)
		if (auto* h = dynamic_cast<PointerHandler*>(part.get()); h && part->isEnabled() && h->wants(step))
			guarded("pointer", [&] { h->feel(step, event); });
}

void PointerInput::hover(Object* hit) {
	Object* now = handlerOf(hit, PointerStep::Exit);
	if (!now) now = handlerOf(hit, PointerStep::Enter);
	if (hovered == now) return;
	Ref<Object> before = hovered;
	// Set before anyone is told, so that a handler that leads back here finds the new state.
	hovered = Ref<Object>(now);
	tell(before.get(), PointerStep::Exit);
	tell(hovered.get(), PointerStep::Enter);
}

void PointerInput::press(const PointerEvent& at) {
	cancel();  // its end may have been missed
	latest = at;
	latest.delta = {};
	down = true;
	isDragging = false;
	pressedAt = at.screen;
	Object* hit = hitTree(App::instance().root(), at.world);
	under = Ref<Object>(hit);
	if (auto* field = InputField::focused(); field && handlerOf(hit, PointerStep::Click) != &field->object())
		field->blur();
	hover(hit);
	Object* feeling = handlerOf(hit, PointerStep::Down);
	// The finger counts as down but has nothing to press, click or drag, so its moves only hover.
	if (isTaken(feeling)) return;
	pressed = Ref<Object>(feeling);
	clicking = Ref<Object>(handlerOf(hit, PointerStep::Click));
	dragging = Ref<Object>(handlerOf(hit, PointerStep::Drag));
	if (!dragging) dragging = Ref<Object>(handlerOf(hit, PointerStep::BeginDrag));
	if (clicking)
		if (auto* button = clicking->get<Selectable>(); button && button->givesWay()) squeezed = {clicking, .6f};
	tell(pressed.get(), PointerStep::Down);
}

void PointerInput::move(const PointerEvent& at) {
	Vec2 before = latest.screen;
	latest = at;
	latest.delta = at.screen - before;
	hover(hitTree(App::instance().root(), at.world));
	if (!down || !dragging) return;
	if (!isDragging) {
		// The way is measured from where the finger was put down, not from the last event, so slow
		// drags begin too.
		if ((at.screen - pressedAt).length() < dragStart) return;
		if (clicking != dragging) clicking = nullptr;  // a list that moves clicks nothing in it
		if (isTaken(dragging.get())) return;
		isDragging = true;
		tell(dragging.get(), PointerStep::BeginDrag);
	}
	tell(dragging.get(), PointerStep::Drag);
}

void PointerInput::release(const PointerEvent& at) {
	if (!down) return;
	// Brings hovering and the drag to the last place before they end.
	if (at.screen != latest.screen) move(at);
	// From here on a handler that cancels finds nothing left to release.
	down = false;
	Object* hit = hitTree(App::instance().root(), at.world);
	// Chosen before Up is told and kept apart from `clicking`, which a handler's cancel() would
	// clear.
	Ref<Object> click(handlerOf(hit, PointerStep::Click) == clicking.get() ? clicking.get() : nullptr);
	Object* up = pressed ? pressed.get() : handlerOf(hit, PointerStep::Up);
	// What felt Down needn't want Up; then the nearest one above it that does is told.
	if (up && !wants(*up, PointerStep::Up)) up = handlerOf(up, PointerStep::Up);
	tell(up, PointerStep::Up);
	if (!InputHold::active()) tell(click.get(), PointerStep::Click);
	endDrag();
	under = pressed = clicking = nullptr;
}

void PointerInput::cancel() {
	clicking = nullptr;
	// The place is the latest one, so this moves nothing, and without `clicking` there is no
	// click.
	release(latest);
}

void PointerInput::endDrag() {
	// The flag falls first, so that a handler that comes back here doesn't end the drag twice.
	if (std::exchange(isDragging, false)) tell(dragging.get(), PointerStep::EndDrag);
	dragging = nullptr;
}

void PointerInput::advance(float seconds) {
	if (isDragging && dragging && !dragging->isActiveInTree()) endDrag();
	float target = down && clicking && clicking == squeezed.object ? 1.f : 0.f;
	// Depth per second: a press starts at 0.6 and is full after about 0.03 seconds, while the way
	// back from 1 takes an eighth of a second.
	float step = seconds * (target > squeezed.depth ? 14 : 8);
	squeezed.depth += std::clamp(target - squeezed.depth, -step, step);
}
