/*
 * Shows the achievements as lines of ten on the left and a single one on the right, with its
 * progress and reward. Nearly everything on the right goes through setDest, which also redraws the
 * list, while Show takes in the server's progress and decides whether to stay on the shown
 * achievement or lead on to the one its line has come to. Claiming shows the reward, steps forward
 * and asks for the progress again. Ids are taken to run from 1 without gaps, and the arithmetic on
 * lines and neighbours depends on it.
 */
#include "quests/achievement_ui_page.h"

#include "framework/utils/text.h"
#include "widgets/own_player.h"
#include "widgets/widgets.h"

namespace {

constexpr int tiers = 10;  // in a line

SpritePtr picture(const ValAchieve& row) {
	return ResourceMgr::Instance().Load<Sprite>("NoHotFix/privateRes/images/achievement/" + row.icon);
}

// The finished ids come as one comma-separated text. Without a line, nothing is claimed, and a
// piece that isn't a number matches no id.
bool isClaimed(const JsonAchieve* line, int id) {
	auto ids = splitText(line ? std::string_view(line->finish) : std::string_view(), ',');
	return std::ranges::any_of(ids, [&](auto text) { return parseInt(text) == id; });
}

}  // namespace

class AchievementUIPage::Controller : public PageController<AchievementUIPage> {
public:
	using PageController::PageController;

	void reqThirdAchieve() {
		forget("/achieve");  // an older answer doesn't know of the latest reward
		request("/achieve", ReqThirdAchieve {}, &Controller::OnAchieve);
	}
	void reqThirdAchieveWard(int id, Selectable& button) {
		request("/achievereward", ReqThirdAchieveWard {.sid = id}, &Controller::OnClaimed, id).lock(button);
	}

private:
	void OnAchieve(const RespThirdAchieve& answer) {
		std::vector<JsonAchieve> lines;
		if (readJson(answer.achieve, lines)) m_iview->Show(std::move(lines));
	}
	// Claimed has to come first: it sets leadsOn, which the answer to the new request then uses up
	// in Show.
	void OnClaimed(const RespThirdAchieveWard&, int id) {
		m_iview->Claimed(id);
		reqThirdAchieve();
	}
};

AchievementUIPage::AchievementUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/AchieveUI/AchieveUIPage";
	PATCHABLE_CONSTRUCTOR(AchievementUIPage);
}

AchievementUIPage::~AchievementUIPage() = default;

