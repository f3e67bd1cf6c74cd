/*
 * Opens zip files as bundles and decodes their entries on request. A ZipBundle indexes its entries
 * once; a look-up picks one by name and kind, read() unpacks it and decodeAsset() makes the asset,
 * with the sprite table as fallback for pictures. opened() remembers bundles weakly, so that
 * template fragments can come from them without keeping them open.
 */
#include <zip.h>

#include <filesystem>

#include "engine/assets/assets.h"
#include "engine/assets/decode.h"
#include "engine/assets/names.h"
#include "engine/assets/resources.h"
#include "engine/canvas/sprite_table.h"
#include "engine/core/log.h"
#include "engine/platform/paths.h"

namespace {

namespace fs = std::filesystem;

// Owns the archive, and closes it when the last user of the bundle lets go.
class ZipBundle : public Bundle {
public:
	ZipBundle(zip_t* archive, std::string name) : archive(archive), name(std::move(name)) {
		for (zip_int64_t i = 0; i < zip_get_num_entries(archive, 0); ++i) {
			std::string entry = zip_get_name(archive, zip_uint64_t(i), 0);
			// Other files stay out of the index. The dependency list has no extension, so
			// dependencies() looks it up in the archive itself.
			if (kindOfFile(entry) != AssetKind::Any)
				entries.emplace(lowered(withoutExtension(entry)), std::pair(entry, zip_uint64_t(i)));
		}
	}
	~ZipBundle() override { zip_discard(archive); }

	std::shared_ptr<Asset> loadAny(std::string_view asset, AssetKind kind) override {
		if (auto* entry = find(asset, kind)) {
			auto bytes = read(entry->second);
			// A damaged entry gives none; the sprite table isn't asked then.
			return bytes ? decodeAsset(name + "/" + entry->first, std::move(*bytes)) : nullptr;
		}
		bool picture = kind == AssetKind::Any || kind == AssetKind::Sprite;
		if (picture && SpriteTable::has(asset)) return SpriteTable::sprite(asset, name);
		noteMissing("asset", fmt::format("{}/{}", name, asset));
		return nullptr;
	}

	std::vector<std::string> assetNames() const override {
		std::vector<std::string> out;
		for (auto& [key, entry] : entries) out.emplace_back(withoutExtension(entry.first));
		return out;
	}

	// One line a bundle: its name, then the names of all it needs.
	std::map<std::string, std::vector<std::string>> dependencies() override {
		std::map<std::string, std::vector<std::string>> out;
		auto at = zip_name_locate(archive, Assets::dependencyList, 0);
		auto text = at < 0 ? std::nullopt : read(zip_uint64_t(at));
		if (!text) return out;
		for (auto line : split(*text, '\n')) {
			auto names = split(line, ' ');
			// The line "a b c" makes a need b and c.
			if (!names.empty()) out[std::string(names[0])].assign(names.begin() + 1, names.end());
		}
		return out;
	}

	std::optional<TemplateText> fragment(std::string_view asset) {
		auto* entry = find(asset, AssetKind::Template);
		auto text = entry ? read(entry->second) : std::nullopt;
		if (!text) return {};
		return TemplateText {std::move(*text), name + "/" + entry->first};
	}

	const std::string& bundleName() const { return name; }

private:
	using Entry = std::pair<std::string, zip_uint64_t>;

	const Entry* find(std::string_view asset, AssetKind kind) const {
		// Names may share a key: hero.xml and hero.sheet are both "hero", and the kind decides.
		// Any takes the first one added.
		auto [from, to] = entries.equal_range(lowered(asset));
		for (; from != to; ++from)
			if (kind == AssetKind::Any || kindOfFile(from->second.first) == kind) return &from->second;
		return nullptr;
	}

	std::optional<std::string> read(zip_uint64_t entry) {
		zip_stat_t about;
		zip_file_t* file =
		    zip_stat_index(archive, entry, 0, &about) == 0 ? zip_fopen_index(archive, entry, 0) : nullptr;
		std::string bytes(file ? about.size : 0, '\0');
		// Fewer bytes than the archive's index promises count as damage.
		bool whole = file && zip_fread(file, bytes.data(), bytes.size()) == zip_int64_t(bytes.size());
		if (file && zip_fclose(file) != 0) whole = false;  // tells of a wrong checksum
		if (whole) return bytes;
		logError("bundle {}: an asset is damaged", name);
		return {};
	}

	zip_t* archive;
	std::string name;
	std::multimap<std::string, Entry> entries;
};

std::vector<std::weak_ptr<ZipBundle>>& opened() {
	static std::vector<std::weak_ptr<ZipBundle>> list;
	return list;
}

std::shared_ptr<ZipBundle> openZip(const std::string& file) {
	int error = 0;
	zip_t* archive = zip_open(file.c_str(), ZIP_RDONLY, &error);
	if (!archive) return nullptr;
	auto bundle = std::make_shared<ZipBundle>(archive, fs::path(file).filename());
	// Drops bundles that are gone, so the list doesn't grow with each opening.
	std::erase_if(opened(), [](auto& b) { return b.expired(); });
	opened().push_back(bundle);
	return bundle;
}

}  // namespace

std::shared_ptr<Bundle> Assets::openBundle(const std::string& file) {
	auto bundle = openZip(file);
	if (!bundle) logWarning("no bundle at {}", file);
	return bundle;
}

std::optional<TemplateText> findBundleFragment(std::string_view bundle, std::string_view asset) {
	for (auto& known : opened())
		if (auto b = known.lock(); b && lowered(b->bundleName()) == lowered(bundle)) return b->fragment(asset);
	// Not opened yet: the one that came with the app.
	std::error_code none;
	// With the error code, a missing folder means an empty loop instead of an exception. A bundle
	// opened here closes again after this look-up, since the list holds it only weakly.
	for (auto& entry : fs::directory_iterator(Paths::shippedBundles(), none))
		if (lowered(entry.path().filename().string()) == lowered(bundle))
			if (auto b = openZip(entry.path())) return b->fragment(asset);
	return {};
}
