#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/core/component.h"
#include "engine/motion/animator.h"
#include "match/layers.h"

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

	PlayerRecord playerData;
	Ref<GameController> gameController;
	std::vector<std::string> sendExpList;  // crystals touched and not reported yet

private:
	Ref<BuffController> buffController;
	Ref<BuffEffectController> buffEffectController;
	int speed = 0;  // map units a second
};
