#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "devserver/match/vec.h"

namespace duel {

// The binary side of a match. Both directions use the same command numbers; integers are big-endian, places travel
// in hundredths, directions as a sign and thousandths.
enum class Command : uint8_t {
	Move = 1,
	Attack,
	Cast,
	Flash,
	Revive = 6,
	Hurt,
	Buff,
	Visible,  // from a client: into grass or out of it
	Place,
	Time,
	Numbers,
	Trap,
	Boss,
	Count = 16,
	Drive,
	Crystals = 19,
	Loaded,  // to clients: no longer invincible
	Passive,
	NewBoxes,
	BoxItem,
	ItemTaken,
};

// One record about a mage, the boss or a box, written from left to right.
class Record {
public:
	Record(int id, Command command) { two(id).one(int(command)); }

	Record& one(int value) { return put(uint64_t(value), 1); }
	Record& two(int value) { return put(uint64_t(value), 2); }
	Record& time(int64_t ms) { return put(uint64_t(ms), 6); }
	Record& place(Vec at) { return hundredths(at.x).hundredths(at.y); }
	Record& direction(Vec way) { return thousandths(way.x).thousandths(way.y); }
	// Where a spell of the boss or a comet comes down; it takes the room of a direction.
	Record& target(Vec at) { return signedThree(at.x * 100).signedThree(at.y * 100); }

	std::string bytes;
	// Clients count what such a record lists from the length of the whole package, so nothing else may be in it.
	bool isAlone = false;
	Record& alone() {
		isAlone = true;
		return *this;
	}

private:
	Record& put(uint64_t value, int width) {
		while (width--) bytes += char(value >> 8 * width);
		return *this;
	}
	Record& hundredths(float value) { return put(uint64_t(uint32_t(int32_t(value * 100))), 4); }
	Record& thousandths(float value) { return signedThree(value * 1000); }
	Record& signedThree(float value) { return one(value >= 0).put(uint64_t(std::abs(value)), 3); }
};

// What a client says of a mage that it runs.
struct Action {
	int room = 0, role = 0;
	Command command {};
	Vec way;        // of a move or an aim
	Vec at;         // of a move, a flash, a place
	int other = 0;  // whom it is about: a mage, the boss, a box, a trap, an item
	int what = 0;   // spell, passive; 1 for going in, 0 for coming out
};

// Takes the next one off the package; none when it makes no sense.
std::optional<Action> takeAction(std::string_view& package);

}  // namespace duel
