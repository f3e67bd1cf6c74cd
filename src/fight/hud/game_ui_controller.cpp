/*
 * Sets up the screen of the fight and passes on to its parts what happens in the match. Awake
 * attaches the parts, picks those that suit the kind of room and binds the buttons; from then on
 * Update hands them the player's numbers and watches for the result. The methods that report from
 * the fight mostly forward to one part. Parts that exist in some rooms only stay null elsewhere,
 * so their callers test them first. The last methods lead through the pages at the end: result,
 * reward, ranking.
 */
#include "hud/game_ui_controller.h"

#include "hud/battle.h"
#include "hud/btn_paint_controller.h"
#include "hud/btn_skill_controller.h"
#include "hud/chat_cd.h"
#include "hud/chat_contorller.h"
#include "hud/combo_controller.h"
#include "hud/death_controller.h"
#include "hud/game_time_controller.h"
#include "hud/kill_info_controller.h"
#include "hud/kill_notice_controller.h"
#include "hud/mini_map_controller.h"
#include "hud/overlook_items.h"
#include "hud/passive_skill_contorller.h"
#include "hud/rank_controller.h"
#include "hud/shortcut_chat_content.h"
#include "hud/skill_tip_controller.h"
#include "hud/target_controller.h"
#include "match/role_bar_controller.h"
#include "match/skill_controller.h"
#include "match/window_controller.h"

using Match = MapDataContent;

void GameUIController::Awake() {
	PATCHABLE(GameUIController::Awake, this);
	// Comes first because ByRoomType already reads the player through it.
	gameController = gameOf(object());
	sectionBefore = SavedData::s_instance->m_user.section;
	FitScreen();
	InitComponent();
	ByRoomType();
	InitListener();
}

void GameUIController::InitComponent() {
	PATCHABLE(GameUIController::InitComponent, this);
	fillLabel(object(), {"bg_systeminfo/image_defen/text_defen", "fight_defen"});
	object().at("btn_chat").add<ChatCd>();
	object().at("ban_kuaijieliaotian").add<ShortcutChatContent>().SetGame(object().at("btn_chat"));
	object().at("chat").add<ChatContorller>();
	btnSkillController = object().at("btn_skill_01").add<BtnSkillController>();
	object().at("btn_qianming").add<BtnPaintController>();
	killInfoController = object().at("bg_data").add<KillInfoController>();
	killNoticeController = object().at("broadcast").add<KillNoticeController>();
	deathController = object().at("bg_death").add<DeathController>();
	object().at("bg_rank").add<RankController>();
	object().at("bg_rank_02").add<RankWatchController>();
	skillTipController = object().at("skill_tip").add<SkillTipController>();
	object().at("bg_combo").add<ComboController>();
	// The tutorial runs without a clock: no controller is added here, and ByRoomType hides
	// bg_time.
	if (!Match::isGuide) object().at("bg_time").add<GameTimeController>();
	// These three open on demand: the first in Death, the second by a long press on the spell
	// button, the third by btn_chat.
	for (auto panel : {"bg_death", "skill_tip", "ban_kuaijieliaotian"}) object().at(panel).setActive(false);
}

// What only some kinds of match have.
void GameUIController::ByRoomType() {
	PATCHABLE(GameUIController::ByRoomType, this);
	int type = roomType();
	bool isWatch = type == RoomType::Watch;
	// This panel and the task below are looked up with find and tested, as a screen may do without
	// them.
	if (Object* knacks = object().find("ban_upgrade")) {
		fillLabel(*knacks, {"Upgrading_Passive_Skills/title", "SelectivePassiveTechnique"});
		knacks->setActive(type == RoomType::League);
		if (type == RoomType::League) knacks->add<PassiveSkillContorller>();
	}
	if (Object* task = object().find("Quest_target")) {
		bool hasTask = type == RoomType::League || type == RoomType::FirstDuel;
		task->setActive(hasTask);
		if (hasTask) {
			targetController = task->add<TargetController>();
			// The player may not be there yet; the task then starts out as an empty string.
			targetController->SetDate(gameController->mainData ? gameController->mainData->task : "");
		}
	}
	Object& map = object().at("mini_map");
	// One of the two map controllers is set and the other stays null. ShowYj and HitBox each test
	// their own, and so do nothing in the wrong kind of room.
	if (isWatch)
		miniMapWatch = map.add<MiniMapWatchController>();
	else
		miniMapController = map.add<MiniMapController>();
	// The two lists swap places: what one shows, the other hides. The ordinary clock stands apart
	// below because the tutorial hides it too.
	for (auto part : {"bg_rank", "bg_systeminfo/image_defen"}) object().at(part).setActive(!isWatch);
	for (auto part : {"bg_rank_02", "bg_time_02", "OverlookNum"}) object().at(part).setActive(isWatch);
	object().at("bg_time").setActive(!isWatch && !Match::isGuide);
	if (isWatch) WatchMode();
}

