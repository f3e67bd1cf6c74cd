#include "engine/canvas/look_folder.h"

#include <cstdio>
#include <filesystem>
#include <memory>

#include "engine/assets/assets.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"

namespace fs = std::filesystem;

namespace {

constexpr uintmax_t mostBytes = 200 << 20;
constexpr double worthKeeping = 0.002;  // seconds of painting
constexpr int largestSide = 4096;

using File = std::unique_ptr<FILE, int (*)(FILE*)>;

// Tells whether anything that paints has changed; in whatever order a folder lists its files.
uint64_t stamp() {
	std::error_code none;
	auto of = [&](const fs::path& file) {
		return std::hash<std::string>()(fmt::format("{}|{}|{}", file.filename().string(), fs::file_size(file, none),
		                                            fs::last_write_time(file, none).time_since_epoch().count()));
	};
	uint64_t sum = of(fs::read_symlink("/proc/self/exe", none));
	for (auto& file : fs::recursive_directory_iterator(Assets::contentFolder() + "/theme", none)) sum += of(file);
	return sum;
}

uintmax_t sizeOf(const fs::path& folder) {
	std::error_code none;
	uintmax_t bytes = 0;
	for (auto& file : fs::directory_iterator(folder, none)) bytes += file.file_size(none);
	return bytes;
}

// A file is a head, the key and the pixels.
struct Head {
	char mark[8] = "looks 1";
	int32_t width = 0, height = 0;
	uint64_t keySize = 0;
	float x = 0, y = 0;
};

Bitmap read(const std::string& name, const std::string& key) {
	File file(std::fopen(name.c_str(), "rb"), std::fclose);
	Head head;
	if (!file || std::fread(&head, sizeof(head), 1, file.get()) != 1) return {};
	std::string from(key.size(), '\0');
	bool known = std::string_view(head.mark, 8) == std::string_view(Head().mark, 8) && head.keySize == key.size() &&
	             std::fread(from.data(), 1, from.size(), file.get()) == from.size() && from == key;
	if (!known || head.width < 1 || head.height < 1 || head.width > largestSide || head.height > largestSide) return {};
	Bitmap out(head.width, head.height);
	out.offset = {head.x, head.y};
	return std::fread(out.bytes.data(), 1, out.bytes.size(), file.get()) == out.bytes.size() ? out : Bitmap();
}

void write(const std::string& name, const std::string& key, const Bitmap& picture) {
	Head head {.width = picture.width,
	           .height = picture.height,
	           .keySize = key.size(),
	           .x = picture.offset.x,
	           .y = picture.offset.y};
	std::string part = name + ".part";
	FILE* file = std::fopen(part.c_str(), "wb");
	if (!file) return;
	bool whole = std::fwrite(&head, sizeof(head), 1, file) == 1 &&
	             std::fwrite(key.data(), 1, key.size(), file) == key.size() &&
	             std::fwrite(picture.bytes.data(), 1, picture.bytes.size(), file) == picture.bytes.size();
	whole &= std::fclose(file) == 0;
	std::error_code none;
	if (whole)
		fs::rename(part, name, none);
	else
		fs::remove(part, none);
}

}  // namespace

LookFolder::LookFolder(const std::string& parent) : folder(fmt::format("{}/{:016x}", parent, stamp())) {
	std::error_code none;
	for (auto& other : fs::directory_iterator(parent, none))
		if (other.path() != folder || sizeOf(other) > mostBytes) fs::remove_all(other, none);
	fs::create_directories(folder, none);
}

Bitmap LookFolder::get(const std::string& key, const std::function<Bitmap()>& paint) {
	std::string name = fmt::format("{}/{:016x}", folder, std::hash<std::string>()(key));
	if (Bitmap known = read(name, key); known.width) return known;
	double start = Clock::realSeconds();
	Bitmap made = paint();
	if (Clock::realSeconds() - start > worthKeeping) write(name, key, made);
	return made;
}
