/*
 * Checks music, sound cues and the stored volumes and switches with fake clips, so nothing needs a
 * real sound file. The constructor clears the preferences and registers two bundles before
 * SavedContext::setup(). The tests then call MusicPlay, SoundPlay and AudioManager, and read the
 * outcome from the two players and the clip cache.
 */
#include <gtest/gtest.h>

#include "engine/platform/preferences.h"
#include "framework/audio/audio2d.h"
#include "framework/audio/audio_manager.h"
#include "framework/state/match_flags.h"
#include "stage.h"

namespace {

struct Audio : testing::Test {
	Stage stage;
	Audio2D* audio;

	Audio() {
		// Without this, wishes saved by one test would replace the default volumes that another
		// expects.
		Preferences::removeAll();
		auto lobby = std::make_shared<FakeBundle>(), match = std::make_shared<FakeBundle>();
		for (auto name : {"yy_main_login", "yy_main_interface", "yx_share_dianJiAnNiu"}) lobby->assets[name] = clip();
		// This cue is in the second bundle alone, which shows where a clip was looked for.
		match->assets["yx_fight_score"] = clip();
		ABManager::NameToAB["audio-function"] = lobby;
		ABManager::NameToAB["audio"] = match;
		SavedContext::setup("drelk");
		audio = SavedContext::s_audio2D.get();
	}
	static std::shared_ptr<AudioClip> clip() {
		auto made = std::make_shared<AudioClip>();
		made->bytes = 1000;
		made->seconds = 60;
		return made;
	}
	// False both for a clip that isn't cached and for one that no page holds.
	bool retained(const char* name) {
		auto* item = SavedContext::s_audioCache->core().find(name);
		return item && !item->m_retainPages.empty();
	}
};

TEST_F(Audio, OneTrackPlaysAndOnlyItIsKept) {
	MusicPlay::main_login();
	// The pause makes a restart visible: starting the track anew would set isPlaying() again.
	MusicPlay::pause();
	MusicPlay::main_login();
	EXPECT_FALSE(audio->musicPlayer().isPlaying()) << "the same track isn't started again";
	MusicPlay::login();
	EXPECT_TRUE(audio->musicPlayer().isPlaying() && audio->musicPlayer().isLoop());
	EXPECT_TRUE(retained("yy_main_interface"));
	EXPECT_FALSE(retained("yy_main_login"));

	MusicPlay::kof();  // has no clip here
	EXPECT_FALSE(audio->musicPlayer().isPlaying());
	// The name of the wanted track is kept even though its clip wasn't found.
	EXPECT_EQ(audio->currentMusic(), "turning_point");
	audio->playNoMusic();
	MusicPlay::resume();
	EXPECT_FALSE(audio->musicPlayer().isPlaying());
}

TEST_F(Audio, CuesTakeTheirClipFromTheBundleOfTheMoment) {
	auto& cache = *SavedContext::s_audioCache;
	SoundPlay::btnClick();
	SoundPlay::fight_score();
	EXPECT_TRUE(cache.core().find("yx_share_dianJiAnNiu")->m_retainObject);
	EXPECT_FALSE(cache.core().find("yx_fight_score")->m_retainObject);
	// Before this the cue got an entry in the cache but no clip; now the same call finds one.
	MatchFlags::isGame = true;
	SoundPlay::fight_score();
	SoundPlay::btnClick();  // still cached
	EXPECT_TRUE(cache.core().find("yx_fight_score")->m_retainObject);
	EXPECT_EQ(cache.core().find("yx_share_dianJiAnNiu")->m_recentUseCnt, 2);
	// Two clips of 1000 bytes each; the lookup that failed added nothing.
	EXPECT_EQ(cache.core().m_nowBytes, 2000);
	cache.fullGc();
	EXPECT_EQ(cache.core().m_nowBytes, 0);
}

TEST_F(Audio, WishesAreRememberedAndSwitchesActAtOnceOnly) {
	EXPECT_FLOAT_EQ(AudioManager::getMusicVol(), 0.7f);
	EXPECT_FLOAT_EQ(AudioManager::getSoundVol(), 0.5f);
	EXPECT_TRUE(AudioManager::isMusicEnable() && AudioManager::isSoundEnable());
	MusicPlay::login();
	AudioManager::setMusicEnable(false);
	AudioManager::setSoundVol(0.2f);
	EXPECT_FALSE(audio->musicPlayer().isPlaying());
	// The switch stops what plays at that moment and isn't asked when another track starts, so
	// this one is heard.
	MusicPlay::main_login();
	EXPECT_TRUE(audio->musicPlayer().isPlaying());

	Preferences::reload();
	EXPECT_FALSE(AudioManager::isMusicEnable());
	AudioManager::setupAudio(*audio);
	EXPECT_FLOAT_EQ(AudioManager::getSoundVol(), 0.2f);
}

TEST_F(Audio, PausesInTheBackground) {
	MusicPlay::login();
	stage.app.pause(false);
	// Pausing twice needs no second resume: the one pause(false) further down brings the music
	// back.
	stage.app.pause(true);
	stage.app.pause(true);
	EXPECT_FALSE(audio->musicPlayer().isPlaying());
	MusicPlay::main_login();
	SoundPlay::btnClick();
	EXPECT_FALSE(audio->musicPlayer().isPlaying()) << "a new track waits";
	stage.app.pause(false);
	EXPECT_TRUE(audio->musicPlayer().isPlaying());
	EXPECT_FALSE(audio->soundPlayer().isPlaying()) << "what nobody could hear isn't made up for";

	AudioManager::setMusicEnable(false);
	stage.app.pause(true);
	stage.app.pause(false);
	EXPECT_FALSE(audio->musicPlayer().isPlaying()) << "music that was switched off stays off";
}

}  // namespace
