/*
 * Binds the bar and the background once, then empties the bar and changes the picture whenever the
 * page is enabled.
 */
#include "startup/loading_panel.h"

#include "framework/framework.h"
#include "startup/loading_art.h"

void LoadingPanel::Awake() {
	PATCHABLE(LoadingPanel::Awake, this);
	loadBar = object().at<Image>("img_loading/img_bar");
	bg = object().at<Image>("bj/bj2");
	Jindu(0);
}

void LoadingPanel::OnEnable() {
	PATCHABLE(LoadingPanel::OnEnable, this);
	// Without a painting the present picture stays.
	if (auto picture = LoadingArt::loadingPainting()) bg->setSprite(picture);
	Jindu(0);
}

void LoadingPanel::Jindu(float num) {
	PATCHABLE(LoadingPanel::Jindu, this, num);
	loadBar->setFillAmount(num);
}
