#pragma once

#include <array>
#include <string>

#include "engine/canvas/widgets.h"

// The week's star points: a bar, and three chests beside it. New points fly there from the card whose box was opened.
class AstrogyReward : public Component {
public:
	void Begin();  // the page is shown: the next answer draws everything
	void ShowData(int points, const std::string& Receive);
	void Settrans(Object& from, int boxid, int style);  // so many points will come from there
	void Showanimation();                               // now
	void Shownum();                                     // they have arrived

	// Of bar and counter.
	void ShowBar(int points, bool isFull);
	static int threshold(int chest);  // 1 to 3
	void Light(int chest);            // it has been reached
	void Unlock(int chest);           // and may be tapped

private:
	enum State { Ahead, Full, Emptied };
	void Awake() override;
	void ShowChest(int chest, State state);
	void Claim(int chest);
	static Routine Ask(Ref<AstrogyReward> bar, int chest);
	Routine HideGlow();
	Object& part(std::string_view path) const { return object().at(path); }

	int integral = 0;
	std::array<int, 3> str {};  // the chests' states
	int addscore = 0;
	bool isComing = false, isDrawn = false;
	Ref<Object> transfor;
};

// The new points' way to the bar.
class fenshuTX : public Component {
public:
	void POs(Object& from, AstrogyReward& bar);

private:
	void Awake() override;
	void Update() override;
	void FixedUpdate() override;
	Vec2 home, EXPv3, trans;
	int i = 0;
	float way = 0;
	bool isMove = false;
	Ref<AstrogyReward> astrogyreward;
};

// The total counts up; the bar and the chests follow.
class FenshuMove : public Component {
public:
	void Show(int points);
	void WashOK(int gain);

private:
	void Update() override;
	int str = 0, older = 0, shown = 0, i = 0;
	bool wOK = false;
};
