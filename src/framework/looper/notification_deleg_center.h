#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/delegate.h"

struct Notification {
	std::string name;
	std::string data;  // JSON
};

using OnNotificationDelegate = Delegate<const Notification&>;

// Lets one part of the client tell others of an event by its name, without either side knowing the other.
// "InvitePanel" carries the answers to room invitations to the global push listener.
class NotificationDelegCenter : public Trackable {
public:
	static NotificationDelegCenter& getInstance();

	void AddEventListener(std::string_view type, OnNotificationDelegate listener);
	void RemoveEventListener(std::string_view type, const OnNotificationDelegate& listener);
	void RemoveEventListener(std::string_view type);
	void DispatchEvent(std::string_view type, const Notification& note = {});
	// Also true for a name whose last listener has gone.
	bool HasEventListener(std::string_view type) const;

private:
	std::map<std::string, Signal<const Notification&>, std::less<>> eventListerners;
};
