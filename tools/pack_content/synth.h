#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

// A small synthesiser for the game's music and sounds: warm waves, plucked strings, bells and wind.

// An instrument. Its attributes in content/sounds have the same names.
struct Voice {
	std::string wave = "sine";                                      // sine, soft, reed, hollow, pluck, noise
	float attack = .005f, decay = .2f, sustain = 0, release = .1f;  // seconds; the level that a held note keeps
	float slide = 0, slideTime = .1f;                               // begins so many semitones off
	float vibrato = 0, vibratoRate = 5;                             // semitones, times a second
	float ratio = 0, index = 0;       // a second wave that bends the first: bells and metal
	float cutoff = 0, cutoffEnd = 0;  // low-pass in Hz from the note's start to its end; 0 for none
	bool band = false;                // lets only what is near the cutoff through
	float chorus = 0;                 // cents between two copies, one for each ear
	float volume = 1, pan = 0;        // -1 left to 1 right

	void read(pugi::xml_node node);  // what the node says; the rest stays
};

struct Note {
	float semitone = 69;  // 69 is the A of 440 Hz
	double at = 0, length = .1;
	float volume = 1;
};

class Sound {
public:
	Sound(int rate, double seconds) : rate(rate), left(size_t(seconds * rate)), right(left.size()) {}

	// With `around`, what rings beyond the end goes on at the start: for music that repeats.
	void play(const Voice& voice, const Note& note, bool around = false);
	void addRoom(float amount, float seconds, bool around = false);
	// Brings it to an even loudness, without ever clipping.
	void level(float loudness);
	void trimSilence();
	std::string wav(bool stereo) const;

private:
	int rate;
	std::vector<float> left, right;
};

float semitoneOf(std::string_view note);  // "C#5"; throws for anything else
