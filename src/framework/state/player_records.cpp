/*
 * Raises m_needReload 180,000 ms after the last reload; a fresh record, at 0, is due at once.
 */
#include "framework/state/player_records.h"

bool NewMessageFlag::checkNeedReload() {
	constexpr Milliseconds pause = 180'000;
	if (Clock::utcMs() - m_lastMsgCheckUtcMs >= pause) m_needReload = true;
	return true;
}

void NewMessageFlag::reloadOk() {
	m_lastMsgCheckUtcMs = Clock::utcMs();
	m_needReload = false;
}
