#pragma once

#include "engine/contacts/collider.h"
#include "match/game_controller.h"

// What flies straight ahead: a normal attack or a flying skill. The first enemy, box or boss stops it on every client;
// only the one that runs its shooter tells the server. Hidden it is free for the next shot.
class NormalSkillController : public Component, public ContactListener {
public:
	// The direction's length counts: half of it is half as fast. Its range is measured from `start`.
	void InitTrans(GameController& game, Vec2 start, const ValMagic& magic, int suid, Vec2 direction);
	void ButtleMove();  // one physics step

	FIELDS(NormalSkillController, Component, upright)

private:
	void Awake() override;
	void OnTriggerEnter(Collider& other) override;
	void OnCollisionEnter(Collider& other) override;
	void Timer();
	void DestroyObj();

	bool upright = false;  // a round one needn't be turned, which is drawn much faster
	const ValMagic* valMagic = nullptr;
	Ref<GameController> gameController;
	int suid = 0, firePlayerG = 0;  // the shooter and its group
	Vec2 Fangx {1, 0}, startV3;
};
