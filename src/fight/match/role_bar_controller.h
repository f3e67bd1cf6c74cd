#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/core/component.h"
#include "engine/motion/animator.h"
#include "match/layers.h"
#include "net/tamber_client.h"

class BuffController;
class BuffEffectController;
class GameController;
class StandWithTrap;

// What keeps a role from doing things; PlayerData::state lists those in force.
struct RoleState {
	static constexpr int IDEL = 1, WALK = 2, ATTACK = 3, HIT = 4, DIE = 5, INVISIBLE = 6, FROZEN = 7, FLASH = 8,
	                     BIND = 9, REPEL = 10, SILENCE = 11;
};

// One mage of a match: the local player's, another player's or a bot. The local player's goes where the joystick
// says and reports what it does; all others follow what the server relays. Every number it shows lives in the record
// that it shares with the match's list of players.
//
// Its behaviour is told in several files: role_bar_movement.cpp (the roles of this client), role_bar_sync.cpp (those
// that follow), role_bar_actions.cpp, role_bar_life.cpp, role_bar_exp.cpp and role_bar_status.cpp.
class RoleBarController : public Component {
public:
	// --- set-up, in this order ---
	void SetInvincible(Object& effect);
	void SetRole(Object& model);
	void SetData(PlayerRecord record);
	void SetShadow(Object& shadow);

	PlayerData& GetData() const { return *playerData; }
	bool hasData() const { return playerData != nullptr; }
	Object* GetRole() const;  // the model that shows: the normal or the strong one
	Animator* GetAnim() const;
	BuffController& GetBuffController() const { return *buffController; }
	BuffEffectController& GetBuffEffectController() const { return *buffEffectController; }
	GameController& GetGameController() const { return *gameController; }
	std::vector<std::string>& GetExpList() { return sendExpList; }

	bool isIn(int state) const;
	bool isHeard() const;  // by who plays here: as far as one sees
	void SetRoleState(int state);
	void RemoveRoleState(int state);

	// --- how it looks ---
	void SetStrong();
	void SetNormal();
	void RoleHide();
	void ShowRole();
	void UpdateSp();
	void ShowLevel();
	void SyncInvisible();
	void StandTrap(bool stand);

	// --- what it does ---
	void Move(float mx, float my);
	void AiJiTuiMove();  // a push moves a bot that this client runs
	Vec2 alongWalls(Vec2 way) const;
	void Attack(int type);
	void Footprint();
	virtual void Flash();
	virtual void UseSkill();
	virtual bool IsCanMove() const;
	virtual bool IsCanAttack() const;

	// --- what the server says ---
	void HurtData(const ::HurtData& hurt);
	void BufferData(const ::BufferData& buffer);
	virtual void UpdateHp(int type, int hp);  // 0: only while it lives, 1: in any case
	virtual void Death();
	void Revive(const MoveData& data);
	void DisInvincible();
	void Extra(const CrystalData& drop);
	void RefreshSpeed(int v) { speed = v; }
	void UnDebuffer();

	// From its place to where its attacks start, in map units; it changes sides with the model.
	Vec2 normalSkillOffect {80, 40};

protected:
	virtual void SendMove(Vec2 pos, Vec2 distance);
	virtual void SendAttack(Vec2 target);
	virtual void PickUpExp();
	virtual void AddExp(int count) { (void)count; }

	bool isLocal() const;      // the role of who plays here
	bool isAttacking() const;  // its animation says so: that is the time between two attacks
	void AnimAttackTrue();
	void showDead();
	void UseAttack(const MountAi& attack);
	void Soundplay(int magicSkill);
	void CollectExp();
	void PlaceAtRecord();
	// The view comes closer for two seconds.
	void Zoom(bool near);

	PlayerRecord playerData;
	Ref<GameController> gameController;
	Ref<Animator> roleAnim;
	std::vector<std::string> sendExpList;  // crystals touched and not reported yet
	Vec2 ctrlVet {1, 0};                   // where it was last steered, and aims when nothing is locked
	int spReply = 0;                       // spirit that comes back each second

private:
	void Awake() override;
	void Update() override;
	void FixedUpdate() override;
	void OnHide() override;

	void LoadModel();
	void ShowModel(bool strongOne);
	bool isFrozen() const;
	Routine UpdateSpirit();
	Routine Timer3();

	bool isAtWall() const;
	Vec2 middle() const;  // of its body, in the world
	bool LockTarget();    // true when it is another one
	void ReportMove(Vec2 way, bool pushed, bool lockChanged);
	void SpeedMove(Vec2 way, int moveSpeed);
	void SyncSpeedMove(Vec2 way, int moveSpeed, float factor);
	void SetRoleState(Vec2 way);  // walking, or not
	void SetRoleFace(Vec2 way);
	void AiTransformTest();

	void SyncPlayerMove();
	void SyncAIMove();
	void Act(const MountAi& action);
	void FaceTargetOr(Vec2 way);
	int pace() const;

	void AttackSoundplay(int attackSkin);
	void UseFlash();
	Vec2 clampFlash(Vec2 to, bool& clamped) const;
	Vec2 flashBefore(const Object& obstacle, Vec2 to) const;
	void OnFootprint(const JsonObject& answer);
	void PlayAntor();
	void ShowBuff(int buffId, int level, int64_t time);
	void Transparent(float alpha);

	Ref<Text> nameTxt, levelTxt;
	Ref<Image> expImg;
	Ref<Object> hpImg, spImg;  // bars; their width is how full they are
	Ref<Object> role, strong, strongOn, strongOff, invincible;
	Ref<Animator> strongAnim, roleShadowAnim;
	Ref<StandWithTrap> standWithTrap, standWithTrapStrong;
	Ref<BuffController> buffController;
	Ref<BuffEffectController> buffEffectController;

	int speed = 0;  // map units a second
	float speedRepel = 500;
	Vec2 vector3Re;           // where a push sends it
	Ref<Object> lockEnemy;    // a role, a box or the boss; only the local player's role has one
	bool lockUnsent = false;  // the server hasn't heard of it
	bool isUseFlash = false;  // in the next frame
	bool aiMove = false;      // a bot is being pushed
	bool isZoomed = false;

	bool isMoveTarget = false;  // has come to where the server saw it, and goes on from there
	bool isSyncOver = true;     // a bot has done what the last record said
	int _aiState = 0;           // a bot's: 1 goes on walking, 0 stands
	Vec2 d;                     // a bot's way

	std::map<std::string, double> colExpIds;  // when a crystal was touched, by id
};
