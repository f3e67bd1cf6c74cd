#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

// A player's portrait: the avatar inside its frame. Seats, lists, profiles and boards put one on a node of their own:
//
//	node.getOrAdd<UIHeadAdd>().SetDate(friend.headframe, friend.head);
class UIHeadAdd : public Component {
public:
	// Item ids of frame and avatar. When one of them is 0 everything stays as it is.
	void SetDate(int headframe, int head);
	void Grey();  // until it is filled again

	Ref<Object> headframe;  // the frame shown; the template's own children stay below it

	FIELDS(UIHeadAdd, Component, headframe)  // so that a copy changes its frame and adds no second one

private:
	bool HeadAdd(int frame);
	void IconAdd(int head);
};
