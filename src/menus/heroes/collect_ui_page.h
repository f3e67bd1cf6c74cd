#pragma once

#include <memory>

#include "framework/pages/ui_page.h"
#include "heroes/collect_plane.h"
#include "widgets/level_up.h"
#include "widgets/rarity_filter.h"
#include "widgets/tab_row.h"

class HomeGuide;

// The collection: pets, orbs, magic books and sprays. What is in pieces is put together here, and what is whole goes
// into the lineup whose number is the page's data.
class CollectUIPage : public UIPage {
public:
	CollectUIPage();
	~CollectUIPage() override;
	static CollectUIPage* instance() { return registered<CollectUIPage>(); }  // for its cells

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

	void Choose(CollectPlaneItem& item);
	void CollectMsg(CollectPlaneItem& item);     // tells about it
	void Compound(CollectPlaneItem& item);       // puts it together
	void GetIntoBattle(CollectPlaneItem& item);  // takes it along
	void JingYanTx(Object& from);                // the experience that it brought is on its way

private:
	class Controller;

	void Open(int category);
	void Fill();
	void GetCollect();
	void Filter();
	void ShowDots();
	void ChangeState(int item, int piece);  // it has been put together
	void GetIntoBattleOK(int item, int category, int lineup);
	void ShowLineup();  // what of the open part the lineup at hand has
	void Leave();       // the next visit begins with the pets

	// --- the lesson: collect_lesson.cpp ---
	HomeGuide* lesson() const;
	void BeginLesson();
	void PointAtReady();              // what can be put together now
	void GuideAfterMaking(int item);  // 0 when that was refused
	void GuideAfterChoice(CollectPlaneItem& item);
	void GuideToItsStory();
	void GuideAfterStory();
	void GuideAfterTaking(int item);

	Ref<CollectPlane> collectPlane;
	Ref<RarityFilter> filter;
	Ref<CollectLvMove> level;
	TabRow tabs;
	int collectType = 1;  // the part that is open
	int zhenR = 1;        // the lineup at hand
	int made = 0;         // in the lesson
	std::unique_ptr<Controller> m_controller;
};
