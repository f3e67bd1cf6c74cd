/*
 * Runs the start page as a chain of coroutines that share the two lists, the files still missing
 * and the counters. LoadMain looks up the widgets and calls Begin, which checks that the folders
 * can be written and, without a list on this device, starts CopyBundle. CompMD5 and CompareMD5
 * then find what differs; if nothing does, Finish follows at once, otherwise ContentSize and
 * NetConfirm lead to DownloadResources, which fetches one file at a time. Finish loads the tables
 * and leaves the scene. The dialogs lead back in: NoWriting to Begin, the other retries to
 * CompMD5.
 */
#include "startup/updatatable_scene_controller.h"

#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <filesystem>
#include <future>

#include "engine/core/background.h"
#include "engine/platform/device.h"
#include "engine/platform/paths.h"
#include "engine/platform/preferences.h"
#include "framework/framework.h"
#include "framework/resources/bundle_files.h"
#include "framework/scene_switch.h"
#include "net/server_address.h"
#include "startup/loading_art.h"
#include "startup/start_bundles.h"
#include "startup/start_dialog.h"
#include "tables/global_configure_table.h"

namespace fs = std::filesystem;

namespace {

constexpr double megabyte = 1 << 20;
constexpr int mostFailures = 4;

std::string pathOf(const std::string& name) {
	return BundleFiles::pathOf(name);
}

// Fills the bar until the answer is there.
Routine follow(std::shared_ptr<WebRequest> request, Ref<Image> bar) {
	while (!request->isDone()) {
		if (bar) bar->setFillAmount(request->progress());
		co_await nextFrame();
	}
}

}  // namespace

void UpdatatableSceneController::LoadMain() {
	PATCHABLE(UpdatatableSceneController::LoadMain, this);
	Object& page = *object().child(0);
	tips = page.at<Text>("img_patching/patching_info");
	progress = page.at<Text>("img_patching/text_num");
	size = page.at<Text>("img_patching/text_size");
	bar = page.at<Image>("img_patching/img_bar");
	bg = page.at<Image>("bj2");
	bar->setFillAmount(0);
	progress->setText("");
	size->setText("");

	StartBundles::Open();
	MusicPlay::main_login();
	start(Timer2());
	Begin();
}

void UpdatatableSceneController::Begin() {
	PATCHABLE(UpdatatableSceneController::Begin, this);
	std::error_code none;
	for (auto& folder : {Paths::persistentData(), BundleFiles::folder()}) {
		if (access(folder.c_str(), W_OK) != 0) return NoWriting();
		// With the error code, a folder that can't be opened for listing gives an empty loop
		// instead of an exception. ENOENT is let pass, as an entry may vanish between listing and
		// check.
		for (auto& entry : fs::directory_iterator(folder, none))
			if (access(entry.path().c_str(), R_OK | W_OK) != 0 && errno != ENOENT) return NoWriting();
	}
	Paths::removeLeftovers(pathOf(UpdateManifest::fileName));
	fs::remove(BundleFiles::arriving(), none);
	if (fs::exists(pathOf(UpdateManifest::fileName))) return CompMD5();
	tips->setText(textOf("UpdatatableSceneController_108"));
	start(CopyBundle());
}

Routine UpdatatableSceneController::Timer2() {
	PATCHABLE_ROUTINE(UpdatatableSceneController::Timer2, this);
	// The wait stands in the loop's step, so the first picture comes at once and the next ones
	// every 10 seconds. No picture leaves the old one up.
	for (;; co_await seconds(10))
		if (auto picture = LoadingArt::updatePainting()) bg->setSprite(picture);
}

Routine UpdatatableSceneController::Timer() {
	PATCHABLE_ROUTINE(UpdatatableSceneController::Timer, this);
	for (;; co_await seconds(5))
		if (auto tip = LoadingArt::tip(); !tip.empty()) tips->setText(tip);
}

Routine UpdatatableSceneController::CopyBundle() {
	PATCHABLE_ROUTINE(UpdatatableSceneController::CopyBundle, this);
	std::error_code error;
	fs::remove_all(BundleFiles::folder(), error);  // half a copy, left by a sudden end
	std::string shipped = Paths::shippedBundles() + "/";
	// From an empty list nothing is copied. The list written below is then empty too, and the
	// comparison finds every published file missing.
	UpdateManifest manifest(Paths::readWhole(shipped + UpdateManifest::fileName));
	for (size_t count = 0; auto& file : manifest.files()) {
		// What doesn't arrive here is missing for the comparison, which fetches it.
		auto copied = std::async(std::launch::async, [from = shipped + file.name, to = pathOf(file.name)] {
			std::string bytes = Paths::readWhole(from);
			return !bytes.empty() && Paths::writeWhole(to, bytes);
		});
		// Waiting here lets frames go on while the other thread copies; get() alone would block
		// until it is done.
		co_await finished(copied);
		if (!copied.get()) logError("{} couldn't be copied", file.name);
		bar->setFillAmount(float(++count) / float(manifest.files().size()));
		showCount(count, manifest.files().size());
	}
	// Last, since its presence says that the copy is complete.
	Paths::writeWhole(pathOf(UpdateManifest::fileName), manifest.text());
	bar->setFillAmount(0);
	progress->setText("");
	CompMD5();
}

