#include "framework/utils/io_utils.h"

#include <zip.h>

#include <array>
#include <filesystem>
#include <fstream>
#include <memory>
#include <stdexcept>

#include "engine/core/log.h"
#include "engine/platform/paths.h"
#include "framework/state/saved_context.h"

namespace fs = std::filesystem;

void IoUtils::EnsureDir(const std::string& dirAbsPath) {
	fs::create_directories(dirAbsPath);
}

void IoUtils::EnsureFile(const std::string& fileAbsPath) {
	std::ofstream(fileAbsPath, std::ios::app);
}

std::string IoUtils::ReadStrFromFile(const std::string& fileAbsPath) {
	std::ifstream file(fileAbsPath, std::ios::binary);
	if (!file) throw std::runtime_error("there is no file " + fileAbsPath);
	std::string text((std::istreambuf_iterator<char>(file)), {});
	return file.bad() ? std::string() : text;
}

void IoUtils::DeleteFile(const std::string& absFilePath) {
	fs::remove(absFilePath);
}

namespace {
// False for a name that would climb out of the folder it is extracted to.
bool staysInside(const fs::path& entry) {
	if (entry.is_absolute()) return false;
	for (auto& step : entry)
		if (step == "..") return false;
	return true;
}

bool extract(zip_t* archive, zip_uint64_t index, const fs::path& to) {
	std::unique_ptr<zip_file_t, decltype(&zip_fclose)> from(zip_fopen_index(archive, index, 0), &zip_fclose);
	std::ofstream out(to, std::ios::binary);
	if (!from || !out) return false;
	std::array<char, 65536> part;
	zip_int64_t read;
	while ((read = zip_fread(from.get(), part.data(), part.size())) > 0) out.write(part.data(), read);
	out.close();
	return read == 0 && !out.fail();
}
}  // namespace

bool IoUtils::unZip(const std::string& zipFilePath, const std::string& unZipDirPath) {
	std::unique_ptr<zip_t, decltype(&zip_discard)> archive(zip_open(zipFilePath.c_str(), ZIP_RDONLY, nullptr),
	                                                       &zip_discard);
	if (!archive) return false;
	fs::path folder = unZipDirPath;
	for (zip_int64_t i = 0, count = zip_get_num_entries(archive.get(), 0); i < count; ++i) {
		const char* name = zip_get_name(archive.get(), zip_uint64_t(i), ZIP_FL_ENC_RAW);
		if (!name) return false;
		if (!staysInside(name)) {
			logWarning("an archive entry outside its folder was skipped");
			continue;
		}
		fs::path to = folder / name;
		std::error_code error;
		fs::create_directories(to.parent_path(), error);
		if (error) return false;
		if (to.has_filename() && !extract(archive.get(), zip_uint64_t(i), to)) return false;
	}
	return true;
}

void FileUtil::CreateFile(std::string_view info) {
	std::string folder = SavedContext::dataPath.empty() ? Paths::persistentData() : SavedContext::dataPath;
	std::ofstream(folder + "/Log.txt", std::ios::app) << info << '\n';
}

std::optional<std::vector<std::string>> FileUtil::LoadFile(const std::string& path, const std::string& name) {
	std::ifstream file(path + "/" + name);
	if (!file) return std::nullopt;
	std::vector<std::string> lines;
	for (std::string line; std::getline(file, line);) {
		if (line.ends_with('\r')) line.pop_back();
		lines.push_back(std::move(line));
	}
	return lines;
}
