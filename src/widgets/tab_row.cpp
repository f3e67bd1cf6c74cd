/*
 * Marks one tab as current and shows its panel; choose calls show before it fires `chosen`, so
 * listeners find the new state.
 */
#include "widgets/tab_row.h"

void TabRow::add(Button& button, Object* panel) {
	button.onClick([self = Ref<TabRow>(this), tab = tabs.size()] {
		if (self) self->choose(tab);
	});
	tabs.push_back({button, panel});
}

void TabRow::choose(size_t tab) {
	show(tab);
	chosen.fire(tab);
}

void TabRow::show(size_t tab) {
	now = tab;
	for (size_t i = 0; i < tabs.size(); ++i) {
		if (tabs[i].button) tabs[i].button->setInteractable(i != now);
		// Every panel is hidden first, since tabs may share one.
		if (tabs[i].panel) tabs[i].panel->setActive(false);
	}
	if (now < tabs.size() && tabs[now].panel) tabs[now].panel->setActive(true);
}
