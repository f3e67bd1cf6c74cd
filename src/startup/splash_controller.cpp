/*
 * Updates the game's package in steps: read the published description, download the file, compare
 * its hash, swap it into place, install it. The check leaves the description in m_todownApkHash,
 * which the later steps read, so it has to come first. The long steps run on the worker, which
 * notes its stage in m_errCode and posts messages to the main thread; the receiver there starts
 * the next step. A download is built in a folder of its own and takes the finished one's place by
 * renaming once the hash agrees.
 */
#include "startup/splash_controller.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/core/patch.h"
#include "engine/platform/paths.h"
#include "engine/platform/settings.h"
#include "engine/platform/web_request.h"
#include "framework/looper/main_looper.h"
#include "framework/state/saved_context.h"
#include "framework/utils/hash_utils.h"
#include "framework/utils/io_utils.h"
#include "framework/utils/text.h"
#include "startup/splash_ui_page.h"

namespace fs = std::filesystem;

std::unique_ptr<PackageInstaller> PackageInstaller::service = std::make_unique<PackageInstaller>();

int PackageInstaller::getVerCode() {
	return -1;
}

bool PackageInstaller::installApk(const std::string& path) {
	logInfo("this device has no installer for {}", path);
	return false;
}

namespace {

// The download under way, the finished one, and the one before while the two change places.
fs::path underWay() {
	return SavedContext::getExternalPath("apk_update_tmp");
}
fs::path finished() {
	return SavedContext::getExternalPath("apk_update");
}
fs::path before() {
	return SavedContext::getExternalPath("apk_update_bak");
}

struct NetworkError : std::runtime_error {
	using runtime_error::runtime_error;
};

}  // namespace

// --- the description ---

std::string ApkHash::text() const {
	return fmt::format("{}\n{}\n{} ; {} ; {} ; {}", m_rVal, m_verCode, m_filename, m_hash, m_bytes, m_url);
}

// Expects a number, the version code, four fields joined by " ; ", then free text. From "1", "12"
// and "a.apk ; ab ; 500 ; u" come version 12 and size 500. Input that ends before the third line
// is no error; what wasn't read keeps its default.
ApkHash SplashController::parseVersionApkHash(std::istream& reader) {
	ApkHash hash;
	std::string line;
	auto next = [&] {
		if (!std::getline(reader, line)) return false;
		if (line.ends_with('\r')) line.pop_back();
		return true;
	};
	auto number = [&](const char* complaint) {
		if (auto value = parseInt(line)) return *value;
		throw std::runtime_error(complaint + line);
	};
	if (!next()) return hash;
	hash.m_rVal = number("invalid line 1 :");
	if (!next()) return hash;
	hash.m_verCode = number("invalid line 2: ");
	if (!next()) return hash;

	constexpr std::string_view separator = " ; ";
	std::string fields[4];
	std::string_view rest = line;
	for (int i = 0; i < 3; ++i) {
		size_t cut = rest.find(separator);
		if (cut == rest.npos) throw std::runtime_error("invalid line 3: " + line);
		fields[i] = rest.substr(0, cut);
		rest.remove_prefix(cut + separator.size());
	}
	auto bytes = parseInt<int64_t>(fields[2]);
	if (!bytes) throw std::runtime_error("invalid line 3: " + line);
	hash.m_filename = fields[0];
	hash.m_hash = fields[1];
	hash.m_bytes = *bytes;
	// The last field takes the remainder, further separators included. It is copied before next()
	// overwrites the line that rest points into.
	hash.m_url = rest;
	while (next()) hash.m_log += line + "\n";
	return hash;
}

// --- main thread ---

SplashController::SplashController(SplashUIPage* page) : BaseController(page) {}

SplashController::~SplashController() {
	// The worker uses this object's members, so it must end before they go. The flag cuts only a
	// download short; other steps are waited for.
	ending = true;
	if (worker.joinable()) worker.join();
}

void SplashController::run(void (SplashController::*work)()) {
	// Waits for the earlier step, so a call during a download blocks until that is over.
	if (worker.joinable()) worker.join();
	worker = std::thread([this, work] {
		try {
			(this->*work)();
		} catch (const NetworkError& e) {
			logWarning("package update: {}", e.what());
			// A failed check still has the folder stage set here; the other network errors come
			// from the download.
			m_errCode = m_errCode == update::CHECK_APK_UPDATE_BAK_DIR ? update::CHECK_NEW_APK_NET_ERR
			                                                          : update::DOWN_APK_NET_ERR;
			send(MSG_ERR);
		} catch (const std::exception& e) {  // the stage that failed stands in m_errCode
			logWarning("package update: {}", e.what());
			send(MSG_ERR);
		}
	});
}

// From the worker. The handler must not hold a Ref there.
void SplashController::send(int what) {
	auto msg = MainLooper::obtainMessage(what);
	// The weak reference lets a message that arrives after the controller is gone fall away.
	msg->m_handler = MessageHandler([self = std::weak_ptr(life)](HandlerMessage& msg) {
		if (auto controller = self.lock()) (*controller)->handleMessage(msg);
	});
	MainLooper::instance()->sendMessage(std::move(msg));
}

