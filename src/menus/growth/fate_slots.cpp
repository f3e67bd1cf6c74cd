/*
 * Shows a hero's bonuses in a row of slots and keeps track of which slot is selected. Show stores
 * the list before it calls Choose, because Choose looks the bonus up there through chosen().
 * Everything below the slots follows from that one lookup.
 */
#include "growth/fate_slots.h"

void FateSlots::Awake() {
	Object& slots = object().at("awaken_tu_fazhan");
	for (int place = 0; place < int(slots.childCount()); ++place)
		onClick(*slots.child(size_t(place)), "", [this, place] {
			// With three bonuses a tap on the fifth slot still moves the mark there, and the texts
			// then say that it is empty.
			if (!bonuses.empty()) Choose(place);
		});
}

void FateSlots::Show(const std::vector<HeroBonus>& filled) {
	bonuses = filled;
	int place = 0;
	for (auto* slot : object().at("awaken_tu_fazhan").children()) {
		bool isFilled = size_t(place) < bonuses.size();
		auto icon =
		    isFilled ? bonuses[size_t(place)].icon() : "NoHotFix/privateRes/images/awaken/gift/awaken_tu_giftOff";
		slot->get<Image>()->setSprite(ResourceMgr::Instance().Load<Sprite>(
		    fmt::format("NoHotFix/privateRes/images/awaken/awaken_tu_tianfukuang{}", isFilled ? "xuanzhong" : "")));
		slot->at<Image>("icon").setSprite(ResourceMgr::Instance().Load<Sprite>(icon));
		++place;
	}
	// The selection survives a refresh while its slot is filled; else it returns to the first.
	Choose(size_t(SelectNum) < bonuses.size() ? SelectNum : 0);
}

// Points into the stored list, so the result must not be kept beyond the next Show.
const HeroBonus* FateSlots::chosen() const {
	return size_t(SelectNum) < bonuses.size() ? &bonuses[size_t(SelectNum)] : nullptr;
}

void FateSlots::Choose(int place) {
	SelectNum = place;
	int number = 0;
	for (auto* slot : object().at("awaken_tu_fazhan").children()) slot->at("mark").setActive(number++ == place);
	auto* bonus = chosen();
	object().at("awaken_btn_mingyunbianzhi").setActive(bonus != nullptr);
	setText(object(), "awaken_text_shuxingwenzi", bonus ? bonus->name() : "");
	setText(object(), "awaken_text_shuxingvalue", bonus ? fmt::format("+{}", bonus->amount) : "");
	setText(object(), "awaken_text_dian", bonus ? "" : textOf("fate_empty"));
}
