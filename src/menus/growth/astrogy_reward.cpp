/*
 * Runs a points bar with three chests. Begin clears the last round, Settrans notes the points to
 * come and ShowData brings the server's total and chest states. Showanimation then sends the
 * gained number flying through fenshuTX, which calls Shownum on landing; that starts FenshuMove,
 * which counts the total up and moves the bar and lights chests on the way. The flag isComing
 * links these steps: while it is set, ShowData holds the new points back from the display.
 */
#include "growth/astrogy_reward.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "net/http_client.h"
#include "net/records/heroes.h"
#include "tables/global_configure_table.h"
#include "widgets/notices.h"
#include "widgets/public_ui_reward_page.h"

namespace {

constexpr int chests = 3;
constexpr std::string_view total = "value/total/num", gain = "value/num", shine = "diban/ban_03";

std::string partOf(int chest, std::string_view what) {
	return fmt::format("rewords/0{}/{}", chest, what);
}

}  // namespace

void AstrogyReward::Awake() {
	PATCHABLE(AstrogyReward::Awake, this);
	part(gain).setActive(false);
	object().at<Image>("value").setEnabled(false);
	for (int chest = 1; chest <= chests; ++chest) {
		onClick(object(), partOf(chest, "box"), [this, chest] { Claim(chest); });
		object().at<Button>(partOf(chest, "box")).setFeedback(false);
		ShowChest(chest, Ahead);
	}
	ShowBar(0, false);
}

int AstrogyReward::threshold(int chest) {
	auto* row = GlobalConfigureTable::AstrologyBoxDic.find(chest);
	return row ? row->score : 0;
}

// Points that were on their way are in the answer.
void AstrogyReward::Begin() {
	PATCHABLE(AstrogyReward::Begin, this);
	isDrawn = isComing = false;
	if (auto* flight = part(gain).get<fenshuTX>()) flight->setEnabled(false);
	part(gain).setActive(false);
	part(shine).setActive(false);
	object().at<Image>("value").setEnabled(false);
}

void AstrogyReward::ShowData(int points, const std::string& Receive) {
	PATCHABLE(AstrogyReward::ShowData, this, points, Receive);
	auto states = splitText(Receive, ':');
	for (size_t i = 0; i < str.size(); ++i)
		str[i] = i < states.size() ? parseInt(states[i]).value_or(Ahead) : int(Ahead);
	integral = points;
	GlobalVariables::starfirst = false;
	// The first call after Begin draws in any case. A later one during the gain only stores the
	// states, which Claim will check.
	if (std::exchange(isDrawn, true) && isComing) return;  // the count-up will show them
	// With a total of 120 and 50 on their way, the display starts at 70 and the count-up adds the
	// rest.
	int known = isComing ? std::max(0, points - addscore) : points;
	part(total).getOrAdd<FenshuMove>().Show(known);
	ShowBar(known, known > threshold(chests));
	for (int chest = 1; chest <= chests; ++chest) ShowChest(chest, State(str[size_t(chest - 1)]));
}

void AstrogyReward::ShowBar(int points, bool isFull) {
	PATCHABLE(AstrogyReward::ShowBar, this, points, isFull);
	constexpr float bottom = -177, height = 348, top = 180;
	int most = threshold(chests);
	float filled = most > 0 ? std::min(1.f, float(points) / float(most)) : 0;
	object().at<Image>("diban/ban_02").setFillAmount(filled);
	// The knob follows the fill: half full gives -177 + 174 = -3. A full bar has its own position,
	// a little above the 171 that the sum would give.
	part("slinke").setLocalPosition({0, isFull ? top : bottom + filled * height});
	part("slinke").setActive(points > 0);
}

// --- chests ---

void AstrogyReward::ShowChest(int chest, State state) {
	PATCHABLE(AstrogyReward::ShowChest, this, chest, state);
	part(partOf(chest, "dh_firstpay2")).setActive(state == Full);
	part(partOf(chest, "num")).setActive(state != Emptied);
	object().at<Image>(partOf(chest, "box")).setGrey(state == Emptied);
	object().at<Button>(partOf(chest, "box")).setInteractable(state == Full);
}

// Lighting and unlocking are separate: a chest lights up when the running number passes it, but
// opens to clicks only when the count has ended.
void AstrogyReward::Light(int chest) {
	PATCHABLE(AstrogyReward::Light, this, chest);
	part(partOf(chest, "dh_firstpay2")).setActive(true);
}

void AstrogyReward::Unlock(int chest) {
	PATCHABLE(AstrogyReward::Unlock, this, chest);
	object().at<Button>(partOf(chest, "box")).setInteractable(true);
}

void AstrogyReward::Claim(int chest) {
	PATCHABLE(AstrogyReward::Claim, this, chest);
	// The button alone doesn't decide; the state last sent by the server must be Full as well.
	if (str[size_t(chest - 1)] == Full) UIRoot::Instance->start(Ask(Ref<AstrogyReward>(this), chest), "Claim");
}

