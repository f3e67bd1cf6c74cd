/*
 * Plays clips through SDL_mixer, while each player keeps its own account of its voices from start
 * time and clip length. That account goes on when there is no device or no free channel. Because
 * channels are reused, every successful start gets a new ticket, and a voice may touch its channel
 * only while the ticket there is still its own. Long clips are decoded on a thread that meets the
 * game's calls at the Mixer's lock.
 */
#include "engine/platform/sound.h"

#include <SDL_hints.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <utility>

#include "engine/core/clock.h"
#include "engine/core/log.h"

namespace {

constexpr int deviceRate = 44100;
struct FreeChunk {
	void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
};
using Chunk = std::unique_ptr<Mix_Chunk, FreeChunk>;

// Music is kept at half the device's rate. The library's own conversion would stop the game for some frames whenever
// the track changes.
Chunk loadMusic(const SDL_AudioSpec& spec, const uint8_t* data, uint32_t bytes) {
	constexpr int channels = 2;
	// Only 22050 Hz stereo in 16 bits is handled here; null sends the rest to the library's
	// conversion.
	if (spec.freq * 2 != deviceRate || spec.channels != channels || spec.format != AUDIO_S16SYS) return nullptr;
	auto* in = reinterpret_cast<const int16_t*>(data);
	int count = int(bytes / sizeof(int16_t)) / channels;
	auto* buffer = static_cast<uint8_t*>(SDL_malloc(size_t(bytes) * 2));
	Chunk chunk(buffer ? Mix_QuickLoad_RAW(buffer, uint32_t(count) * 2 * channels * sizeof(int16_t)) : nullptr);
	if (!chunk) {
		SDL_free(buffer);
		return nullptr;
	}
	// Mix_QuickLoad_RAW leaves this 0, and Mix_FreeChunk would then not free the samples.
	chunk->allocated = 1;  // the chunk owns the buffer
	auto* out = reinterpret_cast<int16_t*>(buffer);
	for (int i = 0; i < count; ++i)
		for (int c = 0; c < channels; ++c) {
			// Past either end the outermost frame is repeated.
			auto at = [&](int n) { return int(in[std::clamp(n, 0, count - 1) * channels + c]); };
			// A cubic midpoint with weights -1, 9, 9, -1: samples 0, 160, 320, 480 give (9 * 480 -
			// 480) / 16 = 240. Near loud peaks it can overshoot 16 bits, hence the clamp below.
			int between = (9 * (at(i) + at(i + 1)) - at(i - 1) - at(i + 2)) / 16;
			out[i * 2 * channels + c] = in[i * channels + c];
			out[(i * 2 + 1) * channels + c] = int16_t(std::clamp(between, -32768, 32767));
		}
	return chunk;
}

Chunk load(const std::string& wave) {
	// A new stream each time, because the first attempt reads and closes its own.
	auto stream = [&] { return SDL_RWFromConstMem(wave.data(), int(wave.size())); };
	SDL_AudioSpec spec {};
	uint8_t* data = nullptr;
	uint32_t bytes = 0;
	if (SDL_LoadWAV_RW(stream(), 1, &spec, &data, &bytes)) {
		Chunk music = loadMusic(spec, data, bytes);
		SDL_FreeWAV(data);
		if (music) return music;
	}
	SDL_RWops* source = stream();
	Chunk chunk(Mix_LoadWAV_RW(source, 0));  // left to close it, the library forgets to when the sound is broken
	if (source) SDL_RWclose(source);
	return chunk;
}

// The sound device. Opened by the first sound; when there is none, every start answers silence. Music is decoded on a
// thread of its own, which puts it in the place that silence has held for it.
class Mixer {
public:
	static Mixer& instance() {
		static Mixer* mixer = new Mixer;  // the device ends with the process
		return *mixer;
	}
	int start(const AssetPtr<AudioClip>& clip, bool loop, float volume, uint64_t& ticket) {
		if (!open) return -1;
		// Entries are keyed by address, and a new clip may get that of a freed one, so dead
		// entries go before the lookup.
		std::erase_if(sounds, [](auto& entry) { return entry.second->clip.expired(); });
		auto& sound = sounds[clip.get()];
		bool isNew = !sound, later = isNew && clip->samples.size() > quicklyDecoded;
		if (isNew) sound = std::make_shared<Sound>(clip);
		if (isNew && !later) sound->decode(*clip);
		std::lock_guard hold(lock);
		bool waits = later || sound->isDecoding;
		// A clip that couldn't be decoded keeps its empty entry, so later starts fail without
		// another attempt.
		if (!waits && !sound->chunk) return -1;
		// The silence repeats without end to hold the channel until bring puts the music there.
		int channel = Mix_PlayChannel(-1, waits ? &silence : sound->chunk.get(), waits || loop ? -1 : 0);
		if (channel < 0) return -1;  // every channel is busy
		Mix_Volume(channel, units(volume));
		tickets[size_t(channel)] = ticket = ++lastTicket;
		if (waits) sound->waiting.push_back({channel, ticket, loop});
		if (later) {
			sound->isDecoding = true;
			// The thread's own copies keep sound and clip alive even if the entry is erased
			// meanwhile.
			std::thread([this, sound, clip] { bring(*sound, *clip); }).detach();
		}
		return channel;
	}
	// Does something with a channel if that is still the voice's.
	template <class F>
	void with(int channel, uint64_t ticket, F&& act) {
		// `act` runs under this lock, which can't be taken twice, so it must not call `start` or
		// `with`.
		std::lock_guard hold(lock);
		if (channel >= 0 && tickets[size_t(channel)] == ticket) act(channel);
	}
	void halt(int channel) {  // within `with`
		// Tickets begin at 1, so 0 matches no started voice, and bring passes over a place halted
		// while it waited.
		tickets[size_t(channel)] = 0;
		Mix_HaltChannel(channel);
	}
	static int units(float volume) { return int(std::lround(volume * MIX_MAX_VOLUME)); }

private:
	static constexpr size_t quicklyDecoded = 200'000;  // bytes

