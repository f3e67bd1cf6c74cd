/*
 * Computes notes sample by sample and mixes them into a left and a right track. Sound::play takes
 * a raw wave from a table, a plucked string or noise, sends it through the voice's filter and
 * loudness curve, and adds it to what is already there. The other steps work on the whole mix, so
 * they belong after the last note. Samples may exceed 1 while mixing; level() scales them down and
 * wav() cuts off what still does.
 */
#include "synth.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <numbers>
#include <random>
#include <stdexcept>

#include "adpcm.h"

namespace {

constexpr float tau = 2 * std::numbers::pi_v<float>;

// One turn of a wave, built from its overtones. Few of them: that is what makes it warm.
class WaveTable {
public:
	static constexpr size_t size = 2048;
	// `strength` gives the loudness of the nth overtone. Dividing by the peak brings every table
	// to the same height, so `strength` must not be zero for all of them.
	WaveTable(int overtones, float (*strength)(int)) {
		for (size_t i = 0; i < size; ++i)
			for (int n = 1; n <= overtones; ++n) turn[i] += strength(n) * std::sin(tau * float(n) * float(i) / size);
		float peak = 0;
		for (float v : turn) peak = std::max(peak, std::abs(v));
		for (float& v : turn) v /= peak;
		// The extra entry lets at() read i + 1 behind the last sample without wrapping.
		turn[size] = turn[0];
	}
	float at(float phase) const {
		// Phases count in turns, and negative ones wrap too: -.25 becomes .75. A tiny negative one
		// can round to exactly 1, which the min below keeps inside the table.
		phase -= std::floor(phase);
		float place = phase * size;
		size_t i = std::min(size_t(place), size - 1);
		return turn[i] + (turn[i + 1] - turn[i]) * (place - float(i));
	}

private:
	std::array<float, size + 1> turn {};
};

// The same wave with fewer overtones for higher notes, since those beyond the sample rate would sound wrong.
const WaveTable& waveTable(std::string_view wave, float overtones) {
	using Set = std::array<WaveTable, 4>;
	// Must match the overtone counts in `make`, in the same order.
	static constexpr int steps[] {16, 8, 4, 1};
	auto make = [](float (*strength)(int)) {
		return Set {WaveTable(16, strength), WaveTable(8, strength), WaveTable(4, strength), WaveTable(1, strength)};
	};
	static const Set soft = make([](int n) { return n % 2 ? (n % 4 == 1 ? 1.f : -1.f) / float(n * n) : 0; });
	static const Set reed = make([](int n) { return std::exp(-float(n) / 7) / float(n); });
	static const Set hollow = make([](int n) { return n % 2 ? std::exp(-float(n) / 9) / float(n) : 0; });
	static const WaveTable sine(1, [](int) { return 1.f; });
	if (wave == "sine") return sine;
	// Takes the richest table that fits: at 44100 Hz a 2000 Hz note has room for 11 overtones, so
	// it gets the one with 8. Unknown waves fall back to soft.
	size_t i = 0;
	while (i < 3 && float(steps[i]) > overtones) ++i;
	return wave == "reed" ? reed[i] : wave == "hollow" ? hollow[i] : soft[i];
}

// Lets low tones through, or those around its frequency.
struct Filter {
	float low = 0, band = 0;
	// `low` and `band` carry over between samples, so each ear of each note needs its own filter.
	// Capping the cutoff at a seventh of the rate keeps the feedback from running away. The
	// smaller damping makes the band narrower.
	float run(float in, float cutoff, float rate, bool wantBand) {
		float f = 2 * std::sin(tau / 2 * std::min(cutoff, rate / 7) / rate);
		low += f * band;
		float high = in - low - (wantBand ? .45f : .9f) * band;
		band += f * high;
		return wantBand ? band : low;
	}
};

// A string that is plucked: a burst of noise going round, a little duller each time.
class String {
public:
	// The line holds the whole samples of one turn, `tuning` the rest; the half sample taken off
	// is the delay of the averaging in next(). At 44100 Hz, 440 Hz needs 99.73: a line of 99 and a
	// part of .73.
	String(float frequency, float rate, std::minstd_rand& random) {
		float length = std::max(3.f, rate / frequency - .5f);
		line.resize(size_t(length));
		float part = length - float(line.size());
		tuning = (1 - part) / (1 + part);
		std::uniform_real_distribution<float> noise(-1, 1);
		float soft = 0, mean = 0;
		for (float& v : line) mean += v = soft = .55f * soft + .45f * noise(random);
		// A constant offset would hardly fade, since averaging leaves it alone and each turn takes
		// only .2% off.
		for (float& v : line) v -= mean / float(line.size());
	}
	float next() {
		// Averaging neighbours wears high tones down first; .499 instead of .5 lets the low ones
		// die away as well.
		float out = line[at], duller = .499f * (out + last);
		last = out;
		float tuned = tuning * (duller - after) + before;  // delays by the part of a sample that the line can't
		before = duller;
		after = tuned;
		line[at] = tuned;
		at = (at + 1) % line.size();
		return out * 2.5f;
	}

private:
	std::vector<float> line;
	size_t at = 0;
	float tuning, last = 0, before = 0, after = 0;
};

// Rises in a straight line, then nears `sustain`, with 5% of the way left after one `decay`. The
// release starts from the level reached at `length`, so a note that ends during its attack doesn't
// jump. Attack and release must be above zero, as Voice::read ensures.
float loudnessAt(const Voice& v, float time, float length) {
	auto held = [&](float t) {
		if (t < v.attack) return t / v.attack;
		return v.sustain + (1 - v.sustain) * std::exp(-(t - v.attack) / v.decay * 3);
	};
	if (time < length) return held(time);
	float left = 1 - (time - length) / v.release;
	return left > 0 ? held(length) * left * left : 0;
}

}  // namespace

