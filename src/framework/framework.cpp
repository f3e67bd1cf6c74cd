/*
 * Makes the framework's component classes known by name and, at the other end, empties its global
 * state. That state is static and outlives an App, so whatever resetFramework leaves out is
 * carried into the next one.
 */
#include "framework/framework.h"

#include "framework/audio/audio2d.h"
#include "framework/controls/effects.h"
#include "framework/controls/scroll_flow.h"
#include "framework/looper/main_looper.h"
#include "framework/pages/page_main.h"
#include "framework/state/match_flags.h"

void registerFramework() {
	REGISTER_COMPONENT(TabControl);
	REGISTER_COMPONENT(CheckFontColor);
	REGISTER_COMPONENT(CheckInfoFontColor);
	REGISTER_COMPONENT(CheckTabImg);
	REGISTER_COMPONENT(CountDown);
	REGISTER_COMPONENT(LongPressOrClickEventTrigger);
	REGISTER_COMPONENT(SetFlowTexMaterial);
	REGISTER_COMPONENT(Rainbow);
	REGISTER_COMPONENT(FadeInOutEffect);
	REGISTER_COMPONENT(FanYeAnimator);
	REGISTER_COMPONENT(TextController);
	REGISTER_COMPONENT(UI_Control_ScrollFlow);
	REGISTER_COMPONENT(UI_Control_ScrollFlow_Item);
	REGISTER_COMPONENT(PageMain);
}

void resetFramework() {
	// Pages go first, while the player's state and the connection still exist.
	UIPage::forgetAll();
	// Clears the looper's flags and waiting messages but keeps the looper itself.
	MainLooper::reset();
	SavedContext::s_client = nullptr;  // whoever waits for an answer hears now that none comes
	SavedData::s_instance = nullptr;
	SavedContext::s_valTableCache = nullptr;
	SavedContext::s_valLoader = nullptr;
	SavedContext::s_audioCache = nullptr;
	SavedContext::s_externalPath.clear();
	SavedContext::s_config = {};
	ABManager::NameToAB.clear();
	ABManager::LocalAddress.clear();
	ResourceMgr::Instance().forgetAll();
	MatchFlags::timeDeffer = {};
	// A leftover isConntctIng would make the looper hold messages back at the next drop instead of
	// reconnecting.
	MatchFlags::isConntctIng = MatchFlags::isGame = false;
}
