#include "framework/resources/bundle_files.h"

#include <zip.h>

#include <filesystem>

#include "engine/platform/settings.h"

std::string BundleFiles::folder() {
	std::string path = Paths::persistentData() + "/bundles";
	std::error_code error;
	std::filesystem::create_directories(path, error);
	return path;
}

bool BundleFiles::isWhole(const std::string& file) {
	zip_t* archive = zip_open(file.c_str(), ZIP_RDONLY, nullptr);
	if (archive) zip_discard(archive);
	return archive;
}
