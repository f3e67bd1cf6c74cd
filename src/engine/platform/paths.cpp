/*
 * Finds the data and bundle folders and replaces files in one step. New bytes go to a temporary
 * file beside the target, are flushed, and then take its name by a rename, which works only within
 * one file system. Both folders are held in function-local statics that the setters overwrite.
 * Failures are logged with errno, so the order of calls after a failed step matters.
 */
#include "engine/platform/paths.h"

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
	// A relative XDG_DATA_HOME is passed over; HOME comes next, then the user database, then /tmp.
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
	// Goes by the place of the executable, not by the working directory.
	return (fs::read_symlink("/proc/self/exe", none).parent_path() / "content" / "bundles").string();
}

std::string& dataFolder() {
	static std::string folder;
	return folder;
}

// The default is worked out at the first call, even when that call comes from the setter; a later
// change of the setting has no effect.
std::string& bundleFolder() {
	static std::string folder = defaultBundleFolder();
	return folder;
}

// At the end of a name while the file is written: players keep copies of their own beside it, under any other.
constexpr std::string_view mark = ".part-", randomEnd = "XXXXXX";

// Root may have come by mistake: the owner keeps his file, and new ones belong to whoever owns the folder.
void leaveToOwner(int fd, const std::string& file) {
	struct stat owner {};
	if (geteuid() != 0) return;
	// An existing file's owner counts unless that is root; otherwise the owner of the folder does.
	if (stat(file.c_str(), &owner) != 0 || owner.st_uid == 0)
		if (stat(fs::absolute(file).parent_path().c_str(), &owner) != 0) return;
	if (fchown(fd, owner.st_uid, owner.st_gid) != 0) logWarning("{} stays root's", file);
}

bool mayReplace(const std::string& file) {
	// A rename needs no right to the old file itself, so without this test an unreadable one would
	// be replaced. ENOENT means there is nothing to lose.
	return access(file.c_str(), R_OK) == 0 || errno == ENOENT;
}

bool writeAll(int fd, std::string_view bytes) {
	while (!bytes.empty()) {
		// One write may take only a part: if 4 of 10 bytes go through, the next round offers the
		// other 6.
		ssize_t n = ::write(fd, bytes.data(), bytes.size());
		if (n < 0 && errno == EINTR) continue;
		if (n <= 0) return false;
		bytes.remove_prefix(size_t(n));
	}
	return true;
}

// Takes the place of the file once it is safely on the disk.
bool settle(int fd, const std::string& from, const std::string& file) {
	leaveToOwner(fd, file);
	// Flushing must come before the rename, or a crash could leave the final name on a file whose
	// data never reached the disk.
	return mayReplace(file) && fdatasync(fd) == 0 && rename(from.c_str(), file.c_str()) == 0;
}

bool told(bool isWritten, const std::string& file) {
	// Prints errno, so it has to run before any other call can change it.
	if (!isWritten) logError("can't write {}: {}", file, std::strerror(errno));
	return isWritten;
}

}  // namespace

namespace Paths {

void makeFolder(const std::string& folder) {
	std::error_code error;
	if (fs::is_directory(folder, error)) return;
	// Climbs until a folder exists, at the latest the root. The absolute path gives a bare name
	// such as "logs" a parent to climb to.
	makeFolder(fs::absolute(folder).parent_path());
	if (!fs::create_directory(folder, error)) {
		// No folder made and no error means it appeared in the meantime; its owner is then left
		// alone.
		if (error) logError("can't make the folder {}: {}", folder, error.message());
		return;
	}
	int fd = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
	if (fd < 0) return;
	leaveToOwner(fd, folder);
	close(fd);
}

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
	// 255 bytes is the longest file name on common Linux file systems. Bytes from 0x80 pass, so
	// UTF-8 names are allowed.
	if (name.empty() || name.size() > 255 || name == "." || name == "..") return false;
	for (unsigned char c : name)
		if (c < 0x20 || c == 0x7f || c == '/' || c == '\\') return false;
	return true;
}

bool leadsNowhere(const std::string& file) {
	std::error_code none;
	// The first test looks at the link, the second follows it; together they tell a dangling link
	// from a missing file.
	return fs::is_symlink(file, none) && fs::status(file, none).type() == fs::file_type::not_found;
}

bool writeWhole(const std::string& file, std::string_view bytes, bool ownerOnly) {
	// The rename would replace the link itself, not what it points to.
	if (ownerOnly && leadsNowhere(file)) return told(false, file);
	std::string part = file + std::string(mark) + std::string(randomEnd);
	// Puts the random ending into `part` itself, which settle and unlink then use.
	int fd = mkostemp(part.data(), O_CLOEXEC);  // readable by its owner alone
	if (fd < 0) return told(false, file);
	bool isWritten = (ownerOnly || fchmod(fd, 0644) == 0) && writeAll(fd, bytes) && settle(fd, part, file);
	// Before close and unlink, which could overwrite errno.
	told(isWritten, file);
	close(fd);
	if (!isWritten) unlink(part.c_str());
	return isWritten;
}

bool moveWhole(const std::string& from, const std::string& file) {
	int fd = open(from.c_str(), O_RDONLY | O_CLOEXEC);
	bool isMoved = told(fd >= 0 && settle(fd, from, file), file);
	if (fd >= 0) close(fd);
	return isMoved;
}

void removeLeftovers(const std::string& file) {
	std::string begin = fs::path(file).filename().string() + std::string(mark);
	auto isLeftover = [&](const std::string& name) {
		// The exact length spares other copies: for "save", "save.part-a1B2c3" goes and
		// "save.part-two" stays.
		return name.size() == begin.size() + randomEnd.size() && name.starts_with(begin);
	};
	std::error_code none;
	for (fs::directory_iterator at(fs::absolute(file).parent_path(), none), end; at != end; at.increment(none))
		if (isLeftover(at->path().filename())) fs::remove(at->path(), none);
}

std::string readWhole(const std::string& file) {
	std::error_code none;
	auto size = fs::file_size(file, none);
	if (none) return {};
	std::string bytes(size, '\0');
	std::ifstream in(file, std::ios::binary);
	in.read(bytes.data(), std::streamsize(size));
	// The reported size is only an upper limit: files in /sys tend to claim a whole page and
	// deliver a few bytes.
	bytes.resize(size_t(in.gcount()));
	return bytes;
}

}  // namespace Paths
