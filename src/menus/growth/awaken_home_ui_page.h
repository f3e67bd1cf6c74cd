#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/pointer.h"
#include "framework/pages/ui_page.h"
#include "growth/garden_mage.h"

// Lets the player drag something larger than the screen.
class MoveGarden : public Component, public PointerHandler {
public:
	void Hold(bool on) { isHeld = on; }  // while a lesson points at something in it
	void Show(const Object& part);       // in the middle, or as near as the edges allow

private:
	void MoveTo(Vec2 at);
	bool wants(PointerStep step) const override { return step == PointerStep::Drag || step == PointerStep::EndDrag; }
	void feel(PointerStep step, const PointerEvent& event) override;
	Vec2 last;  // where the finger was
	bool isDragged = false, isHeld = false;
};

// The Moonwort Garden, where all heroes have their place. The player's own walk about, practise and talk; a tap on one
// leads to his awakening.
class AwakenHomeUIPage : public UIPage {
public:
	AwakenHomeUIPage();
	~AwakenHomeUIPage() override;

	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void LetGo();  // the lesson that held it still is over

private:
	class Controller;
	void ShowHeroes();
	void ContinueGuide();
	void Open(int hero);
	Routine Timer();
	void Talk();  // once a second
	void SayHero();

	// Seconds since a hero or the cat fell silent, and for how long they have been speaking.
	int time1 = 0, time2 = 0, time3 = 0, time4 = 0;
	Ref<GardenMage> speaker;
	bool isCatSpeaking = false;
	bool flag2 = true;  // nobody has set out yet
	std::vector<Ref<GardenMage>> mages;
	std::unique_ptr<Controller> m_controller;
};
