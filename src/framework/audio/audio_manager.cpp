/*
 * Passes volumes and switches on to the shared Audio2D and writes them to the preferences. Volumes
 * are read back from the players, switches from the preferences, so setupAudio must run once the
 * players exist or they lack the remembered volumes. The setters use SavedContext::s_audio2D
 * unchecked, so it has to be set before they are called.
 */
#include "framework/audio/audio_manager.h"

#include <string_view>

#include "engine/core/patch.h"
#include "engine/platform/preferences.h"
#include "framework/audio/audio2d.h"
#include "framework/state/saved_context.h"

namespace {
constexpr std::string_view musicOn = "pref_audio_music_en", musicVolume = "pref_audio_music_val",
                           soundOn = "pref_audio_sound_en", soundVolume = "pref_audio_sound_val";

void saveVolume(std::string_view key, float volume) {
	Preferences::setFloat(key, volume);
	Preferences::saveSoon();
}
// The switch is stored as 1 or 0, which the readers compare with 1.
void saveSwitch(std::string_view key, bool on) {
	Preferences::setInt(key, on);
	Preferences::saveSoon();
}
}  // namespace

void AudioManager::setupAudio(Audio2D& audio2D) {
	// With nothing saved yet, music starts at 0.7 and sound at 0.5.
	audio2D.setBgMusicVol(Preferences::getFloat(musicVolume, 0.7f));
	audio2D.setSoundVol(Preferences::getFloat(soundVolume, 0.5f));
}

void AudioManager::setMusicVol(float volume) {
	PATCHABLE(AudioManager::setMusicVol, volume);
	SavedContext::s_audio2D->setBgMusicVol(volume);
	saveVolume(musicVolume, volume);
}

float AudioManager::getMusicVol() {
	PATCHABLE(AudioManager::getMusicVol);
	return SavedContext::s_audio2D->getBgMusicVol();
}

void AudioManager::setSoundVol(float volume) {
	PATCHABLE(AudioManager::setSoundVol, volume);
	SavedContext::s_audio2D->setSoundVol(volume);
	saveVolume(soundVolume, volume);
}

float AudioManager::getSoundVol() {
	PATCHABLE(AudioManager::getSoundVol);
	return SavedContext::s_audio2D->getSoundVol();
}

// Acts on the current track and saves the choice, which isMusicEnable then reports.
void AudioManager::setMusicEnable(bool on) {
	PATCHABLE(AudioManager::setMusicEnable, on);
	SavedContext::s_audio2D->setMusicEnable(on);
	saveSwitch(musicOn, on);
}

bool AudioManager::isMusicEnable() {
	PATCHABLE(AudioManager::isMusicEnable);
	// A missing entry reads as on. A stored value other than 1 reads as off.
	return Preferences::getInt(musicOn, 1) == 1;
}

void AudioManager::setSoundEnable(bool on) {
	PATCHABLE(AudioManager::setSoundEnable, on);
	SavedContext::s_audio2D->setSoundEnable(on);
	saveSwitch(soundOn, on);
}

// Answers from the preferences alone, so it works before the players exist.
bool AudioManager::isSoundEnable() {
	PATCHABLE(AudioManager::isSoundEnable);
	return Preferences::getInt(soundOn, 1) == 1;
}
