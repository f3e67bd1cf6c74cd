#include "widgets/catch_up.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "widgets/own_player.h"
#include "widgets/player_refresh.h"

static void letPagesAsk() {
	struct Mark {
		Mark() { ApiRequests::isCatchingUp = true; }
		~Mark() { ApiRequests::isCatchingUp = false; }
	} mark;
	UIPage::CatchUpAll();
}

class CatchUp::Controller : public PageController<CatchUp> {
public:
	using PageController::PageController;

	void reqThirdGetData() {
		PATCHABLE(CatchUp::Controller::reqThirdGetData, this);
		forget("/getdata");
		request("/getdata", PlayerRefresh::question(), &Controller::OnData, OwnPlayer::heroChanges)
		    .onRefused([](int) {})
		    .onLost(letPagesAsk);
	}

private:
	void OnData(const RespThirdGetData& answer, int changes) {
		PATCHABLE(CatchUp::Controller::OnData, this, answer, changes);
		if (changes != OwnPlayer::heroChanges) return reqThirdGetData();
		PlayerRefresh(answer).Apply(*SavedData::s_instance);
		letPagesAsk();
	}
};

void CatchUp::Awake() {
	m_controller = std::make_shared<Controller>(this);
}

void CatchUp::Begin() {
	PATCHABLE(CatchUp::Begin);
	if (!UIRoot::Instance || !SavedData::s_instance || SavedData::s_instance->m_user.m_token.empty()) return;
	UIRoot::Instance->object().getOrAdd<CatchUp>().m_controller->reqThirdGetData();
}
