/*
 * Fetches the player's state and then has the open pages catch up. Begin starts it, the controller
 * sends the request, and a lost answer starts AskLater, which waits and sends it again; a refusal
 * ends the cycle.
 */
#include "widgets/catch_up.h"

#include "framework/framework.h"
#include "framework/state/match_flags.h"
#include "net/page_controller.h"
#include "widgets/player_refresh.h"

class CatchUp::Controller : public PageController<CatchUp> {
public:
	using PageController::PageController;

	void reqThirdGetData() {
		PATCHABLE(CatchUp::Controller::reqThirdGetData, this);
		request("/getdata", PlayerRefresh::question(), &Controller::OnData)
		    .onRefused([](int) { Changes::all().stateKnown(); })
		    .onLost([this] { m_iview->start(m_iview->AskLater(), "AskLater"); });
	}

private:
	void OnData(const RespThirdGetData& answer) {
		PATCHABLE(CatchUp::Controller::OnData, this, answer);
		guarded("the player's state", [&] { PlayerRefresh::Take(answer); });
		// The new state is taken before the pages are told, so that they catch up with it and not
		// with the old one.
		Changes::all().stateKnown();
		UIPage::CatchUpAll();
	}
};

void CatchUp::Awake() {
	m_controller = std::make_shared<Controller>(this);
}

void CatchUp::Begin() {
	PATCHABLE(CatchUp::Begin);
	if (!UIRoot::Instance || !SavedData::s_instance || SavedData::s_instance->m_user.m_token.empty()) return;
	auto& self = UIRoot::Instance->object().getOrAdd<CatchUp>();
	// A retry still waiting from an earlier call is dropped, since this call begins anew.
	self.stopRoutine("AskLater");
	self.tries = 0;
	if (MatchFlags::isGame) return void(self.start(self.AskLater(), "AskLater"));
	self.m_controller->reqThirdGetData();
}

Routine CatchUp::AskLater() {
	co_await realSeconds(Changes::pauseAfter(++tries));
	co_await until([] { return !MatchFlags::isGame; });  // nothing of it is seen in a fight
	// The token may have been emptied during the wait.
	if (!SavedData::s_instance->m_user.m_token.empty()) m_controller->reqThirdGetData();
}
