#pragma once

#include <memory>
#include <string>

#include "match_state/record_queue.h"
#include "pushes/room_records.h"

// What the game server pushed and nobody has handled yet, a queue for each route, in the order of arrival. The global
// push listener fills them; whoever shows such things takes one a frame.
struct ListenDataContent {
	static inline RecordQueue<WorldChatLine> testList;    // "chat": the world chat's lines
	static inline RecordQueue<std::string> noticeList;    // "notice": texts for the ticker
	static inline RecordQueue<Invitation> inviteList;     // "invite": somebody asks the player into a room
	static inline RecordQueue<GatherNews> addPlayerList;  // "gloryAdd": players come, go and change seats
	static inline RecordQueue<RoomNews> roomInfoList;     // "roomInfo": changes of the room's members
	static inline RecordQueue<MatchFound> matchList;      // "match": opponents were found
	static inline RecordQueue<std::shared_ptr<const JsonObject>> startList;  // "start": a match begins

	// News of a room don't say which one they are about. Whoever leaves one, or is about to enter one, calls this, so
	// that nobody of the last room takes a seat in the next.
	static void forgetRoom();
	static void clear();
};
