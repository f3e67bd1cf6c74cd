#pragma once

#include <memory>
#include <string>

#include "engine/canvas/widgets.h"
#include "engine/platform/web_request.h"

// Fetches one large file. It stands at its place only when it is complete.
class Downloader {
public:
	Downloader(const std::string& url, std::string savePath);

	bool isDone();
	const std::string& error() const { return _error; }  // empty while all is well
	const std::string& savePath() const { return _savePath; }
	float progress() const { return request->progress(); }  // 0 to 1
	int64_t totalSize() const;                              // bytes; 0 while unknown
	int64_t loadedSize() const { return int64_t(double(progress()) * double(totalSize())); }
	void Dispose() { request->abort(); }

private:
	void complete();

	std::shared_ptr<WebRequest> request;
	std::string _savePath, _error;
	bool _isDone = false;
};

// For builds that keep their pictures and sounds in a file of their own: offers to fetch it when it is missing, then
// lets the player into the game.
class DownObbForPro : public Component {
public:
	void StartDown();
	void QuitGame();

	FIELDS(DownObbForPro, Component, scrollbar, textMsg, downPlane, downOK, downIng)

private:
	void Awake() override;
	void Update() override;
	void ended();

	Ref<Slider> scrollbar;
	Ref<Text> textMsg;
	Ref<Object> downPlane, downOK, downIng;  // the offer; what shows at the end and meanwhile
	std::string obbPath, url;
	std::unique_ptr<Downloader> downloader;
	bool isDownIng = false;
};
