/*
 * Keeps painted pictures on disk, so that they needn't be painted again at the next start. The
 * name of a file comes from the picture's key and a stamp of the program and its theme files; when
 * either changes, older files are no longer found and stay until tidy removes them. Keep packs and
 * writes a picture, find checks and unpacks it and marks it as used, and tidy drops those unused
 * for longest once the folder outgrows its limit.
 */
#include "engine/canvas/look_folder.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <vector>

#include "engine/assets/assets.h"
#include "engine/core/log.h"
#include "engine/platform/paths.h"

namespace fs = std::filesystem;

namespace {

// Checked before find makes a bitmap, so a spoiled head can't ask for a huge one.
constexpr int largestSide = 4096;

// Tells whether anything that paints has changed; in whatever order a folder lists its files.
uint64_t stampOfProgram() {
	std::error_code none;
	auto of = [&](const fs::path& file) {
		return std::hash<std::string>()(fmt::format("{}|{}|{}", file.filename().string(), fs::file_size(file, none),
		                                            fs::last_write_time(file, none).time_since_epoch().count()));
	};
	uint64_t sum = of(fs::read_symlink("/proc/self/exe", none));
	for (auto& file : fs::recursive_directory_iterator(Assets::contentFolder() + "/theme", none)) sum += of(file);
	return sum;
}

// A file is a head, the key and the packed pixels.
struct Head {
	// The head is copied to the file byte by byte, so a change to its fields or to the packing
	// needs a new mark.
	char mark[8] = "looks 2";
	uint64_t stamp = 0, keySize = 0;
	int32_t width = 0, height = 0;
	float x = 0, y = 0;
};

// Each pixel as its difference from the one before: even colours and soft gradients pack far better.
void toSteps(std::vector<uint8_t>& bytes) {
	// Runs backwards because each step needs the old value four bytes before; fromSteps runs
	// forwards because it needs the restored one. Bytes wrap around: 250 followed by 3 is kept as
	// 9, and 250 + 9 gives 3 again.
	for (size_t i = bytes.size(); i-- > 4;) bytes[i] = uint8_t(bytes[i] - bytes[i - 4]);
}
void fromSteps(std::vector<uint8_t>& bytes) {
	for (size_t i = 4; i < bytes.size(); ++i) bytes[i] = uint8_t(bytes[i] + bytes[i - 4]);
}

}  // namespace

LookFolder::LookFolder(std::string folder, uintmax_t mostBytes)
    : folder(std::move(folder)), mostBytes(mostBytes), stamp(stampOfProgram()), written(mostBytes) {
	Paths::makeFolder(this->folder);
}

std::string LookFolder::fileOf(const std::string& key) const {
	return fmt::format("{}/{:016x}", folder, std::hash<std::string>()(key) ^ stamp);
}

Bitmap LookFolder::find(const std::string& key) const {
	const std::string name = fileOf(key), all = Paths::readWhole(name);
	Head head;
	if (all.size() < sizeof(head) + key.size()) return {};
	std::memcpy(&head, all.data(), sizeof(head));
	// Two keys may hash to the same name, so the whole key is compared too.
	bool known = std::memcmp(head.mark, Head().mark, sizeof(head.mark)) == 0 && head.stamp == stamp &&
	             head.keySize == key.size() && all.compare(sizeof(head), key.size(), key) == 0;
	if (!known || head.width < 1 || head.height < 1 || head.width > largestSide || head.height > largestSide) return {};
	Bitmap out(head.width, head.height);
	out.offset = {head.x, head.y};
	uLongf size = out.bytes.size();
	auto* packed = reinterpret_cast<const Bytef*>(all.data()) + sizeof(head) + key.size();
	if (uncompress(out.bytes.data(), &size, packed, all.size() - sizeof(head) - key.size()) != Z_OK ||
	    size != out.bytes.size())
		return {};
	fromSteps(out.bytes);
	// Sets the file's time to now, which tidy sorts by.
	utimensat(AT_FDCWD, name.c_str(), nullptr, 0);  // it was of use
	return out;
}

void LookFolder::keep(const std::string& key, const Bitmap& picture) {
	if (!isWritable) return;
	Head head {.stamp = stamp,
	           .keySize = key.size(),
	           .width = picture.width,
	           .height = picture.height,
	           .x = picture.offset.x,
	           .y = picture.offset.y};
	auto steps = picture.bytes;
	toSteps(steps);
	// The most that packing can need; the string is cut to the real size afterwards.
	uLongf size = compressBound(steps.size());
	std::string all(sizeof(head) + key.size() + size, '\0');
	std::memcpy(all.data(), &head, sizeof(head));
	std::memcpy(all.data() + sizeof(head), key.data(), key.size());
	auto* packed = reinterpret_cast<Bytef*>(all.data()) + sizeof(head) + key.size();
	if (compress2(packed, &size, steps.data(), steps.size(), Z_BEST_SPEED) != Z_OK) return;
	all.resize(sizeof(head) + key.size() + size);

	// A file that a sudden end spoils is painted again, so nobody waits for the disk.
	static std::atomic<int> count = 0;
	// Process and count make the name unique, so two writers never share a file. The rename then
	// puts it in place at once, and find doesn't meet half a picture.
	std::string name = fileOf(key), part = fmt::format("{}.{}.{}", name, getpid(), ++count);
	std::ofstream out(part, std::ios::binary);
	out.write(all.data(), std::streamsize(all.size()));
	out.close();
	std::error_code error;
	if (out)
		fs::rename(part, name, error);
	else
		fs::remove(part, error), isWritable = false;
	// The count starts at the full limit, so the first picture kept tidies up after earlier runs;
	// later it happens after about each eighth of the limit.
	if (written.fetch_add(all.size()) >= mostBytes / 8) written = 0, tidy();
}

// Down to three quarters, so that it isn't needed again at once.
void LookFolder::tidy() const {
	struct File {
		fs::file_time_type used;
		uintmax_t size;
		fs::path path;
	};
	std::vector<File> files;
	uintmax_t sum = 0;
	std::error_code none;
	for (auto& entry : fs::recursive_directory_iterator(folder, none)) {
		// Another process may remove a file meanwhile, so errors skip the entry instead of
		// throwing.
		std::error_code gone;
		if (!entry.is_regular_file(gone)) continue;
		File file {entry.last_write_time(gone), entry.file_size(gone), entry.path()};
		if (gone) continue;
		sum += file.size;
		files.push_back(std::move(file));
	}
	if (sum <= mostBytes) return;
	std::ranges::sort(files, {}, &File::used);
	for (auto& file : files) {
		// With a limit of 400 MB, files go from the longest unused on until 300 MB or less are
		// left.
		if (sum <= mostBytes / 4 * 3) break;
		fs::remove(file.path, none);
		sum -= file.size;
	}
}
