#pragma once

#include <string>
#include <vector>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"
#include "net/records/heroes.h"
#include "tables/rows/heroes_rows.h"

// A hero among the others: whose he is, how many pages of his story the player has found, and what can be done with
// him.
class HeroUIItem : public Component {
public:
	void SetDataValEnchanter(const ValEnchanter& hero);
	void ChangeDetrisNum(int pieces);
	void Draw();
	bool CanJoin() const;  // a lineup he isn't in

	const ValEnchanter* heroData = nullptr;
	int pieces = 0;
	bool isHave = false;      // the player owns him
	bool isTiyan = false;     // today anybody may try him
	bool isHc = false;        // there are enough pieces to ask him in
	bool isInLineup = false;  // in the one at hand
	bool isChosen = false;

	Signal<HeroUIItem&> tapped, make, join;

private:
	void Awake() override;
	void Btn_Dianji() { tapped.fire(*this); }
	void Btn_hecheng() { make.fire(*this); }
	void Btn_shangzhen() { join.fire(*this); }
};

// All heroes of the roster. The player's own come first, and before them the one of the lineup at hand; then whoever
// can be tried today, those who could be asked in, and the others.
class HeroUIPlane : public Component {
public:
	void InitItems();               // orders them by what the player has
	void SwitchSquad(int squadID);  // another lineup is at hand: its hero is chosen
	void SetFirstItem();
	void DebrisNum(const std::vector<Debris>& debris);
	HeroUIItem* HcOK(int hero);  // somebody has joined the player
	void ExperienceHero(int hero);
	void Choose(HeroUIItem& item);

	HeroUIItem* find(int hero) const;
	HeroUIItem* chosen() const;
	int heroId() const { return heroOfLineup; }
	int ready() const;  // how many could be asked in

	std::vector<Ref<HeroUIItem>> items;  // in the table's order
	Signal<HeroUIItem&> selected, make, join;

private:
	void Awake() override;
	void ShowSquad();
	void Arrange();
	int squad = 1, heroOfLineup = 0;
};
