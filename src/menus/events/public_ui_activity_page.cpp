/*
 * Lists the open events, shows the chosen one and carries questions and claims between its model
 * and the server. A list answer goes through OnAnswer to OnList, which works out what is open,
 * draws the buttons and chooses an event if none is chosen yet. Choose puts up the layout and then
 * asks about that event, and the answer ends in the model's Build. Answers may arrive after the
 * page was closed or something else was chosen, so OnAnswer checks for both before it draws.
 */
#include "events/public_ui_activity_page.h"

#include "events/activity_models.h"
#include "events/activity_window.h"
#include "framework/framework.h"
#include "net/page_controller.h"
#include "widgets/notice_board.h"
#include "widgets/unasked.h"

namespace {

// One kind of event: the name of its layout, and how its model is put on it.
struct Kind {
	std::string_view layout;
	ActivityModel* (*add)(Object& layout);
};
// The lambda captures nothing, so it turns into the plain function pointer that Kind holds, and
// the table can be constexpr.
template <class Model>
constexpr Kind kind(std::string_view layout) {
	return {layout, [](Object& object) -> ActivityModel* { return &object.add<Model>(); }};
}
// A row's model number is the place in this table, counted from 1, so the order must stay.
// SecondModel stands here as 2 and as 8, with different layouts.
constexpr Kind kinds[] = {kind<FirstModel>("activity_cdkey"),
                          kind<SecondModel>("activity_zaixianjiangli"),
                          kind<ThirdModel>("activity_quanfutiaozhan"),
                          kind<FourthModel>("activity_chongbang"),
                          kind<FifthModel>("activity_level"),
                          kind<SixthModel>("activity_choujiang"),
                          kind<SeventhModel>("activity_jiebanzhanchang"),
                          kind<SecondModel>("activity_zaixianjiangli-8302")};

// Models outside 1 to 8 give null, and LoadOther then falls back to the row's text.
const Kind* kindOf(int model) {
	return model >= 1 && model <= int(std::size(kinds)) ? &kinds[model - 1] : nullptr;
}

}  // namespace

// What was granted is shown on whatever page the player is by then, though not in a fight: the lobby goes before one.
class PublicUIActivityPage::Controller : public PageController<PublicUIActivityPage> {
public:
	using PageController::PageController;

	void reqThirdActive(int activity) {
		PATCHABLE(PublicUIActivityPage::Controller::reqThirdActive, this, activity);
		// The question travels with the number of grants so far and a running number of its own;
		// OnActive judges the answer by both.
		request("/active", ReqThirdActive {.sid = activity}, &Controller::OnActive, activity, grants, ++questions);
	}
	void reqThirdActiveReward(const ReqThirdActiveReward& wish, Selectable& button,
	                          const std::function<void(const RespThirdActiveReward&)>& granted) {
		PATCHABLE(PublicUIActivityPage::Controller::reqThirdActiveReward, this, wish, button, granted);
		enum { haveItAlready = 1038, notYet = 1039 };
		request("/activereward", wish, &Controller::OnGranted, granted)
		    .lock(button)
		    .onRefused([this, activity = wish.sid](int code) {
			    // These two codes mean that the page shows an old state, so it is asked for again
			    // without a message. Other codes are put into words.
			    if (code != haveItAlready && code != notYet) return showText(codeText(code));
			    reqThirdActive(activity);  // the page is behind, perhaps since yesterday
		    });
	}

private:
	// Hide destroys the page's own object, so the lobby's is given here instead.
	Object* pageObject() const override {
		UIPage* lobby = UIPage::registered("MainUIPage");
		return lobby ? lobby->gameObject.get() : nullptr;
	}
	void OnActive(const RespThirdActive& answer, int activity, int grantsThen, int question) {
		// Asked when grants was 2 and answered when it is 3, the answer may lack the last reward.
		// It is dropped and the question put again.
		if (grantsThen != grants) return reqThirdActive(activity);  // it may not know of the last one
		// Numbers run on across events but are compared within one: if 5 is answered before 4 for
		// the same event, 4 is dropped.
		if (question < newest[activity]) return;                    // a later answer has overtaken it
		newest[activity] = question;
		m_iview->OnAnswer(activity, answer);
	}
	void OnGranted(const RespThirdActiveReward& answer, std::function<void(const RespThirdActiveReward&)> granted) {
		// Counted before the callback, which may itself Ask: that question must carry the new
		// number, or its answer would be thrown away.
		++grants;
		granted(answer);
	}
	int grants = 0, questions = 0;
	std::map<int, int> newest;  // by activity, the last question whose answer is shown
};

