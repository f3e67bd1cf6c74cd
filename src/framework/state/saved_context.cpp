#include "framework/state/saved_context.h"

#include <vector>

#include "engine/platform/paths.h"
#include "framework/audio/audio2d.h"
#include "framework/audio/audio_manager.h"
#include "framework/resources/tex_cache.h"

namespace {
std::vector<std::function<void()>>& steps() {
	static std::vector<std::function<void()>> all;
	return all;
}
}  // namespace

void SavedContext::onSetup(std::function<void()> step) {
	steps().push_back(std::move(step));
}

void SavedContext::setup(std::string_view channel) {
	if (!s_externalPath.empty()) return;
	initExternalPath(channel);
	s_texCache = &TexCache::create();
	s_audioCache = std::make_shared<AudioCache>();
	s_audio2D = &Audio2D::create(s_audioCache);
	AudioManager::setupAudio(*s_audio2D);
	for (auto& step : steps()) step();
}

void SavedContext::initExternalPath(std::string_view channel) {
	s_externalPath = Paths::persistentData();
	if (!s_externalPath.ends_with('/')) s_externalPath += '/';
	s_externalPath.append(channel) += '/';
}

std::string SavedContext::getExternalPath(std::string_view subPath) {
	if (subPath.starts_with('/')) subPath.remove_prefix(1);
	return s_externalPath + std::string(subPath);
}
