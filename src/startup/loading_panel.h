#pragma once

#include "engine/canvas/graphic.h"
#include "engine/core/component.h"

// The loading page: a bar, and another painting of the world each time it comes up.
class LoadingPanel : public Component {
public:
	void Jindu(float num);  // 0 to 1

private:
	void Awake() override;
	void OnEnable() override;
	Ref<Image> loadBar, bg;
};
