#pragma once

#include <memory>

#include "framework/pages/ui_page.h"
#include "pushes/room_records.h"
#include "rooms/change_skin_ui_page.h"

class HeroPreview;
class LineupBar;

// Where a mode begins that one enters alone: the player's mage as he goes in, what the next entry costs and what there
// is to win. Its start only asks the server, whose "match" push leads on. The modes differ in a record of settings.
class MagicLobby : public UIPage, public SkinOwner {
public:
	~MagicLobby() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

	// --- for the skin panel ---
	void UseSkin(int skin) override;
	void SetNewPfs(int skin) override;

protected:
	struct Mode;
	static const Mode ghostCabin, lastLight;
	explicit MagicLobby(const Mode& mode);

private:
	class Controller;

	void ShowMage();
	void ShowRewards();
	void ShowTimes(int times);
	void Start();
	void OnEntries(const RespEntries& answer, int request);
	void ChangeLineup(int number);
	void OnLineup(const SocketAnswer&, int number);
	void OnWorn(const SocketAnswer&, int skin) { outfits->UsingSkinOk(skin); }

	const Mode& mode;
	std::unique_ptr<Controller> controller;
	Ref<HeroPreview> preview;
	Ref<LineupBar> lineups;
	Ref<ChangeSkinUIPage> outfits;
	SocketRequests ask {this};
};

class MagicGhostCabin : public MagicLobby {
public:
	MagicGhostCabin() : MagicLobby(ghostCabin) {}
};

class MagicWatchmaMode : public MagicLobby {
public:
	MagicWatchmaMode() : MagicLobby(lastLight) {}
};