void Voice::read(pugi::xml_node node) {
	static constexpr std::pair<const char*, float Voice::*> numbers[] {
	    {"attack", &Voice::attack},   {"decay", &Voice::decay},
	    {"sustain", &Voice::sustain}, {"release", &Voice::release},
	    {"slide", &Voice::slide},     {"slideTime", &Voice::slideTime},
	    {"vibrato", &Voice::vibrato}, {"vibratoRate", &Voice::vibratoRate},
	    {"ratio", &Voice::ratio},     {"index", &Voice::index},
	    {"cutoff", &Voice::cutoff},   {"cutoffEnd", &Voice::cutoffEnd},
	    {"chorus", &Voice::chorus},   {"volume", &Voice::volume},
	    {"pan", &Voice::pan},
	};
	// Each field is its own default, so a second node read into the same voice changes only what
	// it names.
	for (auto& [name, field] : numbers) this->*field = node.attribute(name).as_float(this->*field);
	wave = node.attribute("wave").as_string(wave.c_str());
	band = node.attribute("band").as_bool(band);
	attack = std::max(attack, .002f);  // shorter ones click
	release = std::max(release, .01f);
}

void Sound::play(const Voice& v, const Note& note, bool around) {
	float frequency = 440 * std::exp2((note.semitone - 69) / 12), speed = float(rate);
	auto start = size_t(note.at * rate), count = size_t((note.length + v.release) * rate);
	// Seeded from pitch and start, so the same note gets the same noise each time.
	std::minstd_rand random(unsigned(note.semitone * 100) + unsigned(start) + 1);
	std::uniform_real_distribution<float> white(-1, 1);
	auto& table = waveTable(v.wave, speed / 2 / frequency);
	String string(frequency, speed, random);
	Filter filters[2];
	int copies = v.chorus > 0 ? 2 : 1;
	float phase[2] {0, .37f}, bend = 0, cutoff = v.cutoff;
	// The cutoff moves by equal ratios: from 4000 to 1000 Hz it passes 2000 halfway.
	float cutoffStep = v.cutoff > 0 && v.cutoffEnd > 0 ? std::pow(v.cutoffEnd / v.cutoff, 1 / float(count)) : 1;
	// Each copy moves by half the chorus: with 10 cents the left is 5 flat and the right 5 sharp.
	float detune = std::exp2(v.chorus / 2400);
	// The squares add up to 1, so a sound keeps its power wherever it is placed; the middle gives
	// .71 to each ear.
	float ears[2] {std::sqrt((1 - v.pan) / 2), std::sqrt((1 + v.pan) / 2)};

	for (size_t i = 0; i < count; ++i, cutoff *= cutoffStep) {
		size_t at = start + i;
		if (at >= left.size() && !around) break;
		float time = float(i) / speed;
		float level = loudnessAt(v, time, float(note.length)) * v.volume * note.volume;
		// Vibrato grows to its full depth over the first half second.
		float pitch = v.vibrato * std::min(1.f, time * 2) * std::sin(tau * v.vibratoRate * time);
		if (v.slide != 0 && time < v.slideTime) pitch += v.slide * (1 - time / v.slideTime);
		float step = frequency / speed * (pitch != 0 ? std::exp2(pitch / 12) : 1);
		bend += step * v.ratio;
		// Shifts the place in the table rather than the pitch, and fades with `decay`. Noise and
		// pluck don't read the phase, so bending, slide and vibrato leave them unchanged.
		float bent =
		    v.index > 0 ? v.index / tau * std::exp(-3 * time / v.decay) * std::sin(tau * (bend - std::floor(bend))) : 0;
		float out[2];
		for (int c = 0; c < copies; ++c) {
			phase[c] += step * (copies == 1 ? 1 : c ? detune : 1 / detune);
			phase[c] -= std::floor(phase[c]);
			float raw = v.wave == "noise"   ? white(random)
			            : v.wave == "pluck" ? string.next()
			                                : table.at(phase[c] + bent);
			out[c] = (v.cutoff > 0 ? filters[c].run(raw, cutoff, speed, v.band) : raw) * level;
		}
		if (copies == 1) out[1] = out[0];
		left[at % left.size()] += out[0] * ears[0];
		right[at % left.size()] += out[1] * ears[1];
	}
}

