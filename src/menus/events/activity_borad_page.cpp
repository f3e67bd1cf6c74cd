/*
 * Shows a poster for the advertised events that are running now, with a column of buttons to
 * switch between them. Awake first gathers and sorts the rows, then makes one button for each, so
 * a position means the same event in both lists. Choosing one redraws the poster and stores its
 * event id, which a tap on the poster passes to the event page.
 */
#include "events/activity_borad_page.h"

#include "events/activity_window.h"
#include "framework/framework.h"
#include "widgets/unasked.h"

ActivityBoradPage::ActivityBoradPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "NoHotFix/privateRes/prefabs/MainUI/ActivityBorad";
	PATCHABLE_CONSTRUCTOR(ActivityBoradPage);
}

void ActivityBoradPage::Awake(Object& go) {
	PATCHABLE(ActivityBoradPage::Awake, this, go);
	go.add<ActivityBoradPanel>();
	toast().InitToast(go);
}

void ActivityBoradPanel::Awake() {
	PATCHABLE(ActivityBoradPanel::Awake, this);
	setText(object(), "ban/text_02", textOf("MainUIPanel_49"));
	onClick(object(), "cancel", this, &ActivityBoradPanel::Close);
	onClick(object(), "Popular_activities", this, &ActivityBoradPanel::OpenActivity);
	Object& check = object().at("ban/gouxuan_button");
	// A tap on the banner only flips the mark; Close reads it.
	onClick(object(), "ban", [&check] { check.setActive(!check.isActive()); });
	ActivedActivity();
	LoadActivityButton();
}

void ActivityBoradPanel::ActivedActivity() {
	PATCHABLE(ActivityBoradPanel::ActivedActivity, this);
	auto now = TimeUtils::GetUtcTime();
	for (auto& ad : GlobalConfigureTable::ActivityAdsDic) {
		// A row with a date that can't be parsed is left out, and so is one that starts or ends
		// exactly now.
		auto from = TimeUtils::parseDateTime(ad.startTime), to = TimeUtils::parseDateTime(ad.endTime);
		if (from && to && *from < now && now < *to) ActivedNum.push_back(&ad);
	}
	// Lowest rank first; rows of equal rank keep the order of the table.
	std::ranges::stable_sort(ActivedNum, {}, &ValActivityAds::rank);
}

void ActivityBoradPanel::LoadActivityButton() {
	PATCHABLE(ActivityBoradPanel::LoadActivityButton, this);
	Object& first = object().at("chage_button");
	Object& column = object().at("activitylist/slidepanel");
	for (auto* ad : ActivedNum) {
		Object& button = instantiate(first, &column);
		button.setActive(true);
		button.get<Image>()->setSprite(ABManager::LoadResSingle<Sprite>("activity", ad->icon));
		setText(button, "text_01", ActivityWindow::nameOf(ad->activityId));
		bool hasCorner = !ad->cornerIcon.empty() && ad->cornerIcon != "0";
		button.at("tips").setActive(hasCorner);
		if (hasCorner) button.at<Image>("tips").setSprite(ABManager::LoadResSingle<Sprite>("store", ad->cornerIcon));
		onClick(button, "", [this, index = Items.size()] { Choose(index); });
		Items.push_back(button);
	}
	// Choose indexes without a check, so it is not called for an empty list.
	if (!Items.empty()) Choose(0);
}

void ActivityBoradPanel::Choose(size_t index) {
	PATCHABLE(ActivityBoradPanel::Choose, this, index);
	auto& ad = *ActivedNum[index];
	ActivityID = ad.activityId;
	object().at<Image>("Popular_activities").setSprite(ABManager::LoadResSingle<Sprite>("activity", ad.bg));
	auto* event = GlobalConfigureTable::ActivityDic.find(ActivityID);
	// The poster comes from the ad's row but its words from the event's; without that row they are
	// blank.
	setText(object(), "Popular_activities/words", event ? event->text : "");
	// Child 1 is active on the chosen button alone, so this depends on the order of children in
	// the button's layout.
	for (size_t i = 0; i < Items.size(); ++i) Items[i]->child(1)->setActive(i == index);
}

void ActivityBoradPanel::Close() {
	PATCHABLE(ActivityBoradPanel::Close, this);
	if (object().at("ban/gouxuan_button").isActive()) Unasked::closeForToday("");
	Unasked::offerNextStep();
	object().setActive(false);
}

void ActivityBoradPanel::OpenActivity() {
	PATCHABLE(ActivityBoradPanel::OpenActivity, this);
	object().setActive(false);
	UIPage::ShowPage("PublicUIActivityPage", ActivityID);
}
