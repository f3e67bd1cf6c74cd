#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/ref.h"
#include "framework/looper/game_connection.h"
#include "framework/state/config.h"

class TexCache;
class AudioCache;
class Audio2D;
class ValLoader;
class ValTableCache;

// The global context: what there is one of for the whole run.
struct SavedContext {
	static inline std::string s_externalPath;  // ends with "/"; empty until setup
	static inline std::string dataPath;        // folder of the debug log; empty for the persistent data folder
	static inline std::unique_ptr<GameConnection> s_client;
	static inline Ref<TexCache> s_texCache;
	static inline std::shared_ptr<ValLoader> s_valLoader;
	static inline std::shared_ptr<ValTableCache> s_valTableCache;
	static inline std::shared_ptr<AudioCache> s_audioCache;
	static inline Ref<Audio2D> s_audio2D;
	static inline Config s_config;

	// Once, at start-up; a second call changes nothing.
	static void setup(std::string_view channel);
	static void initExternalPath(std::string_view channel);
	static std::string getExternalPath(std::string_view subPath);

	// Libraries above add what they keep here (the tables their caches). Runs at the end of setup.
	static void onSetup(std::function<void()> step);
};
