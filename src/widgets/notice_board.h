#pragma once

#include "engine/core/object.h"

// The notices that run now: a button for each in a column, and one of them to read. The title screen and the event
// centre each put one on the board of the events' bundle.
struct NoticeBoard {
	static void Show(Object& panel, Object& buttons);

	// A piece of that bundle; none when it isn't there.
	static Object* put(std::string_view piece, Object& parent);
	static void Read(Object& sheet, const std::string& title, const std::string& date, const std::string& text);
	static void BtnChange(Object& par, const Object& child);  // marks one button among all
};
