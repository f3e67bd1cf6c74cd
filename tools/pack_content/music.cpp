/*
 * Plays a piece written as XML into one Sound. The row of chords is read first, since it sets the
 * length: a bar for each chord. The parts are then mixed in one after the other, each with the
 * voice and octave that play() sets just before it. Arpeggio, bass and drum share steps(), which
 * turns a rhythm into times, lengths and accents and hands them to the part's own lambda. Room and
 * level come last and work on the whole mix.
 */
#include "music.h"

#include <fmt/format.h>

#include <cmath>
#include <stdexcept>

#include "engine/assets/names.h"

namespace {

struct Chord {
	int root = 0, bass = 0;  // 0 is C
	std::vector<int> tones;  // semitones above the root
};

// "C", "F#m7", "G/B".
Chord readChord(std::string_view text) {
	static const std::pair<std::string_view, std::vector<int>> kinds[] {
	    {"", {0, 4, 7}},         {"m", {0, 3, 7}},         {"7", {0, 4, 7, 10}},      {"m7", {0, 3, 7, 10}},
	    {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},      {"sus2", {0, 2, 7}},       {"sus4", {0, 5, 7}},
	    {"add9", {0, 4, 7, 14}}, {"madd9", {0, 3, 7, 14}}, {"m9", {0, 3, 7, 10, 14}}, {"dim", {0, 3, 6}},
	};
	auto name = text.substr(0, text.find('/'));
	// "F#m7" splits into the two letters "F#" and the kind "m7"; "Am" into "A" and "m".
	size_t letters = name.size() > 1 && (name[1] == '#' || name[1] == 'b') ? 2 : 1;
	auto pitch = [](std::string_view note) { return int(semitoneOf(std::string(note) + "4")) % 12; };
	Chord chord;
	chord.root = chord.bass = pitch(name.substr(0, letters));
	if (name.size() < text.size()) chord.bass = pitch(text.substr(name.size() + 1));
	for (auto& [kind, tones] : kinds)
		if (kind == name.substr(letters)) chord.tones = tones;
	// Each kind in the table has tones, so none here means that no kind matched.
	if (chord.tones.empty()) throw std::runtime_error(fmt::format("\"{}\" is no chord", text));
	return chord;
}

// The pitch of that class that is nearest to the middle.
int nearest(int pitch, int middle) {
	// The remainder of a negative number is not positive in C++, hence the second one. Around 64,
	// pitch 7 gives up = 3 and so 67; pitch 0 gives up = 8, which is nearer from below, and so 60.
	// A tie of 6 goes up.
	int up = ((pitch - middle) % 12 + 12) % 12;
	return middle + (up > 6 ? up - 12 : up);
}

class Player {
public:
	Player(pugi::xml_node music, int rate, const std::function<Voice(pugi::xml_node)>& voiceOf)
	    : music(music),
	      voiceOf(voiceOf),
	      beat(60 / music.attribute("tempo").as_double(80)),
	      bar(beat * music.attribute("beats").as_int(4)),
	      swing(music.attribute("swing").as_double()),
	      chords(readChords()),
	      sound(rate, bar * double(chords.size())) {}

	Sound play() {
		// A node with a name that isn't in this table plays nothing, though its voice is still
		// looked up.
		static constexpr std::pair<std::string_view, void (Player::*)(pugi::xml_node)> parts[] {
		    {"chords", &Player::playChords},
		    {"arpeggio", &Player::playArpeggio},
		    {"bass", &Player::playBass},
		    {"melody", &Player::playMelody},
		    {"drum", &Player::playDrum}};
		for (auto node : music.children()) {
			voice = voiceOf(node);
			octave = 12 * (node.attribute("octave").as_int(4) + 1);
			for (auto& [name, method] : parts)
				if (name == node.name()) (this->*method)(node);
		}
		sound.addRoom(music.attribute("room").as_float(.4f), 2.4f, true);
		sound.level(music.attribute("loudness").as_float(.16f));
		// A member is not moved out by itself on return. It leaves the Player without its sound,
		// so play() is good for one call.
		return std::move(sound);
	}

private:
	std::vector<Chord> readChords() const {
		std::vector<Chord> out;
		for (auto name : split(music.attribute("chords").value(), ' '))
			if (!name.empty()) out.push_back(readChord(name));
		return out;
	}

	void note(int semitone, double at, double length, float volume = 1) {
		sound.play(voice, {float(semitone), at, length, volume}, true);
	}

	// bars="5-8" keeps a part silent elsewhere.
	bool plays(pugi::xml_node part, size_t number) const {
		// Bars count from 1 here but number counts from 0: "5-8" covers the numbers 4 to 7. stoi
		// stops at the dash, so the whole range can be given to it for the first bar. An empty
		// list plays everywhere.
		auto bars = split(part.attribute("bars").value(), ',');
		return bars.empty() || std::any_of(bars.begin(), bars.end(), [&](auto range) {
			       size_t from = size_t(std::stoi(std::string(range))), dash = range.find('-');
			       size_t to = dash == range.npos ? from : size_t(std::stoi(std::string(range.substr(dash + 1))));
			       return number + 1 >= from && number + 1 <= to;
		       });
	}

