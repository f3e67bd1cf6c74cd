/*
 * Fills one row of the friends page and passes its clicks on to that page, which does the
 * following, choosing and removing. The row keeps a copy of the person and the tab it was last
 * drawn for, and the clicks act on these. Templates differ between tabs, so parts that may be
 * absent are looked for before use.
 */
#include "social/ui_friend_item.h"

#include "framework/framework.h"
#include "social/friend_ui_page.h"
#include "widgets/own_player.h"
#include "widgets/ui_head_add.h"

namespace {

FriendUIPage& page() {
	return *UIPage::registered<FriendUIPage>();
}

// Only what the tab's rows have is there.
template <class F>
void onClickIfThere(Object& row, std::string_view path, UIFriendItem* self, F method) {
	if (row.find(path)) ::onClick(row, path, self, method);
}

}  // namespace

void UIFriendItem::Awake() {
	PATCHABLE(UIFriendItem::Awake, this);
	Object& row = object();
	hidObj = row.find("group_hid");
	if (hidObj) hidObj->setActive(false);
	static constexpr Label labels[] = {{"group_hid/btn_one/Text", "MoveFriendUIPage_geRenZhuYe"},
	                                   {"status/stauts_2/Text", "global_liXian"},
	                                   {"status/stauts_3/Text (1)", "global_zuDui"},
	                                   {"status/stauts_5/Text (1)", "global_zaiXian"}};
	// A label whose place isn't in this template is skipped.
	for (auto& label : labels)
		if (row.find(label.path)) fillLabel(row, label);
	row.at<Text>("tx_nickname").setPlain(true);
	onClickIfThere(row, "btn_adduser", this, &UIFriendItem::OnClickItemAdd);
	onClickIfThere(row, "ChangeFrameIcon", this, &UIFriendItem::OnClickItemHome);
	onClickIfThere(row, "select", this, &UIFriendItem::OnClickItemHead);
	onClickIfThere(row, "group_hid/btn_one", this, &UIFriendItem::OnClickItemHome);
	onClickIfThere(row, "group_hid/btn_two", this, &UIFriendItem::OnClickItemDisAttention);
}

void UIFriendItem::Refresh(const JsonFriends& newData, int tab, bool isChosen) {
	PATCHABLE(UIFriendItem::Refresh, this, newData, tab, isChosen);
	data = newData;
	m_tab = tab;
	Object& row = object();
	if (hidObj) hidObj->setActive(isChosen);
	if (Object* chosen = row.find("chosen")) chosen->setActive(isChosen);
	// False only for a chosen row that has the hidden group; a row without one keeps its follow
	// button even when chosen.
	bool isFree = !hidObj || !isChosen;  // the choice of a fan lies where one follows him
	if (Object* followed = row.find("followed")) followed->setActive(isFree);
	// Nobody can follow himself or somebody he follows already.
	if (Object* add = row.find("btn_adduser"))
		add->setActive(isFree && !data.follow && data.uid != OwnPlayer::user().m_uid);
	row.at("ChangeFrameIcon").getOrAdd<UIHeadAdd>().SetDate(data.headframe, data.head);
	::setText(row, "tx_nickname", data.nickname);
	if (auto rank = LeagueRank::of(data.section)) {
		if (row.find("section/img_tx")) ::setText(row, "section/img_tx", rank->title);
		row.at<Image>("section/img_section").setSprite(rankPicture(rank.row));
	}
	// Rows of this tab have no removal text, win rate or status filled in.
	if (tab == Add) return;
	::setText(row, "group_hid/btn_two/Text",
	          textOf(tab == Fans ? "MoveFriendUIPage_shanChu" : "MoveFriendUIPage_shanChuGuanZhu"));
	::setText(row, "tx_winPre", winRate(data.win, data.lose));
	ShowStatus();
}

void UIFriendItem::ShowStatus() {
	PATCHABLE(UIFriendItem::ShowStatus, this);
	enum { Free = 1, Offline, InTeam, Searching, Fighting };
	auto signs = object().at("status").children();
	// All signs go off first, as the row may have shown somebody else before.
	for (auto* sign : signs) sign->setActive(false);
	// The signs are taken by their order among the children: offline, fighting, then one for free,
	// in a team and searching alike. A status of 3 lights the third; one outside 1 to 5 lights
	// none.
	size_t sign = data.status == Offline ? 0 : data.status == Fighting ? 1 : 2;
	if (data.status >= Free && data.status <= Fighting && sign < signs.size()) signs[sign]->setActive(true);
}

std::string UIFriendItem::winRate(int win, int lose) {
	// Counted in 64 bits so that neither the sum nor the product with 100 overflows. The division
	// rounds down: 2 won and 1 lost give 200 / 3, "66%". Without duels it is "0%".
	int64_t duels = int64_t(win) + lose;
	return fmt::format("{}%", duels > 0 ? int64_t(win) * 100 / duels : 0);
}

void UIFriendItem::OnClickItemAdd() {
	PATCHABLE(UIFriendItem::OnClickItemAdd, this);
	page().Follow(data.uid, object().at<Button>("btn_adduser"));
}

void UIFriendItem::OnClickItemHome() {
	PATCHABLE(UIFriendItem::OnClickItemHome, this);
	UIPage::ShowPage("HomeUIPage", data.uid);
}

void UIFriendItem::OnClickItemHead() {
	PATCHABLE(UIFriendItem::OnClickItemHead, this);
	page().Choose(data);
}

void UIFriendItem::OnClickItemDisAttention() {
	PATCHABLE(UIFriendItem::OnClickItemDisAttention, this);
	// A fan is removed from the fans; on the other tabs it is the player who stops following, so
	// MutualList isn't passed from here.
	page().AskToRemove(data, m_tab == Fans ? FriendUIPage::FanList : FriendUIPage::FollowList);
}
