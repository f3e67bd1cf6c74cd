#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/component.h"
#include "engine/platform/sound.h"
#include "framework/audio/audio_cache.h"

// Everything the player hears: one looping track of music, and any number of sound effects over it.
// Callers name what they want through MusicPlay and SoundPlay.
class Audio2D : public Component {
public:
	static Audio2D& create(std::shared_ptr<AudioCache> audioCache);

	// The track that plays already goes on as it is.
	void playMusic(std::string_view audioPath);
	void playNoMusic();
	void pauseMusic();
	void resumeMusic();
	void playSoundGlobal(std::string_view audioPath);
	void playSoundPageScope(std::string_view instanceID, std::string_view audioPath);

	// These act at the moment of the call: a track started later plays all the same.
	void setMusicEnable(bool on);
	void setSoundEnable(bool on);

	void setBgMusicLoop(bool on);
	void setBgMusicVol(float volume);
	float getBgMusicVol();
	void setSoundVol(float volume);
	float getSoundVol();

	const std::string& currentMusic() const { return m_curBgMusicKey; }
	AudioPlayer& musicPlayer() { return *m_bgMusicPlayer; }
	AudioPlayer& soundPlayer() { return *m_sfxPlayer; }

private:
	void setup(std::shared_ptr<AudioCache> audioCache);
	void OnAppPause(bool paused) override;

	std::shared_ptr<AudioCache> m_initedAudioCache;
	Ref<AudioPlayer> m_bgMusicPlayer, m_sfxPlayer;
	std::string m_curBgMusicKey;  // empty when no music is set
	bool m_appPutBackground = false;
};