	// The steps of a rhythm, spread evenly over a bar; "|" parts one bar from the next.
	template <class F>
	void steps(pugi::xml_node part, F&& play) {
		// With fewer patterns than bars they start over; two patterns take turns. The check for
		// none also keeps the remainder below from dividing by zero.
		auto patterns = split(part.attribute("rhythm").value(), '|');
		for (size_t number = 0; number < chords.size() && !patterns.empty(); ++number) {
			if (!plays(part, number)) continue;
			std::string pattern;
			for (char c : patterns[number % patterns.size()])
				if (c != ' ') pattern += c;
			// In a bar of 3 seconds "x_.x" has steps of .75. The first note lasts two steps, 1.5
			// seconds, and the second starts at 2.25, or later with swing.
			double step = bar / double(pattern.size());
			for (size_t i = 0; i < pattern.size(); ++i) {
				if (pattern[i] == '.') continue;
				size_t held = i + 1;  // "_" holds the note on
				while (held < pattern.size() && pattern[held] == '_') ++held;
				if (pattern[i] == '_') continue;
				// Swing delays every second step by that share of a step; the note's length stays
				// the same.
				double late = i % 2 ? step * swing : 0;
				float accent = i == 0 ? 1 : i % 4 == 0 ? .9f : .75f;
				play(chords[number], pattern[i], double(number) * bar + double(i) * step + late,
				     step * double(held - i), accent);
			}
		}
	}

	// Every tone moves to the octave around the same middle, so chords stay close together
	// whatever their roots. A ninth, 14 above the root, lands among the other tones.
	void playChords(pugi::xml_node part) {
		for (size_t i = 0; i < chords.size(); ++i)
			if (plays(part, i))
				for (int tone : chords[i].tones)
					note(nearest(chords[i].root + tone, octave + 4), double(i) * bar, bar * .95);
	}

	// Digits are the chord's tones from the lowest up, and on into the next octave.
	void playArpeggio(pugi::xml_node part) {
		steps(part, [&](const Chord& chord, char step, double at, double length, float accent) {
			// Tones past the fourth are left out. For C in octave 4 the pitches are 60, 64 and 67,
			// so the digit 4 gives 4 % 3 = 1 and 4 / 3 = 1: 64 + 12 = 76. They need sorting
			// because nearest() can put the root on top: G gives 67, 59, 62.
			int tone = step - '0', count = int(std::min<size_t>(chord.tones.size(), 4));
			std::vector<int> pitches;
			for (int i = 0; i < count; ++i) pitches.push_back(nearest(chord.root + chord.tones[size_t(i)], octave + 4));
			std::sort(pitches.begin(), pitches.end());
			note(pitches[size_t(tone % count)] + 12 * (tone / count), at, length, accent);
		});
	}

	// 1 is the chord's bass, 5 its fifth, 8 the octave.
	void playBass(pugi::xml_node part) {
		// The fifth counts from the bass note, not the root: in "G/B" it is the one above B. Other
		// characters play the bass itself.
		steps(part, [&](const Chord& chord, char step, double at, double length, float accent) {
			int up = step == '5' ? 7 : step == '8' ? 12 : 0;
			note(nearest(chord.bass, octave + 4) + up, at, length * .95, accent);
		});
	}

	// The chord doesn't matter here. "o" is a stroke at half the volume, and no stroke lasts
	// longer than .3 seconds.
	void playDrum(pugi::xml_node part) {
		int pitch = int(semitoneOf(part.attribute("note").as_string("C4")));
		steps(part, [&](const Chord&, char step, double at, double length, float accent) {
			note(pitch, at, std::min(length, .3), step == 'o' ? accent * .5f : accent);
		});
	}

	// "E5:1.5 .:0.5": notes and rests with their beats.
	void playMelody(pugi::xml_node part) {
		double at = (part.attribute("from").as_double(1) - 1) * bar;
		for (auto word : split(part.attribute("notes").value(), ' ')) {
			if (word.empty() || word == "|") continue;
			size_t colon = word.find(':');
			// At tempo 80 a beat is .75 seconds, so "E5:1.5" takes 1.125. The note sounds for 92%
			// of that but the time moves on by all of it, which leaves a small gap.
			double length = colon == word.npos ? beat : beat * std::stod(std::string(word.substr(colon + 1)));
			if (word[0] != '.') note(int(semitoneOf(word.substr(0, colon))), at, length * .92);
			at += length;
		}
	}

	pugi::xml_node music;
	// Only a reference: the function must outlive the Player.
	const std::function<Voice(pugi::xml_node)>& voiceOf;
	// In seconds, apart from swing. Members are initialised in the order they stand here, and bar
	// needs beat, while sound needs bar and chords.
	double beat, bar, swing;
	std::vector<Chord> chords;
	Sound sound;
	Voice voice;
	int octave = 60;
};

}  // namespace

Sound playMusic(pugi::xml_node music, int rate, const std::function<Voice(pugi::xml_node)>& voiceOf) {
	return Player(music, rate, voiceOf).play();
}