void SplashController::checkHasNewApk() {
	PATCHABLE(SplashController::checkHasNewApk, this);
	if (int code = PackageInstaller::service->getVerCode(); code != -1) m_apkVerCode = code;
	run(&SplashController::checkHasNewApkAsync);
}

void SplashController::downApk() {
	PATCHABLE(SplashController::downApk, this);
	run(&SplashController::downApkAsync);
}

void SplashController::retryWriteOutServerApkHash() {
	PATCHABLE(SplashController::retryWriteOutServerApkHash, this);
	run(&SplashController::writeOutServerApkHashAsync);
}

void SplashController::installApk() {
	PATCHABLE(SplashController::installApk, this);
	// The name comes from the published description and becomes part of a path, so the installer
	// is asked only for a plain name. A failure shows in m_errCode alone; no message is sent.
	bool plain = Paths::isPlainName(m_todownApkHash.m_filename);
	if (!plain || !PackageInstaller::service->installApk(finished() / m_todownApkHash.m_filename))
		m_errCode = update::INSTALL_APK;
	m_todownApkHash = {};
}

// --- worker thread ---

void SplashController::checkHasNewApkAsync() {
	m_errCode = update::CHECK_APK_UPDATE_BAK_DIR;
	// A swap first moves the old package to before(). If underWay() still exists, the second
	// rename is outstanding and is done now; otherwise only the old package is left to delete.
	if (fs::exists(before())) {  // stopped while the two changed places
		fs::remove_all(before());
		if (fs::exists(underWay())) fs::rename(underWay(), finished());
	}
	auto answer = fetch(Settings::get("package.hash"), {});
	if (!answer.error.empty()) throw NetworkError(answer.error);
	if (answer.status != 200) return;
	m_errCode = update::PARSE_SERVER_APK_HASH;
	std::istringstream reader(answer.body);
	ApkHash published = parseVersionApkHash(reader);
	m_errCode = update::INIT;
	// Any other number counts as a new package: with 12 installed, 13 is offered and so is 11.
	if (published.m_verCode == m_apkVerCode) return send(MSG_ENTER_GAME);
	m_todownApkHash = std::move(published);
	send(MSG_FIND_NEW_APK);
}

void SplashController::downApkAsync() {
	m_errCode = update::DEL_OLD_UPDATE_APK_TMP;
	fs::remove_all(underWay());
	m_errCode = update::DOWN_DIR_CREATE;
	if (!Paths::isPlainName(m_todownApkHash.m_filename)) throw std::runtime_error("the package's name isn't one");
	IoUtils::EnsureDir(underWay());
	std::string file = underWay() / m_todownApkHash.m_filename;
	m_errCode = update::DO_DOWN;
	download(file);
	m_errCode = update::MD5_VERIFY;
	if (HashUtils::getFileHashOrThrow(file) != m_todownApkHash.m_hash)
		throw std::runtime_error("the package isn't what was published");
	writeOutServerApkHashAsync();
}

void SplashController::download(const std::string& file) {
	using namespace std::chrono;
	m_nowBytes = m_prg = m_bytesPerSec = 0;
	auto request = WebRequest::start(m_todownApkHash.m_url, {.toFile = file, .maxBytes = size_t(4) << 30});
	auto begin = steady_clock::now();
	send(MSG_DOWN_BEGIN);
	while (!request->isDone()) {
		if (ending) return request->abort();
		std::this_thread::sleep_for(milliseconds(20));
		m_totalBytes = std::max<int64_t>(request->contentLength(), 0);
		// Derived from the progress, so without a known length it stays 0. The speed is the mean
		// since the start: 3,000,000 bytes after 1,500 ms give 2,000,000 a second.
		m_nowBytes = int64_t(double(request->progress()) * double(m_totalBytes));
		auto passed = duration_cast<milliseconds>(steady_clock::now() - begin).count();
		if (passed > 0) m_bytesPerSec = int(m_nowBytes * 1000 / passed);
		int percent = int(request->progress() * 100);
		// The loop looks about every 20 ms, but a message goes out only when the whole percent
		// rises, as from 24 to 25.
		if (percent <= m_prg) continue;
		m_prg = percent;
		send(MSG_DOWN_PRG);
	}
	if (!request->ok()) throw NetworkError(request->error().empty() ? "the package isn't there" : request->error());
}

void SplashController::writeOutServerApkHashAsync() {
	m_errCode = update::WRITE_OUT_SERVER_APK_HASH;
	if (!Paths::writeWhole(underWay() / "apk_hash_store.txt", m_todownApkHash.text()))
		throw std::runtime_error("can't write beside the package");
	m_errCode = update::FINISH_UPDATE;
	// Noted now because the first rename takes finished() away. The old package is deleted last,
	// so it still exists if the second rename fails.
	bool another = fs::exists(finished());
	if (another) fs::rename(finished(), before());
	fs::rename(underWay(), finished());
	if (another) fs::remove_all(before());
	m_errCode = update::INIT;
	send(MSG_INSTALL_APK);
}
