/*
 * Turns a content file's bytes into an asset according to its extension. Templates go through
 * readTemplate(), while text and audio keep the bytes whole. decodeAsset() logs a template's
 * mistake and gives none; Assets::parseTemplate lets the exception through.
 */
#include "engine/assets/decode.h"

#include <cstring>
#include <set>

#include "engine/assets/assets.h"
#include "engine/assets/names.h"
#include "engine/assets/resources.h"
#include "engine/core/log.h"

namespace {

std::shared_ptr<Asset> decodeTemplate(std::string_view file, const std::string& xml) {
	TemplateUse use;
	try {
		auto made = readTemplate(xml, std::string(withoutExtension(file)), std::string(file), findFragment, use);
		for (auto& name : use.unknownClasses) noteMissing("component class", name);
		return made;
	} catch (const std::exception& e) {
		logError("{}", e.what());
		return nullptr;
	}
}

// The length of a WAV file: packed ones tell their number of samples, others the bytes of a second.
double secondsOf(std::string_view wav) {
	// Gives 0 where the file ends too early, so a cut header can't cause a read past the end.
	auto number = [&](size_t at) {
		uint32_t value = 0;
		if (at + 4 <= wav.size()) std::memcpy(&value, wav.data() + at, 4);
		return value;
	};
	if (!wav.starts_with("RIFF")) return 0;
	uint32_t rate = 0, bytes = 0;
	// Chunks begin after the 12 bytes of the RIFF head; each has 8 bytes of name and size before
	// its content.
	for (size_t at = 12; at + 8 <= wav.size(); at += 8 + size_t(number(at + 4))) {
		auto chunk = wav.substr(at, 4);
		if (chunk == "fmt ") rate = number(at + 12), bytes = number(at + 16);
		// 44100 samples at a rate of 22050 are 2 seconds. Without a rate, the data chunk has to
		// tell.
		if (chunk == "fact" && rate) return double(number(at + 8)) / rate;
		if (chunk == "data") return bytes ? double(number(at + 4)) / bytes : 0;
	}
	return 0;
}

}  // namespace

std::string_view withoutExtension(std::string_view file) {
	size_t dot = file.rfind('.');
	// In "a.b/c" the dot belongs to a folder, so the name stays whole.
	return dot == file.npos || file.find('/', dot) != file.npos ? file : file.substr(0, dot);
}

AssetKind kindOfFile(std::string_view file) {
	static constexpr std::pair<std::string_view, AssetKind> kinds[] {
	    {".xml", AssetKind::Template}, {".txt", AssetKind::Text},  {".json", AssetKind::Text},
	    {".lua", AssetKind::Text},     {".wav", AssetKind::Audio}, {".sheet", AssetKind::Sprite},
	};
	for (auto& [extension, kind] : kinds)
		if (file.ends_with(extension)) return kind;
	return AssetKind::Any;
}

std::shared_ptr<Asset> decodeAsset(std::string_view file, std::string bytes) {
	// Taken now, because the bytes are moved away below.
	size_t size = bytes.size();
	std::shared_ptr<Asset> made;
	switch (kindOfFile(file)) {
		case AssetKind::Template:
			return decodeTemplate(file, bytes);
		case AssetKind::Text: {
			auto text = std::make_shared<TextAsset>();
			text->text = std::move(bytes);
			made = text;
			break;
		}
		case AssetKind::Audio: {
			auto clip = std::make_shared<AudioClip>();
			clip->seconds = secondsOf(bytes);
			clip->samples = std::move(bytes);
			made = clip;
			break;
		}
		default:
			return nullptr;
	}
	made->name = lastPart(withoutExtension(file));
	made->bytes = size;
	return made;
}

void noteMissing(std::string_view what, std::string_view name) {
	// Each line is logged once per run, however often the thing is asked for.
	static std::set<std::string> told;
	auto line = fmt::format("no {} \"{}\"", what, name);
	if (told.insert(line).second) logWarning("{}", line);
}

std::shared_ptr<Template> Assets::parseTemplate(std::string_view xml, std::string name) {
	TemplateUse use;
	auto made = std::dynamic_pointer_cast<Template>(readTemplate(xml, name, name, findFragment, use));
	for (auto& c : use.unknownClasses) noteMissing("component class", c);
	return made;
}
