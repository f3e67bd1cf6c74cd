/*
 * Sends the main page's two requests and deals with their answers. A state is taken into the
 * player's data first and drawn only if the page is active. An opened box shows its reward, costs
 * three stars and leads to a new request for the state.
 */
#include "lobby/main_ui_controller.h"

#include "framework/framework.h"
#include "widgets/own_player.h"

void MainUIPage::Controller::reqThirdGetData() {
	PATCHABLE(MainUIPage::Controller::reqThirdGetData, this);
	request("/getdata", PlayerRefresh::question(), &Controller::OnData);
}

void MainUIPage::Controller::reqThirdBoxReward() {
	PATCHABLE(MainUIPage::Controller::reqThirdBoxReward, this);
	constexpr int winBox = 100181;
	request("/unbox", ReqThirdBoxReward {.sid = winBox, .stage = 1}, &Controller::OnBoxReward)
	    .lock(m_iview->gameObject->at<Button>("main_btn_goldbox"));
}

void MainUIPage::Controller::OnData(const RespThirdGetData& answer) {
	PATCHABLE(MainUIPage::Controller::OnData, this, answer);
	auto news = PlayerRefresh::Take(answer);
	// Under another page nothing of it would be seen. The way back asks again.
	if (m_iview->isActive()) m_iview->ShowState(news);
}

void MainUIPage::Controller::OnBoxReward(const RespThirdBoxReward& answer) {
	PATCHABLE(MainUIPage::Controller::OnBoxReward, this, answer);
	// Without fragments no stars are spent and nothing is asked again.
	if (answer.fragment.empty()) return;
	UIPage::ShowPage("PublicUIRewardPage", answer.fragment);
	// This has to come before BoxOpened, which draws what is left: of 4 stars, 1.
	OwnPlayer::user().m_mflsbox -= 3;
	m_iview->BoxOpened();
	reqThirdGetData();
}
