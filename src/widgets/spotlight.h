#pragma once

#include <optional>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

// Everything is dark but one thing, to which an arrow points: only what lies in the light can be tapped. The light
// follows its target, and the cover goes by itself when the target is hidden or gone; while the target can't be tapped,
// since a notice lies over it or it waits for an answer, it isn't dark. So nobody is ever shut in.
// Where a caption, a ribbon or the cap of a key hangs over the target's edge, its child "lit" is as large as both.
// There is one at a time: a new one takes the place of the last.
class Spotlight : public Component {
public:
	struct Look {
		bool arrow = true;
		float turn = 0;  // of the arrow, in degrees; 0 points down from above. Without room there, from opposite
		Vec2 move;       // of the arrow, from its place at the target
		std::optional<Vec2> size;  // of the light; that of the target when left out
		Vec2 shift;                // of the light, from the target's middle
		bool blocks = true;        // taps outside the light
		bool darkens = true;       // false where the rest is to be read
		Ref<Object> over;  // what is darkened; the whole screen when left out. In a fight that moves with the player
	};
	static Spotlight& pointAt(Object& target) { return pointAt(target, Look()); }
	static Spotlight& pointAt(Object& target, Look look);
	static void end();
	static Spotlight* current();  // none while nothing is pointed at

	Object* target() const { return aim.get(); }

private:
	void LateUpdate() override;
	bool isFree(Vec2 middle) const;
	Ref<Object> aim;
	Look look;
	float blocked = 0;  // seconds for which the target can't be reached
};
