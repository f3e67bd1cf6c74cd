#pragma once

#include "engine/contacts/collider.h"
#include "engine/motion/animator.h"
#include "match/game_controller.h"

// A skill that stands on the map or follows somebody until the server's time for it is over. Whoever sets foot into
// its circle is healed, hurt or given a buff, once each time; only the client that runs its mage tells the server.
class BindSkillContorller : public Component, public ContactListener {
public:
	void SetData(int uid, GameController& game, const ValMagic& magic, const ValMagicEffect& effect, int64_t time);
	void SetServeTrans(Vec2 place);
	void FollowUpdate();  // one physics step

private:
	void Awake() override;
	void OnTriggerEnter(Collider& other) override;
	void OnTriggerExit(Collider& other) override;
	void Follow();
	bool walks() const;  // with its mage, and ends with him
	void End();
	void setRadius(int radius);

	const ValMagic* valMagic = nullptr;
	const ValMagicEffect* valMagicEffect = nullptr;
	const ValMagicUp* valMagicUp = nullptr;
	Ref<GameController> gameController;
	Ref<RoleBarController> player;  // whose it is; none when it has left the map
	int uid = 0;
	int64_t time = 0;
	Ref<Animator> animator;
	Ref<CircleCollider> circleCollider2D;
};
