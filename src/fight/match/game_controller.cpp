/*
 * Builds the fight when its root wakes, and answers who is on the map. Awake goes from panels and
 * layers to ground, builds, boss and music, taking its data from MapDataContent, and then starts
 * the routines that report to the server. The order is needed: builds go to layers made by
 * InitComponent, and LoadBoss needs the boss component attached. Start reports after a delay that
 * loading is over. The lookups read the registries by id or uid and return null for whoever isn't
 * there.
 */
#include "match/game_controller.h"

#include "engine/platform/device.h"
#include "match/effect_controller.h"
#include "match/format_util.h"
#include "match/glide.h"
#include "match/place.h"
#include "match/role_bar_controller.h"
#include "match/skill_controller.h"
#include "match/window_controller.h"

using G = GlobalVariables;

void GameController::Awake() {
	PATCHABLE(GameController::Awake, this);
	InitComponent();
	// Without ground nothing more is made: bossController stays null, gameInitOver isn't set and
	// neither routine starts.
	if (!FloorClone(MapDataContent::mapId)) return logError("the map {} has no ground", MapDataContent::mapId);
	LoadBuild();
	boss = placeAsset("perfabboss", "24001_boss", *buildPanel);
	constexpr Vec2 offTheMap {-1000, -1000};
	boss->setLocalPosition(offTheMap);
	bossController = &attachAs<Boss>(*boss, "BossController");
	// When the data names no boss, the object just stays parked; NewBoss can fill it later.
	LoadBoss(MapDataContent::bossData);
	Music();
	// Set after the layers, builds and boss have been made, never halfway.
	MapDataContent::gameInitOver = true;
	start(SyncCoordinate(), "SyncCoordinate");
	start(SendPickUpExp(), "SendPickUpExp");
}

void GameController::Start() {
	PATCHABLE(GameController::Start, this);
	object().delay(2, [this] { SendLoadOver(); });
}

// The order matters: the roles come with the builds, the screen asks for the local player's, and when that one is
// dead already, its effects end.
void GameController::InitComponent() {
	PATCHABLE(GameController::InitComponent, this);
	constexpr std::pair<std::string_view, Ref<Object> GameController::*> panels[] = {
	    {"floorPanel", &GameController::floorPanel}, {"paintPanel", &GameController::paintPanel},
	    {"trapPanel", &GameController::trapPanel},   {"expPanel", &GameController::expPanel},
	    {"magicPanel", &GameController::magicPanel}, {"buildPanel", &GameController::buildPanel},
	    {"skillPanel", &GameController::skillPanel}, {"effectPanel", &GameController::effectPanel},
	    {"UIPanel", &GameController::uiPanel},       {"petPanel", &GameController::petPanel}};
	// The table pairs a child's name with the member that receives it. All that follows hangs
	// things on these panels, so this loop goes first.
	for (auto& [name, panel] : panels) this->*panel = object().at(name);

	lockEffect = placeAsset("roles", "fight_tu_suoding", *expPanel);
	// It exists from the start but shows only while a target is marked.
	lockEffect->setActive(false);
	glide(*lockEffect);
	buildController = &attachAs<BuildLayer>(*buildPanel, "BuildController");
	skillController = &attachAs<SkillController>(*skillPanel, "SkillController");
	effectController = &attachAs<EffectController>(*effectPanel, "EffectController");
	windowController = &uiPanel->add<WindowController>();
	// The stick is part of the game's window, so the window controller has to be added before it
	// can be looked up.
	joyController = windowController->GetGameUI()->at<JoyControl>("JoyControl");
	floorController = &attachAs<FloorLayer>(*floorPanel, "FloorController");
	attachAs<Component>(*paintPanel, "PaintController");
	trapController = &attachAs<TrapLayer>(*trapPanel, "TrapController");
	trapController->SetData(*this);
	expController = &attachAs<ExpLayer>(*expPanel, "ExpController");
	magicController = &attachAs<MagicLayer>(*magicPanel, "MagicController");
	attachAs<Component>(*petPanel, "PetController");
}

bool GameController::FloorClone(const std::string& mapName) {
	PATCHABLE(GameController::FloorClone, this, mapName);
	auto ground = ABManager::LoadResSingle<Template>("perfabmaps", mapName);
	if (!ground) return false;
	Object& floor = instantiate(*ground->root, floorPanel.get());
	// The clone is shown at full scale in the panel's origin, whatever the template was saved
	// with.
	floor.setActive(true);
	floor.setScale(1);
	floor.setLocalPosition({});
	// What only pleases the eye isn't there for slow devices.
	if (Device::qualityLevel() == 0)
		for (auto scenery : {"litter", "dust", "mist", "clouds", "sunken", "garland", "lights_in_the_air"})
			if (Object* found = floor.find(scenery)) found->setActive(false);
	return true;
}

