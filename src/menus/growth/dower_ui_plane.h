#pragma once

#include <map>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

// The nineteen talents as they hang in the tree: which are open, how far each has grown, and the vines between them.
// Each is an object with its number in the text "Text".
class DowerUIPlane : public Component {
public:
	static constexpr int root = 19, top = 5;  // the first talent, the highest level

	void Show(const std::map<int, int>& levels);  // of the open ones; the others are locked
	void Mark(int talent);                        // the one that the player looks at

	Signal<int> open, locked;  // tapped

private:
	void Awake() override;
	const std::vector<Object*> nodes() const;
};

// A vine from a talent to the next one. It grows a little in every frame once its talent is learnt.
class TFJinDuMove : public Component {
public:
	void Wither() { grown = 0; }
	float length = 0;

	FIELDS(TFJinDuMove, Component, length)

private:
	void Awake() override { Draw(); }
	void Update() override;
	void Draw();
	float grown = 0;
};

// How many talent points there are. Points that come back are counted up, the faster the more there are.
class NumMove : public Component {
public:
	void Show();    // as it is
	void WashOK();  // from what is shown now

private:
	void Update() override;
	void Write(int number);
	int shown = 0, gap = 0;
	int i = 0;  // frames since the last step
	bool wOK = false;
};