void UpdatatableSceneController::CompMD5() {
	PATCHABLE(UpdatatableSceneController::CompMD5, this);
	if (Device::reachability() == Device::Network::None) return NoNet();
	// The dialogs call this again while the tips may still run; without the stop a second loop
	// would run beside the first.
	stopRoutine("Timer");
	start(Timer(), "Timer");
	start(CompareMD5());
}

Routine UpdatatableSceneController::CompareMD5() {
	PATCHABLE_ROUTINE(UpdatatableSceneController::CompareMD5, this);
	tips->setText(textOf("UpdatatableSceneController_116"));
	auto request = WebRequest::get(ServerAddress::updateUrl() + UpdateManifest::fileName);
	co_await follow(request, bar);
	// A failed request becomes an empty list, so the one test below covers it together with an
	// answer that has no version or names no file.
	published = request->ok() ? UpdateManifest(request->body()) : UpdateManifest();
	if (!published) {
		logWarning("no update manifest: status {} {}", request->status(), request->error());
		co_return NoNet();
	}
	tips->setText(textOf("UpdatatableSceneController_118"));
	// A reference to GameVersion::text, so the shared version changes here, before any file is
	// fetched.
	version = published.version();
	local = UpdateManifest(Paths::readWhole(pathOf(UpdateManifest::fileName)));
	auto compared = published.changedSince(local);
	co_await finished(compared);
	missing = compared.get();
	if (missing.empty()) co_return co_await Finish();
	co_await ContentSize();
	NetConfirm();
}

Routine UpdatatableSceneController::ContentSize() {
	PATCHABLE_ROUTINE(UpdatatableSceneController::ContentSize, this);
	std::vector<std::shared_ptr<WebRequest>> requests;
	// All are started before the first wait, so the answers can arrive side by side.
	for (auto& file : missing)
		requests.push_back(WebRequest::start(ServerAddress::updateUrl() + file.name, {.headersOnly = true}));
	DataSize = loaded = 0;
	for (auto& request : requests) {
		co_await until([&] { return request->isDone(); });
		// A failed request or a negative length adds 0, so DataSize can be too low; showSize
		// allows for that.
		if (request->ok()) DataSize += double(std::max<int64_t>(0, request->contentLength())) / megabyte;
	}
}

void UpdatatableSceneController::NetConfirm() {
	PATCHABLE(UpdatatableSceneController::NetConfirm, this);
	switch (Device::reachability()) {
		case Device::Network::Carrier:
			return LoadPanel();
		case Device::Network::Local:
			start(DownloadResources());
			return;
		case Device::Network::None:
			return NoNet();
	}
}

void UpdatatableSceneController::LoadPanel() {
	PATCHABLE(UpdatatableSceneController::LoadPanel, this);
	StartDialog {
	    textOf("UpdatatableSceneController_109"),
	    fmt::format("{}{:.2f}{}", textOf("UpdatatableSceneController_110"), DataSize,
	                textOf("UpdatatableSceneController_111")),
	    textOf("TuningUIPanel_queren"),
	    textOf("AwakenUIPage_quxiao"),
	}
	    .show(object(), [this] { start(DownloadResources()); });
}

void UpdatatableSceneController::NoNet() {
	PATCHABLE(UpdatatableSceneController::NoNet, this);
	StartDialog::showOffline(object(), [this] { CompMD5(); });
}

void UpdatatableSceneController::NoRoom() {
	PATCHABLE(UpdatatableSceneController::NoRoom, this);
	StartDialog {
	    textOf("UpdatatableSceneController_noRoom"),
	    textOf("UpdatatableSceneController_noRoomText"),
	    textOf("UpdatatableSceneController_114"),
	    textOf("UpdatatableSceneController_115"),
	}
	    .show(object(), [this] { CompMD5(); });
}

void UpdatatableSceneController::NoWriting() {
	PATCHABLE(UpdatatableSceneController::NoWriting, this);
	StartDialog {
	    textOf("UpdatatableSceneController_noWriting", "The game can't save"),
	    fmt::format("{}\n{}",
	                textOf("UpdatatableSceneController_noWritingText",
	                       "The game isn't allowed to write to its folder. Please allow it:"),
	                Paths::persistentData()),
	    textOf("UpdatatableSceneController_114", "Try again"),
	    textOf("UpdatatableSceneController_115", "Quit"),
	}
	    .show(object(), [this] {
		    Preferences::reload();  // they may have been out of reach
		    Begin();
	    });
}

