/*
 * Shows the days of the week and the rewards for the total of signed days, and claims them by a
 * tap. Refresh and CatchUp ask for the state, and onRefresh greys what is taken and marks what can
 * be taken. A tap goes through RefreshDesc to the controller and, once granted, ends in Taken,
 * which shows the reward. Days and totals share the type UISignInAdd and are told apart by
 * data_signInAdd. During the guide's lesson the page also points at today's item, and then at the
 * way out.
 */
#include "events/public_ui_sign_in_page.h"

#include <set>

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "net/page_controller.h"
#include "net/records/events.h"
#include "widgets/home_guide.h"
#include "widgets/public_ui_reward_page.h"

class PublicUISignInPage::Controller : public PageController<PublicUISignInPage> {
public:
	using PageController::PageController;

	void reqThirdGetData() {
		PATCHABLE(PublicUISignInPage::Controller::reqThirdGetData, this);
		// A refusal is swallowed: what was drawn before stays, without a message.
		request("/getdata", ReqThirdGetData {.signIn = 1}, &Controller::OnData).onRefused([](int) {});
	}
	void reqThirdSignin(UISignInAdd& item) {
		PATCHABLE(PublicUISignInPage::Controller::reqThirdSignin, this, item);
		request("/signin", ReqThirdSignin7 {}, &Controller::OnSigned, Ref(item)).lock(*item.object().get<Button>());
	}
	void reqThirdSigninAdd(UISignInAdd& item) {
		PATCHABLE(PublicUISignInPage::Controller::reqThirdSigninAdd, this, item);
		request("/signinadd", ReqThirdSigninAdd {.day = item.data_signInAdd->day}, &Controller::OnAdded, Ref(item))
		    .lock(*item.object().get<Button>());
	}

private:
	void OnData(const RespThirdGetData& answer) {
		if (!answer.signInData.empty()) m_iview->onRefresh(Utils::StringToT<JsonThirdSignInData>(answer.signInData));
	}
	void OnSigned(const RespThirdSignin7&, Ref<UISignInAdd> item) {
		m_iview->Taken(*item);
		// Signing raises the total as well, so the new state is fetched to mark a reward that this
		// day may have opened.
		reqThirdGetData();
	}
	void OnAdded(const RespThirdSigninAdd&, Ref<UISignInAdd> item) { m_iview->Taken(*item); }
};

PublicUISignInPage::PublicUISignInPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "NoHotFix/publicRes/prefabs/PublicUI/PublicUISignInPage";
	// Added once for the page's lifetime, so it also runs when a reward is closed elsewhere;
	// PointAtWayOut checks for that.
	PublicUIRewardPage::closing.add(this, &PublicUISignInPage::PointAtWayOut);
	PATCHABLE_CONSTRUCTOR(PublicUISignInPage);
}
PublicUISignInPage::~PublicUISignInPage() = default;

void PublicUISignInPage::Awake(Object& go) {
	PATCHABLE(PublicUISignInPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);

	auto bind = [this](Object& object) {
		auto& item = object.getOrAdd<UISignInAdd>();
		::onClick(object, "", [this, &item] { RefreshDesc(item); });
		return &item;
	};
	Items.clear();
	// The layout's own item is just a mould: it stays hidden, and each row of the table gets a
	// copy.
	Object& first = at("content/Panels/Viewport/Content/item");
	first.setActive(false);
	for (auto& row : GlobalConfigureTable::signInAddDic) {
		Object& object = instantiate(first, first.parent());
		object.setActive(true);
		Items.push_back(bind(object));
		Items.back()->Refresh(&row, nullptr, 0);
	}
	for (size_t i = 0; i < days.size(); ++i) days[i] = bind(at(fmt::format("content/day_group/day_item{}", i)));
	// Fills the days from an empty state, so that they aren't bare until the first answer.
	ShowWeek({});
	onClick("content/btn_back", this, &PublicUISignInPage::Back);
}

void PublicUISignInPage::Refresh() {
	PATCHABLE(PublicUISignInPage::Refresh, this);
	haveGuide = false;
	isNew = true;
	CatchUp();
}

void PublicUISignInPage::CatchUp() {
	PATCHABLE(PublicUISignInPage::CatchUp, this);
	m_controller->reqThirdGetData();
}

// --- what was signed ---

void PublicUISignInPage::onRefresh(const JsonThirdSignInData& state) {
	PATCHABLE(PublicUISignInPage::onRefresh, this, state);
	setText("MainUITips/text_tishi",
	        fmt::format("{}: <color=#45F0FFFF>{}</color>", textOf("PopupRoot_diYi240"), state.signInAdd));
	ShowWeek(state);
	// With signIn7 at "1100000" the first 0 is at index 2. If today isn't signed yet, days 0 and 1
	// turn grey and 2 is marked. If it is, sign_day steps back to 1, and 0 and 1 are grey. Without
	// a 0 it starts at 0, which a signed day turns into the last one.
	auto firstOpen = state.signIn7.find('0');
	sign_day = firstOpen < days.size() ? int(firstOpen) : 0;
	bool isSigned = state.isSignIn != 0;
	if (isSigned && --sign_day < 0) sign_day = int(days.size()) - 1;  // the week was filled today
	for (int i = 0; i < sign_day; ++i) days[size_t(i)]->ableGrey();
	if (isSigned)
		days[size_t(sign_day)]->ableGrey();
	else
		days[size_t(sign_day)]->Mark();
	ShowRewards(state);
	JoinGuide();
}