// A row of echoes that thin out, slightly different for each ear.
void Sound::addRoom(float amount, float seconds, bool around) {
	// Each turn passes through `dull`, so high echoes fade faster. `back` brings low ones to a
	// thousandth after `seconds`: for 1.5 s and a delay of .0297 s it is .87.
	struct Comb {
		std::vector<float> line;
		float back, dull = 0;
		size_t at = 0;
		float run(float in) {
			float out = line[at];
			dull = out * .65f + dull * .35f;
			line[at] = in + dull * back;
			at = (at + 1) % line.size();
			return out;
		}
	};
	// Turns one echo into several: an input of 1 gives -.5 at once, then 1, .5, .25 and so on, one
	// delay apart.
	struct Spread {
		std::vector<float> line;
		size_t at = 0;
		float run(float in) {
			float old = line[at];
			line[at] = in + old * .5f;
			at = (at + 1) % line.size();
			return old - in * .5f;
		}
	};
	for (auto* side : {&left, &right}) {
		float offset = side == &left ? 0 : .0007f;
		std::vector<Comb> combs;
		for (float delay : {.0297f, .0371f, .0411f, .0437f, .0503f})
			combs.push_back(
			    {std::vector<float>(size_t((delay + offset) * float(rate))), std::pow(.001f, delay / seconds)});
		std::vector<Spread> spreads;
		for (float delay : {.0050f, .0017f, .0127f})
			spreads.push_back({std::vector<float>(size_t((delay + offset) * float(rate)))});
		// Music that repeats is heard with the room already ringing.
		std::vector<float> dry = *side;
		// Low tones stay out of the room, where they would only drone.
		float low = 0, share = 1 - std::exp(-tau * 300 / float(rate));
		// With `around` the first round only fills the lines; the second overwrites its output.
		// Both read `dry`, because the side itself changes on the way.
		for (int round = around ? 0 : 1; round < 2; ++round)
			for (size_t i = 0; i < dry.size(); ++i) {
				float wet = 0;
				low += share * (dry[i] - low);
				for (auto& c : combs) wet += c.run(dry[i] - low);
				for (auto& s : spreads) wet = s.run(wet);
				(*side)[i] = dry[i] + wet * amount * .25f;
			}
	}
}

