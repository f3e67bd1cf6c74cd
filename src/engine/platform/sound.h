#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/core/component.h"

// Plays one clip of its own, looping or not, and any number of overlapping one-shots. Without a sound device it
// keeps the same state and stays silent.
class AudioPlayer : public Component {
public:
	void setClip(AssetPtr<AudioClip> clip);
	const AssetPtr<AudioClip>& clip() const { return current; }
	void play();  // from the start, or on from a pause
	void pause();
	void stop();
	bool isPlaying() const { return playing; }
	void playOnce(const AssetPtr<AudioClip>& clip);

	void setLoop(bool on);
	bool isLoop() const { return loop; }
	void setVolume(float volume);  // 0 to 1
	float volume() const { return loudness; }

private:
	void OnDestroy() override;
	AssetPtr<AudioClip> current;
	bool playing = false, paused = false, loop = false;
	float loudness = 1;
	int channel = -1;
};
