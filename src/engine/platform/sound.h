#pragma once

#include <memory>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/core/component.h"

// Plays one clip of its own, looping or not, and any number of overlapping one-shots. Without a sound device it
// keeps the same state and stays silent.
class AudioPlayer : public Component {
public:
	void setClip(AssetPtr<AudioClip> clip);  // a playing one ends
	const AssetPtr<AudioClip>& clip() const { return current; }
	void play();  // from the start, or on from a pause, one-shots too
	void pause();
	void resume();  // from a pause; what had been stopped stays so
	void stop();
	bool isPlaying() const;                          // its clip or a one-shot can be heard
	double position() const;                         // of its clip, in seconds
	void playOnce(const AssetPtr<AudioClip>& clip);  // nothing during a pause: nobody wants to hear it later

	void setLoop(bool on) { loop = on; }  // from the next start on
	bool isLoop() const { return loop; }
	void setVolume(float volume);  // 0 to 1
	float volume() const { return loudness; }

private:
	// A clip being played. Where it is follows from the clock, so that it's the same with and without a device.
	struct Voice {
		AssetPtr<AudioClip> clip;
		bool loop = false;
		double began = 0;
		int channel = -1;     // of the mixer; -1 when silent
		uint64_t ticket = 0;  // tells whether the channel is still this voice's
		double played(double now) const;
		bool ended(double now) const;
	};
	Voice begin(const AssetPtr<AudioClip>& clip, bool looping) const;
	double now() const { return paused ? pausedAt : realNow(); }
	static double realNow();
	void forgetEnded();
	void OnDestroy() override { stop(); }

	AssetPtr<AudioClip> current;
	Voice own;
	std::vector<Voice> oneShots;
	bool paused = false, loop = false;
	double pausedAt = 0;
	float loudness = 1;
};
