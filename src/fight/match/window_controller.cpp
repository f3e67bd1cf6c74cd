/*
 * Builds the battle screen, the settings and the tip panel under this object, then shows queued
 * tips one by one and moves the window after a role. Awake fills the references that the other
 * methods use. Tips wait in MapDataContent::tips, and SetNextTip releases the next one.
 * FixedUpdate does the following, with LookAt choosing another role than the local player's.
 */
#include "match/window_controller.h"

#include "match/game_controller.h"
#include "match/glide.h"
#include "match/place.h"

void WindowController::Awake() {
	PATCHABLE(WindowController::Awake, this);
	glide(object());
	auto show = [this](std::string_view asset) {
		Object& screen = placeAsset("gameui", asset, object());
		screen.setScale(1);
		screen.setLocalPosition({});
		return Ref(screen);
	};
	if (MapDataContent::isGuide) {
		gameUI = show("GameUI1");
		show("GuideUI")->add("GuideUIController");
	} else
		gameUI = show("GameUI");
	setPanel = object().find("set_xitong");
	// Settings that are already among the children are used as they are. If loading fails too,
	// setPanel stays empty and Setting does nothing.
	if (!setPanel) setPanel = makeSettings();
	tipPanel = object().find("PublicUIHints");
	if (!tipPanel) tipPanel = placeAsset("gameui", "PublicUIHints", object());
	// The panel stays hidden as the pattern from which Update copies each tip.
	tipPanel->setActive(false);

	gameController = object().parent()->get<GameController>();
	gameUIController = &attachAs<BattleScreen>(*gameUI, "GameUIController");
	// If the data already has hp at 0 or below, the death is shown right away. This needs
	// gameUIController, so it comes last.
	if (!gameController->mainData || gameController->mainData->hp > 0) return;
	gameController->RoleDeath();
	gameUIController->Death();
}

Object* WindowController::makeSettings() {
	PATCHABLE(WindowController::makeSettings, this);
	Object* panel =
	    ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/SetingsUI/set_xitong", object());
	if (!panel) return nullptr;
	panel->setActive(false);
	panel->setScale(1);
	panel->setLocalPosition({});
	panel->add("SetingUIPanel");
	return panel;
}

void WindowController::Setting() {
	PATCHABLE(WindowController::Setting, this);
	if (!setPanel) return;
	setPanel->setActive(true);
	callMethod(*setPanel, "SetingUIPanel.SetData(1)");  // as it is in a fight
}

void WindowController::Update() {
	PATCHABLE(WindowController::Update, this);
	if (!nextTip || MapDataContent::tips.empty()) return;
	// The text is moved out first, because the erase destroys the front entry.
	TipData tip = std::move(MapDataContent::tips.front());
	MapDataContent::tips.erase(MapDataContent::tips.begin());
	nextTip = false;
	Object& shown = instantiate(*tipPanel, &object());
	shown.setActive(true);
	attachAs<Tip>(shown, "TipsEffect").SetData(tip.data);
}

void WindowController::FixedUpdate() {
	PATCHABLE(WindowController::FixedUpdate, this);
	constexpr float tooFar = 7, smooth = .3f;  // world units, seconds
	if (!gameController->mainPlayer) return;
	// Then a lesson moves the view. One that was left may leave it set.
	if (MapDataContent::isGuide && GlobalVariables::guidefirst) return;
	Object& player = watched ? *watched : *gameController->mainPlayer;
	Vec2 target = player.localPosition() + MapDataContent::centerOffset * Vec2 {100, 200};
	// The distance is measured to the player, not to the target. At 8 units the window jumps, at 6
	// it glides. The jump clears the velocity, or the next glide would begin with the speed from
	// before it.
	if ((player.worldPosition() - object().worldPosition()).length() > tooFar) {
		velocity = {};
		return object().setLocalPosition(target);
	}
	object().setLocalPosition(smoothDamp(object().localPosition(), target, velocity, smooth, float(App::physicsStep)));
}
