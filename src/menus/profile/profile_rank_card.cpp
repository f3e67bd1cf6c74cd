/*
 * Lays one card from a template under its own object and asks for the player's record whenever it
 * is enabled. The answer supplies the card's details, while the score is read from OwnPlayer at
 * the moment it arrives.
 */
#include "profile/profile_rank_card.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"

class ProfileRankCard::Controller : public PageController<ProfileRankCard> {
public:
	using PageController::PageController;

	void reqThirdFriendInfo() {
		PATCHABLE(ProfileRankCard::Controller::reqThirdFriendInfo, this);
		request("/friendinfo", ReqThirdFriendInfo {.uid = OwnPlayer::user().m_uid}, &Controller::OnFriendInfo)
		    .noticeOnRefusal();
	}

private:
	void OnFriendInfo(const RespThirdFriendInfo& answer) {
		int section = OwnPlayer::user().section;
		// There is no card if the template couldn't be loaded; the answer is then dropped.
		if (m_iview->card) m_iview->card->Show(section, Utils::StringToT<JsonFriendInfo>(answer.friendInfo));
	}
};

void ProfileRankCard::Awake() {
	PATCHABLE(ProfileRankCard::Awake, this);
	m_controller = std::make_shared<Controller>(this);
	if (auto found = ResourceMgr::Instance().Load<Template>("profile/rank_card"))
		card = instantiate(*found->root, &object()).get<RankCard>();
}

void ProfileRankCard::OnEnable() {
	PATCHABLE(ProfileRankCard::OnEnable, this);
	m_controller->reqThirdFriendInfo();
}
