#pragma once

class Audio2D;

// The player's wishes for music and sound: volumes and switches, remembered across launches.
struct AudioManager {
	static void setupAudio(Audio2D& audio2D);  // gives the remembered volumes to the players

	static void setMusicVol(float volume);
	static float getMusicVol();
	static void setSoundVol(float volume);
	static float getSoundVol();
	static void setMusicEnable(bool on);
	static bool isMusicEnable();
	static void setSoundEnable(bool on);
	static bool isSoundEnable();
};
