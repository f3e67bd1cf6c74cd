/*
 * Prepares the shared client, looper and context in Awake; LoadMain only starts the music and
 * places the two opening objects.
 */
#include "startup/moviescene_contorller.h"

#include "framework/framework.h"
#include "framework/looper/main_looper.h"
#include "net/tamber_client.h"

void MoviesceneContorller::Awake() {
	PATCHABLE(MoviesceneContorller::Awake, this);
	// A client that already exists is kept, so its connection survives another Awake.
	if (!SavedContext::s_client) SavedContext::s_client = std::make_unique<TamberClient>();
	MainLooper::checkSetup();
	SavedContext::setup("drelk");
}

void MoviesceneContorller::LoadMain() {
	PATCHABLE(MoviesceneContorller::LoadMain, this);
	MusicPlay::login();
	MusicPlay::kof();
	place("NoHotFix/privateRes/prefabs/openning/openning_tu_mubu");
	place("NoHotFix/privateRes/prefabs/openning/openning_main_caozuo");
}
