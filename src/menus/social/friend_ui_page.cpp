/*
 * Shows whom the player follows, who follows him, and players he could add, each on a tab with
 * rows of its own. Choosing a tab clears its rows and asks the server; the answer comes back
 * through the controller to CreateItem. The requests for lists share one counter, so only the
 * latest may fill a tab. A tapped player is kept in chosen, which marks his row and, on the tab
 * for adding, brings up his record. Removing somebody goes through a second page, which reads from
 * here whom it is about and reports the confirmation back.
 */
#include "social/friend_ui_page.h"

#include "framework/controls/tab_control.h"
#include "framework/framework.h"
#include "framework/state/pref_val_set.h"
#include "framework/utils/text.h"
#include "net/page_controller.h"
#include "widgets/help_ui_panel.h"
#include "widgets/models.h"
#include "widgets/notices.h"
#include "widgets/ui_head_add.h"

// --- the server ---

class FriendUIPage::Controller : public PageController<FriendUIPage> {
public:
	using PageController::PageController;

	void reqThirdFriend(int type, int tab) {
		// The counter is shared by friends, proposals and search. If the fans were asked for as 4
		// and a search follows as 5, the answer to 4 is dropped and can't overwrite the search.
		int list = ++m_iview->asked;
		// The type says which list is wanted, the tab where it is drawn. They differ for the
		// mutual friends, which appear on whichever tab the filter was set.
		request("/friend", ReqThirdFriend {.type = type, .page = 1}, &Controller::OnFriends, type, tab, list)
		    .onRefused([this, list](int code) {
			    if (list == m_iview->asked) ShowPage<PublicUINotice>(codeText(code));
		    });
	}
	void reqThirdPlayerList() {
		request("/playerlist", ReqThirdPlayerList(), &Controller::OnPlayers, ++m_iview->asked);
	}
	void reqThirdQueryPlayer(const std::string& nickname) {
		int list = ++m_iview->asked;
		request("/queryplayer", ReqThirdQueryPlayer {.nickname = nickname}, &Controller::OnFound, nickname, list)
		    .onRefused([this, list](int code) {
			    // The refusal is shown in any case, but the sign for an empty list only if nothing
			    // else has been asked for since.
			    showText(codeText(code));
			    if (list == m_iview->asked) m_iview->nullObj[Tab::Add]->setActive(true);
		    });
	}
	void reqThirdUserInfo(const std::string& uid) {
		constexpr int duels = 2;
		request("/userinfo", ReqThirdUserInfo {.type = duels, .uid = uid}, &Controller::OnUserInfo, uid);
	}
	void reqThirdAddFriends(const std::string& uid, Button& button) {
		request("/addfriends", ReqThirdAddFriends {.uid = uid}, &Controller::OnFollowed, uid).lock(button);
	}
	void reqThirdMoveFriend(const std::string& uid, int type) {
		request("/movefriend", ReqThirdMoveFriend {.uid = uid, .type = type}, &Controller::OnRemoved);
	}

private:
	void OnFriends(const RespThirdFriend& answer, int type, int tab, int list) {
		if (list != m_iview->asked || answer.type != type) return;
		m_iview->CreateItem(Utils::partOf<std::vector<JsonFriends>>(answer.friends), tab);
	}
	void OnPlayers(const RespThirdPlayerList& answer, int list) {
		if (list != m_iview->asked) return;
		// Brought into the form of the other lists, so that one kind of row can draw them all.
		// Fields not named here keep their defaults.
		std::vector<JsonFriends> players;
		for (auto& one : Utils::partOf<std::vector<JsonPlayerList>>(answer.list))
			players.push_back({.uid = one.uid,
			                   .nickname = one.nickname,
			                   .head = one.head,
			                   .headframe = one.headframe,
			                   .section = one.section});
		m_iview->CreateItem(std::move(players), Tab::Add);
	}
	void OnFound(const RespThirdQueryPlayer& answer, const std::string& nickname, int list) {
		if (list != m_iview->asked) return;
		// One player makes a list of one. His nickname is taken from the request, the rest from
		// the answer.
		m_iview->CreateItem({{.uid = answer.uid,
		                      .nickname = nickname,
		                      .head = answer.head,
		                      .headframe = answer.headframe,
		                      .section = answer.section,
		                      .status = answer.status,
		                      .winPre = answer.winPre,
		                      .follow = answer.isFollow}},
		                    Tab::Add);
	}
	void OnUserInfo(const RespThirdUserInfo& answer, const std::string& uid) {
		// The record may arrive after another player was tapped or the choice was undone. It would
		// then be shown under the wrong name, because setPlayerInfoData takes the name and head
		// from chosen.
		if (uid != m_iview->chosen.uid) return;
		m_iview->setPlayerInfoData(Utils::partOf<JsonUserInfo0>(answer.mfls));
	}
	void OnFollowed(const RespThirdAddFriends&, const std::string& uid) {
		m_iview->SetFollowed(uid);
		showText(textOf("FriendUIPage_tianJiaChengGong"));
	}
	void OnRemoved(const RespThirdMoveFriend&) {
		showText(textOf("FriendUIPage_shanChuChengGong"));
		// The filter has to be off before checTab, since CatchUp reads it to decide which list to
		// fetch. The current tab is then loaded in full, without the one removed.
		m_iview->ableFriend(false);
		m_iview->checTab(m_iview->tabIndex);
	}
};

