/*
 * Turns a role's actions into byte messages for the game server. Action writes a common head, the
 * Format functions append their fields by chained calls, and package() wraps the result for
 * sendAction. The order and width of the fields are the message format, so a change here must be
 * matched by whoever reads it. FormatSyncPos returns its entry unwrapped; entries are joined first
 * and then go through packPositions once.
 */
#include "match/format_util.h"

#include <cmath>

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "net/socket_package.h"
#include "net/tamber_client.h"

namespace {

// A message under way: whole numbers, the highest byte first, cut to their width.
class Action {
public:
	Action(int id, KeyNum command) {
		auto room = parseInt(SavedData::s_instance->room.roomNum);
		if (!room) throw std::invalid_argument("an action without a room");
		// Each message starts with these six bytes: three for the room, two for the role, one for
		// the command.
		number<3>(*room).number<2>(id).number<1>(int(command));
	}

	template <int Width>
	Action& number(int value) {
		// With a width of 2, 300 becomes the bytes 1 and 44. Higher bits are dropped without
		// notice: 70000 arrives as 4464.
		for (int shift = (Width - 1) * 8; shift >= 0; shift -= 8) bytes += char(uint32_t(value) >> shift);
		return *this;
	}
	// The sign, then thousandths.
	Action& direction(Vec2 v) {
		for (float part : {v.x, v.y}) {
			// The sign has its own byte, 1 for zero and above, so the size is written without it:
			// -0.5 becomes 0, then 500 in three bytes as 0, 1, 244. Both parts together take eight
			// bytes.
			int thousandths = int(part * 1000);
			number<1>(thousandths >= 0).number<3>(std::abs(thousandths));
		}
		return *this;
	}
	Action& position(Vec2 v) {  // in hundredths
		// Unlike a direction this has no sign byte; negative values go as two's complement in
		// their four bytes. 12.5 is sent as 1250.
		return number<4>(int(v.x * 100)).number<4>(int(v.y * 100));
	}
	std::string package() const { return PackageProtocol::encode(PackageType::PKG_GAME, bytes); }

	std::string bytes;
};

}  // namespace

std::string FormatUtil::FormatMove(int id, Vec2 pos, Vec2 distance, int lockId) {
	// The direction goes before the position, the reverse of the parameters' order.
	return Action(id, KeyNum::MoveKey).direction(distance).position(pos).number<2>(lockId).package();
}

std::string FormatUtil::FormatAttack(int id, Vec2 target) {
	return Action(id, KeyNum::Attack).direction(target).package();
}

std::string FormatUtil::FormatSkill(int id, int otherID, int skillID, Vec2 target) {
	// Here the skill goes before the other role; FormatHurt and FormatBuffer write them the other
	// way round.
	return Action(id, KeyNum::Skill).number<1>(skillID).number<2>(otherID).direction(target).package();
}

std::string FormatUtil::FormatFlash(int id, Vec2 target) {
	return Action(id, KeyNum::Flash).position(target).number<1>(0).package();
}

std::string FormatUtil::FormatReceive(int id) {
	return Action(id, KeyNum::Revive).package();
}

std::string FormatUtil::FormatHurt(int id, int otherID, int skillID) {
	return Action(id, KeyNum::Hurt).number<2>(otherID).number<1>(skillID).package();
}

std::string FormatUtil::FormatBuffer(int id, int otherID, int skillID) {
	return Action(id, KeyNum::Buffer).number<2>(otherID).number<1>(skillID).package();
}

std::string FormatUtil::FormatInvisible(int id, int buildId, KeyNum keyNum, int type) {
	return Action(id, keyNum).number<2>(buildId).number<1>(type).package();
}

std::string FormatUtil::FormatInvincible(int id) {
	return Action(id, KeyNum::Invincible).package();
}

std::string FormatUtil::FormatPassiveSkill(int id, int skillId) {
	return Action(id, KeyNum::Passive).number<1>(skillId).package();
}

std::string FormatUtil::EatGoodsGame(int id, int goodsID) {
	return Action(id, KeyNum::EatBoxDropOut).number<2>(goodsID).package();
}

std::string FormatUtil::FormatSyncPos(int id, Vec2 pos) {
	// Fourteen bytes, the head and two coordinates, so entries can be put end to end.
	return Action(id, KeyNum::SyncPos).position(pos).bytes;
}

std::string FormatUtil::packPositions(const std::string& entries) {
	return PackageProtocol::encode(PackageType::PKG_GAME, entries);
}

void sendAction(std::string package) {
	if (auto* client = static_cast<TamberClient*>(SavedContext::s_client.get())) client->request(std::move(package));
}
