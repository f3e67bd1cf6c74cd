#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/motion/animator.h"
#include "framework/pages/ui_page.h"
#include "widgets/home_guide.h"
#include "widgets/league_rank.h"
#include "widgets/player_refresh.h"

class Code;

// The hub of the game: the player's hero and standing, what is new, and the way to everything else. It asks the server
// for the player's state whenever it is shown, and later pages read what that brought.
//
// Its data is "2072" when the player was sent out of a room, and nothing otherwise.
class MainUIPage : public UIPage {
public:
	MainUIPage();
	~MainUIPage() override;

	// Sets the seconds until the online reward, after one was taken.
	static void TimesOwer(int time);

	void Awake(Object& go) override;
	void Refresh() override;
	void Hide() override;
	void CatchUp() override;

	void ShowState(const PlayerRefresh& news);  // draws the state that the server has sent
	void BoxOpened();                           // three stars of the win box have been spent
	void AddExp();

	class Controller;

private:
	// --- on the way in ---
	void Init();
	void ShowActivity();
	void JudgeGuide();
	Routine MainTimer1();
	void CDown(int seconds);

	// --- what a tap does: main_ui_buttons.cpp ---
	struct Shortcut;
	static const Shortcut shortcuts[];
	void BindButtons();
	void Open(int shortcut);
	bool IsOpen(int gate);  // or tells from which level on
	void OpenStarBoxes();
	void OpenGhostCabin();
	void OpenDuel();
	void OpenPractice();
	void OpenRoomSizes();
	void OpenWinBox();
	void ShowWinBoxTip();
	void FoldLinks();

	// --- what the state looks like: main_ui_state.cpp ---
	struct Unlock;
	void ShowNews(const JsonThirdRedLabel& news);
	void ShowSomethingToMake();
	Routine OfferLuckyBag();
	void ShowLiveness(int points);
	void ShowWinBox(const MflsBox& box);
	void ShowOffers(const PlayerRefresh& news);
	void LayIcons();
	void ShowRank(LeagueRank::StarChange change);
	void ShowLocks(bool awakeningIsReady);
	void UnlockWithGuide(const Unlock& what);
	Routine ExplainUnlock(const Unlock& what);
	void EndUnlock();

	using Stars = std::array<Ref<Object>, 3>;  // covers: a star is earned when its cover is gone
	static void ShowStars(const Stars& covers, int earned, LeagueRank::StarChange change = LeagueRank::None);
	static void RestStars(const Stars& covers);

	std::unique_ptr<Controller> m_controller;
	Stars star, xingxing;    // of the rank, of the win box
	bool isEntered = false;  // and nothing has been offered since
	int boxtimes = 0;        // win boxes that may still be opened today
	bool isguide = false;    // an unlocked feature has been explained, or is being
	RoutineId explaining = 0;
	std::vector<Vec2> pro_pos;  // places of the icons on the left, which close ranks
	Ref<Code> magicLeagueCode;  // the win box's tip
};
