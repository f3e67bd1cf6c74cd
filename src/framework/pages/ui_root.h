#pragma once

#include "engine/canvas/screen.h"
#include "engine/core/component.h"

// Stands on the main canvas and holds the three roots that pages live under. Later ones draw over earlier ones:
// normal pages, fixed ones, pop-ups. Routines that must outlive their page run on it:
//
//	UIRoot::Instance->start(Login(), "Login");
class UIRoot : public Component {
public:
	static inline Ref<UIRoot> Instance;

	// Once, when the canvas has its scene roots "Home" and "Camera".
	void InitRoot();

	Ref<Object> root, normalRoot, fixedRoot, popupRoot;
	Ref<Camera> uiCamera;

private:
	void Awake() override;
	void OnDestroy() override;
	Object& makeRoot(std::string name);
};
