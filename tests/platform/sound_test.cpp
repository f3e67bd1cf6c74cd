/*
 * Drives an AudioPlayer inside an App on a manual clock, so playing time passes by Clock::advance
 * and not by waiting. The clips are silent WAV files built in memory.
 */
#include "engine/platform/sound.h"

#include <gtest/gtest.h>

#include "engine/core/app.h"

namespace {

// Builds 8-bit mono PCM at 8000 samples a second, one byte each: 500 ms give 4000 bytes of sound.
// The RIFF length adds 36 for what stands between it and the sound, so 4036.
AssetPtr<AudioClip> silence(int milliseconds) {
	auto clip = std::make_shared<AudioClip>();
	uint32_t rate = 8000, size = rate * uint32_t(milliseconds) / 1000, whole = size + 36, sixteen = 16;
	// The 32-bit rates are written as two 16-bit halves, the low one first.
	uint16_t header[] = {1, 1, 8000, 0, 8000, 0, 1, 8};
	auto put = [&](const void* data, size_t n) { clip->samples.append(static_cast<const char*>(data), n); };
	put("RIFF", 4), put(&whole, 4), put("WAVEfmt ", 8), put(&sixteen, 4), put(header, 16), put("data", 4),
	    put(&size, 4);
	// Unsigned 8-bit samples have their middle, and so silence, at 0x80.
	clip->samples.append(size, '\x80');
	clip->seconds = milliseconds / 1000.0;
	return clip;
}

class Sound : public testing::Test {
protected:
	Sound() { Clock::useManual(1'000'000); }
	~Sound() override { Clock::useSystem(); }
	App app;
	AudioPlayer& player = app.root().addChild("player").add<AudioPlayer>();
};

TEST_F(Sound, AClipPlaysPausesAndEnds) {
	player.play();
	EXPECT_FALSE(player.isPlaying()) << "no clip";
	player.setClip(silence(500));
	player.play();
	Clock::advance(0.3);
	EXPECT_TRUE(player.isPlaying());
	player.pause();
	Clock::advance(9);
	EXPECT_FALSE(player.isPlaying());
	player.play();
	EXPECT_NEAR(player.position(), 0.3, 1e-6);
	Clock::advance(0.3);
	EXPECT_FALSE(player.isPlaying());

	player.setLoop(true);
	player.play();
	// Two rounds of 0.5 s and 0.2 s of the third.
	Clock::advance(1.2);
	EXPECT_TRUE(player.isPlaying());
	EXPECT_NEAR(player.position(), 0.2, 1e-6);
	player.stop();
	EXPECT_FALSE(player.isPlaying());
}

TEST_F(Sound, OneShotsOverlapAndStopTogether) {
	for (int i = 0; i < 100; ++i) player.playOnce(silence(100 + i));  // more than there are channels
	player.playOnce(nullptr);
	EXPECT_TRUE(player.isPlaying());
	player.pause();
	Clock::advance(1);
	player.play();
	Clock::advance(0.15);
	EXPECT_TRUE(player.isPlaying());
	// The longest clip lasts 199 ms: it still sounds after 150 and is over after 250, the paused
	// second not counted.
	Clock::advance(0.1);
	EXPECT_FALSE(player.isPlaying());
	player.playOnce(silence(100));
	player.stop();
	EXPECT_FALSE(player.isPlaying());
	auto broken = silence(100);
	broken->samples = "noise";
	player.playOnce(broken);
}

}  // namespace
