/*
 * Makes the WAV files for all effects and music from the XML in the sounds folder and adds them to
 * their bundles. Studio first reads all documents, sorting voices from scores; after that it is
 * only read, so several threads can play scores at once without a lock. Each finished sound lies
 * in the cache beside a key of what it was made from, and is skipped while that key holds.
 */
#include "sounds.h"

#include <fmt/format.h>

#include <atomic>
#include <sstream>
#include <thread>

#include "engine/assets/names.h"
#include "engine/platform/paths.h"
#include "hash.h"
#include "music.h"
#include "packer.h"

namespace {

// Raise it when the synthesiser sounds different.
constexpr int synthVersion = 2;
// The rates are not part of a sound's key, so changing one calls for a new synthVersion too.
constexpr int soundRate = 44100, musicRate = 22050;

// The node points into a document that Studio owns, so a Score is of use only while its Studio
// lives.
struct Score {
	pugi::xml_node node;
	std::string file;
};

class Studio {
public:
	explicit Studio(const fs::path& folder) {
		for (auto& entry : fs::directory_iterator(folder)) {
			if (entry.path().extension() != ".xml") continue;
			// Each document has its own allocation and stays in place while the vector grows,
			// which keeps the nodes taken from it valid.
			auto& document = documents.emplace_back(std::make_unique<pugi::xml_document>());
			if (auto result = document->load_file(entry.path().c_str()); !result)
				throw std::runtime_error(fmt::format("{}: {}", entry.path().string(), result.description()));
			for (auto node : document->document_element().children()) {
				std::string name = node.attribute("name").value();
				if (std::string_view(node.name()) == "voice")
					voices[name].read(node), instruments += text(node);
				else
					scores.push_back({node, entry.path()});
			}
		}
	}

	void play(const Score& score, const fs::path& wav) const {
		// A changed score renews only its own sound, a changed voice all of them.
		std::string key = md5(fmt::format("{}\n{}\n{}", synthVersion, instruments, text(score.node)));
		fs::path note = fs::path(wav).replace_extension(".key");
		if (fs::exists(wav) && Paths::readWhole(note) == key) return;
		bool music = std::string_view(score.node.name()) == "music";
		auto voice = [this](pugi::xml_node part) { return voiceOf(part); };
		std::string bytes = music ? playMusic(score.node, musicRate, voice).wav(true) : effect(score.node).wav(false);
		writeFile(wav, bytes);
		// The key goes last, so a run that breaks off before it makes the sound again.
		writeFile(note, key);
	}

	std::vector<Score> scores;

private:
	static std::string text(pugi::xml_node node) {
		std::ostringstream out;
		node.print(out, "", pugi::format_raw);
		return out.str();
	}

	// A part plays with a voice and may change it.
	Voice voiceOf(pugi::xml_node part) const {
		std::string name = part.attribute("voice").value();
		auto known = voices.find(name);
		if (known == voices.end()) throw std::runtime_error(fmt::format("there is no voice \"{}\"", name));
		Voice voice = known->second;
		float volume = voice.volume;
		voice.read(part);
		// The part's volume scales the voice's own: .5 in a part with .8 gives .4.
		if (part.attribute("volume")) voice.volume *= volume;
		return voice;
	}

	// <play voice="bell" notes="C6 E6 G6" at="0.1" step="0.06" length="0.2"/>: notes one after the other; those
	// joined by "+" sound together.
	Sound effect(pugi::xml_node node) const {
		// Five seconds to begin with; trimSilence shortens it at the end, after the room has added
		// its echo.
		Sound sound(soundRate, 5);
		for (auto part : node.children("play")) {
			Voice voice = voiceOf(part);
			Note note;
			note.length = part.attribute("length").as_double(.1);
			note.at = part.attribute("at").as_double();
			for (auto together : split(part.attribute("notes").as_string("C5"), ' ')) {
				for (auto name : split(together, '+')) {
					note.semitone = semitoneOf(name);
					sound.play(voice, note);
				}
				// Without a step, the next note starts as this one ends. A step shorter than the
				// length lets them overlap: .06 with a length of .2 starts notes at .1, .16 and
				// .22.
				note.at += part.attribute("step").as_double(note.length);
			}
		}
		if (float room = node.attribute("room").as_float(.25f); room > 0) sound.addRoom(room, 1.1f);
		sound.level(node.attribute("loudness").as_float(.2f));
		sound.trimSilence();
		return sound;
	}

	std::vector<std::unique_ptr<pugi::xml_document>> documents;
	std::map<std::string, Voice> voices;
	std::string instruments;  // their text: a changed one changes every sound
};

}  // namespace

void addSounds(Source& source, const fs::path& cache) {
	fs::create_directories(cache);
	Studio studio(source.folder / "sounds");
	std::atomic<size_t> next = 0;
	// One slot for each score, made beforehand, so that threads never write to the same one.
	std::vector<std::string> failures(studio.scores.size());
	auto work = [&] {
		// The atomic counter gives each score to just one thread.
		for (size_t i; (i = next++) < studio.scores.size();) {
			std::string name = studio.scores[i].node.attribute("name").value();
			// An exception that left the thread's function would end the whole program.
			try {
				studio.play(studio.scores[i], cache / (name + ".wav"));
			} catch (const std::exception& e) {
				failures[i] = fmt::format("{}: {}: {}", studio.scores[i].file, name, e.what());
			}
		}
	};
	std::vector<std::jthread> players;
	// Half of the machine's threads, 4 of 8. hardware_concurrency may return 0, hence at least
	// one.
	for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency() / 2); ++i) players.emplace_back(work);
	// Destroying a jthread joins it, so all sounds are done before failures is read.
	players.clear();

	for (auto& failure : failures)
		if (!failure.empty()) source.mistakes.push_back(failure);
	// Back on one thread, as source has no lock. Failed sounds are listed too, but main stops at
	// the mistakes before it packs.
	for (auto& [node, file] : studio.scores) {
		std::string name = node.attribute("name").value();
		for (auto bundle : split(node.attribute("bundles").as_string("audio audio-function"), ' '))
			source.bundles[std::string(bundle)].files.push_back({cache / (name + ".wav"), name + ".wav"});
	}
}
