#pragma once

#include <memory>
#include <string>

#include "framework/pages/ui_page.h"
#include "net/records/social.h"
#include "pushes/room_records.h"
#include "rooms/change_skin_ui_page.h"

class FriendTabControl;
class HeroPreview;
class LineupBar;
class RoomUIPlayerInfo;
class RoomUIPreparePanel;

// The room where a team gathers before a duel: its seats, the player's hero and lineups, friends to invite, and the
// start. Its data is a room type, which opens a room of one's own; or the members of the room that an invitation has
// led to, as JSON. Without data it goes on with the room there is.
class RoomUIPrepare : public UIPage, public SkinOwner {
public:
	RoomUIPrepare();
	~RoomUIPrepare() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

	void ComeBack();  // the connection was lost for a while: asks who is here now

	// --- for the room behaviour ---
	void ClosePages();   // the player has left
	void ToClosePage();  // the host has shown him out
	void LineupChanged();
	void ShowHero(const TeamUser& member);
	void SetUseInfoDate(const TeamUser& member);  // opens his card
	void LookForFriends();
	void RefreshFriends();  // somebody has come or gone

	// --- for the skin panel ---
	void UseSkin(int skin) override;
	void SetNewPfs(int skin) override;

	class Controller;

private:
	struct Layout;
	static const Layout layouts[];

	void EnterRoom(int type);
	void OpenRoom(int type);
	void OnEntered(const RespEnterRoom& answer, int visit);
	void OnBack(const RespReturned& answer, std::string number);
	void JoinRoom(const std::vector<TeamUser>& members);
	void Leave();
	void GiveUpSeat(const std::string& number);
	void OnLeft(const SocketAnswer&) {}
	void ShowType();
	void AskForVisits();
	void OnVisits(const RespEntries& answer);
	void ShowRank(int section);
	void ShowGuide();
	void Helps();
	void PointAtStart();
	void Exchange();
	void ChangeLineup(int number);
	void OnLineup(const SocketAnswer&, int number);
	void ChangePlace(size_t column);
	void OnMoving(const SocketAnswer&) {}
	void OnWorn(const SocketAnswer&, int skin);

	std::unique_ptr<Controller> controller;
	Ref<RoomUIPreparePanel> script;
	Ref<ChangeSkinUIPage> SkinUIPage;
	Ref<RoomUIPlayerInfo> playerInfo;
	Ref<FriendTabControl> tabControl;
	Ref<HeroPreview> preview;
	Ref<LineupBar> lineups;
	std::string gameTypeName;
	std::string onStage;  // whose mage and rank are shown; empty until the room is open
	int lineup = 1;       // last asked for
	uint64_t refreshing = 0;
	int visit = 0;  // counts the rooms entered and left, so that a late answer can't bring one back
	SocketRequests ask {this};
};
