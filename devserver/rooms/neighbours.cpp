/*
 * Holds the eight neighbours, a fixed list that is built at the first call and lives as long as
 * the program. Their uids begin at 9001, below the 10001 from which players are numbered, so a uid
 * looked up here can't be a new player's.
 */
#include "devserver/rooms/neighbours.h"

enum Gender { Boy, Girl };

static Neighbour pupil(int uid, const char* nickname, Gender gender, int head, int frame, int skin, int level,
                       int section, Whereabouts whereabouts, int pet = 21, int orb = 41, int book = 51) {
	Mage mage;
	mage.uid = std::to_string(uid);
	mage.nickname = nickname;
	mage.gender = gender;
	mage.head = head;
	mage.headframe = frame;
	mage.skin = skin;
	mage.level = level;
	mage.mmr = section;
	mage.pet = pet;
	mage.attackSkin = orb;
	mage.magicBook = book;
	mage.isBot = true;
	// Wins and losses follow from level and uid, so they are the same at every start: level 14
	// with uid 9001 gives 14 * 9 = 126 won and 14 * (5 + 1) = 84 lost.
	return {std::move(mage), whereabouts, level * 9, level * (5 + uid % 5)};
}

const std::vector<Neighbour>& neighbours() {
	using enum Whereabouts;
	static const std::vector<Neighbour> all = {
	    pupil(9001, "Tansy Pike", Girl, 6, 2, 5, 14, 1240, Free, 22, 43, 53),
	    pupil(9002, "Mo Wicket", Boy, 1, 1, 101, 11, 980, Free, 23, 42, 52),
	    pupil(9003, "Ida Crumpet", Girl, 8, 4, 7, 18, 1630, Free, 26, 44, 54),
	    pupil(9004, "Barnaby Odd", Boy, 13, 5, 12, 22, 2210, Fighting, 24, 46, 55),
	    pupil(9005, "Fern Applegate", Girl, 2, 3, 2, 9, 760, Free, 28, 41, 51),
	    pupil(9006, "Silas Button", Boy, 9, 2, 8, 16, 1410, InRoom, 27, 43, 52),
	    pupil(9007, "Quill Harrow", Girl, 10, 1, 9, 12, 1100, Offline, 25, 45, 55),
	    pupil(9008, "Nan Thimble", Girl, 7, 1, 6, 7, 540, Offline, 21, 44, 51),
	};
	return all;
}

// The pointer leads into the list that never changes, so it may be kept.
const Neighbour* neighbour(std::string_view uid) {
	for (auto& one : neighbours())
		if (one.mage.uid == uid) return &one;
	return nullptr;
}
