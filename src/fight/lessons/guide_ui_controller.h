#pragma once

#include "engine/canvas/widgets.h"
#include "match/layers.h"
#include "widgets/guide_talk.h"

class RoleBarController;

// Runs a training battle: row after row of the guide table, each of which says, shows or wants something. When a
// chapter is over, it goes on with the next one, or home.
//
// What the rows do is in guide_steps.cpp.
class GuideUIController : public Component {
public:
	void next();
	const ValGuide* current() const { return val_guide; }  // none while a chapter is reported

private:
	enum Hint { None, Joystick, Lock, Attack, Flash, Skill };
	struct Kind;
	static const Kind kinds[];

	void Start() override;
	void Update() override;
	void UpdateData();
	void init();
	void load(const ValGuide& row);
	void endChapter();
	void beginChapter();
	void skip();
	void Pressed(Hint hint);
	void ask();     // whether he wants to leave
	void tuichu();  // leaves the battle for home
	RoleBarController& own() const;
	RoleBarController* opponent(int id) const;
	void LoadBoxes();

	// --- when a row begins ---
	void Dialogue(const ValGuide& row);
	void PointAt(const ValGuide& row);
	void ShowTask(const ValGuide& row);
	void zuobiao(const ValGuide& row);
	void ShowBoxes(const ValGuide& row);
	void Introduce(const ValGuide& row);
	void EndFirst(const ValGuide& row);
	void EndSecond(const ValGuide& row);
	void AddThird(const ValGuide& row);
	void ReviveThird(const ValGuide& row);
	void PutPickups(const ValGuide& row);
	void Pan(const ValGuide& row);
	void nothing(const ValGuide&) {}

	// --- whether it is done, asked in every frame ---
	bool hasWalked(const ValGuide& row);
	bool hasScore(const ValGuide& row);
	bool isThere(const ValGuide& row);
	bool hasHitBoxes(const ValGuide& row);
	bool isFirstDown(const ValGuide& row);
	bool isThirdDown(const ValGuide& row);
	bool hasLevel(const ValGuide& row);
	bool hasPanned(const ValGuide& row);
	bool atOnce(const ValGuide& row);

	void showCount(const ValGuide& row, int count);
	bool isDown(int role);
	bool isShown();  // the close look at what has just happened is over
	Object& mark(Vec2 at);
	Object& pickup(std::string_view bundle, std::string_view asset, Vec2 at);
	void markBoxes();
	void pointArrow();
	void pointToBox();
	void leadTo(const Object* thing);
	void heal();
	void putOpponents();
	void showResult(const ValGuide& row, int opponent, int kills);
	void endPan();

	Ref<GameController> gameController;
	Ref<Object> gameUI, arrow, renwukuang, hint;
	Ref<GuideTalk> talk;
	const ValGuide* val_guide = nullptr;  // the running row
	int step = 0;
	Hint haveTarget = None;  // what he is shown and shall use
	int64_t startTime = 0;

	std::vector<Ref<Object>> fences;                            // zhalan
	std::vector<Ref<Object>> marks;                             // of the running row, on the map
	std::vector<std::pair<Ref<Object>, Ref<Object>>> boxMarks;  // a box and the arrow over it
	std::vector<Ref<Object>> bottles;                           // that make a spell stronger
	Ref<Object> healing;      // at the first opponent, who recovers as long as it is there
	double healed = 0;        // seconds since it gave something
	Vec2 walkedFrom, target;  // map units
	std::vector<Vec2> way;    // where the view has still to go
	double waited = 0;        // seconds for something that only pleases the eye
};
