#pragma once

#include <functional>
#include <optional>
#include <string>

#include "widgets/home_guide.h"

struct ValGuide;

// Shows new players around after their lessons: a light on the next button, somebody who speaks, a task. Each stage has
// its rows in the guide table, and the pages it leads through call it where their part begins or ends. Nothing of it
// holds a player: taps beside the light count, and what isn't there is passed over.
class AllGuide : public HomeGuide {
public:
	void JudgeGuide() override;
	void Explain(int guide) override;
	void PointAt(Object& target, const Spotlight::Look& look = {}) override;
	void StopPointing() override;
	void StopExplaining() override;
	void GoOn(int step) override;
	void NextStep() override;
	void Guide(std::function<void()> next = nullptr) override;

private:
	struct Kind;
	static const Kind kinds[];

	void Awake() override;
	void Update() override;

	// --- the rows ---
	void JudgeDialogue();
	bool hasEnded();
	void Talk(const ValGuide& row);
	void LightArea(const ValGuide& row);
	void ShowTask(const ValGuide& row);
	void LightWayOut(const ValGuide& row);
	void OpenDetails(const ValGuide& row);
	void LightStep(const ValGuide& row);
	void OpenHelp(const ValGuide& row);
	void SkipTalk();

	// --- what it shows ---
	void LoadGuidePanel();
	void ClosePanel();
	void Light(Object& target, const Spotlight::Look& look);
	void Lead(std::string path, Spotlight::Look look = {});
	// When the button isn't there, the page goes without it; or the lobby does, also once the server has told what is
	// open to the player, and the stage is over.
	enum Otherwise { Nothing, NextRow, EndStage };
	Routine LeadTo(std::function<Object*()> find, Spotlight::Look look, Otherwise otherwise);
	Object* find(std::string_view path) const;
	Object* lobby() const;  // while it is shown
	bool isAtWork() const;

	void Report(bool goesOn);
	Routine SendGuidePost(int done, bool goesOn);

	Ref<Object> panel;   // with the talk and the task
	Ref<Object> ground;  // the page that the panel lies on, and goes with
	std::string area;    // where the light falls when the talk is over
	int begun = 0;       // the stage that the lobby has begun
	bool toBox = false;  // before the first duel the light falls on the yard and on the duel in turn
	static inline std::pair<std::string, int> heard;  // who has heard the words of which stage to their end
	std::optional<int> before;                        // where the player was when something else had to be explained
	bool isReporting = false;
	std::function<void()> afterReport;
};
