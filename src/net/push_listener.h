#pragma once

#include <functional>

// The global push listener (chat, invitations, match starts) belongs to the rooms, which register it here. Every
// disconnect drops its handlers; it listens again once it is told to.
struct PushListener {
	static inline std::function<void()> AddListener, RemoveListener;
	// After a reconnection, when the player neither searches nor fights: the room that he sees may have changed.
	static inline std::function<void()> ComeBack;
};
