#include "map_tools/camera_follower.h"

#include "engine/canvas/keys.h"
#include "engine/canvas/screen.h"
#include "engine/core/app.h"
#include "engine/core/object.h"

// As a match begins: with the map's lower left corner in that of the screen.
void CameraFollower::Start() {
	object().setLocalPosition(Canvas::reference * .5f);
}

void CameraFollower::Update() {
	Vec2 way {Keys::axis("Horizontal"), Keys::axis("Vertical")};
	object().setWorldPosition(object().worldPosition() + way * (float(speed) * float(App::instance().deltaTime())));
}
