#pragma once

#include "engine/canvas/widgets.h"

// The eye in a password field: shows what was typed, or dots.
class PasswordEye : public Component {
private:
	void Awake() override;
	void Turn();
	void show();
	InputField& field() const { return *object().getInParents<InputField>(); }
};
