#pragma once

#include "engine/canvas/graphic.h"

// A number that runs to its next value instead of jumping there, and swells a little while it does.
class RollingNumber : public Component {
public:
	void Show(int value);
	void Jump(int value);  // for another player's, say

private:
	void Awake() override { text = object().get<Text>(); }
	void Update() override;
	int at(float part) const;  // of the way
	void write(int value);

	Ref<Text> text;
	int from = 0, to = 0;
	float passed = length;
	static constexpr float length = .45f;
};