// --- the page ---

FriendUIPage::FriendUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/FriendUI/FriendUIPage";
	PATCHABLE_CONSTRUCTOR(FriendUIPage);
}
FriendUIPage::~FriendUIPage() = default;

void FriendUIPage::Awake(Object& go) {
	PATCHABLE(FriendUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);

	auto& tabs = at<TabControl>("tabcontrol");
	int id = 0;
	// The place in this list is the number of the tab. It names the panel, the tab and the
	// pictures and indexes Items and nullObj, so the order must agree with the Tab values.
	for (auto key : {"NormalRoot_guanZhu1", "NormalRoot_fenSi", "NormalRoot_tianJia"}) {
		tabs.CreateTab({id, textOf(key), "NoHotFix/privateRes/prefabs/FriendUI/Panel"});
		Object &panel = at(fmt::format("tabcontrol/Panels/panel{}", id)),
		       &tab = at(fmt::format("tabcontrol/Tabs/tab{}", id));
		Items[size_t(id)].bind(panel.at("Panel/Viewport/Content/item"));
		nullObj[size_t(id)] = panel.at("Desc");
		tab.at("img_tab").add<CheckTabImg>().SetSprite(
		    fmt::format("NoHotFix/privateRes/images/friends/friends_off_{}", id),
		    fmt::format("NoHotFix/privateRes/images/friends/friends_on_{}", id));
		tab.at("Text").add<CheckFontColor>();
		tab.at<Button>("").onClick([this, id] { ChooseTab(id); });
		++id;
	}
	playerInfoObj = at("tabcontrol/Panels/panel2/bg_playerinfo");
	at<Text>("tabcontrol/Panels/panel2/bg_playerinfo/tx_name").setPlain(true);

	constexpr int cloudSheep = 23;
	showModel(at("pet"), cloudSheep);

	onClick("btn_back", [] { ClosePage(); });
	onClick("btn_help", this, &FriendUIPage::Helps);
	onClick("bottom/btn_find", this, &FriendUIPage::Search);
	at<InputField>("bottom/input_uid").submitted.add([this](auto&) { Search(); });
	onClick("bottom/btn_refresh", this, &FriendUIPage::Reload);
	at("bottom/btn_friend").getOrAdd<Button>().onClick(this, &FriendUIPage::Filter);  // it has sounds of its own
	onClick("tabcontrol/Panels/panel0/Desc/btn_checkt2", [this] {
		// SelectTab sets the tab control; ChooseTab sets this page's own state and fetches the
		// list. Refresh uses the same pair, while Search leaves out the second because it fills
		// the tab itself.
		at<TabControl>("tabcontrol").SelectTab(at<TabControl>("tabcontrol").entries[Tab::Add]);
		ChooseTab(Tab::Add);
	});
}

void FriendUIPage::Refresh() {
	PATCHABLE(FriendUIPage::Refresh, this);
	at<TabControl>("tabcontrol").SelectTab(at<TabControl>("tabcontrol").entries[Tab::Following]);
	ChooseTab(Tab::Following);
	if (HelpUIPanel::isFirstVisit(PrefValSet::getFriends, PrefValSet::saveFriends)) Helps();
}

void FriendUIPage::CatchUp() {
	PATCHABLE(FriendUIPage::CatchUp, this);
	if (tabIndex == Tab::Add) return;  // others would take the place of those he was proposed or has looked up
	// The filter goes before the tab: on the tab of the fans it asks for the mutual friends while
	// it is on, and for the fans while it is off.
	m_controller->reqThirdFriend(isfriend ? MutualList : tabIndex == Tab::Fans ? FanList : FollowList, tabIndex);
}

