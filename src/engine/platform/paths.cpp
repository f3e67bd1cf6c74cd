#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "engine/core/log.h"
#include "engine/platform/settings.h"

namespace fs = std::filesystem;

namespace {

std::string defaultDataFolder() {
	if (auto set = Settings::get("paths.data"); !set.empty()) return set;
	if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') return std::string(data) + "/arena";
	const char* home = std::getenv("HOME");
	if (!home || !*home) {
		const passwd* user = getpwuid(getuid());
		home = user ? user->pw_dir : "/tmp";
	}
	return std::string(home) + "/.local/share/arena";
}

std::string defaultBundleFolder() {
	if (auto set = Settings::get("paths.bundles"); !set.empty()) return set;
	std::error_code none;
	return (fs::read_symlink("/proc/self/exe", none).parent_path() / "content" / "bundles").string();
}

std::string& dataFolder() {
	static std::string folder;
	return folder;
}

std::string& bundleFolder() {
	static std::string folder = defaultBundleFolder();
	return folder;
}

// Closes the file, and removes it unless it was kept.
struct TemporaryFile {
	std::string name;
	int fd;
	explicit TemporaryFile(const std::string& beside) : name(beside + ".XXXXXX") {
		fd = mkostemp(name.data(), O_CLOEXEC);  // readable by its owner alone
	}
	~TemporaryFile() {
		if (fd >= 0) close(fd);
		if (fd >= 0 && !name.empty()) unlink(name.c_str());
	}
	bool write(std::string_view bytes) const {
		while (!bytes.empty()) {
			ssize_t n = ::write(fd, bytes.data(), bytes.size());
			if (n < 0 && errno == EINTR) continue;
			if (n <= 0) return false;
			bytes.remove_prefix(size_t(n));
		}
		return fdatasync(fd) == 0;
	}
	bool moveTo(const std::string& file) {
		if (rename(name.c_str(), file.c_str()) != 0) return false;
		name.clear();
		return true;
	}
};

void makeFolder(const std::string& folder) {
	std::error_code error;
	fs::create_directories(folder, error);
	if (error) logError("can't make the folder {}: {}", folder, error.message());
}

}  // namespace

namespace Paths {

const std::string& persistentData() {
	if (dataFolder().empty()) setPersistentData(defaultDataFolder());
	return dataFolder();
}

const std::string& shippedBundles() {
	return bundleFolder();
}

void setPersistentData(std::string folder) {
	makeFolder(folder);
	dataFolder() = std::move(folder);
}

void setShippedBundles(std::string folder) {
	bundleFolder() = std::move(folder);
}

bool isPlainName(std::string_view name) {
	if (name.empty() || name.size() > 255 || name == "." || name == "..") return false;
	for (unsigned char c : name)
		if (c < 0x20 || c == 0x7f || c == '/' || c == '\\') return false;
	return true;
}

bool writeWhole(const std::string& file, std::string_view bytes, bool ownerOnly) {
	TemporaryFile temporary(file);
	bool written = temporary.fd >= 0 && (ownerOnly || fchmod(temporary.fd, 0644) == 0) && temporary.write(bytes) &&
	               temporary.moveTo(file);
	if (!written) logError("can't write {}: {}", file, std::strerror(errno));
	return written;
}

std::string readWhole(const std::string& file) {
	std::error_code none;
	auto size = fs::file_size(file, none);
	if (none) return {};
	std::string bytes(size, '\0');
	std::ifstream in(file, std::ios::binary);
	in.read(bytes.data(), std::streamsize(size));
	bytes.resize(size_t(in.gcount()));
	return bytes;
}

}  // namespace Paths
