#pragma once

#include "source.h"

// Leaves a file alone that says so already. Throws when it can't be written.
void writeFile(const fs::path& file, const std::string& text);

// Writes the packed content: the bundles, the manifest of what they need, and MD5.txt, by which clients learn what
// changed. A bundle is only packed again when one of its files changed, or when it got damaged.
class Packer {
public:
	explicit Packer(fs::path folder);

	void copyTree(const fs::path& from, const std::string& to);  // changed files; removes what is gone
	void pack(const std::string& bundle, const std::string& about, const std::vector<Source::File>& files);
	void packDependencies(const std::map<std::string, std::set<std::string>>& needs);
	void writeManifest(const std::string& version);

	int packed = 0;  // bundles that were new or changed

private:
	void renew(const std::string& bundle, const std::string& inputs, const std::function<void(const fs::path&)>& write);
	fs::path folder;
	std::map<std::string, std::string> keys;  // the content hash of each bundle
};
