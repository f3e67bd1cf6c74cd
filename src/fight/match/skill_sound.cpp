/*
 * Plays the clip on the first update after each enabling, if the spell is less than 640 units
 * across and 360 up or down from the main role.
 */
#include "match/skill_sound.h"

#include "framework/audio/audio2d.h"
#include "framework/state/saved_context.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"

void SkillSound::Update() {
	// The flag falls before the checks, so a cue that fails them is dropped and not played later.
	if (!std::exchange(isNew, false) || !SavedContext::s_audio2D) return;
	auto* game = object().getInParents<GameController>();
	if (!game || !game->mainController) return;
	constexpr Vec2 sight {640, 360};
	Vec2 away = object().localPosition() - game->mainController->object().localPosition();
	if (std::abs(away.x) < sight.x && std::abs(away.y) < sight.y) SavedContext::s_audio2D->playSoundGlobal(clip);
}
