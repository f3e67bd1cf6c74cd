// What the rows of a lesson's script do: how they begin, and when they are done.

#include "engine/contacts/collider.h"
#include "framework/utils/text.h"
#include "framework/utils/time_utils.h"
#include "hud/battle.h"
#include "lessons/guide_ai_controller.h"
#include "lessons/guide_ui_controller.h"
#include "match/animator_controller.h"
#include "match/buff_effect_controller.h"
#include "match/place.h"
#include "match/role_bar_controller.h"
#include "match/window_controller.h"
#include "widgets/reward_text.h"
#include "widgets/spotlight.h"

using G = GlobalVariables;
using Match = MapDataContent;

namespace {

constexpr int firstOpponent = 1001, secondOpponent = 1002;

// "680,2240;2280,2240" gives two places. An entry with fewer than two numbers becomes (0, 0)
// instead of being dropped, so the later ones keep their index, which PutPickups() relies on.
std::vector<Vec2> placesOf(std::string_view text) {
	std::vector<Vec2> places;
	for (auto entry : splitText(text, ';')) {
		auto numbers = splitText(entry, ',');
		places.push_back(numbers.size() < 2
		                     ? Vec2 {}
		                     : Vec2 {float(parseInt(numbers[0]).value_or(0)), float(parseInt(numbers[1]).value_or(0))});
	}
	return places;
}

int numberOf(const ValGuide& row) {
	return std::atoi(row.value.c_str());
}

// Whether the end of a battle is paid for: the first time that its last chapter counts.
bool hasReward(int chapter) {
	// Without skipping, chapters are done in order and only the one after G::guide pays. With
	// skipping, G::guides lists the finished ones: "1,2,4" pays for 3, but not for 4.
	if (G::guidetype != G::skipped) return G::guide + 1 == chapter;
	auto done = splitText(G::guides, ',');
	return std::ranges::count(done, std::to_string(chapter)) == 0;
}

}  // namespace

// A row without a second part waits for a button.
struct GuideUIController::Kind {
	int type;
	void (GuideUIController::*begin)(const ValGuide& row);
	bool (GuideUIController::*isDone)(const ValGuide& row) = nullptr;
	bool endsWithCloseLook = false;  // of something that has just happened, during which the view stands still
};
const GuideUIController::Kind GuideUIController::kinds[] = {
    {1, &GuideUIController::Dialogue},
    {3, &GuideUIController::PointAt, &GuideUIController::hasWalked},
    {4, &GuideUIController::ShowBoxes, &GuideUIController::hasScore, true},
    {5, &GuideUIController::zuobiao, &GuideUIController::isThere},
    {6, &GuideUIController::ShowBoxes, &GuideUIController::hasHitBoxes},
    {9, &GuideUIController::Introduce},
    {10, &GuideUIController::ShowTask, &GuideUIController::isFirstDown, true},
    {11, &GuideUIController::EndFirst},
    {12, &GuideUIController::AddThird, &GuideUIController::isThirdDown, true},
    {13, &GuideUIController::ShowTask, &GuideUIController::hasLevel},
    {15, &GuideUIController::ReviveThird, &GuideUIController::atOnce},
    {16, &GuideUIController::ShowTask, &GuideUIController::isThirdDown, true},
    {17, &GuideUIController::EndSecond},
    {29, &GuideUIController::PutPickups, &GuideUIController::atOnce},
    {30, &GuideUIController::Pan, &GuideUIController::hasPanned, true},
    {31, &GuideUIController::nothing, &GuideUIController::atOnce},  // the view is back already
};

void GuideUIController::load(const ValGuide& row) {
	PATCHABLE(GuideUIController::load, this, row);
	// Set before begin runs, and begin comes last: it may call next(), which loads the following
	// row inside this call. Anything done after it would work on a row that is already over.
	val_guide = &row;
	for (auto& fence : fences)
		if (fence) fence->setActive(row.locker == 1);
	auto* kind = std::ranges::find(kinds, row.type, &Kind::type);
	// The row stays current in spite of this, and UpdateData() passes over it in a later frame, so
	// an unknown type doesn't stop the lesson.
	if (kind == std::end(kinds)) return logError("row {} of the lessons is of no kind", row.id);
	(this->*kind->begin)(row);
}

