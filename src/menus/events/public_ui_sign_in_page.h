#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "events/ui_sign_in_add.h"
#include "framework/pages/ui_page.h"
#include "net/records/player.h"
#include "widgets/home_guide.h"

// The porter's book: a reward for each day of the week on which the player signs in, and others for so many days in
// all. The server knows what was signed; a day that was left out only moves the rest on.
class PublicUISignInPage : public UIPage {
public:
	PublicUISignInPage();
	~PublicUISignInPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

	// The lesson about signing in has led to a reward. When that closes, it points at the way out.
	static inline bool haveGuide = false;

private:
	class Controller;
	void onRefresh(const JsonThirdSignInData& jsSignInData);
	void ShowWeek(const JsonThirdSignInData& state);
	void ShowRewards(const JsonThirdSignInData& state);
	void RefreshDesc(UISignInAdd& item);
	void Taken(UISignInAdd& item);
	void Back();
	void JoinGuide();
	void PointAtWayOut();
	bool isLesson() const;

	std::array<Ref<UISignInAdd>, 7> days;
	std::vector<Ref<UISignInAdd>> Items;  // the rewards for so many days, as the table has them
	bool isNew = true;                    // the list has yet to turn to what is left
	int sign_day = 0;                     // today's place in the week, from 0
	Ref<HomeGuide> allguide;
	std::unique_ptr<Controller> m_controller;
};
