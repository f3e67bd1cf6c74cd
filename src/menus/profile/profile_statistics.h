#pragma once

#include <memory>

#include "engine/core/component.h"
#include "framework/controls/tab_control.h"
#include "net/records/social.h"

// What the player has done so far, on the own profile: in the league, in Last Light, and season by season. Each of the
// three is asked for when it is opened.
class ProfileStatistics : public Component {
public:
	void refreshData(int type, const RespThirdUserInfo& answer);

private:
	class Controller;
	void Awake() override;
	void Start() override;
	void OnEnable() override;
	void Open(int type);
	void ShowSeasons(Object& item, const std::vector<JsonUserInfo1>& seasons, const std::vector<JsonUserInfo1>& best);

	std::shared_ptr<Controller> m_controller;
	Ref<TabControl> tabControl;
	int type_data = 0;  // of the shown one
	bool isStarted = false;
};
