/*
 * Gives pictures a folder below the persistent data, created on request, and only logs a new
 * picture's path, as there is no gallery to tell.
 */
#include "phone/photo_album.h"

#include "engine/core/log.h"
#include "engine/platform/paths.h"
#include "framework/utils/io_utils.h"

std::unique_ptr<PhotoAlbum> PhotoAlbum::service = std::make_unique<PhotoAlbum>();

std::string PhotoAlbum::folder() {
	std::string folder = Paths::persistentData() + "/Resources";
	IoUtils::EnsureDir(folder);
	return folder;
}

bool PhotoAlbum::add(const std::string& file) {
	logInfo("this device has no gallery, the picture is {}", file);
	return false;
}
