/*
 * Fills the card of another player and lets one follow him. Open shows what the caller knows and
 * blanks the rest; SetData and SetKillData are then called with the fuller records and draw the
 * mode's results, rank, level and follow button. The uid kept by Open says whose card it is, and
 * answers about following are checked against it, because the card may have been opened for
 * somebody else in the meantime.
 */
#include "rooms/room_ui_player_info.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "tables/global_configure_table.h"
#include "widgets/friend_card.h"
#include "widgets/item_cell.h"
#include "widgets/league_rank.h"
#include "widgets/notices.h"
#include "widgets/player_level.h"

class RoomUIPlayerInfo::Controller : public PageController<RoomUIPlayerInfo> {
public:
	using PageController::PageController;

	void reqThirdAddFriends(const std::string& uid) {
		constexpr int followsTooMany = 2073;
		request("/addfriends", ReqThirdAddFriends {.uid = uid}, &Controller::OnFollowed, uid)
		    .lock(m_iview->object().at<Button>("btn_goumai"))
		    .onRefused([this, uid](int code) {
			    // This refusal also settles what the button has to say: he isn't followed. Other
			    // refusals leave it as it is.
			    if (code == followsTooMany && uid == m_iview->uid) m_iview->Followed(false);
			    NoticeUtils::PromptTip(m_iview->object(), codeText(code));
		    });
	}

private:
	void OnFollowed(const RespThirdAddFriends&, const std::string& uid) {
		NoticeUtils::PromptTip(m_iview->object(), textOf("HomeUIPage_guanZhuChengGong"));
		// The notice is shown in either case, but the button belongs to whoever is on the card
		// now.
		if (uid == m_iview->uid) m_iview->Followed(true);
	}
};

void RoomUIPlayerInfo::Awake() {
	PATCHABLE(RoomUIPlayerInfo::Awake, this);
	m_controller = std::make_shared<Controller>(this);
	::onClick(object(), "common_ban_heimu", [this] { object().setActive(false); });
	::onClick(object(), "btn_goumai", this, &RoomUIPlayerInfo::Friend);
	object().at<Text>("personal_text_saijirongyu").setPlain(true);
}

void RoomUIPlayerInfo::Open(const std::string& who, const std::string& nickname, int head,
                            const std::string& gametype) {
	PATCHABLE(RoomUIPlayerInfo::Open, this, who, nickname, head, gametype);
	object().setActive(true);
	object().setAsLastSibling();
	uid = who;
	setText(object(), "ban_zuidibu/text_title", gametype);
	// Empty records take away the former player's results, which would otherwise stand under the
	// new name until the answer comes.
	SetData({});
	SetKillData({.head = head, .nickname = nickname});
}

void RoomUIPlayerInfo::SetData(const JsonUserInfo0& info) {
	PATCHABLE(RoomUIPlayerInfo::SetData, this, info);
	auto line = [&](std::string_view path, std::string_view key, const std::string& value) {
		setText(object(), path, textOf(key) + ": " + value);
	};
	// Rounded down, so 2 wins of 3 give 66; without a match it is 0, not a division by zero. The
	// product is made in 64 bits, as an int would overflow from 21474837 wins on.
	int percent = info.total > 0 ? int(int64_t(info.win) * 100 / info.total) : 0;
	line("bg_playerinfo/tx_winrate", "global_shengLv", fmt::format("{}%", percent));
	line("bg_playerinfo/tx_defeat", "InfoUIPage_lianXuJiShaDuiFang", std::to_string(info.keepKills));
	line("bg_playerinfo/tx_death", "InfoUIPage_zuiGaoLianSheng", std::to_string(info.keepWin));
	line("bg_playerinfo/tx_top", "InfoUIPage_shouXiShiChang", TimeUtils::FormatTime(info.firstTime, 2));
}

void RoomUIPlayerInfo::SetKillData(const JsonFriendInfo& info) {
	PATCHABLE(RoomUIPlayerInfo::SetKillData, this, info);
	// Stored before anything is drawn, because ShowFollow takes the gender for its label from
	// here.
	jsonFriend = info;
	showKills(object(), info);
	setText(object(), "personal_text_saijirongyu", info.nickname);
	showItemIcon(object().at<Image>("bg_head/img_head"),
	             GlobalConfigureTable::GetGlobalById(ItemKind::Portraits, info.head));
	ShowRank(info.section);
	ShowLevel(info.exp);
	ShowFollow(info.isfollow == 1);
}

// The bar tells how far up the ladder the rank lies, not how far in it the player is.
void RoomUIPlayerInfo::ShowRank(int section) {
	PATCHABLE(RoomUIPlayerInfo::ShowRank, this, section);
	auto rank = LeagueRank::of(section);
	if (!rank) return;
	// Null for the highest rank: then the score stands alone and the bar is full. Otherwise a rank
	// at 1200 with the next at 1500 shows 1200/1500 and fills 0.8 of the bar.
	auto* next = GlobalConfigureTable::rankingDic.find(rank->id + 1);
	setText(object(), "main_ban_duanweidi/main_text_duanweidengji", rank->title);
	setText(object(), "main_ban_duanweidi/main_text_duanweivalue",
	        next ? fmt::format("{}/{}", rank->score, next->score) : std::to_string(rank->score));
	object()
	    .at<Image>("main_ban_duanweidi/main_ban_duanweitiao")
	    .setFillAmount(next ? float(rank->score) / float(next->score) : 1);
	object().at<Image>("main_ban_duanweidi/badge").setSprite(rankPicture(rank.row));
}

void RoomUIPlayerInfo::ShowLevel(int exp) {
	PATCHABLE(RoomUIPlayerInfo::ShowLevel, this, exp);
	auto level = PlayerLevel::of(exp);
	if (!level.row) return;
	// On the last level there is no next goal, so the level's own figure takes its place.
	int goal = level.next ? level.next->exp : level.row->exp;
	setText(object(), "main_ban_expdi/main_text_exp", fmt::format("LV:{}", level.row->id));
	setText(object(), "main_ban_expdi/main_text_expvalue", fmt::format("{}/{}", exp, goal));
	// With 150 of 200 the bar is filled to 0.75; a goal of 0 counts as reached and isn't divided
	// by.
	object().at<Image>("main_ban_expdi/main_ban_exptiao").setFillAmount(goal > 0 ? float(exp) / float(goal) : 1);
}

void RoomUIPlayerInfo::ShowFollow(bool isFollowed) {
	PATCHABLE(RoomUIPlayerInfo::ShowFollow, this, isFollowed);
	setText(object(), "btn_goumai/text_goumai", followLabel(isFollowed, jsonFriend.gender));
}

void RoomUIPlayerInfo::Friend() {
	PATCHABLE(RoomUIPlayerInfo::Friend, this);
	m_controller->reqThirdAddFriends(uid);
}

void RoomUIPlayerInfo::Followed(bool isFollowed) {
	PATCHABLE(RoomUIPlayerInfo::Followed, this, isFollowed);
	// Becomes 1 or 0, which fits the comparison with 1 in SetKillData, and keeps the stored record
	// in step with the button.
	jsonFriend.isfollow = isFollowed;
	ShowFollow(isFollowed);
}
