/*
 * Empties the queues of pushed news, six in a loop and noticeList by itself.
 */
#include "rooms/listen_data_content.h"

void ListenDataContent::clear() {
	for (auto* queue : {&testList, &inviteList, &addPlayerList, &roomInfoList, &matchList, &startList}) queue->clear();
	noticeList.clear();
}
