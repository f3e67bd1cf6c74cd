#pragma once

#include <memory>
#include <vector>

#include "framework/pages/ui_page.h"
#include "heroes/hero_ui_plane.h"
#include "widgets/hero_preview.h"
#include "widgets/level_up.h"
#include "widgets/lineup_bar.h"
#include "widgets/rarity_filter.h"

// The roster: every hero of Wickmoor, the player's own first. One of them stands large on the stage. Here heroes are
// asked in for the pages found of their story, and put into the quick lineups; the collection, the memoir and the
// garden are next door.
class PackageUIPage : public UIPage {
public:
	PackageUIPage();
	~PackageUIPage() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

private:
	class Controller;

	void Language();
	void BindButtons();
	void PlayerLv();  // lineups open with the level
	void TiYan();     // whom anybody may try today
	void GetMagic();
	void ShowGuide();
	void Helps();

	void JuexingLV(HeroUIItem& item);  // on the stage
	void ShowWish(HeroUIItem& item);   // how near somebody is whom the player doesn't have yet
	void FillTitle(Object& title, const ValEnchanter& hero);
	void Speak();
	void ShowLarge();
	void ZiZhuan(int hero);  // whether there's news in his memoir
	void Filter();
	void ShowDots();

	void SwitchLineup(int number);
	void BtnHcheng(HeroUIItem& item);
	void ShangzhengBtning(HeroUIItem& item);
	void Joined(int hero, int outfit, int lineup);
	void OpenMemoir();
	void OpenAwakening();

	Ref<HeroUIPlane> heroUIPlane;
	Ref<LineupBar> lineups;
	Ref<RarityFilter> filter;
	Ref<CollectLvMove> level;
	Ref<HeroPreview> stage;
	std::vector<int> RedHero;  // in whose memoirs there is news
	int zhenrong = 1;          // the lineup at hand
	int TyHero = 0;            // today's to try
	bool haveAdd = false;      // the server has told what there is
	std::unique_ptr<Controller> m_controller;
};