PublicUIActivityPage::PublicUIActivityPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "activityui/ActivityUIPage";
	isAssetBundle = true;
	tabs.chosen.add(this, &PublicUIActivityPage::LoadTab);
	// Made here rather than in Awake, so that its counts outlive the page's objects, which Hide
	// destroys.
	m_controller = std::make_unique<Controller>(this);
	PATCHABLE_CONSTRUCTOR(PublicUIActivityPage);
}
PublicUIActivityPage::~PublicUIActivityPage() = default;

void PublicUIActivityPage::Awake(Object& go) {
	PATCHABLE(PublicUIActivityPage::Awake, this, go);
	constexpr Label labels[] = {{"activity_button_01/text_01", "PublicUIActivity_jingCai"},
	                            {"activity_button_02/text_02", "PublicUIActivity_youXi"}};
	fillLabels(go, labels);
	toast().InitToast(go);
	parentpanel = at("panel");
	BtnParent = at("activitylist/slidepanel");
	// The row of tabs also outlives those objects, so the buttons of an earlier opening go before
	// new ones are added.
	tabs.clear();
	for (auto tab : {"activity_button_01", "activity_button_02"}) tabs.add(at<Button>(tab));
	onClick("Back", this, &PublicUIActivityPage::Close);
}

void PublicUIActivityPage::Refresh() {
	PATCHABLE(PublicUIActivityPage::Refresh, this);
	parentpanel->destroyChildren();
	BtnParent->destroyChildren();
	tabs.show(Activities);
	setText("title", textOf("PublicUIActivity_jingCai"));
	// With nothing chosen, the next list answer takes the event from data().
	ActivityID = theList;
	Shade(false);
	CatchUp();
}

void PublicUIActivityPage::CatchUp() {
	PATCHABLE(PublicUIActivityPage::CatchUp, this);
	Ask(theList);
	// The list's answer doesn't rebuild the chosen event, so that one needs a question of its own.
	if (ActivityID != theList) Ask(ActivityID);
}

void PublicUIActivityPage::Hide() {
	PATCHABLE(PublicUIActivityPage::Hide, this);
	// Comes while the layout still exists, since a turning wheel finishes by drawing on it.
	if (shown) shown->Leave();
	ActivityID = theList;
	UIPage::Hide();
	if (gameObject) gameObject->destroy();
}

void PublicUIActivityPage::Close() {
	PATCHABLE(PublicUIActivityPage::Close, this);
	Hide();
	auto& nodes = currentPageNodes();
	if (!nodes.empty() && nodes.back()->isActive() && nodes.back()->name != "MainUIPage")
		return ShowPage(nodes.back()->name);  // the tasks that led here
	ShowPage("MainUIPage");
	// Offered only on the way to the lobby, not on the return to another page.
	Unasked::offerNextStep();
}

void PublicUIActivityPage::Ask(int activity) {
	m_controller->reqThirdActive(activity);
}

void PublicUIActivityPage::Claim(ReqThirdActiveReward request, Selectable& button,
                                 std::function<void(const RespThirdActiveReward&)> granted) {
	m_controller->reqThirdActiveReward(request, button, granted);
}