void AchievementUIPage::Awake(Object& go) {
	PATCHABLE(AchievementUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	static constexpr Label labels[] = {{"desc/bg_state/bg/tx_condition", "NormalRoot_huoDe"},
	                                   {"desc/bg_state/bg/tx_award", "NormalRoot_daCheng"},
	                                   {"bg/achievement_text_chengjiu", "MainUIPanel_btn_achievement_text"}};
	fillLabels(go, labels);
	onClick("desc/btn_get", this, &AchievementUIPage::Claim);
	onClick("desc/btn_next", [this] { RefreshDesc(true); });
	onClick("desc/btn_front", [this] { RefreshDesc(false); });
	onClick("btn_close", [] { ClosePage(); });

	// The page object can outlive its game object, so the state starts afresh here.
	list_achieve.clear();
	achievement_id = 1;
	std::vector<const ValAchieve*> lines;
	// Takes the first row of each run of equal types, which gives one entry for a line only while
	// the table keeps the rows of a type together.
	for (auto& row : GlobalConfigureTable::valachieves)
		if (lines.empty() || lines.back()->type != row.type) lines.push_back(&row);
	Items.bind(at("bg_panel/panel/Content/item"));
	Items.show(std::move(lines), [this](UIAchievementItem& item, const ValAchieve*& first) {
		// With achievement 14 shown, 13 / 10 and (11 - 1) / 10 are both 1, so the line that begins
		// with 11 is marked.
		bool isChosen = (achievement_id - 1) / tiers == (first->id - 1) / tiers;
		item.Refresh(*this, *first, isChosen, isWaiting(*first));
	});
	setDest(achievement_id);
}

void AchievementUIPage::Refresh() {
	PATCHABLE(AchievementUIPage::Refresh, this);
	// Opening the page leads on to what the line has come to; CatchUp alone keeps the achievement
	// the player is looking at.
	leadsOn = true;
	CatchUp();
}

void AchievementUIPage::CatchUp() {
	PATCHABLE(AchievementUIPage::CatchUp, this);
	m_controller->reqThirdAchieve();
	setText("cp/tx_cp", std::to_string(OwnPlayer::user().m_talent));
}

// --- the lines ---

const JsonAchieve* AchievementUIPage::lineOf(const ValAchieve& row) const {
	// The pointer goes into list_achieve and is no longer valid once Show has replaced the list.
	auto line = std::ranges::find(list_achieve, row.type, &JsonAchieve::type);
	return line == list_achieve.end() ? nullptr : &*line;
}

// What a line has come to: the one after the last claimed, or that one when it ends the line. None claimed: none.
const ValAchieve* AchievementUIPage::current(const ValAchieve& row) const {
	auto* line = lineOf(row);
	int last = line ? parseInt(splitText(line->finish, ',').back()).value_or(0) : 0;
	// The last id in the text counts as the latest. After 13 it gives 14; after 20, which divides
	// by ten, it gives 20 itself, as 21 would belong to the next line.
	return last ? GlobalConfigureTable::GetAchieveInfo(last % tiers ? last + 1 : last) : nullptr;
}

bool AchievementUIPage::isWaiting(const ValAchieve& first) const {
	auto* line = lineOf(first);
	auto* next = current(first);
	if (!next) next = &first;
	// In a finished line current returns an achievement that is already claimed, so the middle
	// test keeps the light off there.
	return line && !isClaimed(line, next->id) && line->hold >= next->count;
}

void AchievementUIPage::Show(std::vector<JsonAchieve> lines) {
	PATCHABLE(AchievementUIPage::Show, this, lines);
	auto* shown = GlobalConfigureTable::GetAchieveInfo(achievement_id);
	// Has to be worked out before the list is replaced, or there would be nothing to compare the
	// new state with.
	bool wasClaimed = shown && isClaimed(lineOf(*shown), achievement_id);
	list_achieve = std::move(lines);
	if (!shown) return;
	if (!wasClaimed && isClaimed(lineOf(*shown), achievement_id)) leadsOn = true;
	// The flag is spent on one answer; later ones stay on the shown achievement unless it has just
	// become claimed.
	std::exchange(leadsOn, false) ? ShowDesc(achievement_id) : setDest(achievement_id);
}

void AchievementUIPage::ShowDesc(int first) {
	PATCHABLE(AchievementUIPage::ShowDesc, this, first);
	auto* row = GlobalConfigureTable::GetAchieveInfo(first);
	auto* next = row ? current(*row) : nullptr;
	// With nothing claimed in the line there is no current one, and the given achievement is
	// shown.
	setDest(next ? next->id : first);
}

// --- one achievement ---

void AchievementUIPage::RefreshDesc(bool isNext) {
	PATCHABLE(AchievementUIPage::RefreshDesc, this, isNext);
	// Stops at both ends of the table but not at those of a line: the next one after 10 is 11.
	setDest(std::clamp(achievement_id + (isNext ? 1 : -1), 1, int(GlobalConfigureTable::valachieves.size())));
}

void AchievementUIPage::setDest(int id) {
	PATCHABLE(AchievementUIPage::setDest, this, id);
	auto* row = GlobalConfigureTable::GetAchieveInfo(id);
	if (!row) return;
	// Set before the list is redrawn, because the row callback from Awake reads it to find the
	// chosen line.
	achievement_id = id;
	Items.refresh();  // the chosen line, and those with something to claim

	setText("desc/tx_title", row->name);
	setText("desc/bg_state/tx_condition", row->condition);
	// A reward can name several items separated by ';'. Here the first one is shown, while Claimed
	// passes on the whole text.
	auto reward = readReward(splitText(row->reward, ';')[0]);
	auto* item = reward ? GlobalConfigureTable::GetGlobalById(reward->m_surface, reward->id) : nullptr;
	setText("desc/bg_state/tx_award", item ? fmt::format("{} x{}", item->name, reward->m_count) : "");
	at<Image>("desc/img_desc").setSprite(picture(*row));

	auto* line = lineOf(*row);
	int hold = line ? line->hold : 0;
	setText("desc/bg_progress/tx_progress", fmt::format("{}/{}", hold, row->count));
	// The max keeps a row with count 0 from dividing by zero.
	at<Image>("desc/bg_progress/img_progress").setFillAmount(float(hold) / float(std::max(1, row->count)));
	// One that isn't reached yet looks so, but may be tapped: the servers say what is missing.
	bool claimed = isClaimed(line, id);
	at<Button>("desc/btn_get").setInteractable(!claimed);
	at<Image>("desc/btn_get").setGrey(claimed || hold < row->count);
	setText("desc/btn_get/img_text", textOf(claimed ? "PublicUIactivityPage_yiLingQu" : "global_lingQu"));
}

void AchievementUIPage::Claim() {
	PATCHABLE(AchievementUIPage::Claim, this);
	m_controller->reqThirdAchieveWard(achievement_id, at<Button>("desc/btn_get"));
}

void AchievementUIPage::Claimed(int id) {
	PATCHABLE(AchievementUIPage::Claimed, this, id);
	if (auto* row = GlobalConfigureTable::GetAchieveInfo(id)) ShowPage<PublicUIRewardPage>(row->reward);
	// The player may have moved on before the answer came, and then the view stays where it is.
	if (achievement_id != id) return;
	// After the tenth of a line this goes to the first of the next, and the coming answer leads on
	// from there to what that line has come to.
	RefreshDesc(true);
	leadsOn = true;
}

// --- a line ---

void UIAchievementItem::Awake() {
	PATCHABLE(UIAchievementItem::Awake, this);
	onClick(object(), "", [this] {
		// Both are unset until Refresh has run for the first time.
		if (page && data) page->ShowDesc(data->id);
	});
}

void UIAchievementItem::Refresh(AchievementUIPage& owner, const ValAchieve& first, bool isChosen, bool isWaiting) {
	PATCHABLE(UIAchievementItem::Refresh, this, owner, first, isChosen, isWaiting);
	page = owner;
	data = &first;
	setDiff(first.dif);
	// Keeps the part before the dot, so "Hunter·1" is titled "Hunter"; a name without one stays
	// whole.
	setText(object(), "tx_title", first.name.substr(0, first.name.find("·")));
	setText(object(), "tx_desc", first.text);
	object().at<Image>("img_icon").setSprite(picture(first));
	object().at("img_active").setActive(isChosen);
	object().at("achiece_dh_light").setActive(isWaiting);
}

void UIAchievementItem::setDiff(int dif) {
	PATCHABLE(UIAchievementItem::setDiff, this, dif);
	// Difficulty 2 lights marks 0 and 1. A value outside 1 to 3 lights none.
	for (int i = 0; i < 3; ++i)
		object().at(fmt::format("bg_difficulty/img_difficulty{}", i)).setActive(dif >= 1 && dif <= 3 && i < dif);
}
