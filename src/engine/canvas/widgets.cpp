/*
 * Gives buttons, toggles, sliders, text fields and scroll views their behaviour: input changes a
 * value, the widget's parts are moved or redrawn, and listeners are told last. Setting a value to
 * what it already is causes no event. The text fields share one focus and one caret, kept outside
 * of them, and the caret's state holds for the focused field alone. A scroll view collects drags
 * in feel and turns them into speed in LateUpdate, which also lets it glide on and spring back.
 */
#include "engine/canvas/widgets.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/caret.h"
#include "engine/canvas/fonts.h"
#include "engine/canvas/theme.h"
#include "engine/core/app.h"

// --- buttons and toggles ---

void Button::click() {
	if (!interactable || !isEnabled()) return;
	action.fire();
	clicked.fire();
}

void Toggle::OnFieldsSet() {
	if (mark) mark->setActive(on);
}

void Toggle::feel(PointerStep, const PointerEvent&) {
	// In a group a tap can't switch off the toggle that is on; setOn from code still can.
	if (interactable && !(on && group)) setOn(!on);
}

void Toggle::setOn(bool value) {
	if (on == value) return;
	// Set before the others are switched off, so their listeners already find this one on. Those
	// calls end without touching the group, as their value is false.
	on = value;
	if (mark) mark->setActive(on);
	if (on && group) {
		std::vector<Toggle*> all;
		group->collect(all);
		for (Toggle* other : all)
			if (other != this && other->group == group) other->setOn(false);
	}
	changed.fire(on);
}

// --- slider ---

void Slider::OnFieldsSet() {
	current = std::clamp(current, low, std::max(low, high));
	place();
}

void Slider::place() {
	float part = high > low ? (current - low) / (high - low) : 0;
	if (bar) bar->setFillAmount(part);
	if (!handle) return;
	handle->setAnchors({part, .5f}, {part, .5f});
	handle->setPosition({0, handle->position().y});
}

void Slider::setValue(float value) {
	// Rounded first and clamped after, so a bound that isn't whole still holds: with low at .5,
	// the value .2 becomes 0 and then .5.
	value = std::clamp(whole ? std::round(value) : value, low, std::max(low, high));
	if (value == current) return;
	current = value;
	place();
	changed.fire(current);
}

void Slider::setRange(float min, float max) {
	low = min;
	high = std::max(min, max);
	float before = current;
	current = std::clamp(whole ? std::round(current) : current, low, high);
	// Runs even when the value stays, as the same value is another part of the new range.
	place();
	if (current != before) changed.fire(current);
}

bool Slider::wants(PointerStep step) const {
	return step == PointerStep::Down || step == PointerStep::BeginDrag || step == PointerStep::Drag ||
	       step == PointerStep::Click;
}

void Slider::feel(PointerStep step, const PointerEvent& event) {
	// A click adds nothing: the press before it has already set the value.
	if (!interactable || step == PointerStep::Click) return;
	Object& track = handle && handle->parent() ? *handle->parent() : object();
	Rect r = track.localRect();
	if (r.size().x <= 0) return;
	// On a track from -100 to 100 a finger at 50 gives .75 of the range.
	setValue(low + (high - low) * std::clamp((track.toLocal(event.world).x - r.min.x) / r.size().x, 0.f, 1.f));
}

// --- input field ---

namespace {

Ref<InputField> focusedField;

struct {
	size_t place = 0;  // bytes of the text before it
	bool isMarked = false, isNew = false;
	double moved = 0;

