#pragma once

#include <functional>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"
#include "framework/utils/utils.h"
#include "net/records/events.h"
#include "tables/rows/events_rows.h"
#include "widgets/claim_button.h"
#include "widgets/reward_text.h"
#include "widgets/rows.h"

class PublicUIActivityPage;

// A row of rewards with a button that hands them out. Races, levels and partners have lists of them.
struct RewardRow {
	std::string title, progress;
	std::vector<Reward> rewards;
	ClaimButton::State state = ClaimButton::NotYet;
	int id = 0;  // as claims name it
};
class RankReward : public Component {
public:
	void Show(const RewardRow& row, std::function<void(Selectable& button)> claim);
};

// One kind of event: a component on its layout in the event centre. The server's answers draw it, as often as they
// come; its buttons are bound once.
class ActivityModel : public Component {
public:
	void Open(PublicUIActivityPage& page, const ValActivity& row);
	virtual void Build(const RespThirdActive& answer) = 0;
	virtual void Leave() {}  // another event takes its place, or the page closes

protected:
	virtual void Bind() {}

	using Granted = std::function<void(const RespThirdActiveReward& answer)>;
	// Asks for something of this event. What was granted is the player's, even when he has left by then: `granted` may
	// only touch the layout after a look whether this model is still there.
	void Claim(ReqThirdActiveReward request, Selectable& button, Granted granted);
	// The same for a reward that is known: it is shown, and the event drawn anew.
	void ClaimRewards(ReqThirdActiveReward request, Selectable& button, std::vector<Reward> rewards);
	void ShowRewards(Rows<RankReward, RewardRow>& list, const std::vector<RewardRow>& rows);
	void Ask();                        // for the event's state
	void ShowTicketDots(int tickets);  // the wheel and the lottery take the same

	static ClaimButton::State stateOf(const std::string& states, size_t index);  // of "0:1:2"

	Ref<PublicUIActivityPage> page;
	const ValActivity* row = nullptr;
};
