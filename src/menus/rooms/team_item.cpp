/*
 * Draws a seat from its member's record and moves the seats of a row apart. SetData switches the
 * parts of the seat on or off, and taps are only passed on through the signal. SetMove computes
 * each place from the resting ones, so repeated calls don't add up.
 */
#include "rooms/team_item.h"

#include "engine/motion/tween.h"
#include "framework/pages/binding.h"
#include "widgets/ui_head_add.h"

Object& TeamItem::part(std::string_view path) const {
	return object().at("main_ban_touxiangban_01").at(path);
}

void TeamItem::Awake() {
	PATCHABLE(TeamItem::Awake, this);
	for (auto [path, what] : {std::pair {"ChangeFrameIcon", Tap::Seat}, {"ban_01", Tap::Info}, {"ban_02", Tap::Kick}})
		onClick(part(path), "", [this, what = what] { tapped.fire(*this, what); });
	part("name").get<Text>()->setPlain(true);
	SetData(std::nullopt);
}

void TeamItem::SetData(std::optional<TeamUser> member) {
	PATCHABLE(TeamItem::SetData, this, member);
	// Has to be worked out before data is replaced, since isOf compares with the member who sat
	// here until now.
	bool isOther = !member || !isOf(member->uid);
	data = std::move(member);
	part("empty").setActive(!data);
	part("member").setActive(bool(data));
	part("name").setActive(bool(data));
	part("Uid").setActive(bool(data));
	part("bg_fangzhu").setActive(data && data->isMaster == 1);
	part("bg_yizhunbei").setActive(data && data->isReady == 1 && data->isMaster != 1);
	// Only a change of person closes the buttons; news of the same member, such as being ready,
	// leaves them open.
	if (isOther) ShowButtons(false, false);
	if (!data) return;
	part("name").get<Text>()->setText(data->nickname);
	part("Uid").get<Text>()->setText(data->uid);
	part("member").getOrAdd<UIHeadAdd>().SetDate(data->headframe, data->head);
	if (!isOther) return;
	part("member").setScale(.6f);
	Tween::scaleTo(part("member"), {1, 1}, .35f).ease(Ease::OutBack);
}

void TeamItem::Select(bool on) {
	part("xuanzhong").setActive(on);
}

void TeamItem::ShowButtons(bool info, bool kick) {
	part("ban_01").setActive(info);
	part("ban_02").setActive(kick);
}

// --- the row ---

std::vector<TeamItem*> TeamMsg::seats() const {
	std::vector<TeamItem*> all;
	object().collect(all);
	return all;
}

void TeamMsg::SetMove(int open) {
	PATCHABLE(TeamMsg::SetMove, this, open);
	auto row = seats();
	// Measured on the first call, while no seat has been pushed yet; later some may stand aside.
	if (places.empty())
		for (auto* seat : row) places.push_back(seat->object().position());
	for (size_t i = 0; i < row.size(); ++i) {
		Vec2 place = places[i];
		// With the second of three seats open (1) and a push of 80, only the third moves, by 80.
		if (open >= 0 && int(i) > open) place.x += push;
		Tween::stop(row[i]->object());
		if (row[i]->object().position().x != place.x) Tween::moveTo(row[i]->object(), place, .2f);
	}
}
