/*
 * Carries out the scene switches that arrive through SceneSwitch::Load, which Awake points here.
 * Load stops a switch still under way, shows a page, tears the old scene down and takes one of two
 * ways: LoadBundles and then LoginToOther for the lobby and matches, LoadNext for the rest. Both
 * start the next controller and call Hide, which schedules finish; that repeats until the new
 * screen is painted. toId and ending carry the current switch from step to step.
 */
#include "startup/load_scene_controller.h"

#include "framework/framework.h"
#include "framework/scene_controller.h"
#include "framework/scene_switch.h"
#include "match_state/map_data_content.h"
#include "startup/link_server_ui_panel.h"
#include "startup/loading_panel.h"
#include "startup/start_cs.h"

namespace {

// Loaded before the lobby and before a match, one after the other, so that the loading page keeps moving.
constexpr std::string_view functionABName[] = {"activity",     "activityui", "pets",          "poker",      "signature",
                                               "rewards",      "store",      "fight_item",    "perfabmaps", "build",
                                               "perfabattack", "dh",         "audio-function"};
constexpr std::string_view battlefieldABName[] = {"skills", "magicwand", "audio", "maps", "magic", "gameui", "debuff"};

// What the other side leaves behind is closed first.
constexpr std::string_view matchBundles[] = {"magicwand", "audio", "maps", "fight_item", "build", "debuff"};
// skills, magic and gameui stand here although a match needs them: LoadBundles closes them and
// then loads them again from battlefieldABName.
constexpr std::string_view lobbyBundles[] = {"skills",     "activity",     "activityui", "pets",           "poker",
                                             "signature",  "rewards",      "store",      "perfabpets",     "magic",
                                             "perfabmaps", "perfabattack", "dh",         "audio-function", "gameui"};

bool isMatch(int scene) {
	return scene == SceneSwitch::Game || scene == SceneSwitch::GuideGame;
}

}  // namespace

void LoadSceneController::Awake() {
	PATCHABLE(LoadSceneController::Awake, this);
	startCS = object().getInParents<StartCS>();
	SceneSwitch::Load = [self = Ref(this)](int from, int to) {
		if (self) self->Load(from, to);
	};
	MapDataContent::beforeStart = [self = Ref(this)] {
		if (self) self->endMatch();
	};
}

void LoadSceneController::OnDestroy() {
	SceneSwitch::Load = nullptr;
	MapDataContent::beforeStart = nullptr;
}

void LoadSceneController::CreatGame() {
	PATCHABLE(LoadSceneController::CreatGame, this);
	auto make = [](std::string_view path, Object& parent) {
		Object* page = ResourceMgr::Instance().CreateGameObject(path, parent);
		// A missing template ends the start here, before anything is added to a null page.
		return page ? page : throw std::runtime_error(fmt::format("no template {}", path));
	};
	loadP1 = make("NoHotFix/privateRes/prefabs/LoadUI/LoadingUIPage", object());
	loadP1->add<LinkServerUIPanel>();
	loadingPanel = loadP1->add<LoadingPanel>();
	loadP2 = make("NoHotFix/privateRes/prefabs/LoadUI/PatchingUIPage", *startCS->UpdateTable);
	for (auto& page : {loadP1, loadP2}) page->setActive(false);
}

void LoadSceneController::Load(int fromSecendId, int toSceneId) {
	PATCHABLE(LoadSceneController::Load, this, fromSecendId, toSceneId);
	// A switch that comes before the last one has ended takes over from it.
	stopRoutines();
	// stopRoutines ends a LoadBundles that is still waiting, this a finish that is still
	// scheduled. Either would otherwise go on with the new toId and start or uncover the scene too
	// early.
	object().cancelDelay(ending);
	cover(false);

	ResourceMgr::Instance().Unload();
	toId = isMissing(toSceneId) ? int(SceneSwitch::Home) : toSceneId;
	setProgress(0);
	if (toId == SceneSwitch::UpdateTable) {
		if (loadP2) loadP2->setActive(true);
	} else if (loadP1)
		loadP1->setActive(true);
	// An outcome that the link panel still holds belongs to an earlier switch. It is dropped
	// before InitClient may begin a new attempt.
	if (loadP1) loadP1->get<LinkServerUIPanel>()->stay();
	// The mark is cleared as it is used, so that one request starts the link once and later
	// switches leave it alone.
	if (GlobalVariables::loadFromSceneId == 3) {
		GlobalVariables::loadFromSceneId = 0;
		if (loadP1) loadP1->get<LinkServerUIPanel>()->InitClient();
	}
	tearDown(fromSecendId);
	// However the match was left: the lobby has sounds of its own, and a reconnection goes by it.
	if (isMatch(fromSecendId) && !isMatch(toId)) MapDataContent::isGame = MapDataContent::gameInitOver = false;
	// This also removes messages, so one that is to outlast the switch has to be shown afterwards,
	// like the one at the end.
	UIRoot::Instance->popupRoot->destroyChildren();
	if (toId == SceneSwitch::Home || isMatch(toId))
		start(LoadBundles(isMatch(toId)));
	else
		LoadNext();
	// The two differ only when isMissing has turned a match into Home.
	if (toId != toSceneId) showToast(*UIRoot::Instance->popupRoot, textOf("UIPage_notOpenYet"));
}

