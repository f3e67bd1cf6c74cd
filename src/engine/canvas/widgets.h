#pragma once

#include <string>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/canvas/pointer.h"
#include "engine/core/component.h"
#include "engine/core/object.h"

// Anything that reacts to the pointer, unless it is switched off. What is drawn on it and below it is shown
// pressed, dimmed or switched on as it stands.
class Selectable : public Component, public PointerHandler {
public:
	bool isInteractable() const { return interactable; }
	void setInteractable(bool on) { interactable = on; }
	// Whether it gives way under the finger and is dimmed when switched off. Off for invisible hit areas and
	// for buttons that show their state themselves.
	bool hasFeedback() const { return feedback; }
	void setFeedback(bool on) { feedback = on; }
	virtual bool isOn() const { return false; }
	virtual bool givesWay() const { return false; }  // when pressed

	FIELDS(Selectable, Component, interactable, feedback)

protected:
	bool wants(PointerStep step) const override { return step == PointerStep::Click; }
	bool interactable = true, feedback = true;
};

// Fires when pressed and released over it. Any image can become one at run time; handlers go with it.
class Button : public Selectable {
public:
	// What it does. A list fills its rows again and again, so a new action takes the place of the last one.
	void setAction(Delegate<> handler) {
		action.clear();
		action.add(std::move(handler));
	}
	Signal<> clicked;  // for those who listen besides

	template <class F>
	void onClick(F handler) {
		clicked.add(Delegate<>(std::move(handler)));
	}
	template <class T, class B, class R>
	void onClick(T* object, R (B::*method)()) {
		clicked.add(Delegate<>(object, method));
	}
	void click();  // as the player would: nothing happens when it isn't interactable
	bool givesWay() const override { return interactable && feedback; }
	bool isWayBack() const { return wayBack; }  // closes, cancels, leaves: Escape does the same

	FIELDS(Button, Selectable, wayBack)

private:
	void feel(PointerStep, const PointerEvent&) override { click(); }
	Signal<> action;
	bool wayBack = false;
};

class Toggle : public Selectable {
public:
	Signal<bool> changed;

	bool isOn() const override { return on; }
	void setOn(bool value);  // fires when it changes something
	bool givesWay() const override { return interactable && feedback; }

	FIELDS(Toggle, Selectable, on, mark, group)

private:
	void OnFieldsSet() override;
	void feel(PointerStep, const PointerEvent&) override;
	bool on = false;
	Ref<Object> mark;   // shown while it is on
	Ref<Object> group;  // of the toggles below that object that name it too, only one is on
};

// A value between two bounds that the player drags. Set from code it fires once for each real change.
class Slider : public Selectable {
public:
	Signal<float> changed;

	float value() const { return current; }
	void setValue(float value);
	void setRange(float min, float max);  // keeps the value inside; silent unless that changed it
	float min() const { return low; }
	float max() const { return high; }

	FIELDS(Slider, Selectable, low, high, current, whole, bar, handle)

private:
	bool wants(PointerStep step) const override;
	void feel(PointerStep step, const PointerEvent& event) override;
	void Awake() override { place(); }
	void OnFieldsSet() override;
	void place();
	float low = 0, high = 1, current = 0;
	bool whole = false;  // whole numbers only
	Ref<Image> bar;      // filled up to the value
	Ref<Object> handle;  // wanders along its parent
};

// A line of text that the player types after tapping it.
class InputField : public Selectable {
public:
	Signal<const std::string&> changed, submitted;

	const std::string& text() const { return content; }
	void setText(std::string text);
	bool isPassword() const { return password; }
	void setPassword(bool on);
	void setLimit(int letters) { limit = letters; }
	void focus();
	void blur();
	bool isFocused() const { return focused() == this; }
	static InputField* focused();

	void typed(std::string_view text);  // from the keyboard
	void erased();                      // backspace
	void submit();                      // return
	void goOn();                        // tab: to the next field of the form

	FIELDS(InputField, Selectable, content, placeholder, placeholderKey, password, limit, digits, label)

private:
	void feel(PointerStep, const PointerEvent&) override { focus(); }
	void Awake() override { show(); }
	void OnFieldsSet() override;
	void OnDisable() override { blur(); }
	void Update() override;
	void show();
	std::string content, placeholder, placeholderKey;
	bool password = false, digits = false;
	int limit = 0;    // most characters; 0 for no limit
	Ref<Text> label;  // shows the text, dots for a password, or the placeholder
	bool caretOn = false;
};

// A window on something larger that the player drags. Elastic: dragged past an end, its position reads below
// 0 or above 1 until it springs back.
class ScrollView : public Component, public PointerHandler {
public:
	Signal<Vec2> moved;

	Vec2 position() const;  // 0 at the left and bottom end, 1 at the right and top end
	void setPosition(Vec2 p);
	Object* contentObject() const { return content.get(); }
	void scroll(Vec2 units);  // a turn of the wheel

	FIELDS(ScrollView, Component, content, horizontal, vertical)

private:
	bool wants(PointerStep step) const override;
	void feel(PointerStep step, const PointerEvent& event) override;
	void LateUpdate() override;
	Rect contentRect() const;  // in this object's units
	Vec2 overshoot() const;    // how far the content is from where it may rest
	void shift(Vec2 by);
	Ref<Object> content;
	bool horizontal = false, vertical = true, dragging = false;
	Vec2 speed, dragged, told;
};

// Places the shown children one after the other, or in rows and columns.
class Layout : public Component {
public:
	enum class Direction { Horizontal, Vertical, Grid };

	void refresh();  // at once, instead of at the end of the frame

	// Where children of one size would come to lie, for lists that only make those in sight.
	struct Places {
		size_t perRow = 1;
		Vec2 first, step;  // middles, in the object's own units
		Vec2 operator[](size_t index) const {
			return first + step * Vec2 {float(index % perRow), float(index / perRow)};
		}
	};
	Places makeRoom(size_t count, Vec2 size);  // the object grows as if they were there

	FIELDS(Layout, Component, direction, spacing, padding, cell, columns, align, fitContent)

private:
	void LateUpdate() override;
	void OnEnable() override { seen = 0; }
	void OnFieldsSet() override { seen = 0; }
	size_t fingerprint() const;
	size_t rowLength(size_t count, Vec2 unit) const;
	void fit(Vec2 content);
	Direction direction = Direction::Vertical;
	Vec2 spacing {8, 8}, padding;
	Vec2 cell;               // size of a grid's cells; that of the first child when left out
	int columns = 0;         // 0: as many as fit
	int align = 0;           // across, and along when there is room: -1 left or top, 0 middle, 1 right or bottom
	bool fitContent = true;  // the object grows with its children
	size_t seen = 0;
};

// Cuts off what reaches beyond its rectangle, for drawing and for the pointer.
class Mask : public Component {};
