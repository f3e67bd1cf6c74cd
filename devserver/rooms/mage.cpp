/*
 * Brings players and fighters into one shape for rooms and queues, and turns that into a Fighter
 * for a match or a JSON record for the others' screens. The look of a player is gathered from his
 * saved state when he is converted, so a Mage is a snapshot and doesn't follow later changes.
 */
#include "devserver/rooms/mage.h"

#include "devserver/growth.h"
#include "devserver/lineups.h"

// His first three duels are as gentle as can be, the ninth is like everybody's.
static float newness(const Player& player) {
	int duels = 0;
	for (auto& [type, record] : player.fights) duels += record.total;
	// Duels of all game types count. After none to two the value is cut to 1, after five it is 3 /
	// 6 = 0.5, and from eight on it is 0.
	return std::clamp(float(8 - duels) / 6, 0.f, 1.f);
}

Mage Mage::of(Player& player) {
	keepLineups(player);
	auto& state = player.state;
	auto& user = state["userData"];
	Mage mage;
	mage.uid = player.uid;
	mage.nickname = user.value("nickname", "");
	mage.signature = user.value("signature", "");
	mage.head = user.value("head", 4);
	mage.headframe = user.value("headframe", 1);
	mage.mmr = user.value("section", 0);
	mage.level = user.value("level", 1);
	mage.gender = user.value("gender", 0);
	mage.isNew = newness(player);
	for (auto& lineup : state["lineupData"]) {
		// Only the lineup whose flag is 1 dresses him. If none has it, the outfit keeps the
		// defaults of Mage.
		if (lineup.value("flag", 0) != 1) continue;
		mage.skin = lineup.value("sid", 0);
		// The skin chosen for the hero goes before the lineup's own "sid"; 0 means that none is
		// chosen.
		for (auto& hero : state["heroData"])
			if (hero.value("gsid", 0) == heroIn(mage.skin) && hero.value("skin", 0)) mage.skin = hero["skin"];
		mage.pet = lineup.value("pet", 0);
		mage.magicBook = lineup.value("magicBook", 0);
		mage.attackSkin = lineup.value("attackSkin", 0);
		mage.footprint = lineup.value("footprint", 0);
		mage.genius = talentsOf(player);
		// Asks with "sid" again, since mage.skin may have been replaced above.
		auto awakening = awakeningOf(player, heroIn(lineup.value("sid", 0)));
		mage.awakening = awakening.text();
		mage.meditation = awakening.isMeditating() ? awakening.meditation : 0;
	}
	return mage;
}

// Level, gender and isNew aren't taken over and keep their defaults.
Mage Mage::of(const Fighter& fighter) {
	Mage mage;
	mage.uid = fighter.uid;
	mage.nickname = fighter.nickname;
	mage.signature = fighter.signature;
	mage.genius = fighter.genius;
	mage.awakening = fighter.awakening;
	mage.meditation = fighter.meditation;
	mage.head = fighter.head;
	mage.headframe = fighter.headframe;
	mage.mmr = fighter.section;
	mage.skin = fighter.skin;
	mage.pet = fighter.pet;
	mage.magicBook = fighter.magicBook;
	mage.attackSkin = fighter.attackSkin;
	mage.footprint = fighter.footprint;
	mage.group = fighter.group;
	mage.isBot = fighter.isBot;
	return mage;
}

Fighter Mage::fighter() const {
	// The names must stay in the order in which Fighter declares them, or it won't compile. What
	// is mmr here is section there.
	return {.uid = uid,
	        .nickname = nickname,
	        .signature = signature,
	        .genius = genius,
	        .head = head,
	        .headframe = headframe,
	        .section = mmr,
	        .skin = skin,
	        .magicBook = magicBook,
	        .attackSkin = attackSkin,
	        .pet = pet,
	        .footprint = footprint,
	        .awakening = awakening,
	        .meditation = meditation,
	        .group = group,
	        .isBot = isBot,
	        .isNew = isNew};
}

// Flags go out as 0 or 1 and the seat as text. That somebody is a bot isn't in the record.
Mage::Json Mage::json() const {
	return {{"uid", uid},
	        {"nickname", nickname},
	        {"head", head},
	        {"headframe", headframe},
	        {"mmr", mmr},
	        {"skin", skin},
	        {"pet", pet},
	        {"magicBook", magicBook},
	        {"attackSkin", attackSkin},
	        {"awakeSkills", 0},
	        {"level", level},
	        {"isMaster", int(isHost)},
	        {"isReady", int(isReady)},
	        {"group", group},
	        {"order", std::to_string(seat)}};
}