	void put(size_t to) {
		place = to;
		isMarked = false;
		isNew = true;
		moved = App::instance().time();
	}
} typing;

size_t countLetters(std::string_view text) {
	// Counts all but the UTF-8 continuation bytes, so é in two bytes is one, but an emoji joined
	// from several code points is several.
	return size_t(std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

// Where the letter before that place begins, and where the one behind it ends.
size_t letterBefore(std::string_view text, size_t place) {
	// Clusters are taken from the front, so it walks from the start: for "aé" and place 3 it
	// passes 0 and then 1, and gives 1.
	size_t at = 0;
	for (std::string_view rest = text; text.size() - rest.size() < place; Fonts::takeCluster(rest))
		at = text.size() - rest.size();
	return at;
}
size_t letterBehind(std::string_view text, size_t place) {
	auto rest = text.substr(place);
	Fonts::takeCluster(rest);
	return text.size() - rest.size();
}

void putWords(InputField& field, size_t from, size_t to, std::string_view with) {
	std::string text = field.text();
	if (typing.isMarked) from = 0, to = text.size();
	text.replace(from, to - from, with);
	field.setText(text);
	// setText has put the caret at the end, but it belongs behind the new words: "abcd" with an X
	// put in at 2 gives 5 first and then 3.
	if (field.text() == text) typing.put(from + with.size());  // whoever heard of it may have changed it
}

}  // namespace

void Caret::move(Way way) {
	auto& text = InputField::focused()->text();
	switch (way) {
		case Left:
			return typing.put(typing.isMarked ? 0 : letterBefore(text, typing.place));
		case Right:
			return typing.put(typing.isMarked ? text.size() : letterBehind(text, typing.place));
		case Home:
			return typing.put(0);
		case End:
			return typing.put(text.size());
	}
}

void Caret::markAll() {
	// Moves first, because moving takes the mark away.
	move(End);
	typing.isMarked = true;
}

void Caret::erase() {
	auto& field = *InputField::focused();
	putWords(field, typing.place, letterBehind(field.text(), typing.place), "");
}

InputField* InputField::focused() {
	return focusedField.get();
}

void InputField::OnFieldsSet() {
	if (!placeholderKey.empty() && languageText) placeholder = languageText(placeholderKey);
	show();
}

void InputField::show() {
	if (!label) return;
	auto shown = [this](std::string_view part) {
		std::string dots;
		for (size_t i = 0, count = password ? countLetters(part) : 0; i < count; ++i) dots += "•";
		return password ? dots : std::string(part);
	};
	std::string words = content.empty() ? placeholder : shown(content);
	if (isFocused()) {
		words = shown(content.substr(0, typing.place)) + Caret::sign + shown(content.substr(typing.place));
		if (typing.isMarked) words += Caret::markedSign;
	}
	label->setPlain(true);
	label->setText(words);
	label->setAlpha(content.empty() ? .55f : 1);
	label->setCaret(caretOn && isFocused());
}

void InputField::setText(std::string text) {
	if (content == text) return;
	content = std::move(text);
	// Must precede show(), which cuts the text at the caret: a place beyond the end of a shorter
	// text would make substr throw.
	if (isFocused()) typing.put(content.size());
	show();
	changed.fire(content);
}

void InputField::setPassword(bool on) {
	password = on;
	show();
}

void InputField::focus() {
	if (!interactable || isFocused()) return;
	InputField* before = focused();
	focusedField = Ref<InputField>(this);
	// The focus has already moved on, so the old field draws itself without the caret.
	if (before) before->show();
	typing.put(content.size());
	caretOn = true;
	show();
}

void InputField::blur() {
	if (!isFocused()) return;
	focusedField = nullptr;
	show();
}

void InputField::Update() {
	if (!isFocused()) return;
	// Visible for the first .55 of each second since the caret last moved, and steadily while all
	// is marked.
	bool now = std::fmod(App::instance().time() - typing.moved, 1.0) < .55 || typing.isMarked;
	if (!std::exchange(typing.isNew, false) && now == caretOn) return;
	caretOn = now;
	show();
}

// There is one line: where a pasted text breaks its own it gets a blank.
void InputField::typed(std::string_view text) {
	if (!isFocused()) return;
	while (text.ends_with('\n') || text.ends_with('\r')) text.remove_suffix(1);
	size_t letters = typing.isMarked ? 0 : countLetters(content);
	std::string added;
	while (!text.empty()) {
		auto letter = Fonts::takeCluster(text);
		if (letter == "\n") letter = " ";
		if (static_cast<unsigned char>(letter[0]) < 0x20 || letter[0] == 0x7f) continue;
		if (digits && (letter[0] < '0' || letter[0] > '9')) continue;
		letters += countLetters(letter);
		// With a limit of 5 and four letters present, a pasted "abc" adds just the a.
		if (limit > 0 && letters > size_t(limit)) break;
		added += letter;
	}
	if (!added.empty()) putWords(*this, typing.place, typing.place, added);
}

void InputField::erased() {
	if (isFocused()) putWords(*this, letterBefore(content, typing.place), typing.place, "");
}

void InputField::submit() {
	// Comes first, so a listener can focus another field without losing that again.
	blur();
	submitted.fire(content);
}

void InputField::goOn() {
	std::vector<InputField*> form;
	// Climbs to the nearest parent with at least two usable fields; behind the last one it goes on
	// with the first.
	for (Object* around = object().parent(); around && form.size() < 2; around = around->parent()) {
		form.clear();
		around->collect(form);
		std::erase_if(form, [](auto* f) { return !f->object().isActiveInTree() || !f->isInteractable(); });
	}
	auto self = std::find(form.begin(), form.end(), this);
	if (self == form.end() || form.size() < 2) return;
	(self + 1 == form.end() ? form.front() : self[1])->focus();
}

// --- scroll view ---

Rect ScrollView::contentRect() const {
	const Affine inView = object().worldTransform().inverse() * content->worldTransform();
	Rect r = content->localRect();
	Vec2 a = inView.apply(r.min), b = inView.apply(r.max);
	// A mirrored scale swaps the corners, so they are sorted again.
	return {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}};
}

Vec2 ScrollView::position() const {
	if (!content) return {0, 1};
	Rect view = object().localRect(), all = contentRect();
	Vec2 hidden = all.size() - view.size(), before = view.min - all.min;
	// 0 is left or bottom, 1 is right or top. Content 500 high in a view of 200 hides 300; with
	// all of that below the view, the result is 1.
	return {hidden.x > .01f ? before.x / hidden.x : 0, hidden.y > .01f ? before.y / hidden.y : 1};
}

void ScrollView::setPosition(Vec2 p) {
	if (!content) return;
	speed = {};
	Rect view = object().localRect(), all = contentRect();
	Vec2 hidden = all.size() - view.size(), before = view.min - all.min;
	shift({horizontal && hidden.x > 0 ? before.x - hidden.x * p.x : 0,
	       vertical && hidden.y > 0 ? before.y - hidden.y * p.y : 0});
}

void ScrollView::shift(Vec2 by) {
	if (by == Vec2 {}) return;
	Vec2 world = object().worldTransform().applyDirection(by);
	content->setWorldPosition(content->worldPosition() + world);
	Vec2 now = position();
	if (now == told) return;
	told = now;
	moved.fire(now);
}

// Content that is smaller than the window rests at its upper left.
Vec2 ScrollView::overshoot() const {
	Rect view = object().localRect(), all = contentRect();
	Vec2 out;
	if (horizontal) {
		if (all.min.x > view.min.x || all.size().x <= view.size().x)
			out.x = all.min.x - view.min.x;
		else if (all.max.x < view.max.x)
			out.x = all.max.x - view.max.x;
	}
	if (vertical) {
		if (all.max.y < view.max.y || all.size().y <= view.size().y)
			out.y = all.max.y - view.max.y;
		else if (all.min.y > view.min.y)
			out.y = all.min.y - view.min.y;
	}
	return out;
}

bool ScrollView::wants(PointerStep step) const {
	return step == PointerStep::BeginDrag || step == PointerStep::Drag || step == PointerStep::EndDrag;
}

void ScrollView::feel(PointerStep step, const PointerEvent& event) {
	if (!content) return;
	if (step == PointerStep::EndDrag) {
		dragging = false;
		return;
	}
	if (step == PointerStep::BeginDrag) {
		dragging = true;
		speed = {};
	}
	Vec2 by {horizontal ? event.delta.x : 0, vertical ? event.delta.y : 0};
	Vec2 out = overshoot(), view = object().size();
	// Past an end it follows the finger ever more slowly.
	auto held = [](float by, float out, float room) {
		// Holds back just what leads further out: 10 units with 100 over in a view of 400 become
		// 10 * .5 * .6 = 3, and at 200 over nothing moves.
		return by * out > 0 ? by * std::max(0.f, 1 - std::fabs(out) / (room * .5f)) * .6f : by;
	};
	by = {held(by.x, out.x, view.x), held(by.y, out.y, view.y)};
	dragged += by;
	shift(by);
}

void ScrollView::scroll(Vec2 units) {
	if (!content) return;
	shift({horizontal ? units.x : 0, vertical ? units.y : 0});
	shift(-overshoot());
}

void ScrollView::LateUpdate() {
	if (!content) return;
	float dt = std::max(App::instance().deltaTime(), 1e-4f);
	if (dragging) {
		// Blended with earlier frames; a finger that rests lets the speed fade to .4 of itself
		// each frame, so letting go then gives little or no glide.
		speed = speed * .4f + dragged / dt * .6f;
		dragged = {};
		return;
	}
	Vec2 out = overshoot();
	auto settle = [&](float& speed, float out) {
		if (std::fabs(out) > .05f) {  // springs back
			speed = 0;
			// Depends on time rather than on the number of frames: 100 over shrinks by about 21 in
			// a sixtieth of a second.
			float step = out * (1 - std::exp(-dt * 14));
			return std::fabs(out - step) < .5f ? -out : -step;
		}
		// After one second, 1000 units per second have become 135.
		speed *= std::pow(.135f, dt);
		if (std::fabs(speed) < 8) speed = 0;
		return speed * dt;
	};
	shift({settle(speed.x, out.x), settle(speed.y, out.y)});
}
