#pragma once

#include <vector>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"
#include "engine/core/object.h"

// Tabs over buttons that the template has, each with a panel that is shown while the tab is chosen. The chosen one's
// button doesn't react.
//
//	TabRow tabs;
//	tabs.add(at<Button>("tabs/btn_all"), &at("all"));
//	tabs.chosen.add(this, &MailPage::LoadTab);	// with the tab's place
//	tabs.choose(0);
class TabRow : public Trackable {
public:
	// A tab may do without a panel, or share one with others.
	void add(Button& button, Object* panel = nullptr);
	void choose(size_t tab);        // tells `chosen` also when it was chosen already
	void show(size_t tab);          // only looks so: nobody is told
	void clear() { tabs.clear(); }  // before Awake adds those of a new page object
	size_t current() const { return now; }

	Signal<size_t> chosen;

private:
	struct Tab {
		Ref<Button> button;
		Ref<Object> panel;
	};
	std::vector<Tab> tabs;
	size_t now = 0;
};
