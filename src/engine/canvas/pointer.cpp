/*
 * Picks the signal that belongs to a step; whether the target wants a step and what it fires both
 * go through this choice.
 */
#include "engine/canvas/pointer.h"

const Signal<const PointerEvent&>& PointerTarget::of(PointerStep step) const {
	switch (step) {
		case PointerStep::Down:
			return onDown;
		case PointerStep::Up:
			return onUp;
		case PointerStep::Click:
			return onClick;
		case PointerStep::Enter:
			return onEnter;
		case PointerStep::Exit:
			return onExit;
		case PointerStep::BeginDrag:
			return onBeginDrag;
		case PointerStep::Drag:
			return onDrag;
		default:
			return onEndDrag;
	}
}