// Without its tables the game can't go on. They are fetched once more.
void UpdatatableSceneController::Damaged() {
	PATCHABLE(UpdatatableSceneController::Damaged, this);
	std::error_code error;
	// readAsset takes every table from this bundle. Once it is gone, the next comparison lists it
	// even when its key matches. This happens before the dialog, so quitting and starting again
	// has the same effect.
	fs::remove(pathOf("data"), error);
	StartDialog {
	    textOf("UpdatatableSceneController_damaged", "Something is torn"),
	    textOf("UpdatatableSceneController_damagedText", "The game's data can't be read. Shall we fetch it again?"),
	    textOf("UpdatatableSceneController_114", "Try again"),
	    textOf("UpdatatableSceneController_115", "Quit"),
	}
	    .show(object(), [this] { CompMD5(); });
}

Routine UpdatatableSceneController::DownloadResources() {
	PATCHABLE_ROUTINE(UpdatatableSceneController::DownloadResources, this);
	// Saved before the first file is replaced. Otherwise a device with release A, stopped halfway
	// to B, could still carry A's first line; if the server then published A again, the equal
	// lines would hide the files of B.
	local.leaveRelease();
	Paths::writeWhole(pathOf(UpdateManifest::fileName), local.text());
	for (failures = 0; !missing.empty(); co_await Renew()) {
		if (failures == mostFailures) {
			std::error_code error;
			auto room = fs::space(BundleFiles::folder(), error);
			// Room counts as the cause when less is free than the rest of the download plus 1 MB.
			// With 80 MB in all and 50 loaded, 30.5 free is below 31, so NoRoom; if the space
			// can't be read, NoNet.
			bool full = !error && double(room.available) / megabyte < DataSize - loaded + 1;
			co_return full ? NoRoom() : NoNet();
		}
		// Failures 1, 2 and 3 wait 1, 2 and 4 seconds; the fourth in a row gives up above. One
		// stored file sets the count back to 0.
		if (failures) co_await realSeconds(1 << (failures - 1));
	}
	co_await Finish();
}

// All that is still missing, up to the first that fails.
Routine UpdatatableSceneController::Renew() {
	PATCHABLE_ROUTINE(UpdatatableSceneController::Renew, this);
	// Download holds a reference to its file while it is suspended, and the erase below shifts the
	// elements of missing, so the loop goes over a copy. Both stay in step: with A, B, C, once A
	// is stored missing starts with B, which is files[1].
	const auto files = missing;
	for (size_t i = 0; i < files.size(); ++i) {
		showCount(i + 1, files.size());
		co_await Download(files[i]);
		if (failures) co_return;
		missing.erase(missing.begin());
	}
}

Routine UpdatatableSceneController::Download(const UpdateManifest::File& file) {
	PATCHABLE_ROUTINE(UpdatatableSceneController::Download, this, file);
	// Every download arrives at this one path, so two must not run at a time.
	auto request = WebRequest::start(ServerAddress::updateUrl() + file.name, {.toFile = BundleFiles::arriving()});
	while (!request->isDone()) {
		bar->setFillAmount(request->progress());
		showSize(loaded + request->progress() * double(std::max<int64_t>(0, request->contentLength())) / megabyte);
		co_await nextFrame();
	}
	bar->setFillAmount(0);
	bool isStored = false;
	if (request->ok()) {
		auto stored = local.store(file);
		co_await finished(stored);
		isStored = stored.get();
	}
	// Renew stops at a value other than 0. A file that arrived but isn't whole, or couldn't be
	// noted in the list, counts like a broken connection.
	failures = isStored ? 0 : failures + 1;
	if (!isStored) {
		logWarning("uwr {}: status {} {}", file.name, request->status(), request->error());
		co_return;
	}
	// store worked on a copy of the list; only after its success may the one in memory name the
	// file.
	local.set(file);
	loaded += double(std::max<int64_t>(0, request->contentLength())) / megabyte;
}

// In steps, so that the page keeps moving.
Routine UpdatatableSceneController::Finish() {
	PATCHABLE_ROUTINE(UpdatatableSceneController::Finish, this);
	StartBundles::Reopen();
	for (auto name : {"rewards", "store", "roles"}) ABManager::LoadAB(name);
	co_await nextFrame();
	bool read = false;
	// InitTable throws when a table is missing or broken; read then stays false and leads to
	// Damaged.
	guarded("tables", [&] {
		GlobalConfigureTable::InitTable();
		read = true;
	});
	if (!read) co_return Damaged();
	co_await nextFrame();
	// Puts the release's first line back, after which changedSince skips the keys. That is right
	// only once every file is here, so it comes last.
	if (published.text() != local.text()) Paths::writeWhole(pathOf(UpdateManifest::fileName), published.text());
	stopRoutines();
	SceneSwitch::Load(SceneSwitch::UpdateTable, SceneSwitch::Movie);
}

void UpdatatableSceneController::showCount(size_t number, size_t of) {
	progress->setText(fmt::format("{}/{}", number, of));
}

void UpdatatableSceneController::showSize(double megabytes) {
	// A file whose length stayed unknown in ContentSize can lift the sum above DataSize: 9.5 of 8
	// shows 8.0 / 8.0 MB.
	size->setText(fmt::format("{:.1f} / {:.1f} MB", std::min(megabytes, DataSize), DataSize));
}