	struct Sound {
		explicit Sound(std::weak_ptr<AudioClip> clip) : clip(std::move(clip)) {}
		void decode(const AudioClip& from) {
			chunk = load(from.samples);
			if (!chunk) logWarning("sound {}: {}", from.name, Mix_GetError());
		}
		struct Place {
			int channel;
			uint64_t ticket;
			bool loop;
		};
		std::weak_ptr<AudioClip> clip;
		Chunk chunk;
		bool isDecoding = false;
		std::vector<Place> waiting;
	};

	Mixer() {
		// Packed sounds fill their last block up with silence; music that repeats would stumble there.
		SDL_SetHint(SDL_HINT_WAVE_FACT_CHUNK, "truncate");
		open = Mix_OpenAudio(deviceRate, MIX_DEFAULT_FORMAT, 2, 1024) == 0;
		if (open)
			Mix_AllocateChannels(int(tickets.size()));
		else
			logInfo("no sound: {}", Mix_GetError());
	}
	void bring(Sound& sound, const AudioClip& clip) {
		// Decoded before the lock is taken, so the game can start and stop sounds meanwhile.
		Chunk chunk = load(clip.samples);
		std::lock_guard hold(lock);
		sound.chunk = std::move(chunk);
		sound.isDecoding = false;
		for (auto& place : std::exchange(sound.waiting, {})) {
			if (tickets[size_t(place.channel)] != place.ticket) continue;
			// Starting a chunk lifts the channel's pause, so it is noted first and restored after.
			bool paused = Mix_Paused(place.channel);
			if (!sound.chunk)
				halt(place.channel);
			else
				Mix_PlayChannel(place.channel, sound.chunk.get(), place.loop ? -1 : 0);
			if (paused) Mix_Pause(place.channel);
		}
	}

