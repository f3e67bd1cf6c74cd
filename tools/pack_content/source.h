#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/assets/template_reader.h"

namespace fs = std::filesystem;

// The content folder as designers edit it.
struct Source {
	struct File {
		fs::path path;
		std::string entry;  // its name inside the bundle, or its path below resources/
	};
	struct BundleSource {
		std::string about;
		std::vector<File> files;  // by entry
	};
	fs::path folder;
	std::vector<File> resources;
	std::map<std::string, BundleSource> bundles;
	std::vector<std::string> mistakes;  // "file:line: reason"

	explicit Source(fs::path folder);

	// Reads every template and table. Answers for each bundle the names of all others that it needs.
	std::map<std::string, std::set<std::string>> check();
	std::string version() const;  // "1.0.7", from the version file

private:
	void readBundles();
	void note(const File& file, const std::string& bundle);
	void check(const File& file, std::set<std::string>* needs);

	struct Known {
		const File* file;
		std::string bundle;  // none for built-in ones
	};
	std::map<std::string, Known> templates;  // by resource path or bundle/asset, in small letters
};
