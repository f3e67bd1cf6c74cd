#pragma once

#include <atomic>
#include <istream>
#include <memory>
#include <string>
#include <thread>

#include "framework/looper/handler_message.h"
#include "framework/pages/base_controller.h"

class SplashUIPage;

// The phone's installer. This device has none: its packages come from elsewhere.
class PackageInstaller {
public:
	static std::unique_ptr<PackageInstaller> service;

	virtual ~PackageInstaller() = default;
	virtual int getVerCode();  // of the installed package; -1 when unknown
	virtual bool installApk(const std::string& path);
};

// Describes the published package of the game.
struct ApkHash {
	int m_rVal = 1, m_verCode = 0;
	std::string m_filename, m_hash;
	int64_t m_bytes = 0;
	std::string m_url, m_log;  // where it is; what is new

	// The file that describes it, without what is new.
	std::string text() const;
};

// What a package update was doing when it failed.
namespace update {
enum ErrCode {
	INIT = 0,
	CHECK_NEW_APK_NET_ERR = 1,
	GET_APK_VER_CODE = 2,
	PARSE_SERVER_APK_HASH = 3,
	DOWN_APK_NET_ERR = 4,
	DEL_OLD_UPDATE_APK_TMP = 5,
	DOWN_DIR_CREATE = 6,
	DO_DOWN = 7,
	MD5_VERIFY = 8,
	WRITE_OUT_SERVER_APK_HASH = 98,
	FINISH_UPDATE = 10,
	INSTALL_APK = 11,
	CHECK_APK_UPDATE_BAK_DIR = 12
};
}

// Looks for a newer package of the game, downloads it and hands it to the phone's installer. The long steps run on a
// worker thread, one at a time, and report to handleMessage on the main thread.
class SplashController : public BaseController<SplashUIPage> {
public:
	enum {
		MSG_ERR = 1,
		MSG_FIND_NEW_APK = 2,
		MSG_ENTER_GAME = 3,
		MSG_DOWN_BEGIN = 4,
		MSG_DOWN_PRG = 5,
		MSG_INSTALL_APK = 6
	};

	explicit SplashController(SplashUIPage* page = nullptr);
	~SplashController() override;

	void checkHasNewApk();
	void downApk();
	void retryWriteOutServerApkHash();
	void installApk();

	static ApkHash parseVersionApkHash(std::istream& reader);       // throws for a line that doesn't fit
	virtual void handleMessage(HandlerMessage& msg) { (void)msg; }  // whoever shows the update

	ApkHash m_todownApkHash;  // the package to fetch; the worker's while one runs
	int m_apkVerCode = 0;
	std::atomic<int> m_errCode = update::INIT, m_prg = 0, m_bytesPerSec = 0;
	std::atomic<int64_t> m_totalBytes = 0, m_nowBytes = 0;

private:
	void run(void (SplashController::*work)());
	void send(int what);
	void checkHasNewApkAsync();
	void downApkAsync();
	void writeOutServerApkHashAsync();
	void download(const std::string& file);

	std::thread worker;
	std::atomic<bool> ending = false;
	std::shared_ptr<SplashController*> life = std::make_shared<SplashController*>(this);  // for messages on their way
};