void GuideUIController::UpdateData() {
	PATCHABLE(GuideUIController::UpdateData, this);
	if (!val_guide || !Match::isGame || !gameController || !gameController->mainPlayer) return;
	heal();
	auto* kind = std::ranges::find(kinds, val_guide->type, &Kind::type);
	if (kind == std::end(kinds)) return next();
	// The other kinds need the flag: isShown() takes it as a sign to go on, and hasPanned() holds
	// it up while the view travels.
	if (!kind->endsWithCloseLook) G::guidefirst = false;  // the view follows the player
	if (kind->isDone && (this->*kind->isDone)(*val_guide)) next();
}

// The row still lasts until UpdateData() asks, so load() returns before the next one begins.
bool GuideUIController::atOnce(const ValGuide&) {
	return true;
}

// --- words ---

void GuideUIController::Dialogue(const ValGuide& row) {
	PATCHABLE(GuideUIController::Dialogue, this, row);
	// With nothing to show there would be no button to press, and the lesson would stand still.
	if (!talk->Show(row)) return next();
	// He sees what is being spoken of.
	if (row.step == 1 && row.guide == G::Attack) mark({315, 1820});
	// The marks belong to this row; init() removes them when the next one comes.
	if (row.step == 1 && row.guide == G::Items) mark({2335, 2585});
}

void GuideUIController::Introduce(const ValGuide& row) {
	PATCHABLE(GuideUIController::Introduce, this, row);
	auto* card = GlobalConfigureTable::GetGuideIntroduce(numberOf(row));
	// Without a card the panel isn't opened, so its button couldn't end the row.
	if (!card) return next();
	Object& panel = object().at("GuideUIView");
	panel.setActive(true);
	setText(panel, "text_title", card->name);
	setText(panel, "ban_menu/text_view", card->text);
	panel.at<Image>("ban_menu/tu_icon").setSprite(ABManager::LoadResSingle<Sprite>("magic", card->icon_bottle));
}

void GuideUIController::ShowTask(const ValGuide& row) {
	PATCHABLE(GuideUIController::ShowTask, this, row);
	renwukuang->setActive(!row.target.empty());
	setText(*renwukuang, "Text", row.target);
	// Emptied here because only some kinds call showCount(); the others would show the numbers of
	// an earlier row.
	for (auto part : {"targettext", "shuliang"}) setText(*renwukuang, part, "");
}

void GuideUIController::showCount(const ValGuide& row, int count) {
	int goal = numberOf(row);
	// Capped at the goal: 7 of 5 reads "5" and "/5".
	setText(*renwukuang, "targettext", std::to_string(std::min(count, goal)));
	setText(*renwukuang, "shuliang", fmt::format("/{}", goal));
}

// --- one control after the other ---

void GuideUIController::PointAt(const ValGuide& row) {
	PATCHABLE(GuideUIController::PointAt, this, row);
	haveTarget = Hint(numberOf(row));
	// Taken when the row begins, as hasWalked() measures the straight distance from here, not the
	// length of the path.
	walkedFrom = gameController->mainPlayer->localPosition();
	static constexpr std::string_view controls[] = {"",           "JoyControl", "btn_change",
	                                                "btn_pugong", "btn_flash",  "btn_skill_01"};
	// The names above are indexed by Hint and must keep its order. A number outside this range is
	// passed over before it can reach the array.
	if (haveTarget < Joystick || haveTarget > Skill) return next();
	// Start() hides the usable flash button and shows the other in its place; they change places
	// for this row, and Pressed() changes them back.
	if (haveTarget == Flash) {
		gameUI->at("btn_flash").setActive(true);
		gameUI->at("btn_flash1").setActive(false);
	}
	Object& control = gameUI->at(controls[haveTarget]);
	Spotlight::Look look;
	look.over = object().at("light");
	Spotlight::pointAt(control, look);
	hint->setActive(true);
	setText(*hint, "Text", row.target_button);
}

// Whoever has keys needs no stick.
bool GuideUIController::hasWalked(const ValGuide&) {
	constexpr float someSteps = 60;
	// PointAt rows for the other controls get false here each frame and end through Pressed()
	// alone.
	return haveTarget == Joystick && (gameController->mainPlayer->localPosition() - walkedFrom).length() > someSteps;
}