void Sound::level(float loudness) {
	// As loud as its loudest tenth of a second, which is how an ear compares short sounds with long ones.
	size_t window = std::max<size_t>(1, size_t(rate) / 10);
	// Above zero, like `peak`, so that silence doesn't divide by zero.
	double loudest = 1e-9;
	// Windows overlap by half, so a burst on the border of one lies well inside the next.
	for (size_t from = 0; from < left.size(); from += window / 2) {
		double sum = 0;
		for (size_t i = from; i < std::min(from + window, left.size()); ++i)
			sum += left[i] * left[i] + right[i] * right[i];
		loudest = std::max(loudest, sum / double(window) / 2);
	}
	float peak = 1e-6f;
	for (auto* side : {&left, &right})
		for (float v : *side) peak = std::max(peak, std::abs(v));
	// The peak limit wins: for loudness .2, a measured .1 and a peak of .5, the gain is 1.8
	// instead of 2.
	float gain = std::min(loudness / float(std::sqrt(loudest)), .9f / peak);
	for (auto* side : {&left, &right})
		for (float& v : *side) v *= gain;
}

// The threshold is absolute, so it matters whether level() ran before. A fiftieth of a second
// stays even if silent, and the last hundredth fades to zero so that the cut doesn't click.
void Sound::trimSilence() {
	size_t end = left.size();
	while (end > size_t(rate) / 50 && std::abs(left[end - 1]) + std::abs(right[end - 1]) < .002f) --end;
	left.resize(end);
	right.resize(end);
	size_t fade = std::min(end, size_t(rate) / 100);
	for (size_t i = 0; i < fade; ++i) {
		float part = float(i) / float(fade);
		left[end - 1 - i] *= part;
		right[end - 1 - i] *= part;
	}
}

std::string Sound::wav(bool stereo) const {
	std::vector<int16_t> samples;
	samples.reserve(left.size() * 2);
	auto add = [&](float v) { samples.push_back(int16_t(std::lround(std::clamp(v, -1.f, 1.f) * 32000))); };
	for (size_t i = 0; i < left.size(); ++i) {
		if (stereo)
			add(left[i]), add(right[i]);
		else
			add((left[i] + right[i]) / 2);
	}
	return packedWave(samples, stereo ? 2 : 1, rate);
}

float semitoneOf(std::string_view note) {
	// A letter's position is its semitone above C, with blanks for the black keys. A space would
	// be found too, hence the check for it below.
	static constexpr std::string_view letters = "C D EF G A B";
	size_t step = note.empty() ? letters.npos : letters.find(note[0]);
	size_t octave = note.size() > 1 && (note[1] == '#' || note[1] == 'b') ? 2 : 1;
	if (step == letters.npos || note[0] == ' ' || note.size() != octave + 1 || note[octave] < '0' || note[octave] > '9')
		throw std::runtime_error(fmt::format("\"{}\" is no note", note));
	int shift = octave == 2 ? (note[1] == '#' ? 1 : -1) : 0;
	// A4 gives 12 * 5 + 9 = 69, and C#5 gives 12 * 6 + 0 + 1 = 73.
	return float(12 * (note[octave] - '0' + 1) + int(step) + shift);
}
