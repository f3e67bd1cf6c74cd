/*
 * Reads and writes the list as a first line followed by lines of key:name, compares two lists and
 * puts an arrived file in place. changedSince and store work on other threads with copies, so the
 * caller may go on changing its list. store leaves the object as it is; after a success the caller
 * notes the file with set.
 */
#include "startup/update_manifest.h"

#include <filesystem>
#include <unordered_map>

#include "engine/core/log.h"
#include "engine/platform/paths.h"
#include "framework/resources/bundle_files.h"
#include "framework/utils/text.h"

UpdateManifest::UpdateManifest(std::string_view text) {
	for (auto line : splitText(text, '\n')) {
		line = trimmed(line);
		if (line.empty()) continue;
		if (head.empty()) {
			head = line;
			continue;
		}
		auto parts = splitText(line, ':');
		if (parts.size() >= 2 && Paths::isPlainName(parts[1]))
			set({std::string(parts[0]), std::string(parts[1])});
		else
			logWarning("update manifest: a line that names no file of the update folder");
	}
}

std::string UpdateManifest::text() const {
	std::string out = head + "\r\n";
	for (auto& file : all) out += file.key + ":" + file.name + "\r\n";
	return out;
}

std::string UpdateManifest::version() const {
	// A first line without a colon, as after leaveRelease, gives an empty version.
	auto parts = splitText(head, ':');
	return parts.size() < 2 ? "" : std::string(parts[1]);
}

std::future<std::vector<UpdateManifest::File>> UpdateManifest::changedSince(const UpdateManifest& local) const {
	return std::async(std::launch::async, [published = *this, local, folder = BundleFiles::folder() + "/"] {
		std::unordered_map<std::string_view, std::string_view> known;
		for (auto& file : local.all) known.emplace(file.key, file.name);
		std::vector<File> out;
		for (auto& file : published.all) {
			auto same = known.find(file.key);
			// Equal first lines mean the same release, so only wholeness counts. Otherwise a
			// published b:x against a local a:x is fetched, as key b isn't known.
			bool changed = published.head != local.head && (same == known.end() || same->second != file.name);
			if (changed || !BundleFiles::isWhole(folder + file.name)) out.push_back(file);
		}
		return out;
	});
}

std::future<bool> UpdateManifest::store(const File& file) const {
	UpdateManifest with = *this;
	with.set(file);
	return std::async(std::launch::async, [from = BundleFiles::arriving(), to = BundleFiles::pathOf(file.name),
	                                       list = BundleFiles::pathOf(fileName), text = with.text()] {
		// The list comes after the move: a stop between the two costs at most a second fetch,
		// while the other order could note the new key for the old content.
		if (BundleFiles::isWhole(from) && Paths::moveWhole(from, to)) return Paths::writeWhole(list, text);
		std::error_code none;
		std::filesystem::remove(from, none);
		return false;
	});
}

void UpdateManifest::set(const File& file) {
	for (auto& known : all)
		if (known.name == file.name) {
			known = file;
			return;
		}
	all.push_back(file);
}
