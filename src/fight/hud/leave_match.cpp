#include "hud/leave_match.h"

#include "framework/scene_switch.h"
#include "hud/battle.h"

// The map goes with its scene only when the frame ends: until then the driver reaches everything on it.
void leaveMatch(const Object& endScreen) {
	GameController& game = gameOf(endScreen);
	MapDataContent::GameClose();
	MapDataContent::isGame = MapDataContent::gameInitOver = false;  // those who have died may go before the end
	SceneSwitch::Load(MapDataContent::isGuide ? SceneSwitch::GuideGame : SceneSwitch::Game, SceneSwitch::Home);
	game.Clear();
}