// An answer draws only the event that it is about.
void PublicUIActivityPage::OnAnswer(int activity, const RespThirdActive& answer) {
	PATCHABLE(PublicUIActivityPage::OnAnswer, this, activity, answer);
	// Without reddot the dots known so far stay; otherwise the answer replaces the whole set.
	if (!answer.reddot.empty()) {
		auto waiting = Utils::StringToT<std::vector<int>>(answer.reddot);
		Reddot = {waiting.begin(), waiting.end()};
	}
	// theList is compared first, so an event can't have the id 100.
	if (activity == theList)
		OnList(answer);
	else if (isOpen() && activity == ActivityID && shown)
		shown->Build(answer);
	if (isOpen()) ShowDots();
}

void PublicUIActivityPage::OnList(const RespThirdActive& answer) {
	PATCHABLE(PublicUIActivityPage::OnList, this, answer);
	// Has to come before ActivedActivity, which counts the newcomers' events from this date.
	Createdate = answer.createDate;
	ActivedActivity();
	// A closed page or the notices tab skips just the drawing; the date and the open events are up
	// to date by now.
	if (!isOpen() || tabs.current() != Activities) return;
	// LoadActivityButton sets the list back to its start, so the place is kept for a player who
	// has already chosen.
	Vec2 place = BtnParent->localPosition();
	LoadActivityButton();
	if (ActivityID != theList) {  // the player goes on with what he has chosen
		if (Object* button = buttonOf(ActivityID)) NoticeBoard::BtnChange(*BtnParent, *button);
		return BtnParent->setLocalPosition(place);
	}
	// A wanted id that the table doesn't have leads to the first open event.
	int wanted = data().number();
	if (GlobalConfigureTable::ActivityDic.find(wanted))
		Choose(wanted);
	else
		LoadDefault();
}

void PublicUIActivityPage::LoadTab(size_t tab) {
	PATCHABLE(PublicUIActivityPage::LoadTab, this, tab);
	if (shown) shown->Leave();
	// A late answer about the event left behind no longer matches, so it can't draw while the
	// notices use the same panels.
	ActivityID = theList;
	setText("title", textOf(tab == Notices ? "PublicUIActivity_youXi" : "PublicUIActivity_jingCai"));
	if (tab == Notices) return NoticeBoard::Show(*parentpanel, *BtnParent);
	LoadActivityButton();
	LoadDefault();
	ShowDots();
}

// --- the events ---

void PublicUIActivityPage::ActivedActivity() {
	PATCHABLE(PublicUIActivityPage::ActivedActivity, this);
	std::vector<const ValActivity*> open;
	for (auto& row : GlobalConfigureTable::ActivityDic)
		if (ActivityWindow::of(row, Createdate)) open.push_back(&row);
	// Stable, so events of equal rank keep the order of the table.
	std::ranges::stable_sort(open, {}, &ValActivity::rank);
	ActivedNum.clear();
	for (auto* row : open) ActivedNum.push_back(row->id);
}

void PublicUIActivityPage::LoadActivityButton() {
	PATCHABLE(PublicUIActivityPage::LoadActivityButton, this);
	BtnParent->destroyChildren();
	// buttonOf finds a button by its place among the children, so they have to follow the order of
	// ActivedNum.
	for (int id : ActivedNum) {
		auto* row = GlobalConfigureTable::ActivityDic.find(id);
		Object* button = NoticeBoard::put("chage_button", *BtnParent);
		if (!row || !button) continue;
		auto picture = [](std::string_view name) { return ABManager::LoadResSingle<Sprite>("activity", name); };
		button->at<Image>("").setSprite(picture(row->icon));
		// An empty name and "0" both stand for no corner picture.
		bool hasCorner = !row->cornerIcon.empty() && row->cornerIcon != "0";
		button->at("bg_01").setActive(hasCorner);
		if (hasCorner) button->at<Image>("bg_01").setSprite(picture(row->cornerIcon));
		auto window = ActivityWindow::of(*row, Createdate);
		::setText(*button, "text_01", ActivityWindow::nameOf(id) + "\n" + (window ? window->label() : ""));
		::onClick(*button, "", [this, id] { Choose(id); });
	}
	BtnParent->get<Layout>()->refresh();
	at<ScrollView>("activitylist").setPosition({0, 1});
}

