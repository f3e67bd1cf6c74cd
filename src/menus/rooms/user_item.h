#pragma once

#include <optional>

#include "engine/canvas/graphic.h"
#include "engine/core/delegate.h"
#include "pushes/match_user.h"

// A place in a match that is being gathered: a mage who has come, or the shimmer that still waits for one. A newcomer
// arrives in a flash, and stands there when it fades.
class UserItem : public Component {
public:
	Signal<UserItem&> tapped;

	void SetData(std::optional<MatchUser> data);                 // none: it is free
	void UpdateData(const MatchUser& member) { data = member; }  // there is nothing new to see
	const std::optional<MatchUser>& GetData() const { return data; }
	bool isOf(const std::string& uid) const { return data && data->uid == uid; }
	void UpdateInfo();         // who stands there now, without waiting for the flash
	void ShowRecord(bool on);  // above his head
	void Face(bool right);

private:
	void Awake() override;
	std::optional<MatchUser> data;
};
