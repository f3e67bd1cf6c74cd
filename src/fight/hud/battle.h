#pragma once

#include "framework/framework.h"
#include "match/game_controller.h"

// What the parts of the battle screen have in common.

// Kinds of match that the screen tells apart, by their game type.
struct RoomType {
	static constexpr int League = 1, GhostCabin = 4, FirstDuel = 25, Watch = MapDataContent::WatchRoom;
};
inline int roomType() {
	return SavedData::s_instance->room.type;
}

inline bool isOwn(const PlayerData& player) {
	return player.uid == SavedData::s_instance->m_user.m_uid;
}
inline bool isFriend(const PlayerData& player) {
	return player.group == SavedData::s_instance->room.group;
}

// The local player's line in the result of a match that is over; none before, or when it has no such line.
inline const FightData* ownResult() {
	if (!MapDataContent::result) return nullptr;
	auto& lines = MapDataContent::result->userList;
	auto own = std::ranges::find(lines, SavedData::s_instance->m_user.m_uid, &FightData::uid);
	return own == lines.end() ? nullptr : &*own;
}

// Who did best of all, by the rating, then by where the group came in and by score; none when nobody did anything.
inline const FightData* bestOfAll() {
	if (!MapDataContent::result) return nullptr;
	auto& lines = MapDataContent::result->userList;
	auto best = std::ranges::max_element(
	    lines, {}, [](const FightData& line) { return std::tuple(line.rating(), -line.gRanking, line.score); });
	return best == lines.end() || best->rating() <= 0 ? nullptr : &*best;
}

// The fight that a widget of the screen belongs to.
inline GameController& gameOf(const Object& widget) {
	return *widget.getInParents<GameController>();
}

// Colours that say whose side somebody is on.
namespace side {
constexpr Color self {.3f, .8f, 1}, own {0, 1, 0}, enemy {1, .62f, .6f};
}
