/*
 * Flips the enclosing input field between dots and plain text on a click; both icons are redrawn
 * from the field's own flag.
 */
#include "startup/account/password_eye.h"

#include "framework/framework.h"

void PasswordEye::Awake() {
	PATCHABLE(PasswordEye::Awake, this);
	onClick(object(), "", this, &PasswordEye::Turn);
	show();
}

void PasswordEye::Turn() {
	PATCHABLE(PasswordEye::Turn, this);
	field().setPassword(!field().isPassword());
	show();
}

void PasswordEye::show() {
	object().at("open").setActive(!field().isPassword());
	object().at("shut").setActive(field().isPassword());
}
