/*
 * Sets up the canvas and the roots that pages are placed under, and keeps Instance pointing to the
 * live root. Awake sets Instance; InitRoot then fills in the roots.
 */
#include "framework/pages/ui_root.h"

#include "engine/core/patch.h"

void UIRoot::Awake() {
	Instance = this;
}

void UIRoot::OnDestroy() {
	// A newer root may have taken over already, and its entry must stay.
	if (Instance == this) Instance = nullptr;
}

void UIRoot::InitRoot() {
	PATCHABLE(UIRoot::InitRoot, this);
	root = &object();
	object().getOrAdd<Canvas>();
	uiCamera = &object().at("Camera").getOrAdd<Camera>();
	uiCamera->background = {0, 0, 0, 1};

	normalRoot = &object().at("Home");
	normalRoot->setLayer("UI");
	normalRoot->stretch();
	normalRoot->setScale(1);
	// Created in drawing order: pop-ups after fixed pages.
	if (!fixedRoot) fixedRoot = &makeRoot("FixedRoot");
	if (!popupRoot) popupRoot = &makeRoot("PopupRoot");
}

Object& UIRoot::makeRoot(std::string name) {
	Object& made = object().addChild(std::move(name));
	made.setLayer("UI");
	made.stretch();
	return made;
}
