/*
 * Signs each bundle's Lua scripts and adds the signatures to the same bundle, "a.sig.txt" for
 * "a.lua". It must run before the bundles are packed.
 */
#include "signatures.h"

#include "engine/platform/paths.h"
#include "engine/platform/signature.h"
#include "packer.h"

void addSignatures(Source& source, const fs::path& cache, const fs::path& key, const fs::path& publicKey) {
	fs::create_directories(key.parent_path());
	fs::create_directories(cache);
	SigningKey signer(key);
	writeFile(publicKey, signer.publicKey());
	for (auto& [name, bundle] : source.bundles)
		for (auto& file : std::vector(bundle.files)) {
			if (file.path.extension() != ".lua") continue;
			std::string signature = file.path.stem().string() + ".sig.txt";
			writeFile(cache / signature, signer.sign(Paths::readWhole(file.path)));
			bundle.files.push_back({cache / signature, signature});
		}
}