// The table's weeks follow each other; past the last one it stays.
void PublicUISignInPage::ShowWeek(const JsonThirdSignInData& state) {
	auto& weeks = GlobalConfigureTable::signIn7Dic;
	// Weeks count from 1, so reward 0 shows week 1. In a table of 4 weeks, reward 6 looks for 7,
	// finds nothing and shows 4.
	auto* week = weeks.find(state.reward + 1);
	if (!week) week = weeks.find(int(weeks.size()));
	for (int i = 0; i < int(days.size()); ++i) days[size_t(i)]->Refresh(nullptr, week, i + 1);
}

void PublicUISignInPage::ShowRewards(const JsonThirdSignInData& state) {
	PATCHABLE(PublicUISignInPage::ShowRewards, this, state);
	std::set<int> taken;
	for (auto day : splitText(state.signInAddIndex, ',')) taken.insert(parseInt(day).value_or(0));
	int done = 0;  // up to the first one that is still to take
	for (int i = 0; auto& item : Items) {
		int day = item->data_signInAdd->day;
		// Cleared first, because later answers draw on the same items again.
		item->disGrey();
		if (taken.contains(day)) {
			item->ableGrey();
			// Grows only until the first gap: taken, taken, open, taken gives 2, and the list
			// opens two steps down.
			done += done == i;
		} else if (day <= state.signInAdd)
			item->Mark();
		++i;
	}
	// Later answers leave the list where the player has scrolled it; Refresh sets isNew again.
	if (!std::exchange(isNew, false)) return;
	auto& list = at<ScrollView>("content/Panels");
	list.setPosition({0, 1});
	// The step is measured from the items' positions, so they have to be laid out first.
	list.contentObject()->get<Layout>()->refresh();
	if (Items.size() > 1) {
		float step = std::abs(Items[0]->object().position().y - Items[1]->object().position().y);
		list.scroll({0, step * float(done)});
	}
}

// --- taking something ---

void PublicUISignInPage::RefreshDesc(UISignInAdd& item) {
	PATCHABLE(PublicUISignInPage::RefreshDesc, this, item);
	constexpr int notYet = 1018;
	if (isLesson()) {
		if (allguide) allguide->StopPointing();
		// Keeps JoinGuide from pointing at something while the reward is still to be shown and
		// closed.
		haveGuide = true;
	}
	// m_day counts from 1 and sign_day from 0, so today is sign_day + 1. Once signed, today is no
	// longer marked and a tap on it does nothing; a later day brings the words for notYet.
	if (item.data_signInAdd)
		m_controller->reqThirdSigninAdd(item);
	else if (item.m_day == sign_day + 1 && item.isMarked())
		m_controller->reqThirdSignin(item);
	else if (item.m_day > sign_day + 1)
		toast().showToast(codeText(notYet));
}

void PublicUISignInPage::Taken(UISignInAdd& item) {
	PATCHABLE(PublicUISignInPage::Taken, this, item);
	item.ableGrey();
	ShowPage<PublicUIRewardPage>(item.st_reward);
}

// To the lobby, or to the tasks that led here, which may be done now.
void PublicUISignInPage::Back() {
	PATCHABLE(PublicUISignInPage::Back, this);
	Hide();
	if (isLesson()) {
		if (allguide) {
			allguide->StopPointing();
			allguide->Guide();
		}
	}
	bool isTask = !currentPageNodes().empty() && currentPageNodes().back()->isActive();
	ShowPage(isTask ? currentPageNodes().back()->name : "MainUIPage");
}

// --- the lesson about it ---

bool PublicUISignInPage::isLesson() const {
	return GlobalVariables::guide == HomeGuide::SignIn;
}

void PublicUISignInPage::JoinGuide() {
	PATCHABLE(PublicUISignInPage::JoinGuide, this);
	if (!isLesson()) return;
	Object* canvas = gameObject->parent()->parent();
	// Looked up again with each answer during the lesson; without the lobby's guide there is
	// nothing to join.
	Object* home = canvas ? canvas->find("Home") : nullptr;
	allguide = home ? home->get<HomeGuide>() : nullptr;
	if (!allguide) return;
	if (haveGuide) return;  // until the reward is closed
	auto& today = *days[size_t(sign_day)];
	// Once today is signed there is nothing left to tap here, so the lesson goes on to the way
	// out.
	today.isMarked() ? allguide->PointAt(today.object()) : PointAtWayOut();
}

void PublicUISignInPage::PointAtWayOut() {
	PATCHABLE(PublicUISignInPage::PointAtWayOut, this);
	// allguide is set by JoinGuide, so it can still be null if a reward closes before the first
	// answer.
	if (isLesson() && isActive() && allguide) allguide->PointAt(at("content/btn_back"), {.turn = 90});
}
