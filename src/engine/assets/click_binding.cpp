/*
 * Gives its object a button if it has none, and calls the named method on clicks.
 */
#include "engine/assets/click_binding.h"

#include "engine/canvas/widgets.h"
#include "engine/core/patch.h"

void ClickBinding::Awake() {
	object().getOrAdd<Button>().clicked.add(this, &ClickBinding::Clicked);
}

void ClickBinding::Clicked() {
	callMethod(object(), method);
}
