/*
 * Keeps the listeners of each event name in one signal and fires that signal when the name is
 * dispatched. Only adding a listener creates an entry; dispatching or removing under an unknown
 * name does nothing.
 */
#include "framework/looper/notification_deleg_center.h"

#include "engine/core/patch.h"

NotificationDelegCenter& NotificationDelegCenter::getInstance() {
	static NotificationDelegCenter center;
	return center;
}

void NotificationDelegCenter::AddEventListener(std::string_view type, OnNotificationDelegate listener) {
	eventListerners[std::string(type)].add(std::move(listener));
}

void NotificationDelegCenter::RemoveEventListener(std::string_view type, const OnNotificationDelegate& listener) {
	if (auto at = eventListerners.find(type); at != eventListerners.end()) at->second.remove(listener);
}

// Drops the whole entry with its listeners, so HasEventListener turns false, while removing a
// single listener leaves the entry in place.
void NotificationDelegCenter::RemoveEventListener(std::string_view type) {
	if (auto at = eventListerners.find(type); at != eventListerners.end()) eventListerners.erase(at);
}

void NotificationDelegCenter::DispatchEvent(std::string_view type, const Notification& note) {
	if (auto at = eventListerners.find(type); at != eventListerners.end()) at->second.fire(note);
}

bool NotificationDelegCenter::HasEventListener(std::string_view type) const {
	return eventListerners.contains(type);
}
