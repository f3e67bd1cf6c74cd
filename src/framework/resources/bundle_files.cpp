/*
 * Names the folder of downloaded bundles and tests such a file, a zip archive, by unpacking each
 * entry and discarding the bytes.
 */
#include "framework/resources/bundle_files.h"

#include <zip.h>

#include <array>
#include <memory>

#include "engine/platform/paths.h"

std::string BundleFiles::folder() {
	std::string path = Paths::persistentData() + "/bundles";
	Paths::makeFolder(path);
	return path;
}

namespace {
// At its end the library compares the checksum.
bool isReadable(zip_t* archive, zip_uint64_t entry) {
	std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive, entry, 0), &zip_fclose);
	std::array<char, 65536> part;
	// Starts at -1 so that an entry that can't be opened counts as unreadable; only reaching the
	// end of the data leaves 0.
	zip_int64_t read = -1;
	while (file && (read = zip_fread(file.get(), part.data(), part.size())) > 0) continue;
	return read == 0;
}
}  // namespace

bool BundleFiles::isWhole(const std::string& file) {
	// ZIP_CHECKCONS makes opening fail when the archive's headers disagree; zip_discard closes
	// without writing.
	std::unique_ptr<zip_t, decltype(&zip_discard)> archive(zip_open(file.c_str(), ZIP_RDONLY | ZIP_CHECKCONS, nullptr),
	                                                       &zip_discard);
	if (!archive) return false;
	for (zip_int64_t i = 0; i < zip_get_num_entries(archive.get(), 0); ++i)
		if (!isReadable(archive.get(), zip_uint64_t(i))) return false;
	return true;
}
