/*
 * Shows a place in a match: SetData starts the flash at once, and UpdateInfo fills in name, own
 * mark and figure 0.4 seconds later. UpdateInfo reads the member when it runs, so if he has
 * changed during the flash, the latest one appears.
 */
#include "rooms/user_item.h"

#include "framework/pages/binding.h"
#include "framework/state/saved_data.h"
#include "widgets/models.h"
#include "widgets/own_player.h"

void UserItem::Awake() {
	PATCHABLE(UserItem::Awake, this);
	onClick(object(), "touch", [this] { tapped.fire(*this); });
	object().at<Text>("awaken_text_nichen").setPlain(true);
}

void UserItem::SetData(std::optional<MatchUser> member) {
	PATCHABLE(UserItem::SetData, this, member);
	constexpr double flash = 0.4;
	data = std::move(member);
	// Switched off first, so that the flash starts anew when one member directly follows another.
	object().at("arrival").setActive(false);
	object().at("arrival").setActive(bool(data));
	object().at("free").setActive(!data);
	ShowRecord(false);
	object().delay(flash, [this] { UpdateInfo(); });
}

void UserItem::UpdateInfo() {
	PATCHABLE(UserItem::UpdateInfo, this);
	setText(object(), "awaken_text_nichen", data ? data->nickname : "");
	object().at("own").setActive(data && data->uid == OwnPlayer::user().m_uid);
	showModel(object().at("Hero"), data ? data->skin : 0);
}

void UserItem::ShowRecord(bool on) {
	PATCHABLE(UserItem::ShowRecord, this, on);
	object().at("record").setActive(on);
	if (!on || !data) return;
	int duels = data->win + data->lose;
	// Whole percent, rounded down: 7 wins and 2 defeats give 700 / 9 = 77. Without duels it is 0,
	// which avoids dividing by zero.
	setText(object(), "record/text",
	        fmt::format("{}: {}%\n{}: {}", textOf("global_shengLv"), duels > 0 ? int64_t(data->win) * 100 / duels : 0,
	                    textOf("InfoUIPage_zuiGaoLianSheng"), data->keepWin));
}

void UserItem::Face(bool right) {
	PATCHABLE(UserItem::Face, this, right);
	Object& hero = object().at("Hero");
	// Only the sign tells the direction, so facing the same way twice doesn't turn him back.
	float width = std::abs(hero.scale().x);
	hero.setScale({right ? width : -width, hero.scale().y});
}
