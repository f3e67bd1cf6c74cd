#pragma once

#include <cstdint>

// Commands of the match's binary channel, in both directions.
enum class KeyNum : uint8_t {
	MoveKey = 1,
	Attack,
	Skill,
	Flash,
	Paint,
	Revive,
	Hurt,
	Buffer,
	Invisible,
	SyncPos,
	SyncTime,
	SyncAttr,
	Trap,
	Boss,
	Mount,
	NoticeData,
	AITo,
	Crystal = 19,
	Invincible,
	Passive,
	newBoxRefresh,
	newBoxDropOut,
	EatBoxDropOut,
};