void GuideUIController::Pressed(Hint pressed) {
	PATCHABLE(GuideUIController::Pressed, this, pressed);
	// The buttons report every press for the whole lesson. init() sets haveTarget to None, so
	// outside their own row the presses change nothing.
	if (haveTarget != pressed) return;
	if (pressed == Flash) {
		for (auto [effect, at] : {std::pair("100153_in", Vec2 {1650, 2108}), {"100153_off", Vec2 {2025, 2208}}}) {
			Object& light = placeAsset("skills", effect, *gameController->skillPanel);
			light.setLocalPosition(at);
			light.setActive(true);
			light.getOrAdd<AnimatorController>();
		}
		gameUI->at("btn_flash").setActive(false);
		gameUI->at("btn_flash1").setActive(true);
	}
	next();
}

// --- places ---

Object& GuideUIController::mark(Vec2 at) {
	Object* arrow = ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/GuideUI/guide_dh_jiantou",
	                                                         *gameController->effectPanel);
	// If the prefab can't be made, an empty child takes its place, so callers always get an object
	// to position and to keep.
	Object& made = arrow ? *arrow : gameController->effectPanel->addChild("mark");
	made.setLocalPosition(at);
	// Kept in marks, and so destroyed by init() at the end of the row.
	marks.emplace_back(made);
	return made;
}

// Something that waits for the player's feet.
Object& GuideUIController::pickup(std::string_view bundle, std::string_view asset, Vec2 at) {
	// Not entered in marks: the caller decides how long it lasts. zuobiao() ties it to the row,
	// while PutPickups() lets it outlast its own.
	Object& made = placeAsset(bundle, asset, *gameController->magicPanel);
	auto& edge = made.getOrAdd<CircleCollider>();
	edge.setTrigger(true);
	edge.setRadius(60);
	made.add("SuodingController");
	made.setLocalPosition(at);
	made.setActive(true);
	return made;
}

void GuideUIController::zuobiao(const ValGuide& row) {
	PATCHABLE(GuideUIController::zuobiao, this, row);
	ShowTask(row);
	// Cleared before the new trigger is placed; a touch left over from earlier would end the row
	// at once.
	G::isTriggerEnter = false;
	target = placesOf(row.value).front();
	marks.emplace_back(pickup("roles", "fight_tu_suoding", target));
	if (G::currentguide == G::Items) marks.emplace_back(pickup("fight_item", "icon_100041", target));
	mark(target + Vec2 {0, 40});
	arrow->setActive(true);
	pointArrow();
}

void GuideUIController::pointArrow() {
	Vec2 here = gameController->mainPlayer->localPosition(), to = (target - here).normalized();
	// The angle is counted from straight up, counterclockwise: a target above gives 0, one to the
	// right -90, one to the left 90.
	arrow->setRotation(std::atan2(to.x, to.y) * -180 / std::numbers::pi_v<float>);
	// The arrow stands on the side of the player that faces the target.
	arrow->setLocalPosition({here.x < target.x ? 95.f : -95.f, -50});
}

bool GuideUIController::isThere(const ValGuide& row) {
	// Arrival is decided by this flag alone; no distance is measured here, so the arrow just keeps
	// turning until it is set.
	if (!G::isTriggerEnter) {
		pointArrow();
		return false;
	}
	G::isTriggerEnter = false;
	// The opponent's healing goes with its effect, as heal() works only while this reference holds
	// something.
	if (healing) healing->destroy();
	constexpr int bread = 3, hotTea = 12;
	if (G::currentguide == G::Items && row.step == bread) {
		// He is filled up to his maximum even if the effect's data can't be found; only the show
		// depends on it.
		own().UpdateHp(0, own().GetData().maxHp);
		auto* magic = GlobalConfigureTable::magics.find(hotTea);
		auto* effect = Match::GetMagicEffect(hotTea, 1);
		if (magic && effect) own().GetBuffEffectController().LoadSkillEffect(hotTea, 1, *magic, *effect);
	}
	return true;
}

// --- boxes ---

void GuideUIController::ShowBoxes(const ValGuide& row) {
	PATCHABLE(GuideUIController::ShowBoxes, this, row);
	ShowTask(row);
	// Score rows mark boxes in one chapter only. In the others boxMarks stays empty, and
	// hasScore() doesn't look at it.
	if (row.type == 6 || G::currentguide == G::Strength) markBoxes();
}

