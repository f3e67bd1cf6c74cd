#pragma once

#include "engine/canvas/widgets.h"
#include "framework/controls/long_press.h"
#include "match/layers.h"

class BtnSkillController;
class DeathController;
class KillInfoController;
class KillNoticeController;
class MiniMapController;
class MiniMapWatchController;
class OverlookItems;
class SkillTipController;
class TargetController;

// The screen over a fight: it gives every part of its template the component that runs it, by the kind of match, and
// hands the buttons on to the local player's role. All rules stay with the fight; this only shows them.
class GameUIController : public Component, public BattleScreen {
public:
	// --- from the fight ---
	void Death() override;
	void Revive() override;
	void NoSkill() override;
	void OKSkill() override;
	void SetPlayerLiveNum(int type) override;
	void HeiYiRenBoss() override;
	void BossNotice() override;
	void ShowTask(int level, int count) override;
	void ShowYj(bool on) override;
	void HitBox(int placement) override;
	void SetGoodsNum(int counter, int added) override;

	// --- the end screens, one after the other; each is told to go on by the one before ---
	void ShowRank(const std::string& type);  // "1": the statistics; "2": the rewards
	void ShowReward();
	void ShowRanking();  // how the league rank has changed

	TargetController* GetTargetController() const { return targetController.get(); }

	int sectionBefore = 0;  // the player's league points as the match began; a season may end meanwhile

private:
	void Awake() override;
	void Update() override;
	void InitComponent();
	void InitListener();
	void ByRoomType();
	void WatchMode();
	void FitScreen();
	void UpdateFireImg();
	void Silence(bool on);
	void ShowResult();
	void ShowWatchResult();
	void ShowLiveNum();

	Ref<GameController> gameController;
	Ref<BtnSkillController> btnSkillController;
	Ref<KillInfoController> killInfoController;
	Ref<KillNoticeController> killNoticeController;
	Ref<DeathController> deathController;
	Ref<SkillTipController> skillTipController;
	Ref<TargetController> targetController;
	Ref<OverlookItems> overlookItems;
	Ref<MiniMapController> miniMapController;
	Ref<MiniMapWatchController> miniMapWatch;
	Ref<LongPressOrClickEventTrigger> skill1BtnTrigger;
	Ref<Object> rewardPanel, watchResult;
	bool isUpdateFireImg = false;
	int liveNum = 0;
	uint64_t hidingArrival = 0;
};
