/*
 * Empties the queues of pushed news, either the three about a room or all seven.
 */
#include "pushes/listen_data_content.h"

void ListenDataContent::forgetRoom() {
	roomInfoList.clear();
	addPlayerList.clear();
	matchList.clear();
}

void ListenDataContent::clear() {
	auto forget = [](auto&... queues) { (queues.clear(), ...); };
	forget(testList, noticeList, inviteList, addPlayerList, roomInfoList, matchList, startList);
}