void GuideUIController::markBoxes() {
	// Each mark is held twice: here beside its box, so that it can go with it, and in marks, so
	// that init() removes what is left.
	for (auto& [id, box] : gameController->boxList)
		if (box) boxMarks.emplace_back(box, mark(box->localPosition() + Vec2 {45, 110}));
}

// A box stands as long as it has its collider; the object alone doesn't count. Marks of fallen
// boxes are destroyed on the way, so the loop must not stop at the first one standing. An empty
// list counts as all gone.
static bool areAllGone(std::vector<std::pair<Ref<Object>, Ref<Object>>>& boxes) {
	bool isOneThere = false;
	for (auto& [box, mark] : boxes) {
		bool stands = box && box->get<BoxCollider>();
		if (!stands && mark) mark->destroy();
		isOneThere |= stands;
	}
	return !isOneThere;
}

// The arrow leads to the next box that is out of sight; to begin with, to the one beside the gate.
void GuideUIController::pointToBox() {
	Vec2 here = gameController->mainPlayer->localPosition();
	Object* next = nullptr;
	for (auto& [box, mark] : boxMarks) {
		// A box without a mark has fallen, so areAllGone() has to run first in the same frame.
		if (!mark || !box) continue;
		// While G::num is 0 the first box in the list stays the choice; after the first hit the
		// nearest one wins.
		if (!next || (G::num && (box->localPosition() - here).length() < (next->localPosition() - here).length()))
			next = box.get();
	}
	leadTo(next);
	// Whoever forgets to aim needn't be stuck here.
	constexpr float near = 350;
	// Only while he has no target of his own and the box is nearer than 350 units, so a choice he
	// has made is left alone.
	if (next && !own().GetData().lookAtId && (next->localPosition() - here).length() < near)
		gameController->changeLock = true;
}

void GuideUIController::leadTo(const Object* thing) {
	constexpr Vec2 inSight {450, 240};  // the screen is wide, and what is said of the duel lies along its upper edge
	Vec2 way = thing ? thing->localPosition() - gameController->mainPlayer->localPosition() : Vec2 {};
	// Without a thing the way is (0, 0), which hides the arrow, and the return below comes before
	// the pointer is used. A box 500 to the left shows it; one 400 to the right and 200 up
	// doesn't.
	arrow->setActive(std::abs(way.x) > inSight.x || std::abs(way.y) > inSight.y);
	if (!arrow->isActive()) return;
	target = thing->localPosition();
	pointArrow();
}

bool GuideUIController::hasHitBoxes(const ValGuide& row) {
	showCount(row, G::num);
	// Asked before the count is compared, because the call also clears away marks that
	// pointToBox() reads next.
	bool none = areAllGone(boxMarks);
	pointToBox();
	// It ends as well when no marked box is left, or a goal of 5 with 4 boxes could never be
	// reached.
	if (G::num < numberOf(row) && !none) return false;
	// Both are global and would otherwise count on into the next row with boxes.
	G::num = G::boxId = 0;
	return true;
}

bool GuideUIController::hasScore(const ValGuide& row) {
	auto& me = own().GetData();
	showCount(row, me.score);
	// Elsewhere the score alone decides, without a close look, and the view stays with the player.
	if (G::currentguide != G::Strength) {
		G::guidefirst = false;
		return me.score >= numberOf(row);
	}
	// Called for the marks it removes; whether boxes are left doesn't matter for the score.
	areAllGone(boxMarks);
	pointToBox();
	if (me.score < numberOf(row)) {
		G::guidefirst = false;
		return false;
	}
	if (!isShown()) return false;  // he has just grown strong
	G::num = G::boxId = 0;
	return true;
}

// --- opponents ---

bool GuideUIController::isShown() {
	// True as soon as G::guidefirst is set, or after 5 seconds without it. Each call adds the time
	// of a frame, and only init() sets waited back, so ask once a frame and only after the goal is
	// reached.
	constexpr double enough = 5;
	waited += App::instance().deltaTime();
	if (!G::guidefirst && waited < enough) return false;
	G::guidefirst = false;
	return true;
}

bool GuideUIController::isDown(int role) {
	auto* other = opponent(role);
	// An opponent who isn't there counts as beaten, so a row can't wait for him forever.
	return !other || other->GetData().hp < 1;
}

bool GuideUIController::isFirstDown(const ValGuide&) {
	// The order matters: the other way round the 5 seconds would run while he is still standing.
	return isDown(firstOpponent) && isShown();
}

