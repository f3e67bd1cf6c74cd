#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/platform/web_request.h"
#include "framework/scene_controller.h"
#include "framework/state/game_version.h"
#include "startup/update_manifest.h"

// Brings the files on this device up to date with the update server, reads the tables and goes on to the opening
// story. A stop at any moment loses at most the file on its way: the next start goes on from there.
class UpdatatableSceneController : public SceneController {
public:
	static inline std::string& version = GameVersion::text;

	void LoadMain() override;

private:
	void Begin();
	void CompMD5();
	Routine CopyBundle();  // the first start: what came with the program
	Routine CompareMD5();
	Routine ContentSize();
	void NetConfirm();
	void LoadPanel();
	void NoNet();
	void NoRoom();
	void NoWriting();
	void Damaged();
	Routine DownloadResources();
	Routine Renew();
	Routine Download(const UpdateManifest::File& file);
	Routine Finish();
	Routine Timer();   // tips
	Routine Timer2();  // backgrounds

	void showCount(size_t number, size_t of);
	void showSize(double megabytes);

	Ref<Text> tips, progress, size;
	Ref<Image> bar, bg;
	UpdateManifest local, published;
	std::vector<UpdateManifest::File> missing;  // still to be fetched
	double DataSize = 0, loaded = 0;            // megabytes: of all that is fetched; so far
	int failures = 0;                           // in a row
};
