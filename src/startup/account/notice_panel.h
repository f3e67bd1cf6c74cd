#pragma once

#include <vector>

#include "framework/framework.h"
#include "tables/rows/common_rows.h"

// The notice board of the title screen: a button for each notice that is running now, and one of them to read.
class NoticePanel : public Component {
public:
	static void BtnChange(Object& par, const Object& child);  // marks one button among all

private:
	void Awake() override;
	void read(const ValAds* notice);
	void addButton(const ValAds& notice);

	Ref<Object> activityBtn, NoticeBtn, parentpanel, BtnParent;
};