void GameUIController::WatchMode() {
	PATCHABLE(GameUIController::WatchMode, this);
	object().at("bg_time_02/JiShi").setActive(false);
	fillLabel(object(), {"bg_time_02/tx_time", "liveNow"});
	fillLabel(object(), {"OverlookNum/tx_name (1)", "TreasureCaseSearch"});
	overlookItems = object().at("OverlookNum").add<OverlookItems>();
	// Everyone in the list but specialRole: ten entries with that one among them give 9. From here
	// on the number isn't counted again, SetPlayerLiveNum just moves it by one.
	liveNum = int(std::ranges::count_if(Match::players, [](auto& player) { return player->id != Match::specialRole; }));
	ShowLiveNum();
}

void GameUIController::InitListener() {
	PATCHABLE(GameUIController::InitListener, this);
	// Looks the controller up at the moment of the tap, so a handler works with whichever
	// mainController there is by then. The handlers hold copies of this lambda, because the local
	// one is gone when they run.
	auto role = [this]() -> RoleBarController& { return *gameController->mainController; };
	auto press = [this](std::string_view path, auto act) { object().at(path).getOrAdd<Button>().onClick(act); };
	auto toggle = [this](std::string_view path) {
		// The panel is found once, at binding, but its state is read with every tap, so one button
		// both opens and closes it.
		return [panel = Ref(object().at(path))] { panel->setActive(!panel->isActive()); };
	};
	press("btn_pugong", [=] { role().Attack(1); });
	// An assignment, not just a switch-on: a tap with no health left sets changeLock to false.
	press("btn_change", [this] { gameController->changeLock = gameController->mainData->hp > 0; });
	press("btn_qianming", [=] { role().Footprint(); });
	press("btn_flash", [=] { role().Flash(); });
	onClick(object(), "btn_chat", toggle("ban_kuaijieliaotian"));
	onClick(object(), "btn_setmap", toggle("mini_map"));
	onClick(object(), "btn_set", [this] { gameController->GetWindowController().Setting(); });

	// One button with three meanings: a tap casts, a long press explains the spell, and letting go
	// hides the explanation. Without uses left the first two do nothing.
	skill1BtnTrigger = object().at("btn_skill_01").getOrAdd<LongPressOrClickEventTrigger>();
	skill1BtnTrigger->onClick.add([=, this] {
		if (gameController->mainData->magicCount) role().UseSkill();
	});
	skill1BtnTrigger->onLongPress.add([this] {
		auto& player = *gameController->mainData;
		if (!player.magicCount) return;
		skillTipController->object().setActive(true);
		skillTipController->SetData(player.magicSkill, player.magicLev);
	});
	skill1BtnTrigger->onPickUp.add([this] { skillTipController->object().setActive(false); });
}

// The window moves with the player; what is on this screen keeps to its edges.
void GameUIController::FitScreen() {
	// Runs in every frame, so the size is set only when it differs from the canvas.
	if (auto* canvas = object().getInParents<Canvas>(); canvas && canvas->size() != object().size())
		object().setSize(canvas->size());
}

void GameUIController::Update() {
	PATCHABLE(GameUIController::Update, this);
	FitScreen();
	// The exchange takes the flag down, so one result is shown once. It stands before the test of
	// mainData, so the result appears even when there is no player to show numbers for.
	if (std::exchange(Match::isResult, false)) ShowResult();
	if (!gameController->mainData) return;
	auto& player = *gameController->mainData;
	killInfoController->UpdateKill(player.kill);
	killInfoController->UpdateKilled(player.killed);
	killInfoController->UpdateAssists(player.assists);
	btnSkillController->UpdateMagicInfo(player);
	// The flag means that the icon is up to date. Setting it to false asks for one redraw, which
	// waits until there is a player whose skin can be read.
	if (!std::exchange(isUpdateFireImg, true)) UpdateFireImg();
}

void GameUIController::UpdateFireImg() {
	PATCHABLE(GameUIController::UpdateFireImg, this);
	// A skin without a wand leaves the icon as it is.
	if (auto* wand = wandOf(gameController->mainData->skin))
		object().at<Image>("btn_pugong/img_icon").setSprite(ABManager::LoadResSingle<Sprite>("magicwand", wand->icon));
}

// --- from the fight ---

void GameUIController::Death() {
	PATCHABLE(GameUIController::Death, this);
	skillTipController->object().setActive(false);
	if (roomType() == RoomType::Watch) return ShowWatchResult();
	// News of a death may come after the end: the result is on the screen then.
	if (!Match::isGame || deathController->object().isActive()) return;
	// Clears the panel before it is shown, so that the killer of the last death doesn't flash up.
	deathController->SetData();
	deathController->object().setActive(true);
}

void GameUIController::Revive() {
	PATCHABLE(GameUIController::Revive, this);
	deathController->object().setActive(false);
	Silence(false);  // nothing outlasts a death
}

void GameUIController::NoSkill() {
	PATCHABLE(GameUIController::NoSkill, this);
	// Hidden here and not left to onPickUp, since Silence switches off the trigger that would
	// report it.
	skillTipController->object().setActive(false);
	Silence(true);
}

