/*
 * Reads clients' actions off the front of a binary package. takeAction reads room, mage and
 * command, then the fields that this command carries, and shortens the caller's view as it goes,
 * so that repeated calls walk through the package.
 */
#include "devserver/match/wire.h"

namespace duel {

namespace {

class Reader {
public:
	explicit Reader(std::string_view& in) : in(in) {}
	bool isShort = false;

	int one() { return int(take(1)); }
	int two() { return int(take(2)); }
	int three() { return int(take(3)); }
	Vec place() {
		// The signed cast brings back negative places: FF FF FF 9C is -100, so -1.
		float x = float(int32_t(take(4))) / 100;
		return {x, float(int32_t(take(4))) / 100};
	}
	Vec direction() {
		float x = component();
		return {x, component()};
	}

private:
	// A sign byte, then thousandths: 1 and 500 make 0.5, 0 and 500 make -0.5.
	float component() {
		bool positive = one();
		float size = float(three()) / 1000;
		return positive ? size : -size;
	}
	uint32_t take(size_t width) {
		if (in.size() < width) {
			// Emptying the view makes later reads fail too, so one check at the end is enough.
			isShort = true;
			in = {};
			return 0;
		}
		uint32_t value = 0;
		// Without the unsigned cast, bytes from 80 up could smear their sign over the rest. 01 2C
		// gives 300.
		for (size_t i = 0; i < width; ++i) value = value << 8 | uint8_t(in[i]);
		in.remove_prefix(width);
		return value;
	}
	std::string_view& in;
};

}  // namespace

std::optional<Action> takeAction(std::string_view& package) {
	Reader in(package);
	Action action;
	action.room = in.three();
	action.role = in.two();
	action.command = Command(in.one());
	switch (action.command) {
		case Command::Move:
			action.way = in.direction();
			action.at = in.place();
			action.other = in.two();
			break;
		case Command::Attack:
			action.way = in.direction();
			break;
		case Command::Cast:
			action.what = in.one();
			action.other = in.two();
			action.way = in.direction();
			break;
		case Command::Flash:
			action.at = in.place();
			// Unused, but it has to be read or the next action would start a byte early.
			in.one();
			break;
		case Command::Place:
			action.at = in.place();
			break;
		case Command::Hurt:
		case Command::Buff:
		case Command::Visible:
		case Command::Trap:
			action.other = in.two();
			action.what = in.one();
			break;
		case Command::Passive:
			action.what = in.one();
			break;
		case Command::ItemTaken:
			action.other = in.two();
			break;
		case Command::Revive:
		case Command::Loaded:
			break;
		// The length of an unknown command can't be told, so nothing after it could be read
		// either.
		default:
			return std::nullopt;
	}
	if (in.isShort) return std::nullopt;
	return action;
}

}  // namespace duel
