#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

// Tells the player that the connection to the game servers is lost for good, or that the server has sent them away:
// back to the login page, or quit. A scene switch that takes it along doesn't spare the player the answer; the result
// of a match does that was only late.
class DisconnectedUIPlane : public Component {
public:
	// Over a match's battle screen or the menus. There is only one.
	static void Show(Object& parent);

private:
	void Awake() override;
	void Update() override;
	void OnDestroy() override;
	void Language();
	void Confirm();
	void Cancel();
	void Goon();

	static inline Ref<DisconnectedUIPlane> shown;
	bool missesResult = false, isSettled = false;
};
