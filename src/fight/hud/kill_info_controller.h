#pragma once

#include <array>

#include "hud/rolling_number.h"

// How often the local player won, lost and helped.
class KillInfoController : public Component {
public:
	void UpdateKill(int kill) { shown[0]->Show(kill); }
	void UpdateKilled(int killed) { shown[1]->Show(killed); }
	void UpdateAssists(int assists) { shown[2]->Show(assists); }

private:
	void Awake() override;
	std::array<Ref<RollingNumber>, 3> shown;
};
