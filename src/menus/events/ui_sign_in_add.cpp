/*
 * Draws one sign-in reward and its state: plain, ready to take, or taken. Refresh picks the reward
 * text from one of two table rows, resets the state and fills in the pictures. Since it ends up
 * plain, Mark or ableGrey has to come after it.
 */
#include "events/ui_sign_in_add.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "widgets/item_cell.h"
#include "widgets/reward_text.h"

void UISignInAdd::Refresh(const ValSignInAdd* val_signInAdd, const ValSignIn7* val_signIn, int day) {
	PATCHABLE(UISignInAdd::Refresh, this, val_signInAdd, val_signIn, day);
	// Pointers to the seven columns in order, so that day 3 reads days[2], which is day3.
	constexpr std::string ValSignIn7::*days[] = {&ValSignIn7::day1, &ValSignIn7::day2, &ValSignIn7::day3,
	                                             &ValSignIn7::day4, &ValSignIn7::day5, &ValSignIn7::day6,
	                                             &ValSignIn7::day7};
	data_signInAdd = val_signInAdd;
	m_day = day;
	if (val_signInAdd) {
		st_reward = val_signInAdd->reward;
		setText(object(), "7sign_text_leiji5day",
		        fillIn(textOf("PopupRoot_leiJi"), {std::to_string(val_signInAdd->day)}));
	} else if (val_signIn && day >= 1 && day <= int(std::size(days)))
		st_reward = val_signIn->*days[day - 1];
	disGrey();

	auto reward = readReward(st_reward);
	// The marks are already reset here; an unreadable reward only leaves the old picture and count
	// standing.
	if (!reward) return;
	auto* item = GlobalConfigureTable::GetGlobalById(reward->m_surface, reward->id);
	showItemIcon(object().at<Image>("img_item"), item);
	showRarity(&object().at<Image>("img_type"), nullptr, reward->m_star);
	setText(object(), "tx_count", std::to_string(reward->m_count));
}

bool UISignInAdd::isMarked() const {
	// The picture itself is the state, so whatever hides it, as Grey does either way, also ends
	// the mark.
	return object().at("img_active").isActive();
}

void UISignInAdd::Mark() {
	object().at("img_active").setActive(true);
}

void UISignInAdd::ableGrey() {
	PATCHABLE(UISignInAdd::ableGrey, this);
	Grey(true);
}

void UISignInAdd::disGrey() {
	PATCHABLE(UISignInAdd::disGrey, this);
	Grey(false);
}

void UISignInAdd::Grey(bool on) {
	object().at("img_active").setActive(false);
	object().at("img_taken").setActive(on);
	for (auto image : {"img_item", "img_type"}) object().at<Image>(image).setGrey(on);
}
