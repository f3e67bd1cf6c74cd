#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/widgets.h"
#include "net/records/heroes.h"
#include "widgets/level_up.h"
#include "widgets/rows.h"

struct ValCollect;

// What the skin panel asks of the page it lies on, which knows what room the player is in.
struct SkinOwner {
	virtual ~SkinOwner() = default;
	virtual void UseSkin(int skin) = 0;    // then UsingSkinOk
	virtual void SetNewPfs(int skin) = 0;  // the hero wears it from now on
};

// An outfit of the panel: worn, ready to be worn, or still in pieces.
class ChangeSkinItems : public Component {
public:
	enum State { Worn, Owned, HeroMissing, Ready, InPieces };
	void Show(const ValCollect& skin, State state, int pieces);

	int skin = 0;

private:
	void Awake() override;
};

// The outfits of the hero at hand, over the room page and the lobbies that one enters alone.
class ChangeSkinUIPage : public Component {
public:
	static ChangeSkinUIPage& under(Object& page, SkinOwner& owner);  // hidden at first

	void Open(Button& asked);  // for the hero of the player's lineup, once the server has told what he owns
	void CatchUp();            // asks again while it is open
	void InitHeroID(int heroId, std::vector<Data> owned);  // shows it
	void UsingSkinOk(int skin);
	void SynthesisOk(int material, int exp);  // experience 0: no news of it
	void Use(int skin) { owner->UseSkin(skin); }
	void Make(int skin, Button& tapped);

private:
	class Controller;
	void Awake() override;
	void Build();
	ChangeSkinItems::State stateOf(const ValCollect& skin) const;
	int piecesOf(int skin) const;
	int count(int surface, int item) const;

	SkinOwner* owner = nullptr;  // the page whose object this lies under
	std::shared_ptr<Controller> m_controller;
	int hero = 0;
	std::vector<Data> owned;
	Rows<ChangeSkinItems, const ValCollect*> cards;
};
