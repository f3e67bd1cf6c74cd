#pragma once

#include "framework/framework.h"
#include "startup/account/start_page.h"

// One of the start page's panels: what they all do with their page and their widgets.
class AccountPanel : public Component {
protected:
	StartPage& page() const { return *object().getInParents<StartPage>(); }
	void turnTo(std::string_view panel) const { page().Show(panel, {object().name()}); }
	template <class T>
	void onClick(std::string_view path, void (T::*method)()) {
		::onClick(object(), path, static_cast<T*>(this), method);
	}
	// A button that does nothing but open another panel.
	void onClick(std::string_view path, std::string_view panel) {
		::onClick(object(), path, [this, panel] { turnTo(panel); });
	}
	InputField& input(std::string_view path) const { return object().at<InputField>(path); }
};
