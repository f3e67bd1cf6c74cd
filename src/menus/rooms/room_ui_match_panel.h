#pragma once

#include <string>
#include <vector>

#include "engine/canvas/widgets.h"
#include "net/records/social.h"
#include "pushes/room_records.h"
#include "rooms/user_item.h"

class RoomUIMatch;

// Who has come to the match that is being gathered. The server lists those who are there already and tells of everybody
// who comes or leaves, one thing a frame. When it begins, the page shows who fights whom, and the fight follows.
class RoomUIMatchPanel : public Component {
public:
	void DuiXiang(RoomUIMatch& page, int type);  // makes the places for a match of that type
	void AddUser(const MatchUser& user);         // ignored when he is there already
	void RemoveUser(const std::string& uid);
	void AddMatchData(const JsonUserInfo2& info);
	void ShowPage();  // the match begins

	const std::string& selected() const { return clickId; }

private:
	using Team = std::vector<Ref<UserItem>>;
	enum Side { Middle, Left, Right };

	void Awake() override;
	void OnEnable() override;
	void Update() override;
	void Clear();
	void AddPlace(Team& team, Side side, Vec2 place, bool facesRight);
	void GetRoomMembers();
	void OnMembers(const RespRoomMembers& answer, std::string roomNum);
	void ListenerL();
	void FillPlaces();
	Team& teamOf(const MatchUser& user);
	void ItemClick(UserItem& place);
	void Select(std::string uid);  // shows his record; empty for nobody's
	void LeaveRoom();
	void OnLeft(const SocketAnswer&, std::string roomNum);
	void ChangePage();

	RoomUIMatch* UIMatch = nullptr;  // the page whose object this stands on
	Ref<UserItem> userItem;          // the player's own place in the middle; the others are copies of it
	Team team1, team2, team3;        // the player's own, and those against it; each begins with the place to fill first
	std::vector<MatchUser> currentMatchUsers;  // in the order in which they came
	bool isUpdate = false;                     // somebody has come or gone
	bool isStarting = false;
	std::string clickId;  // whose record is shown
	SocketRequests ask {this};
};
