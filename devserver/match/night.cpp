/*
 * Lets one strong bot join a Last Light match, once, when a third of its time is over, such as
 * after 3 minutes of 9.
 */
#include "devserver/match/night.h"

#include "devserver/match/match.h"

namespace duel {

void Night::step() {
	if (hasCome || match.plan.type != LastLight || match.now < match.begin + (match.end - match.begin) / 3) return;
	hasCome = true;
	Fighter guest;
	guest.uid = "snuffer";
	guest.nickname = "The Snuffer";
	guest.skin = 9;
	guest.attackSkin = 45;
	guest.head = 9;
	guest.group = 99;
	guest.isBot = true;
	Role& role =
	    match.join(guest, snuffer, match.arena.freeNear({match.arena.width / 2, match.arena.height / 2}) - toMiddle);
	role.bonus.hp = 1100;
	role.bonus.atk = 25;
	// Comes after the bonus, which it has to take in, and before hp is filled up to maxHp.
	match.growth.measure(role);
	role.hp = role.maxHp;
	role.invincibleUntil = match.now + 1500;
	match.push("addField", {{"info", match.recordOf(role)}});
}

}  // namespace duel
