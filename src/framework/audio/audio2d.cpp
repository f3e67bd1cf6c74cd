/*
 * Plays music on one player and sound effects on another, with clips that come from the shared
 * AudioCache. create makes the object and calls setup, which must come before all else since the
 * methods use both players unchecked. m_curBgMusicKey names the current track and guards the music
 * calls, while a mark in the cache holds its clip.
 */
#include "framework/audio/audio2d.h"

#include "engine/core/app.h"
#include "engine/core/patch.h"

namespace {
// The page name under which the current track is marked in the cache, so that its clip doesn't
// count as free of pages.
constexpr std::string_view retainer = "music";
}

Audio2D& Audio2D::create(std::shared_ptr<AudioCache> audioCache) {
	auto& audio = App::instance().root().addChild("audio").add<Audio2D>();
	audio.setup(std::move(audioCache));
	return audio;
}

void Audio2D::setup(std::shared_ptr<AudioCache> audioCache) {
	m_initedAudioCache = std::move(audioCache);
	m_bgMusicPlayer = &object().addChild("musicPlayer").add<AudioPlayer>();
	m_bgMusicPlayer->setLoop(true);
	m_sfxPlayer = &object().addChild("soundPlayer").add<AudioPlayer>();
}

void Audio2D::playMusic(std::string_view audioPath) {
	PATCHABLE(Audio2D::playMusic, this, audioPath);
	// This also keeps markPageUse from throwing, as it would for a track that is marked already.
	if (audioPath == m_curBgMusicKey) return;
	if (!m_curBgMusicKey.empty()) m_initedAudioCache->unmarkPageUse(retainer, m_curBgMusicKey);
	m_curBgMusicKey = audioPath;
	// The mark loads the clip, and usePageScopeAudio only finds what has an entry, so the mark
	// must come first.
	m_initedAudioCache->markPageUse(retainer, audioPath);
	m_bgMusicPlayer->stop();
	m_bgMusicPlayer->setClip(m_initedAudioCache->usePageScopeAudio(retainer, audioPath));
	m_bgMusicPlayer->play();
	if (m_appPutBackground) m_bgMusicPlayer->pause();  // it waits for the player
}

void Audio2D::playNoMusic() {
	PATCHABLE(Audio2D::playNoMusic, this);
	if (m_curBgMusicKey.empty()) return;
	// The mark is removed while the key still names the track.
	m_initedAudioCache->unmarkPageUse(retainer, m_curBgMusicKey);
	m_curBgMusicKey.clear();
	m_bgMusicPlayer->stop();
	m_bgMusicPlayer->setClip(nullptr);
}

void Audio2D::pauseMusic() {
	PATCHABLE(Audio2D::pauseMusic, this);
	if (!m_curBgMusicKey.empty()) m_bgMusicPlayer->pause();
}

void Audio2D::resumeMusic() {
	PATCHABLE(Audio2D::resumeMusic, this);
	if (!m_curBgMusicKey.empty()) m_bgMusicPlayer->resume();
}

void Audio2D::playSoundGlobal(std::string_view audioPath) {
	PATCHABLE(Audio2D::playSoundGlobal, this, audioPath);
	if (auto clip = m_initedAudioCache->useGlobalSound(audioPath)) m_sfxPlayer->playOnce(clip);
}

// Unlike playSoundGlobal this loads nothing: a clip without an entry in the cache stays silent.
void Audio2D::playSoundPageScope(std::string_view instanceID, std::string_view audioPath) {
	PATCHABLE(Audio2D::playSoundPageScope, this, instanceID, audioPath);
	if (auto clip = m_initedAudioCache->usePageScopeAudio(instanceID, audioPath)) m_sfxPlayer->playOnce(clip);
}

void Audio2D::setMusicEnable(bool on) {
	PATCHABLE(Audio2D::setMusicEnable, this, on);
	// Switching off keeps the key and the mark, so switching on plays the same track without
	// loading it again.
	if (m_curBgMusicKey.empty()) return;
	if (on)
		m_bgMusicPlayer->play();
	else
		m_bgMusicPlayer->stop();
}

void Audio2D::setSoundEnable(bool on) {
	PATCHABLE(Audio2D::setSoundEnable, this, on);
	// Switching on needs no step, since sounds start one by one.
	if (!on) m_sfxPlayer->stop();
}

void Audio2D::setBgMusicLoop(bool on) {
	m_bgMusicPlayer->setLoop(on);
}
void Audio2D::setBgMusicVol(float volume) {
	m_bgMusicPlayer->setVolume(volume);
}
float Audio2D::getBgMusicVol() {
	return m_bgMusicPlayer->volume();
}
void Audio2D::setSoundVol(float volume) {
	m_sfxPlayer->setVolume(volume);
}
float Audio2D::getSoundVol() {
	return m_sfxPlayer->volume();
}

void Audio2D::OnAppPause(bool paused) {
	// A repeated report is dropped, so pause and resume alternate. playMusic reads the flag too,
	// and holds a track that is set while the app is away.
	if (paused == m_appPutBackground) return;
	m_appPutBackground = paused;
	if (paused) {
		m_sfxPlayer->pause();
		pauseMusic();
	} else {
		m_sfxPlayer->resume();
		resumeMusic();
	}
}