bool GuideUIController::isThirdDown(const ValGuide& row) {
	bool down = isDown(secondOpponent);
	// Written each frame from his state, as 1 or 0, so it falls back to 0 if he stands up again.
	own().GetData().kill = down;
	showCount(row, down);
	// A flag set during the fight would end the close look in the very frame he falls.
	if (!down) G::guidefirst = false;
	return down && isShown();
}

void GuideUIController::AddThird(const ValGuide& row) {
	PATCHABLE(GuideUIController::AddThird, this, row);
	ShowTask(row);
	putOpponents();
}

void GuideUIController::ReviveThird(const ValGuide&) {
	putOpponents();
}

// The one who comes later: he joins, or stands up again.
void GuideUIController::putOpponents() {
	PATCHABLE(GuideUIController::putOpponents, this);
	constexpr int x = 190'500, y = 245'000, pace = 3;
	// If he is already known he is reused: switched on, moved and revived. A second role with the
	// same id is never made here.
	if (auto* there = opponent(secondOpponent)) {
		there->object().setActive(true);
		MoveData place;
		place.mx = float(x), place.my = float(y);
		there->Revive(place);
		there->GetData().v = pace;
	} else {
		auto rows = GlobalConfigureTable::LoadResource<PlayerData>("val_playerdata");
		// The third row is his pattern. Without it nobody joins, isThirdDown() then finds no
		// opponent, and the lesson goes on after the close look.
		if (rows.size() < 3) return logError("nobody is there to practise with");
		// A copy of his own, since the rows are gone when this function ends.
		auto third = std::make_shared<PlayerData>(rows[2]);
		third->id = secondOpponent;
		third->x = x, third->y = y, third->v = pace;
		Match::players.push_back(third);
		gameController->GetBuildController().RoleClone(third);
	}
	// Every role but the player's gets the controller; getOrAdd keeps one that is there already,
	// so calling this again doesn't double it.
	for (auto& [id, role] : gameController->playersDic)
		if (role && id != gameController->mainData->id) role->getOrAdd<GuideAIController>();
	G::isAdd = 1;
	// Looked up again, because he may have been made just now, and may still be missing.
	if (auto* third = opponent(secondOpponent))
		G::ainickname = third->GetData().nickname, G::aihead = third->GetData().head;
}

bool GuideUIController::hasLevel(const ValGuide& row) {
	int level = own().GetData().magicLev;
	showCount(row, level);
	// The first bottle still there leads the arrow, in the order they were placed, not by
	// distance. Once none is left the row ends whatever the level, as nothing remains to raise it
	// with here.
	auto next = std::ranges::find_if(bottles, [](auto& bottle) { return bool(bottle); });
	leadTo(next == bottles.end() ? nullptr : next->get());
	return level >= numberOf(row) || next == bottles.end();
}

