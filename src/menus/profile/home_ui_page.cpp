/*
 * Shows another player's profile and lets the viewer follow him. Refresh takes the uid from the
 * page's data; CatchUp then writes the viewer's own purse at once and asks the server for the
 * rest, which arrives in ReUpdate and uncovers desc. Follow takes the same road through the
 * Controller and ends in ShowFollow. The uid travels with both requests, so that the answer can be
 * compared with whoever is on the page when it comes.
 */
#include "profile/home_ui_page.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "profile/motto.h"
#include "profile/rank_card.h"
#include "widgets/friend_card.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"
#include "widgets/ui_head_add.h"

// Answers about somebody whose profile has been left are dropped: the next one may be on the page by then.
class HomeUIPage::Controller : public PageController<HomeUIPage> {
public:
	using PageController::PageController;

	void reqThirdFriendInfo(const std::string& uid) {
		PATCHABLE(HomeUIPage::Controller::reqThirdFriendInfo, this, uid);
		request("/friendinfo", ReqThirdFriendInfo {.uid = uid}, &Controller::OnFriendInfo, uid).noticeOnRefusal();
	}

	void reqThirdAddFriends(const std::string& uid) {
		PATCHABLE(HomeUIPage::Controller::reqThirdAddFriends, this, uid);
		constexpr int followsTooMany = 2073;
		request("/addfriends", ReqThirdAddFriends {.uid = uid}, &Controller::OnFollowed, uid)
		    .lock(m_iview->at<Button>("desc/btn_follow"))
		    .onRefused([this, uid](int code) {
			    // This code puts the button back to its not-followed label; other refusals leave
			    // the label alone. The notice is shown in either case, even when another profile
			    // is open by now.
			    if (code == followsTooMany && uid == m_iview->uid) m_iview->ShowFollow(false);
			    showText(codeText(code));
		    });
	}

private:
	void OnFriendInfo(const RespThirdFriendInfo& answer, const std::string& uid) {
		if (uid == m_iview->uid) m_iview->ReUpdate(Utils::StringToT<JsonFriendInfo>(answer.friendInfo));
	}
	void OnFollowed(const RespThirdAddFriends&, const std::string& uid) {
		showText(textOf("HomeUIPage_guanZhuChengGong"));
		if (uid == m_iview->uid) m_iview->ShowFollow(true);
	}
};

HomeUIPage::HomeUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/publicRes/Prefabs/InfoUI/HomeUIPage";
	PATCHABLE_CONSTRUCTOR(HomeUIPage);
}

HomeUIPage::~HomeUIPage() = default;

void HomeUIPage::Awake(Object& go) {
	PATCHABLE(HomeUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	// An emptied uid makes the next Refresh with data see a change, even for the same player as
	// last time, so a newly built page keeps desc hidden until it has been filled.
	uid.clear();
	toast().InitToast(go);
	uiheadadd = at("desc/ChangeFrameIcon").getOrAdd<UIHeadAdd>();
	static constexpr Label labels[] = {{"top/img_tilte", "MoveFriendUIPage_geRenZhuYe"},
	                                   {"bg/Button/Text", "InfoUIPage_zhangHao"}};
	fillLabels(go, labels);
	for (auto path : {"desc/tx_nickname", "desc/tx_signature"}) at<Text>(path).setPlain(true);

	at("top/btn_back").getOrAdd<Button>().onClick([] { ClosePage(); });
	for (auto path : {"top/btn_jewel", "top/btn_gold", "top/btn_help"})
		at(path).getOrAdd<Button>().onClick([this] { toast().showToast(textOf("HomeUIPage_51")); });
	at("desc/btn_follow").getOrAdd<Button>().onClick(this, &HomeUIPage::Follow);
}

// Back from a page above it there is no data, and it still shows the same player.
void HomeUIPage::Refresh() {
	PATCHABLE(HomeUIPage::Refresh, this);
	// The exchange stores the new uid and hands back the old one. Going from "17" to "23" hides
	// desc until the answer comes, while "23" after "23" leaves it visible and merely updates it.
	if (data() && std::exchange(uid, data().text()) != data().text()) at("desc").setActive(false);
	CatchUp();
}

void HomeUIPage::CatchUp() {
	PATCHABLE(HomeUIPage::CatchUp, this);
	const User& viewer = OwnPlayer::user();
	setText("top/tx_jewel", std::to_string(viewer.m_stone));
	setText("top/tx_gold", std::to_string(viewer.m_gold));
	setText("top/tx_reputation", std::to_string(viewer.m_grail));
	m_controller->reqThirdFriendInfo(uid);
}

void HomeUIPage::ReUpdate(const JsonFriendInfo& card) {
	PATCHABLE(HomeUIPage::ReUpdate, this, card);
	at("desc").setActive(true);
	uiheadadd->SetDate(card.headframe, card.head);
	setText("desc/tx_nickname", card.nickname);
	showMotto(at<Text>("desc/tx_signature"), card.signature.empty() ? textOf("HomeUIPage_qianMing") : card.signature);
	// Has to be set before ShowFollow, which chooses its label by gender.
	gender = card.gender;
	ShowFollow(card.isfollow == 1);
	at<RankCard>("desc/fight_info").Show(card);
}

void HomeUIPage::Follow() {
	PATCHABLE(HomeUIPage::Follow, this);
	m_controller->reqThirdAddFriends(uid);
}

void HomeUIPage::ShowFollow(bool isFollowed) {
	PATCHABLE(HomeUIPage::ShowFollow, this, isFollowed);
	setText("desc/btn_follow/Text", followLabel(isFollowed, gender));
}