// Matches come with a library of their own; without it the player stays in the lobby.
bool LoadSceneController::isMissing(int scene) const {
	return isMatch(scene) && !startCS->controller(scene);
}

void LoadSceneController::tearDown(int scene) {
	PATCHABLE(LoadSceneController::tearDown, this, scene);
	auto* left = startCS->controller(scene);
	// Connecting, for one, has no controller: nothing is torn down then, and left isn't fired.
	if (!left) return;
	// This has to precede Destory: finish hung the camera below the match's UIPanel, and it must
	// not go down with the match.
	if (isMatch(scene)) {
		// The fight had taken the camera with it.
		startCS->cam->setParent(&startCS->object());
		startCS->cam->setPosition({});
	}
	left->Destory();
	SceneSwitch::left.fire(scene);
}

void LoadSceneController::endMatch() {
	PATCHABLE(LoadSceneController::endMatch, this);
	for (int scene : {SceneSwitch::Game, SceneSwitch::GuideGame}) {
		Object* root = startCS->root(scene);
		if (!root || !root->childCount()) continue;
		// Fetched before tearDown, since the object is still needed afterwards to be switched off.
		Object* match = root->child(0);
		tearDown(scene);
		match->setActive(false);  // nothing of it runs until the frame's end
	}
}

Routine LoadSceneController::LoadBundles(bool forMatch) {
	PATCHABLE_ROUTINE(LoadSceneController::LoadBundles, this, forMatch);
	// The lambda is a coroutine that reaches its captures through the lambda object. It stays a
	// named local so that it lives in this routine's frame until the co_await on it is over.
	auto load = [&](auto& unload, auto& names, double pause) -> Routine {
		for (auto name : unload) ABManager::UnloadABFalse(name);
		float done = 0;
		for (auto name : names) {
			ABManager::LoadAB(name);
			// Counted up before the division, so the bar ends at exactly 1: with the seven bundles
			// of a match it goes 1/7, 2/7 and so on. The pause that follows lets the page draw the
			// new value; for a match the pauses add up to 0.14 seconds.
			setProgress(++done / float(std::size(names)));
			co_await seconds(pause);
		}
	};
	if (forMatch)
		co_await load(lobbyBundles, battlefieldABName, 0.02);
	else
		co_await load(matchBundles, functionABName, 0.03);
	LoginToOther();
}

void LoadSceneController::LoginToOther() {
	PATCHABLE(LoadSceneController::LoginToOther, this);
	if (Screen::current()) Screen::current()->forgetUnseen();
	// The building data has to be in place before LoadMain starts the match.
	if (isMatch(toId)) guarded("the map's buildings", [] { MapDataContent::InitStaticData(); });
	if (auto* next = startCS->controller(toId)) next->LoadMain();
	cover(true);
	Hide(0.1f, 1);
}

void LoadSceneController::LoadNext() {
	PATCHABLE(LoadSceneController::LoadNext, this);
	auto* next = startCS->controller(toId);
	if (!next) return;  // connecting: the loading page stays and goes on by itself
	next->LoadMain();
	// The update is the one scene that isn't covered, since its own page is what the player is to
	// see.
	cover(toId != SceneSwitch::UpdateTable);
	Hide(0.5f, 1);
}

void LoadSceneController::Hide(float num, float jd) {
	PATCHABLE(LoadSceneController::Hide, this, num, jd);
	setProgress(jd);
	// The id is kept so that Load can cancel the call if another switch comes first.
	ending = object().delay(num, [this] { finish(); });
}

void LoadSceneController::finish() {
	PATCHABLE(LoadSceneController::finish, this);
	// Not painted yet: try again 0.02 later. Nothing limits the number of tries, so the page stays
	// up for as long as the painting takes.
	if (Screen::current() && !Screen::current()->isPainted()) return Hide(0.02f, 1);
	cover(false);
	if (isMatch(toId))
		if (Object* match = startCS->root(toId)->child(0))
			if (Object* screen = match->find("UIPanel")) {
				// From now on the camera belongs to the match's screen, until tearDown takes it
				// back.
				startCS->cam->setParent(screen);
				startCS->cam->setPosition({});
			}
	setProgress(1);
	// Only this object's children are hidden. The update page was made under UpdateTable, so it
	// stays visible.
	for (Object* page : object().children()) page->setActive(false);
}

void LoadSceneController::cover(bool on) {
	if (Screen::current()) Screen::current()->setCover(on ? &object() : nullptr);
}

void LoadSceneController::setProgress(float part) {
	// Before CreatGame there is no panel, and progress goes nowhere.
	if (loadingPanel) loadingPanel->Jindu(part);
}
