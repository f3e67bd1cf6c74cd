#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/delegate.h"
#include "engine/core/object.h"

// Explains the page it lies on, a thing after the other; every tap goes on, the last one closes it. Its template has
// the steps as children, then the line that says to tap, then the button over everything. Where a lesson has led the
// player here, it goes on with the lesson.
class HelpUIPanel : public Component {
public:
	// Lays it over the page, or shows it again: at "NoHotFix/privateRes/prefabs/HelpUI/" and the name.
	static HelpUIPanel* over(Object& page, std::string_view name);
	// Whether a page explains itself by itself: the lessons are done, and it is opened for the first time since. The
	// two functions of PrefValSet remember that.
	static bool isFirstVisit(int (*seen)(), void (*save)(int));

	void Setdata();  // from the first step
	Signal<> closed;

private:
	void Awake() override;
	void Next();
	void GoOnWithLesson();
	size_t pages() const;
	size_t n = 0;  // the step shown
};

// A step of the help: a light on a part of the page below, wherever that stands, and some words beside it. Its own
// rectangle is that of the part.
class HelpNote : public Component {
public:
	std::string target;  // on the page; of several joined by "," the light holds all that can be seen
	Ref<Object> light, ban;
	bool isOfUse() const { return target.empty() || light->isActive(); }  // not where the page goes without that part

	FIELDS(HelpNote, Component, target, light, ban)

private:
	void OnEnable() override { LateUpdate(); }
	void LateUpdate() override;
	void Place(Rect part, Rect page);
};
