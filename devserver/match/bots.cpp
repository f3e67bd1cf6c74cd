/*
 * Makes a mind for each bot when it is first stepped, and keeps it by role id to steer the bot and
 * tell it of hits.
 */
#include "devserver/match/bots.h"

#include "devserver/match/match.h"

namespace duel {

void Bots::step(int ms) {
	for (size_t i = 0; i < match.roles.size(); ++i) {
		Role& role = *match.roles[i];
		if (!role.isBot || role.isGone) continue;
		auto& mind = minds[role.id];
		if (!mind) mind = std::make_unique<Mind>(match, role);
		if (role.isAlive())
			mind->step(ms);
		else
			mind->wakeUp();
	}
}

void Bots::hurt(Role& role, int by) {
	// Players have no mind, nor has a bot before its first step.
	if (auto mind = minds.find(role.id); mind != minds.end()) mind->second->hurtBy(by);
}

}  // namespace duel