Routine AstrogyReward::Ask(Ref<AstrogyReward> bar, int chest) {
	ReqThirdBoxReward request {.stage = 3, .box_num = chest};
	auto answer = co_await HttpClient::Call<RespThirdBoxReward>("/unbox", request);
	// The bar may be gone by the time the answer arrives. The routine runs on UIRoot, so it goes
	// on without it and has to look before touching it.
	if (!bar) co_return;
	if (answer.code != 200) {
		logWarning("chest {} didn't open: {}", chest, answer.code);
		NoticeUtils::PromptTip(bar->object(), codeText(answer.code));
	} else if (!answer.fragment.empty()) {
		UIPage::ShowPage<PublicUIRewardPage>(answer.fragment);
		bar->str[size_t(chest - 1)] = Emptied;
		bar->ShowChest(chest, Emptied);
	}
}

// --- new points ---

void AstrogyReward::Settrans(Object& from, int boxid, int style) {
	PATCHABLE(AstrogyReward::Settrans, this, from, boxid, style);
	auto* row = GlobalConfigureTable::astrologysDic.find(boxid);
	transfor = from;
	// Style 1 brings the row's score once, any other five times: a score of 10 gives 50. An
	// unknown box brings 0.
	addscore = row ? row->score * (style == 1 ? 1 : 5) : 0;
	isComing = true;
	object().at<Text>(gain).setText(fmt::format("+{}", addscore));
}

void AstrogyReward::Showanimation() {
	PATCHABLE(AstrogyReward::Showanimation, this);
	if (!isComing || !transfor) return;
	part(gain).setActive(true);
	auto& flight = part(gain).getOrAdd<fenshuTX>();
	flight.setEnabled(true);
	flight.POs(*transfor, *this);
}

void AstrogyReward::Shownum() {
	PATCHABLE(AstrogyReward::Shownum, this);
	isComing = false;
	SoundPlay::share_bounceDigital();
	part(total).getOrAdd<FenshuMove>().WashOK(addscore);
	part(shine).setActive(true);
	object().at<Image>("value").setEnabled(true);
	// A glow still running from an earlier gain would otherwise switch this one off too soon.
	stopRoutine("HideGlow");
	start(HideGlow(), "HideGlow");
}

Routine AstrogyReward::HideGlow() {
	co_await seconds(1);
	part(gain).setActive(false);
	co_await seconds(1);
	part(shine).setActive(false);
	object().at<Image>("value").setEnabled(false);
}

void fenshuTX::Awake() {
	PATCHABLE(fenshuTX::Awake, this);
	// The resting place is noted before a flight moves the object; POs turns it into a world
	// position anew for each flight.
	home = object().localPosition();
}

void fenshuTX::POs(Object& from, AstrogyReward& bar) {
	PATCHABLE(fenshuTX::POs, this, from, bar);
	astrogyreward = bar;
	trans = object().parent()->toWorld(home);
	EXPv3 = from.worldPosition();
	i = 0;
	way = 0;
	isMove = false;
	object().setWorldPosition(EXPv3);
}

void fenshuTX::Update() {
	PATCHABLE(fenshuTX::Update, this);
	// The number rests at its start for 24 updates and is free to move from the 25th.
	if (++i > 24) isMove = true;
}

void fenshuTX::FixedUpdate() {
	PATCHABLE(fenshuTX::FixedUpdate, this);
	constexpr float step = .02f, speed = .8f;
	if (!isMove) return;
	// Each step covers .02 * .8 = .016 of the way, so a flight takes 63 steps; the cap makes it
	// land exactly on the target.
	way = std::min(1.f, way + step * speed);
	object().setWorldPosition(EXPv3 + (trans - EXPv3) * way);
	if (way < 1) return;
	setEnabled(false);
	if (astrogyreward) astrogyreward->Shownum();
}

void FenshuMove::Show(int points) {
	PATCHABLE(FenshuMove::Show, this, points);
	wOK = false;
	shown = points;
	object().get<Text>()->setText(std::to_string(points));
}

void FenshuMove::WashOK(int points) {
	PATCHABLE(FenshuMove::WashOK, this, points);
	wOK = true;
	str = points;
	older = shown;
}

void FenshuMove::Update() {
	PATCHABLE(FenshuMove::Update, this);
	constexpr int few = 10;
	auto* bar = object().getInParents<AstrogyReward>();
	if (!wOK || !bar) return;
	++i;
	int end = older + str;
	if (shown < end) {
		// Gains below 10 go up by 1 on every second update, larger ones by 2 on each.
		if (str < few && i < 2) return;
		shown += str < few ? 1 : 2;
		i = 0;
	} else {
		// Steps of 2 can overshoot: from 70 with 15 to add, the number reaches 86 and is set back
		// to 85 here.
		shown = end;
		wOK = false;
	}
	object().get<Text>()->setText(std::to_string(shown));
	for (int chest = 1; chest <= chests; ++chest) {
		int mark = AstrogyReward::threshold(chest);
		// Chests passed before this gain are left out. With wOK cleared on the last update, those
		// newly reached are unlocked then.
		if (shown < mark || older >= mark) continue;
		bar->Light(chest);
		if (!wOK) bar->Unlock(chest);
	}
	bar->ShowBar(shown, shown >= AstrogyReward::threshold(chests));
}
