#include <fmt/core.h>

#include "engine/assets/assets.h"
#include "engine/canvas/sprite_table.h"
#include "engine/canvas/theme.h"
#include "packer.h"
#include "signatures.h"
#include "sounds.h"

// Packs the content folder for the game: pack_content <content> <where to> [<key to sign scripts with>]. The key is
// made when there is none yet. Mistakes in templates and tables are told with file and line, and end the build.
int main(int count, char** words) try {
	if (count != 3 && count != 4)
		return fmt::print(stderr, "pack_content <content folder> <packed folder> [<key>]\n"), 2;
	Source source(fs::absolute(words[1]));
	Assets::setContentFolder(source.folder.string());  // animations that templates share are read from there
	Theme::load((source.folder / "theme").string());
	SpriteTable::load((source.folder / "theme/pictures").string());
	auto needs = source.check();
	addSounds(source, fs::path(words[2]) / "sounds");
	fs::path packed = words[2];
	if (count == 4) addSignatures(source, packed / "signatures", fs::absolute(words[3]), packed / "patch_key.pub");
	for (auto& mistake : source.mistakes) fmt::print(stderr, "{}\n", mistake);
	if (!source.mistakes.empty()) return 1;

	Packer packer(words[2]);
	packer.copyTree(source.folder / "resources", "resources");
	packer.copyTree(source.folder / "theme", "theme");
	for (auto& [name, bundle] : source.bundles) packer.pack(name, bundle.about, bundle.files);
	packer.packDependencies(needs);
	packer.writeManifest(source.version());
	if (packer.packed) fmt::print("bundles packed: {}\n", packer.packed);
	return 0;
} catch (const std::exception& e) {
	fmt::print(stderr, "{}\n", e.what());
	return 1;
}
