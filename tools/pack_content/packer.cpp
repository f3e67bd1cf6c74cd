/*
 * Brings a folder of packed content up to date with as little writing as it can. Plain trees are
 * mirrored by copyTree, while pack and packDependencies describe their inputs as text and let
 * renew decide whether a zip must be written. renew also records each bundle's hash in keys.
 * writeManifest has to come last, because it lists those keys and deletes every bundle that isn't
 * among them.
 */
#include "packer.h"

#include <fmt/format.h>
#include <zip.h>

#include <stdexcept>

#include "engine/assets/assets.h"
#include "engine/platform/paths.h"
#include "hash.h"

namespace {

// Compares size and time, not content. This works because copyTree gives each copy the time of its
// original.
bool sameFile(const fs::path& a, const fs::path& b) {
	return fs::exists(b) && fs::file_size(a) == fs::file_size(b) && fs::last_write_time(a) == fs::last_write_time(b);
}

// A bundle also needs what the bundles it needs need.
std::map<std::string, std::set<std::string>> withIndirect(std::map<std::string, std::set<std::string>> needs) {
	// Repeats until a round adds nothing: if a needs b and b needs c, a gets c too. Bundles that
	// need each other are no endless loop, as sets only grow and no bundle is added to itself.
	// Looking up needs[other] also gives an entry to bundles that need nothing.
	for (bool grown = true; grown;) {
		grown = false;
		for (auto& [bundle, others] : needs)
			for (auto& other : std::set(others))
				for (auto& further : needs[other])
					if (further != bundle) grown |= others.insert(further).second;
	}
	return needs;
}

// The same content always gives the same bytes, so that clients fetch only what changed.
void writeZip(const fs::path& file, const std::string& about,
              const std::vector<std::pair<std::string, fs::path>>& files, const std::string& dependencies = {}) {
	// ZIP_EXCL refuses a file that exists.
	fs::remove(file);
	int error = 0;
	zip_t* zip = zip_open(file.c_str(), ZIP_CREATE | ZIP_EXCL, &error);
	auto add = [&](const std::string& entry, zip_source_t* source) {
		auto index = zip_file_add(zip, entry.c_str(), source, ZIP_FL_ENC_UTF_8);
		if (index < 0) throw std::runtime_error(fmt::format("{}: {} can't be packed", file.string(), entry));
		// One fixed time for all entries, or the files' own times would change the bytes.
		zip_file_set_mtime(zip, zip_uint64_t(index), 1577836800, 0);
		if (entry.ends_with(".wav")) zip_set_file_compression(zip, zip_uint64_t(index), ZIP_CM_STORE, 0);
	};
	if (!zip) throw std::runtime_error(file.string() + " can't be written");
	// libzip reads its sources only in zip_close, so about and dependencies must live until then.
	// Files that can't be read show up there too.
	add(".about", zip_source_buffer(zip, about.data(), about.size(), 0));
	if (!dependencies.empty())
		add(Assets::dependencyList, zip_source_buffer(zip, dependencies.data(), dependencies.size(), 0));
	for (auto& [entry, path] : files) add(entry, zip_source_file(zip, path.c_str(), 0, -1));
	if (zip_close(zip) != 0) throw std::runtime_error(fmt::format("{}: {}", file.string(), zip_strerror(zip)));
}

}  // namespace

void writeFile(const fs::path& file, const std::string& text) {
	// An unchanged file also keeps its time, and pack() takes that time for a sign of change.
	// Signatures and sounds written again with the same text therefore don't renew their bundles.
	if (Paths::readWhole(file) != text && !Paths::writeWhole(file, text))
		throw std::runtime_error(file.string() + " can't be written");
}

Packer::Packer(fs::path folder) : folder(std::move(folder)) {
	fs::create_directories(this->folder / "bundles");
	fs::create_directories(this->folder / "packed");
}

void Packer::copyTree(const fs::path& from, const std::string& to) {
	fs::path target = folder / to;
	fs::create_directories(target);
	// Without a source folder, earlier copies stay as they are.
	if (!fs::exists(from)) return;
	for (auto& entry : fs::recursive_directory_iterator(from)) {
		fs::path copy = target / fs::relative(entry.path(), from);
		if (entry.is_directory())
			fs::create_directories(copy);
		else if (!sameFile(entry.path(), copy)) {
			fs::copy_file(entry.path(), copy, fs::copy_options::overwrite_existing);
			fs::last_write_time(copy, fs::last_write_time(entry.path()));
		}
	}
	// Collected first, since removing files while walking the tree could upset the iterator.
	std::vector<fs::path> gone;
	for (auto& entry : fs::recursive_directory_iterator(target))
		if (!fs::exists(from / fs::relative(entry.path(), target))) gone.push_back(entry.path());
	for (auto& path : gone) fs::remove_all(path);
}

void Packer::pack(const std::string& bundle, const std::string& about, const std::vector<Source::File>& files) {
	// Path, size and time stand for a file's content, so nothing needs to be read to see that a
	// bundle is up to date.
	std::string inputs = about + "\n";
	std::vector<std::pair<std::string, fs::path>> entries;
	for (auto& f : files) {
		inputs += fmt::format("{} {} {}\n", f.path.string(), fs::file_size(f.path),
		                      fs::last_write_time(f.path).time_since_epoch().count());
		entries.emplace_back(f.entry, f.path);
	}
	renew(bundle, inputs, [&](const fs::path& file) { writeZip(file, about, entries); });
}

void Packer::packDependencies(const std::map<std::string, std::set<std::string>>& needs) {
	std::string lines;
	for (auto& [bundle, others] : withIndirect(needs)) {
		lines += bundle;
		for (auto& other : others) lines += " " + other;
		lines += "\n";
	}
	renew("StreamingAssets", lines, [&](const fs::path& file) { writeZip(file, "what each bundle needs", {}, lines); });
}

// Packs a bundle unless it was packed from the same inputs. The note beside it keeps its hash and those inputs.
void Packer::renew(const std::string& bundle, const std::string& inputs,
                   const std::function<void(const fs::path&)>& write) {
	fs::path file = folder / "bundles" / bundle, note = folder / "packed" / bundle;
	auto key = [&] { return md5(bundle + Paths::readWhole(file)); };  // differs even between bundles that hold the same
	// Hashed from the file on disk, so a damaged or missing bundle no longer matches its note.
	keys[bundle] = key();
	if (Paths::readWhole(note) == keys[bundle] + inputs) return;
	write(file);
	keys[bundle] = key();
	// Written after the bundle: when a run breaks off in between, the old note doesn't match and
	// the bundle is packed again.
	writeFile(note, keys[bundle] + inputs);
	++packed;
}

void Packer::writeManifest(const std::string& version) {
	// Clients compare the first line as a whole and show what stands between the first two colons.
	std::string files, all;
	// The map is sorted by name, so the same bundles give the same text. A change in one of them
	// changes the hash in the first line.
	for (auto& [bundle, key] : keys) {
		files += fmt::format("{}:{}\r\n", key, bundle);
		all += key;
	}
	writeFile(folder / "bundles" / "MD5.txt", fmt::format("version:{}:{}\r\n{}", version, md5(all), files));
	for (auto& entry : fs::directory_iterator(folder / "bundles"))
		if (auto name = entry.path().filename().string(); name != "MD5.txt" && !keys.contains(name))
			fs::remove(entry.path());
}
