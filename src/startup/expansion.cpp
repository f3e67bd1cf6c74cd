/*
 * Looks for one large file and either launches the game or offers a download. StartDown creates
 * the Downloader, and Update polls it every frame until ended shows the final page or, after a
 * failure, the offer again. The data goes to a ".part" file that is renamed at the end, because
 * Awake judges by the file's existence alone.
 */
#include "startup/expansion.h"

#include <cstdio>
#include <filesystem>

#include "engine/core/object.h"
#include "engine/core/patch.h"
#include "engine/platform/device.h"
#include "engine/platform/settings.h"
#include "startup/start_cs.h"

// --- the download ---

Downloader::Downloader(const std::string& url, std::string savePath)
    : request(
          WebRequest::start(url, {.connectSeconds = 60, .toFile = savePath + ".part", .maxBytes = size_t(4) << 30})),
      _savePath(std::move(savePath)) {}

// A negative length counts as 0, which makes loadedSize 0 as well.
int64_t Downloader::totalSize() const {
	return std::max<int64_t>(request->contentLength(), 0);
}

// The first call after the request has ended runs complete, later ones only return the flag. The
// error is filled in there, so it means nothing before this returns true.
bool Downloader::isDone() {
	if (!_isDone && request->isDone()) complete();
	return _isDone;
}

void Downloader::complete() {
	_isDone = true;
	std::string part = _savePath + ".part";
	std::error_code failure;
	// The rename is part of the third condition: it is tried only after a request without an error
	// and with a good status.
	if (!request->error().empty())
		_error = request->error() == "aborted" ? "Cancelled" : request->error();
	else if (!request->ok())
		_error = fmt::format("the server answered {}", request->status());
	else if (std::filesystem::rename(part, _savePath, failure); failure)
		_error = failure.message();
	if (!_error.empty()) std::remove(part.c_str());
}

// --- the screen ---

void DownObbForPro::Awake() {
	PATCHABLE(DownObbForPro::Awake, this);
	constexpr auto file = "/main.6.com.zorbi.games.womwom.obb";
	obbPath = Settings::get("expansion.folder", "/storage/emulated/0/Android/obb/com.zorbi.games.womwom") + file;
	url = Settings::get("expansion.host") + "/resource/obb" + file;
	if (std::filesystem::exists(obbPath))
		StartCS::Launch();
	else
		downPlane->setActive(true);
}

void DownObbForPro::StartDown() {
	PATCHABLE(DownObbForPro::StartDown, this);
	// A second call would replace the downloader that is still at work.
	if (isDownIng) return;
	isDownIng = true;
	downloader = std::make_unique<Downloader>(url, obbPath);
	scrollbar->object().setActive(true);
	scrollbar->setValue(0);
	downPlane->setActive(false);
	downIng->setActive(true);
}

void DownObbForPro::QuitGame() {
	PATCHABLE(DownObbForPro::QuitGame, this);
	if (!isDownIng) Device::quit();
}

void DownObbForPro::Update() {
	PATCHABLE(DownObbForPro::Update, this);
	if (!isDownIng) return;
	constexpr int64_t megabyte = 1 << 20;
	// Asked before the bar and the text are set, so that the last frame still shows the final
	// numbers before ended changes the page.
	bool done = downloader->isDone();
	scrollbar->setValue(downloader->progress());
	// Whole megabytes, rounded down: 157286400 bytes show as 150M, and one byte less as 149M.
	textMsg->setText(fmt::format("{}M/{}M", downloader->loadedSize() / megabyte, downloader->totalSize() / megabyte));
	if (done) ended();
}

void DownObbForPro::ended() {
	PATCHABLE(DownObbForPro::ended, this);
	isDownIng = false;
	downIng->setActive(false);
	bool complete = downloader->error().empty();
	if (!complete) logWarning("the expansion file: {}", downloader->error());
	(complete ? downOK : downPlane)->setActive(true);
}
