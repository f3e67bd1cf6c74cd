#pragma once

#include "match/role_bar_controller.h"

// A role of a training battle. No server decides there: its attacks, skills and crystals count at once, with numbers
// that the lesson sets. 1000 is the player, 1001 and 1002 are opponents.
class RoleBarControllerGuide : public RoleBarController {
public:
	void Flash() override;
	void UseSkill() override;
	bool IsCanMove() const override { return true; }
	bool IsCanAttack() const override { return true; }
	void UpdateHp(int type, int hp) override;
	void Death() override;

protected:
	void SendMove(Vec2, Vec2) override {}
	void SendAttack(Vec2 target) override;
	void PickUpExp() override { CollectExp(); }
	void AddExp(int count) override;

private:
	void Strike(int id, int damage, int leave = -1);
	Routine Timer();
};