void GameUIController::OKSkill() {
	PATCHABLE(GameUIController::OKSkill, this);
	Silence(false);
}

// Blocks the spell and the flash and puts the sign on both; attacking, painting and changing the
// wand remain possible. The spell button is blocked through its trigger, which handles both tap
// and long press.
void GameUIController::Silence(bool on) {
	PATCHABLE(GameUIController::Silence, this, on);
	skill1BtnTrigger->setEnabled(!on);
	object().at<Button>("btn_flash").setInteractable(!on);
	for (auto sign : {"btn_skill_01/img_slience", "btn_flash/img_slience"}) object().at(sign).setActive(on);
}

// 1 adds a player, 2 takes one away; with other values the number is merely shown again.
void GameUIController::SetPlayerLiveNum(int type) {
	PATCHABLE(GameUIController::SetPlayerLiveNum, this, type);
	enum Change { One = 1, OneLess };
	if (type == One) ++liveNum;
	if (type == OneLess) --liveNum;
	ShowLiveNum();
}

void GameUIController::ShowLiveNum() {
	object().at("bg_time_02/ban2/tx_time").getOrAdd<RollingNumber>().Show(liveNum);
}

void GameUIController::HeiYiRenBoss() {
	PATCHABLE(GameUIController::HeiYiRenBoss, this);
	Object& notice = object().at("bg_time_02/JiShi");
	notice.get<Text>()->setText(textOf("HeiYiRenComing"));
	notice.setActive(true);
	// A new arrival calls off the hiding that is still to come. With arrivals at 0 and .6 s the
	// notice goes at 1.6 s; otherwise the first timer would take it away at 1 s.
	notice.cancelDelay(hidingArrival);
	hidingArrival = notice.delay(1, [&notice] { notice.setActive(false); });
}

void GameUIController::BossNotice() {
	PATCHABLE(GameUIController::BossNotice, this);
	killNoticeController->BossNotice();
}

void GameUIController::ShowTask(int level, int count) {
	PATCHABLE(GameUIController::ShowTask, this, level, count);
	// Only League and FirstDuel rooms have a task panel to tell.
	if (targetController) targetController->SetDate2(level, count);
}

void GameUIController::ShowYj(bool on) {
	PATCHABLE(GameUIController::ShowYj, this, on);
	if (miniMapController) miniMapController->ShowYj(on);
}

void GameUIController::HitBox(int placement) {
	PATCHABLE(GameUIController::HitBox, this, placement);
	if (miniMapWatch) miniMapWatch->HitBox(placement);
}

void GameUIController::SetGoodsNum(int counter, int added) {
	PATCHABLE(GameUIController::SetGoodsNum, this, counter, added);
	if (overlookItems) overlookItems->SetGoodsNum(counter, added);
}

// --- the end ---

void GameUIController::ShowResult() {
	PATCHABLE(GameUIController::ShowResult, this);
	// Whatever may lie open from the fight is closed before the result appears; ban_upgrade is one
	// that can be absent.
	for (auto panel : {"bg_death", "skill_tip", "ban_kuaijieliaotian", "ban_upgrade"})
		if (Object* open = object().find(panel)) open->setActive(false);
	if (roomType() == RoomType::Watch)
		ShowWatchResult();
	else
		object().at("result_group_rank").setActive(true);
}

// Those who died see theirs at once, the survivor when all is over.
void GameUIController::ShowWatchResult() {
	PATCHABLE(GameUIController::ShowWatchResult, this);
	// In a Watch room both Death and ShowResult lead here. The first call makes the page and later
	// ones leave it alone; if it couldn't be loaded, watchResult stays null and the next call
	// tries again.
	if (watchResult) return;
	if (auto page = ABManager::LoadResSingle<Template>("gameui", "ResultUIMofashouwangzhe"))
		watchResult = instantiate(*page->root, &object());
}

// "1" opens the rank page and leaves the group result as it is; "2" closes the group result and
// goes on to the reward. Other values change nothing.
void GameUIController::ShowRank(const std::string& type) {
	PATCHABLE(GameUIController::ShowRank, this, type);
	if (type == "1") object().at("result_rank").setActive(true);
	if (type != "2") return;
	object().at("result_group_rank").setActive(false);
	ShowReward();
}

void GameUIController::ShowReward() {
	PATCHABLE(GameUIController::ShowReward, this);
	rewardPanel =
	    ResourceMgr::Instance().CreateGameObject("NoHotFix/publicRes/prefabs/PublicUI/PublicUIRewardPage", object());
	// Without a page there is nothing to attach to, and ShowRanking makes the same test.
	if (rewardPanel) rewardPanel->add("GameRewardController");
}

void GameUIController::ShowRanking() {
	PATCHABLE(GameUIController::ShowRanking, this);
	// The reward page is hidden, not destroyed, and may not exist if the ranking is opened without
	// it.
	if (rewardPanel) rewardPanel->setActive(false);
	object().at("RankingUI").setActive(true);
}
