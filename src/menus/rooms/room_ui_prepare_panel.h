#pragma once

#include <string>
#include <vector>

#include "engine/canvas/widgets.h"
#include "pushes/room_records.h"
#include "rooms/team_item.h"

class RoomUIPrepare;

// Who sits where in the player's room, and who is ready. It applies what the server tells of the room, one thing a
// frame, and holds the two buttons that lead on: the host starts the search, the others get ready.
class RoomUIPreparePanel : public Component {
public:
	void TypeLei(RoomUIPrepare& prepare) { Prepare = &prepare; }
	void SetList(std::vector<TeamMsg*> columns);  // the seats of a room of this size, in the order of their numbers
	void Clear();                                 // everybody has gone

	void AddUser(const TeamUser& data);  // or news of somebody who sits there already; ignored when all seats are taken
	void SetOthers(const std::vector<TeamUser>& others);  // all who sit here beside the player
	void RemoveUser(const std::string& uid);
	void TeamReady(const std::string& uid, int state);
	void UpdateTeamHome(const std::string& uid);
	void ChangeZr(TeamUser data);  // another lineup
	void SetNewSkin(const std::string& uid, int skin);
	void ShowOwn();  // the player on the stage again
	void Move(const std::string& uid, const std::string& order);
	// The number of the first free seat of a column. Empty when there is none, or the player sits there already.
	std::string FreeSeat(size_t column) const;

private:
	void Awake() override;
	void Update() override;
	void ListenerL();
	void Apply(const RoomNews& news);
	TeamItem* find(const std::string& uid) const;
	void Preview(TeamItem& seat);

	void Tapped(TeamItem& seat, TeamItem::Tap what);
	void OpenButtons(TeamItem* seat);  // none closes those that are open
	void KickUser(TeamItem& seat);
	void OnKicked(const SocketAnswer&) {}

	void PrepareFight();
	void OnPrepared(const RespPrepare& answer, std::string roomNum);
	void StartButton();
	void OfferAndStart();
	void StartFight();
	void OnSearching(const SocketAnswer&) {}

	RoomUIPrepare* Prepare = nullptr;  // the page whose object this stands on
	std::vector<Ref<TeamMsg>> columns;
	std::vector<Ref<TeamItem>> userList;
	Ref<TeamItem> selected, opened;
	Ref<Object> startBtn, readBtn, readImg, readImgOn;
	SocketRequests ask {this};
};
