#pragma once

#include <functional>
#include <map>

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "match/joy_control.h"
#include "match/layers.h"
#include "net/socket_requests.h"

class EffectController;
struct PickUpAnswer;
class RoleBarController;
class SkillController;
class WindowController;

// Runs a match. It sits on the root of the fight map, builds the map when it is made, applies what the server reports
// frame by frame, moves the local player's role and the flying skills in every physics step, and tells the server
// where the roles of this client are. Everything on the map finds it and its registries.
class GameController : public Component {
public:
	// --- the local player ---
	PlayerRecord mainData;
	Ref<Object> mainPlayer;
	Ref<RoleBarController> mainController;

	// --- what is on the map; an entry may outlive its object ---
	std::map<int, Ref<Object>> playersDic;  // by role id
	std::map<int, Ref<Object>> pets;        // by role id of the owner
	std::map<int, Ref<Object>> boxList;     // by placement id
	Ref<Object> boss;                       // parked far off the map while there is none
	Boss* bossController = nullptr;

	Ref<Object> floorPanel, paintPanel, trapPanel, expPanel, magicPanel, buildPanel, skillPanel, effectPanel, uiPanel,
	    petPanel;
	Ref<Object> lockEffect;   // marks the locked target
	bool changeLock = false;  // the player wants another target

	void LoadBoss(const BossData& data);
	void RoleDeath();
	void Clear();
	Object* GetPlayer(int id) const;           // a role, else a box
	RoleBarController* GetRole(int id) const;  // none when it isn't on the map
	RoleBarController* GetRoleByUid(const std::string& uid) const;
	bool isOwn(int id) const;  // this client runs that role: it is the local player's, or a bot given to it

	WindowController& GetWindowController() const { return *windowController; }
	BattleScreen* GetScreen() const;  // none until it has been built
	BuildLayer& GetBuildController() const { return *buildController; }
	MagicLayer& GetMagicController() const { return *magicController; }
	TrapLayer& GetTrapController() const { return *trapController; }
	ExpLayer& GetExpController() const { return *expController; }
	SkillController& GetSkillController() const { return *skillController; }
	EffectController& GetEffectController() const { return *effectController; }

	// --- targets ---
	Object* GetEnemy(Vec2 point);
	bool CheckEnemy(Vec2 point, Object* lockEnemy);  // true: drop it
	std::string GetKey(const Object& target) const;
	Vec2 GetOffsetPosition(const Object& target) const;

	void onTamberEvent_Send(const std::string& content, int type);  // a line of the quick chat

private:
	void Awake() override;
	void Start() override;
	void Update() override;
	void FixedUpdate() override;

	void InitComponent();
	bool FloorClone(const std::string& mapName);
	void LoadBuild();
	bool isBoxThere(int placement) const;
	void Music();
	void SendLoadOver();

	void SetSomethingData();
	void GrantSkill(int magicId);
	void HurtPlayer();
	void HurtBoss();
	void BossSkill();
	void HurtBox();
	void BoxCrystals();
	void BuffPlayer();
	void EndInvincible();
	void Revive();
	void PetEffect();
	void NewBoss();
	void StatusAttribute();
	void BattleCount();
	void AddPlayer();
	void BoxRefresh();
	void countCombo(const HurtData& hurt);
	bool isBoss(int id) const;
	bool isWatchMode() const;
	void CheckInvisible();
	void hideEnemies(const std::function<bool(RoleBarController&)>& isSeen);
	Routine CheckInvisibleEnemy();
	Routine RemoveDeath(int rId);

	Routine SyncCoordinate();
	Routine SendPickUpExp();
	void OnPickedUp(const PickUpAnswer& answer);
	void markTarget(const Object& target);

	enum { Visible = 1, HalfVisible, Hidden };  // PlayerData::invisible

	SocketRequests ask {this};
	std::vector<std::string> LockKey;  // targets already chosen in this round of switching
	Ref<JoyControl> joyController;
	WindowController* windowController = nullptr;
	BuildLayer* buildController = nullptr;
	MagicLayer* magicController = nullptr;
	TrapLayer* trapController = nullptr;
	FloorLayer* floorController = nullptr;
	ExpLayer* expController = nullptr;
	SkillController* skillController = nullptr;
	EffectController* effectController = nullptr;
};