void FriendUIPage::Helps() {
	PATCHABLE(FriendUIPage::Helps, this);
	HelpUIPanel::over(*gameObject, "friends");
}

// --- the lists ---

void FriendUIPage::ChooseTab(int tab) {
	PATCHABLE(FriendUIPage::ChooseTab, this, tab);
	tabIndex = tab;
	// Must come before checTab: a filter left on from the last tab would make CatchUp ask for the
	// mutual friends.
	ableFriend(false);
	checTab(tab);
}

void FriendUIPage::checTab(int tab) {
	PATCHABLE(FriendUIPage::checTab, this, tab);
	ShowBottom(tab);
	ClearData(tab);
	// CatchUp does nothing on the tab for adding, so its list is asked for here. For the others
	// CatchUp goes by tabIndex, which must already equal the tab passed in.
	tab == Tab::Add ? m_controller->reqThirdPlayerList() : CatchUp();
}

void FriendUIPage::ShowBottom(int tab) {
	at("bottom/btn_friend").setActive(tab != Tab::Add);
	at("bottom/btn_refresh").setActive(tab == Tab::Add);
}

void FriendUIPage::ClearData(int tab) {
	PATCHABLE(FriendUIPage::ClearData, this, tab);
	// The choice goes together with the rows. This also makes a record that is still under way
	// fail the comparison in OnUserInfo.
	chosen = {};
	playerInfoObj->setActive(false);
	Items[size_t(tab)].clear();
}

void FriendUIPage::CreateItem(std::vector<JsonFriends> list, int tab) {
	PATCHABLE(FriendUIPage::CreateItem, this, list, tab);
	nullObj[size_t(tab)]->setActive(list.empty());
	Items[size_t(tab)].show(
	    std::move(list),
	    [this, tab](UIFriendItem& row, JsonFriends& who) {
		    // Without the first test, a row with an empty uid would look chosen while nobody is.
		    row.Refresh(who, tab, !chosen.uid.empty() && who.uid == chosen.uid);
	    },
	    true);
}

void FriendUIPage::Draw() {
	Items[size_t(tabIndex)].refresh();
}

// --- what can be done with somebody ---

void FriendUIPage::Choose(const JsonFriends& who) {
	PATCHABLE(FriendUIPage::Choose, this, who);
	// A second tap on the same player undoes the choice. It is a copy, so it doesn't depend on the
	// row staying in the list.
	chosen = chosen.uid == who.uid ? JsonFriends() : who;
	Draw();
	playerInfoObj->setActive(false);  // until his record is here
	// The card for the record lies in the panel of the tab for adding, so on the other tabs
	// nothing is asked.
	if (!chosen.uid.empty() && tabIndex == Tab::Add) m_controller->reqThirdUserInfo(chosen.uid);
}