	std::unordered_map<const AudioClip*, std::shared_ptr<Sound>> sounds;
	std::mutex lock;  // over channels, tickets and what waits for them
	// Its size also sets the number of channels, so each channel has its slot.
	std::array<uint64_t, 48> tickets {};
	uint64_t lastTicket = 0;
	std::array<uint8_t, 4096> nothing {};
	Mix_Chunk silence {0, nothing.data(), uint32_t(nothing.size()), MIX_MAX_VOLUME};
	bool open = false;
};

}  // namespace

double AudioPlayer::realNow() {
	return Clock::realSeconds();
}

double AudioPlayer::Voice::played(double now) const {
	if (!clip || ended(now)) return 0;
	// A looping clip of 10 seconds begun at 100 stands at 5 when it is 125. A length of zero never
	// reaches fmod.
	return loop && clip->seconds > 0 ? std::fmod(now - began, clip->seconds) : now - began;
}

bool AudioPlayer::Voice::ended(double now) const {
	return !clip || (!loop && now - began >= clip->seconds);
}

AudioPlayer::Voice AudioPlayer::begin(const AssetPtr<AudioClip>& clip, bool looping) const {
	Voice v {clip, looping, now()};
	v.channel = Mixer::instance().start(clip, looping, loudness, v.ticket);
	return v;
}

void AudioPlayer::forgetEnded() {
	std::erase_if(oneShots, [t = now()](const Voice& v) { return v.ended(t); });
}

static void onChannels(const auto& own, const auto& oneShots, auto&& act) {
	if (own.clip) Mixer::instance().with(own.channel, own.ticket, act);
	for (auto& voice : oneShots) Mixer::instance().with(voice.channel, voice.ticket, act);
}

static void halt(int channel) {
	Mixer::instance().halt(channel);
}

void AudioPlayer::setClip(AssetPtr<AudioClip> clip) {
	// The empty list leaves the one-shots playing; only the player's own voice is halted.
	onChannels(own, std::vector<Voice>(), halt);
	own = {};
	current = std::move(clip);
}

void AudioPlayer::resume() {
	if (!paused) return;
	double rest = realNow() - pausedAt;
	// Start times move by the length of the pause: begun at 10, paused at 12 and resumed at 20, a
	// voice now counts from 18 and still stands at 2.
	own.began += rest;
	for (auto& voice : oneShots) voice.began += rest;
	paused = false;
	onChannels(own, oneShots, [](int channel) { Mix_Resume(channel); });
}

void AudioPlayer::play() {
	// Read before resume clears the flag. A paused voice goes on where it was; otherwise the clip
	// starts from its beginning.
	bool goesOn = paused && own.clip;
	resume();
	if (goesOn) return;
	auto clip = current;
	setClip(clip);
	if (clip) own = begin(clip, loop);
}

void AudioPlayer::pause() {
	if (paused) return;
	forgetEnded();
	// A voice that has run out is dropped, or the next play would try to continue it instead of
	// starting anew.
	if (own.ended(now())) own = {};
	pausedAt = now();
	paused = true;
	onChannels(own, oneShots, [](int channel) { Mix_Pause(channel); });
}

void AudioPlayer::stop() {
	// Has to come before the voices are cleared, since they hold the channels and tickets.
	onChannels(own, oneShots, halt);
	own = {};
	oneShots.clear();
	paused = false;
}

bool AudioPlayer::isPlaying() const {
	double t = now();
	return !paused &&
	       (!own.ended(t) || std::any_of(oneShots.begin(), oneShots.end(), [t](auto& v) { return !v.ended(t); }));
}

double AudioPlayer::position() const {
	return own.played(now());
}

void AudioPlayer::playOnce(const AssetPtr<AudioClip>& clip) {
	// One-shots asked for during a pause are dropped, not kept for later.
	if (!clip || paused) return;
	forgetEnded();
	oneShots.push_back(begin(clip, false));
}

void AudioPlayer::setVolume(float volume) {
	// Kept for voices begun later; the clamp holds the mixer's units between 0 and 128.
	loudness = std::clamp(volume, 0.f, 1.f);
	onChannels(own, oneShots, [this](int channel) { Mix_Volume(channel, Mixer::units(loudness)); });
}
