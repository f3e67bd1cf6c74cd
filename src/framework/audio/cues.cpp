/*
 * Defines the cue functions by macro, each passing its clip's name to the shared Audio2D through
 * music or sound, and doing nothing while there is none.
 */
#include "framework/audio/cues.h"

#include "engine/core/patch.h"
#include "framework/audio/audio2d.h"
#include "framework/state/saved_context.h"

namespace {
// Silent before start-up has made the players.
void music(std::string_view clip) {
	if (SavedContext::s_audio2D) SavedContext::s_audio2D->playMusic(clip);
}
void sound(std::string_view clip) {
	if (SavedContext::s_audio2D) SavedContext::s_audio2D->playSoundGlobal(clip);
}
}  // namespace

// The clip's name is given whole here, with its prefix, and no list in the header supplies it.
#define MUSIC_CUE(name, clip)       \
	void MusicPlay::name() {        \
		PATCHABLE(MusicPlay::name); \
		music(clip);                \
	}
MUSIC_CUE(main_login, "yy_main_login")
MUSIC_CUE(kof, "turning_point")
MUSIC_CUE(login, "yy_main_interface")
MUSIC_CUE(fight_map1, "yy_fight_map1")
MUSIC_CUE(fight_map2, "yy_fight_map2")
MUSIC_CUE(fight_map3, "yy_fight_map3")
MUSIC_CUE(fight_map4, "yy_fight_map4")
#undef MUSIC_CUE

void MusicPlay::pause() {
	PATCHABLE(MusicPlay::pause);
	if (SavedContext::s_audio2D) SavedContext::s_audio2D->pauseMusic();
}

void MusicPlay::resume() {
	PATCHABLE(MusicPlay::resume);
	if (SavedContext::s_audio2D) SavedContext::s_audio2D->resumeMusic();
}

// Adjacent literals join, so each clip must be a literal: btnClick plays "yx_share_dianJiAnNiu".
#define CUE(name, clip)             \
	void SoundPlay::name() {        \
		PATCHABLE(SoundPlay::name); \
		sound("yx_" clip);          \
	}
SOUND_CUES(CUE)
#undef CUE