void GuideUIController::PutPickups(const ValGuide& row) {
	PATCHABLE(GuideUIController::PutPickups, this, row);
	auto places = placesOf(row.coord_npc);
	if (G::currentguide == G::Spells) {
		pickup("fight_item", "icon_100049", places.front());
		if (auto* other = opponent(firstOpponent)) healing = placeAsset("skills", "buff_healing", other->object());
	}
	if (G::currentguide != G::StrongerSpells) return;
	// hasLevel() compares the level itself with the goal, so it has to begin at 0.
	own().GetData().magicLev = 0;
	// Only the places with index 4 to 6 are for bottles: 5 places give one bottle, 7 or more give
	// three.
	for (size_t i = 4; i < std::min<size_t>(places.size(), 7); ++i) {
		Object& item = pickup("fight_item", "icon_100056", places[i]);
		// Not in marks: this row is over at once, and init() would take the bottles away before
		// the player could reach them.
		bottles.emplace_back(item);
		// The arrow is a child of its bottle and goes with it.
		if (Object* arrow =
		        ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/GuideUI/guide_dh_jiantou", item))
			arrow->setLocalPosition({0, 90});
	}
}

void GuideUIController::heal() {
	auto* other = healing ? opponent(firstOpponent) : nullptr;
	// The time runs only while there is an effect and someone to heal, and starts from 0 after
	// each sip, so sips are at least a second apart.
	if (!other || (healed += App::instance().deltaTime()) < 1) return;
	healed = 0;
	constexpr int sip = 150;
	auto& data = other->GetData();
	// With 900 of 1000 he gets 100, not 150. At 0 he gets nothing, or he would rise again after he
	// was beaten.
	if (data.hp > 0) other->UpdateHp(0, std::min(data.hp + sip, data.maxHp));
}

// --- the view travels ---

void GuideUIController::Pan(const ValGuide&) {
	PATCHABLE(GuideUIController::Pan, this);
	// In other chapters the way stays empty, and hasPanned() ends the row the first time it is
	// asked.
	if (G::currentguide == G::Walk) way = {{680, 2240}, {2280, 2240}};
	if (G::currentguide == G::Traps) way = {{2080, 2540}, {150, 1990}};
	gameUI->at("zhezhao").setActive(true);
	// Nothing is drawn in while the view is away; endPan() puts the usual range back.
	Match::realMagnetRang = 0;
}

bool GuideUIController::hasPanned(const ValGuide&) {
	G::guidefirst = true;  // the view leaves the player
	Object& view = *object().parent();
	constexpr float pace = 400, near = 30;
	if (!way.empty()) {
		Vec2 left = way.front() - view.localPosition();
		// Within 30 units a point counts as reached, and the next frame heads for the following
		// one. Steps are cut to what is left, so a slow frame can't overshoot. The 1600 units of
		// the first chapter's second leg take about 4 s.
		if (left.length() <= near)
			way.erase(way.begin());
		else
			view.setLocalPosition(view.localPosition() +
			                      left.normalized() * std::min(left.length(), pace * App::instance().deltaTime()));
	}
	if (way.empty()) endPan();
	// Always false, since endPan() has already called next(); true would make UpdateData() call it
	// again and lose a row.
	return false;
}

// Arrived, or the player has seen enough.
void GuideUIController::endPan() {
	PATCHABLE(GuideUIController::endPan, this);
	// Also reached by a press on the cover, with points still left; they must not carry over into
	// a later pan.
	way.clear();
	gameUI->at("zhezhao").setActive(false);
	Match::realMagnetRang = Match::magnetRang;
	G::guidefirst = false;
	next();
}

// --- the end ---

void GuideUIController::EndFirst(const ValGuide& row) {
	PATCHABLE(GuideUIController::EndFirst, this, row);
	// Without a reward there is no result to show, and the match is left at once.
	if (!hasReward(G::Spells)) return tuichu();
	showResult(row, firstOpponent, 1);
}

void GuideUIController::EndSecond(const ValGuide& row) {
	PATCHABLE(GuideUIController::EndSecond, this, row);
	if (!hasReward(G::StrongerSpells)) return tuichu();
	showResult(row, secondOpponent, 2);
}

// No server says how it went.
void GuideUIController::showResult(const ValGuide& row, int opponentId, int kills) {
	PATCHABLE(GuideUIController::showResult, this, row, opponentId, kills);
	constexpr int plainFrame = 1;
	auto line = [this](const PlayerData& player) {
		FightData line;
		line.uid = player.uid;
		line.nickname = player.nickname;
		line.head = player.head;
		line.headframe = plainFrame;
		if (auto* outfit = GlobalConfigureTable::GetGlobalById(ItemKind::Collection, player.skin))
			line.hero = outfit->rel;
		line.score = player.guidScore;
		// Milliseconds to whole seconds: 95,400 becomes 95.
		line.keepTime = int((TimeUtils::GetServerTime() - startTime) / 1000);
		return line;
	};
	MatchResult result;
	// A reference into the list, to be used before the opponent is added: growing the list may
	// move its entries.
	auto& me = result.userList.emplace_back(line(own().GetData()));
	me.kill = kills, me.KDA = "10", me.gRanking = 1;
	if (auto* other = opponent(opponentId)) {
		auto& theirs = result.userList.emplace_back(line(other->GetData()));
		theirs.dead = kills, theirs.KDA = "6", theirs.gRanking = 2;
	}
	if (auto reward = readReward(row.reward)) result.reward.push_back({reward->m_surface, reward->id, reward->m_count});
	Match::result = std::move(result);
	// From here on no row is running. Together with isGame below, this keeps UpdateData() and
	// next() from going on behind the result.
	val_guide = nullptr;
	object().setActive(false);
	gameUI->at("btn_flash1").setActive(false);  // it would lie over the result
	Match::isGame = false;
	Match::isResult = Match::isReceiveResult = true;
}
