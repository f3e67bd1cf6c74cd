#pragma once

#include <optional>

#include "engine/canvas/graphic.h"
#include "engine/core/delegate.h"
#include "framework/state/player_records.h"

// A seat of the room page: the member who sits there, or an inviting gap. Tapped, it tells the room behaviour, which
// decides what that means.
class TeamItem : public Component {
public:
	enum class Tap { Seat, Info, Kick };
	Signal<TeamItem&, Tap> tapped;

	void SetData(std::optional<TeamUser> member);  // none: it is free
	const std::optional<TeamUser>& GetData() const { return data; }
	bool isOf(const std::string& uid) const { return data && data->uid == uid; }
	void Select(bool on);
	void ShowButtons(bool info, bool kick);  // beside the seat

private:
	void Awake() override;
	Object& part(std::string_view path) const;
	std::optional<TeamUser> data;
};

// A row of seats. While the buttons beside one of them are open, those behind it make room.
class TeamMsg : public Component {
public:
	void SetMove(int open);  // a place in this row; -1 for none
	std::vector<TeamItem*> seats() const;

	float push = 0;
	FIELDS(TeamMsg, Component, push)

private:
	std::vector<Vec2> places;  // where they are at rest
};
