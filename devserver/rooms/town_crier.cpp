/*
 * Pushes notices to the lobby's ticker through one helper: news lines in turn on a timer, or a
 * single code on demand.
 */
#include "devserver/rooms/town_crier.h"

#include <iterator>

#include "devserver/dice.h"

static constexpr const char* news[] = {
    "Lost: one thundercloud, answers to Gerald. Please don't feed him.",
    "The lighthouse keeper asks whoever borrowed the moon to put it back where it was.",
    "Tonight in the dining hall: soup. The soup asks to be called by its name.",
    "The library reminds all mages that a book which bites is a book that wants to be read.",
    "Brooms parked on the College roof will be flown home by the wind, and the wind has no sense of direction.",
    "Fog in the harbour until noon. It is only visiting; be polite.",
};

static void cry(SocketServers& sockets, const SocketServers::Json& info) {
	static constexpr int forTheTicker = 3;
	// The info travels as a string of JSON inside the message, hence the dump.
	sockets.push("notice", {{"type", forTheTicker}, {"info", info.dump()}});
}

void cryNews(SocketServers& sockets, int everyMs) {
	// Starts at a random line and counts on; the remainder wraps it, so 8 with six lines gives
	// index 2. The counter lives in the callback, hence mutable.
	sockets.every(everyMs, [&sockets, next = size_t(dice()())]() mutable {
		cry(sockets, {{"text", news[next++ % std::size(news)]}});
		return true;
	});
}

void cryWarning(SocketServers& sockets, int code) {
	cry(sockets, {{"code", code}});
}