void FriendUIPage::setPlayerInfoData(const JsonUserInfo0& info) {
	PATCHABLE(FriendUIPage::setPlayerInfoData, this, info);
	playerInfoObj->setActive(true);
	Object& card = *playerInfoObj;
	card.at("ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(chosen.headframe, chosen.head);
	::setText(card, "tx_name", chosen.nickname);
	::setText(card, "tx_winrate", std::to_string(info.win));
	::setText(card, "tx_defeat", std::to_string(info.kills));
	::setText(card, "tx_death", std::to_string(info.keepWin));
	::setText(card, "tx_top", std::to_string(info.firstTime));
}

void FriendUIPage::Follow(const std::string& uid, Button& button) {
	PATCHABLE(FriendUIPage::Follow, this, uid, button);
	m_controller->reqThirdAddFriends(uid, button);
}

void FriendUIPage::SetFollowed(const std::string& uid) {
	PATCHABLE(FriendUIPage::SetFollowed, this, uid);
	// The same player can be in the lists of several tabs, so he is marked in each. Draw then
	// redraws the one on the screen.
	for (auto& rows : Items)
		for (auto& who : rows.list())
			if (who.uid == uid) who.follow = 1;
	Draw();
}

void FriendUIPage::AskToRemove(const JsonFriends& who, int list) {
	PATCHABLE(FriendUIPage::AskToRemove, this, who, list);
	// Kept apart from chosen, which a new list would clear while the player is still being asked.
	// It has to be set before the page is shown, because that page reads it in its Refresh.
	m_leaving = {who, list};
	ShowPage<MoveFriendUIPage>();
}

void FriendUIPage::OnClickConfirm() {
	PATCHABLE(FriendUIPage::OnClickConfirm, this);
	enum { Followed = 1, Fan };
	// The fan list sends 2, any other list 1.
	m_controller->reqThirdMoveFriend(m_leaving.who.uid, m_leaving.list == FanList ? Fan : Followed);
}

// --- the bottom line ---

// The server is asked for new lists at most every two seconds.
bool FriendUIPage::IsTooSoon() {
	constexpr double pause = 2;
	double now = App::instance().time();
	// A tap at 10.0 lets the next one through after 12.0; at exactly 12.0 it is still refused. A
	// refused tap doesn't move the time, so tapping on doesn't lengthen the wait. Zero means that
	// nothing has been asked for yet.
	if (time_refresh > 0 && now - time_refresh <= pause) {
		toast().showToast(textOf("FriendUIPage_dianJiTaiPin"));
		return true;
	}
	// The call itself starts the next pause, so ask once for each action. Reload and Filter share
	// the pause.
	time_refresh = now;
	return false;
}

void FriendUIPage::Reload() {
	PATCHABLE(FriendUIPage::Reload, this);
	if (!IsTooSoon()) ChooseTab(Tab::Add);
}

void FriendUIPage::Filter() {
	PATCHABLE(FriendUIPage::Filter, this);
	if (IsTooSoon()) return;
	ableFriend(!isfriend);
	isfriend ? SoundPlay::share_cancelCheck() : SoundPlay::share_check();
	// Not ChooseTab, which would switch the filter off again.
	checTab(tabIndex);
}

void FriendUIPage::ableFriend(bool isOk) {
	PATCHABLE(FriendUIPage::ableFriend, this, isOk);
	// The flag and its picture are set together here, so change the filter through this method and
	// not through the flag.
	isfriend = isOk;
	auto sprite = isOk ? "common_tu_zhunbeijiuxu" : "common_tu_zhunbeijiuxuhui";
	at<Image>("bottom/btn_friend/check")
	    .setSprite(ResourceMgr::Instance().Load<Sprite>(fmt::format("NoHotFix/publicRes/images/share_ui/{}", sprite)));
}

void FriendUIPage::Search() {
	PATCHABLE(FriendUIPage::Search, this);
	auto& field = at<InputField>("bottom/input_uid");
	std::string nickname(trimmed(field.text()));
	if (nickname.empty()) return toast().showToast(textOf("FriendUIPage_yongHuMingBu"));
	at<TabControl>("tabcontrol").SelectTab(at<TabControl>("tabcontrol").entries[Tab::Add]);
	// The steps of ChooseTab by hand, without its request: the proposals would take the place of
	// the player looked up.
	tabIndex = Tab::Add;
	ableFriend(false);
	ShowBottom(Tab::Add);
	ClearData(Tab::Add);
	// Nothing is known yet. CreateItem or a refusal decides whether the sign appears.
	nullObj[Tab::Add]->setActive(false);
	m_controller->reqThirdQueryPlayer(nickname);
	field.setText("");
}

// --- is he sure? ---

MoveFriendUIPage::MoveFriendUIPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "NoHotFix/privateRes/prefabs/FriendUI/MoveFriendUIPage";
	PATCHABLE_CONSTRUCTOR(MoveFriendUIPage);
}

void MoveFriendUIPage::Awake(Object& go) {
	PATCHABLE(MoveFriendUIPage::Awake, this, go);
	at<Text>("content/tx_name").setPlain(true);
	onClick("content/btn_confirm", [this] {
		// Comes before Hide, which destroys this page's object. Whom it is about is kept by the
		// friends page, so nothing has to be passed.
		UIPage::registered<FriendUIPage>()->OnClickConfirm();
		Hide();
	});
	onClick("content/btn_cancel", [this] { Hide(); });
}

void MoveFriendUIPage::Refresh() {
	PATCHABLE(MoveFriendUIPage::Refresh, this);
	auto& [who, list] = UIPage::registered<FriendUIPage>()->leaving();
	std::string title =
	    textOf(list == FriendUIPage::FanList ? "MoveFriendUIPage_shanChu" : "MoveFriendUIPage_shanChuGuanZhu");
	at("content/ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(who.headframe, who.head);
	setText("content/tx_name", who.nickname);
	setText("content/tx_title", title);
	// The question is put together from a common beginning and the title, so both name the same
	// action.
	setText("content/tx_desc", textOf("MoveFriendUIPage_shiFouQueRen") + title);
}

void MoveFriendUIPage::Hide() {
	PATCHABLE(MoveFriendUIPage::Hide, this);
	UIPage::Hide();
	// The object goes with each closing, after the base class has finished hiding it.
	if (gameObject) gameObject->destroy();
}
