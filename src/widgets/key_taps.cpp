#include "widgets/key_taps.h"

#include <vector>

#include "engine/canvas/pointer_input.h"
#include "engine/canvas/screen.h"
#include "engine/canvas/widgets.h"
#include "engine/core/app.h"

namespace {

bool hasStyle(const Button& button, std::string_view style) {
	auto* image = button.object().get<Image>();
	return image && !image->sprite() && image->alpha() > 0 && image->styleName() == style;
}

Button* tappedAt(Vec2 place) {
	Object* found = Screen::current()->hit(place);
	Object* handler = found ? PointerInput::handlerOf(found, PointerStep::Click) : nullptr;
	return handler ? handler->get<Button>() : nullptr;
}

// Those that a finger would reach, from back to front.
template <class Test>
std::vector<Button*> reachable(Test test) {
	std::vector<Button*> all;
	App::instance().root().collect(all);
	std::erase_if(all, [&](Button* button) {
		if (!button->object().isActiveInTree() || !test(*button)) return true;
		return tappedAt(Screen::current()->worldToCanvas(
		           button->object().toWorld(button->object().localRect().center()))) != button;
	});
	return all;
}

// Something that covers the whole screen and waits for a tap.
Button* cover() {
	Vec2 corner = Canvas::reference * -.49f;
	Button* button = tappedAt(corner);
	return button && button == tappedAt(corner * -1) ? button : nullptr;
}

}  // namespace

void KeyTaps::Update() {
	if (!Screen::current()) return;
	if (isPressed(0)) {
		if (auto* button = wayOut()) button->click();
	} else if (isPressed(1)) {
		if (auto* button = wayOn()) button->click();
	}
}

// Escape only ends the typing of a text. Enter goes on to the button, unless the field itself knows what to do.
bool KeyTaps::isPressed(size_t key) {
	constexpr std::string_view names[] = {"Escape", "Return"};
	bool down = Screen::current()->isKeyDown(names[key]);
	auto* field = InputField::focused();
	bool isFields = field && (key == 0 || !field->submitted.empty());
	bool was = std::exchange(held[key], down || isFields);
	return down && !was && !field && !InputHold::active();
}

Button* KeyTaps::wayOut() {
	auto ways = reachable([](Button& button) { return button.isWayBack(); });
	return ways.empty() ? cover() : ways.back();
}

Button* KeyTaps::wayOn() {
	auto ways = reachable([](Button& button) { return hasStyle(button, "primary"); });
	return ways.empty() ? cover() : ways.size() == 1 ? ways.front() : nullptr;
}
