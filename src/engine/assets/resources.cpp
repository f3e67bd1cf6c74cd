/*
 * Finds content files by path and loads them as assets. The tree below resources/ is walked once,
 * on the first lookup, and the index is kept until setContentFolder drops it, so files added later
 * stay unseen until then. Pictures come from the sprite table and other files from the decoder.
 * Templates that aren't in the index are looked for in bundles.
 */
#include "engine/assets/resources.h"

#include <filesystem>

#include "engine/assets/assets.h"
#include "engine/assets/decode.h"
#include "engine/assets/names.h"
#include "engine/canvas/sprite_table.h"
#include "engine/platform/paths.h"

namespace {

namespace fs = std::filesystem;

// Every file below resources/, by its path in small letters and without extension. Names that come from servers and
// tables are looked up here and never joined into a path.
class Resources {
public:
	explicit Resources(const fs::path& folder) {
		std::error_code none;
		// With the error code, a folder that isn't there gives an empty index instead of an
		// exception.
		for (auto& entry : fs::recursive_directory_iterator(folder, none)) {
			auto name = entry.path().lexically_relative(folder).generic_string();
			if (entry.is_regular_file() && kindOfFile(name) != AssetKind::Any)
				files.emplace(lowered(withoutExtension(name)), std::pair(name, entry.path()));
		}
	}
	// Its path below resources/ and on disk.
	const std::pair<std::string, fs::path>* find(std::string_view path, AssetKind kind) const {
		auto [from, to] = files.equal_range(lowered(path));
		for (; from != to; ++from)
			if (kind == AssetKind::Any || kindOfFile(from->second.first) == kind) return &from->second;
		return nullptr;
	}

private:
	// A multimap, because files that differ only in extension or letter case share a key; find()
	// tells them apart by kind.
	std::multimap<std::string, std::pair<std::string, fs::path>> files;
};

std::string folder;
std::optional<Resources> resources;

const Resources& index() {
	if (!resources) resources.emplace(fs::path(Assets::contentFolder()) / "resources");
	return *resources;
}

bool isPicture(std::string_view path) {
	return lowered(path).find("/images/") != std::string::npos;
}

}  // namespace

void Assets::setContentFolder(std::string path) {
	folder = std::move(path);
	resources.reset();
}

const std::string& Assets::contentFolder() {
	if (folder.empty()) folder = fs::read_symlink("/proc/self/exe").parent_path() / "content";
	return folder;
}

std::shared_ptr<Asset> Assets::loadResource(std::string_view path, AssetKind kind) {
	auto* file = index().find(path, kind);
	if (file && kindOfFile(file->first) != AssetKind::Sprite)
		return decodeAsset(file->first, Paths::readWhole(file->second));
	// A path with "/images/" in it counts as a picture even without a file, and its last part is
	// asked of the sprite table. When another kind is wanted, it is reported as missing.
	bool picture = file || isPicture(path);
	if (picture && (kind == AssetKind::Any || kind == AssetKind::Sprite))
		return SpriteTable::sprite(lastPart(path), path);
	noteMissing("resource", path);
	return nullptr;
}

// A sheet is a list of sprite names; any other picture is a sheet of one.
std::vector<SpritePtr> Assets::spritesOf(std::string_view texturePath) {
	std::vector<SpritePtr> out;
	auto* sheet = index().find(texturePath, AssetKind::Sprite);
	if (!sheet) {
		if (auto single = resource<Sprite>(texturePath)) out.push_back(single);
		return out;
	}
	std::string names = Paths::readWhole(sheet->second);
	for (auto name : split(names, '\n'))
		if (!name.empty()) out.push_back(SpriteTable::sprite(name, texturePath));
	return out;
}

std::optional<TemplateText> findFragment(std::string_view path) {
	if (auto* file = index().find(path, AssetKind::Template))
		return TemplateText {Paths::readWhole(file->second), file->first};
	// Only the first slash divides: "shop/cells/item" is the asset "cells/item" of the bundle
	// "shop".
	size_t slash = path.find('/');
	if (slash == path.npos) return {};
	return findBundleFragment(path.substr(0, slash), path.substr(slash + 1));
}
