#pragma once

#include "engine/core/component.h"
#include "tables/rows/events_rows.h"

// Something to take for signing in: a day of the week, or a reward for so many days in all.
class UISignInAdd : public Component {
public:
	// One of the first two. The day, 1 to 7, belongs to the week's row.
	void Refresh(const ValSignInAdd* val_signInAdd, const ValSignIn7* val_signIn, int day);
	void Mark();      // it can be taken now
	void ableGrey();  // it was taken
	void disGrey();
	bool isMarked() const;

	std::string st_reward;  // "1:100043:500"
	const ValSignInAdd* data_signInAdd = nullptr;
	int m_day = 0;

private:
	void Grey(bool on);
};