void PublicUIActivityPage::LoadDefault() {
	PATCHABLE(PublicUIActivityPage::LoadDefault, this);
	if (!ActivedNum.empty()) return Choose(ActivedNum.front());
	parentpanel->destroyChildren();
	ShowWords(textOf("activity_none"));
}

void PublicUIActivityPage::Choose(int activity) {
	PATCHABLE(PublicUIActivityPage::Choose, this, activity);
	if (shown) shown->Leave();
	// Set before the steps that read it. The layout is up before the question goes out, so the
	// answer finds a model to build.
	ActivityID = activity;
	MarkButton();
	LoadOther();
	Ask(activity);
}

// That of the chosen event, and brings it into sight.
void PublicUIActivityPage::MarkButton() {
	Object* button = buttonOf(ActivityID);
	if (!button) return;
	NoticeBoard::BtnChange(*BtnParent, *button);
	auto& list = at<ScrollView>("activitylist");
	Rect window = list.object().localRect();
	// Half the button's height plus a margin of 16. A button 88 high gives 60: with its middle at
	// -280 and the window's lower border at -300, its edge lies at -340 and the list scrolls by
	// -300 + 280 + 60 = 40.
	Vec2 place = list.object().toLocal(button->worldPosition()), half = button->size() / 2 + Vec2 {0, 16};
	if (place.y - half.y < window.min.y) list.scroll({0, window.min.y - place.y + half.y});
	if (place.y + half.y > window.max.y) list.scroll({0, window.max.y - place.y - half.y});
}

// The layout stays until something else is chosen.
void PublicUIActivityPage::LoadOther() {
	PATCHABLE(PublicUIActivityPage::LoadOther, this);
	parentpanel->destroyChildren();
	// The old model went with its layout; until another is added, answers have nothing to build.
	shown = nullptr;
	auto* row = GlobalConfigureTable::ActivityDic.find(ActivityID);
	if (!row) return;
	auto* kind = kindOf(row->model);
	Object* layout = kind ? NoticeBoard::put(kind->layout, *parentpanel) : nullptr;
	// An unknown model, or a layout that can't be put up, still leaves the row's text to read.
	if (!layout) return ShowWords(row->text);
	if (Object* background = layout->find("background_01"))
		if (auto* image = background->get<Image>())
			image->setSprite(ABManager::LoadResSingle<Sprite>("activity", row->background));
	shown = kind->add(*layout);
	shown->Open(*this, *row);
}

// On the sheet for notices: what has no layout of its own.
void PublicUIActivityPage::ShowWords(const std::string& words) {
	if (Object* sheet = NoticeBoard::put("activity_notice", *parentpanel)) NoticeBoard::Read(*sheet, "", "", words);
}

// Null when the event isn't open, and also on the notices tab, where the children are not the
// events' buttons.
Object* PublicUIActivityPage::buttonOf(int activity) const {
	auto place = std::ranges::find(ActivedNum, activity);
	return place == ActivedNum.end() || tabs.current() != Activities
	           ? nullptr
	           : BtnParent->child(size_t(place - ActivedNum.begin()));
}

void PublicUIActivityPage::ShowDots() {
	// Goes over ActivedNum and not Reddot, because ShowDot changes Reddot.
	for (int id : ActivedNum) ShowDot(id, Reddot.contains(id));
}

void PublicUIActivityPage::ShowDot(int activity, bool on) {
	PATCHABLE(PublicUIActivityPage::ShowDot, this, activity, on);
	if (on)
		Reddot.insert(activity);
	else
		Reddot.erase(activity);
	// The set has been changed even if there is no button now, so ShowDots gets it right once the
	// buttons are back.
	if (Object* button = buttonOf(activity)) button->at("xiaohongdian").setActive(on);
}

void PublicUIActivityPage::Shade(bool on) {
	if (gameObject) at("Image").setActive(on);
}