void GameController::LoadBuild() {
	PATCHABLE(GameController::LoadBuild, this);
	for (auto& placement : MapDataContent::mapBuilds) {
		// An unknown kind ends the whole loop, so placements after it aren't built either. A known
		// kind whose type has no case below is just passed over.
		auto* type = GlobalConfigureTable::builds.find(placement.buildId);
		if (!type)
			return logError("nothing is built from placement {} on: no kind {}", placement.id, placement.buildId);
		switch (type->typeid_) {
			case 1:
			case 9:
				// Boxes alone are registered here, by placement id, because reports of hits look
				// them up by it.
				if (isBoxThere(placement.id)) boxList[placement.id] = buildController->BuildClone(placement, *type);
				break;
			case 2:
			case 3:
			case 4:
			case 21:
			case 22:
			case 23:
				buildController->BuildClone(placement, *type);
				break;
			case 6:
				magicController->BuildClone(placement, *type);
				break;
			case 7:
			case 8:
				trapController->BuildClone(placement, *type);
				break;
		}
	}
}

// Lessons have boxes only in the chapters about them.
bool GameController::isBoxThere(int placement) const {
	PATCHABLE(GameController::isBoxThere, this, placement);
	if (MapDataContent::isGuide && G::currentguide != G::Attack && G::currentguide != G::Strength) return false;
	// The list holds placement ids as text, and a box named there is not built: placement 12 is
	// looked for as "12".
	return std::ranges::find(MapDataContent::box, std::to_string(placement)) == MapDataContent::box.end();
}

void GameController::LoadBoss(const BossData& data) {
	PATCHABLE(GameController::LoadBoss, this, data);
	// An rId of zero means that there is no boss.
	if (!data.rId || !bossController) return;
	bossController->uid = std::to_string(data.rId);
	bossController->SetData(data, *this);
	bossController->SetHp(data.hp);
	buildController->SetTransIndex(*boss);
}

void GameController::Music() {
	PATCHABLE(GameController::Music, this);
	constexpr void (*tunes[])() = {&MusicPlay::fight_map1, &MusicPlay::fight_map2, &MusicPlay::fight_map3,
	                               &MusicPlay::fight_map4};
	// The map counts its tunes from 1, so 1 plays the first entry. Zero, a missing map or a number
	// past the table plays nothing.
	int number = MapDataContent::map ? MapDataContent::map->bgm : 0;
	if (number >= 1 && number <= int(std::size(tunes))) tunes[number - 1]();
}

void GameController::SendLoadOver() {
	PATCHABLE(GameController::SendLoadOver, this);
	// The local player is looked up when the delay is over, and without one nothing is sent.
	if (mainData) sendAction(FormatUtil::FormatInvincible(mainData->id));
}

void GameController::RoleDeath() {
	PATCHABLE(GameController::RoleDeath, this);
	if (!mainController) return;
	mainController->Death();
	lockEffect->setActive(false);  // nobody keeps it on its target now
	// A skill from GrantSkill doesn't outlast its owner's death: id, level and count go together,
	// so no half of it is left.
	mainData->magicSkill = mainData->magicLev = mainData->magicCount = 0;
}

void GameController::Clear() {
	PATCHABLE(GameController::Clear, this);
	// Each layer removes its own objects. The registries aren't emptied in this method, which is
	// one reason why lookups test the reference as well as the key.
	expController->DestroyAll();
	magicController->DestroyAll();
	buildController->DestroyAll();
	skillController->DestroyAll();
	floorController->DestroyAll();
	trapController->DestroyAll();
}

// --- who is there ---

Object* GameController::GetPlayer(int id) const {
	PATCHABLE(GameController::GetPlayer, this, id);
	// Roles go first, so a role wins over a box with the same id. If the role's object is gone,
	// the search goes on among the boxes.
	for (auto* list : {&playersDic, &boxList})
		if (auto found = list->find(id); found != list->end() && found->second) return found->second.get();
	return nullptr;
}

RoleBarController* GameController::GetRole(int id) const {
	PATCHABLE(GameController::GetRole, this, id);
	auto found = playersDic.find(id);
	return found != playersDic.end() && found->second ? found->second->get<RoleBarController>() : nullptr;
}

RoleBarController* GameController::GetRoleByUid(const std::string& uid) const {
	PATCHABLE(GameController::GetRoleByUid, this, uid);
	// The registry is keyed by id, so a uid takes a walk through all roles until one matches.
	for (auto& [id, object] : playersDic) {
		auto* role = object ? object->get<RoleBarController>() : nullptr;
		if (role && role->GetData().uid == uid) return role;
	}
	return nullptr;
}

bool GameController::isOwn(int id) const {
	PATCHABLE(GameController::isOwn, this, id);
	// The second test counts even without a local player.
	return (mainData && mainData->id == id) || MapDataContent::GetIsAI(id);
}

BattleScreen* GameController::GetScreen() const {
	PATCHABLE(GameController::GetScreen, this);
	return windowController ? windowController->GetGameUIController() : nullptr;
}
