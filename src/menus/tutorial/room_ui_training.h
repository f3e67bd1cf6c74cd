#pragma once

#include "framework/pages/ui_page.h"

// The Chalk Yard: the way to the lessons and to practice, and two boxes for those who have finished them.
class RoomUITraining : public UIPage {
public:
	RoomUITraining();
	~RoomUITraining() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void Hide() override;
	void CatchUp() override;

private:
	class Controller;
	enum BoxState { Locked, Claimable, Claimed };
	BoxState stateOf(int box) const;
	void Show(int box);
	void ShowProgress();
	void PointAtNext();
	void Open(std::string_view button, bool on);
	void Leave();
	void Practise();

	Ref<Object> DifficultyChoice;
	int refused = 0;  // the box that the server kept shut when it was last tapped: it isn't pointed at again
	std::unique_ptr<Controller> m_controller;
};
