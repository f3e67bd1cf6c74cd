#pragma once

#include <unordered_map>

#include "engine/core/component.h"
#include "engine/core/object.h"

// The map around the local player, who is always in its middle: team-mates, the strongest player, the boss and an open
// crystal mine. What is farther away than it reaches is cut off at its edge.
class MiniMapController : public Component {
public:
	void ShowYj(bool isok) { showYjDh = isok; }  // a crystal mine has opened, or is empty

private:
	void Awake() override;
	void OnEnable() override { start(UpdatePlayer()); }  // also when it is shown again
	Routine UpdatePlayer();
	void Refresh();
	Object& markerOf(const std::string& uid);

	Ref<Object> role, team, mowang, enemy, crystalMine, ground;
	std::unordered_map<std::string, Ref<Object>> roleInverts;  // team-mates' markers by uid
	bool showYjDh = false;
};

// The watch mode's map shows the treasure boxes nearby instead.
class MiniMapWatchController : public Component {
public:
	void HitBox(int boxId);  // it is broken

private:
	void Awake() override;
	void OnEnable() override { start(UpdateBox()); }
	Routine UpdateBox();
	void Refresh();
	Object& markerOf(int boxId);

	Ref<Object> box, ground;
	std::unordered_map<int, Ref<Object>> showBoxList;  // markers by box
	std::vector<Ref<Object>> spare;                    // hidden ones, for boxes that come near
	int range = 0;
};
