/*
 * Loads sound clips on first need, keeps them by name and counts how they are used. Marking a clip
 * for a page or playing it globally goes through getCacheItem, which loads it, while page-scope
 * use only looks it up. The counts give the order that CacheCommon receives in the constructor.
 */
#include "framework/audio/audio_cache.h"

#include <stdexcept>

#include "engine/core/log.h"
#include "framework/resources/ab_manager.h"
#include "framework/state/match_flags.h"

const AssetPtr<AudioClip>& AudioCacheItem::use() {
	constexpr Milliseconds window = 60'000;
	Milliseconds now = Clock::utcMs();
	++m_totalUseCnt;
	// Uses 50 seconds apart count 1, 2, 3. A gap of 60 seconds or more starts again at 1, as does
	// the first use, because m_lastUseMs is 0 then.
	m_recentUseCnt = now - m_lastUseMs < window ? m_recentUseCnt + 1 : 1;
	m_lastUseMs = now;
	return m_retainObject;
}

static bool usedMore(const AudioCacheItem& a, const AudioCacheItem& b) {
	return a.m_recentUseCnt > b.m_recentUseCnt;
}

AudioCache::AudioCache() : m_cacheCommon(&usedMore) {}

AudioCacheItem* AudioCache::getCacheItem(std::string_view audioPath) {
	AudioCacheItem& item = m_cacheCommon.findOrAdd(audioPath);
	// An entry can outlive its clip: releaseRetain empties it, and the next call loads the clip
	// again.
	if (item.m_retainObject) return &item;
	auto bundle = MatchFlags::isGame ? "audio" : "audio-function";
	item.m_retainObject = ABManager::LoadResSingle<AudioClip>(bundle, audioPath);
	if (!item.m_retainObject) return nullptr;
	// The size is measured once but added to the total at each load.
	if (item.m_memBytes < 1) item.m_memBytes = int64_t(item.m_retainObject->bytes);
	m_cacheCommon.m_nowBytes += item.m_memBytes;
	return &item;
}

void AudioCache::markPageUse(std::string_view instanceID, std::string_view audioPath) {
	AudioCacheItem* item = getCacheItem(audioPath);
	if (!item) return;
	m_cacheCommon.increaseMarkData(*item);
	if (!item->m_retainPages.emplace(instanceID).second)
		throw std::invalid_argument(fmt::format("{} has marked by this page: {}", audioPath, instanceID));
}

void AudioCache::unmarkPageUse(std::string_view instanceID, std::string_view audioPath) {
	m_cacheCommon.unmarkPageUse(instanceID, audioPath);
}

// The page's name plays no part in the lookup.
AssetPtr<AudioClip> AudioCache::usePageScopeAudio(std::string_view, std::string_view audioPath) {
	AudioCacheItem* item = m_cacheCommon.find(audioPath);
	return item ? item->use() : nullptr;
}

AssetPtr<AudioClip> AudioCache::useGlobalSound(std::string_view audioPath) {
	AssetPtr<AudioClip> clip;
	guarded("sound", [&] {
		if (AudioCacheItem* item = getCacheItem(audioPath)) clip = item->use();
	});
	return clip;
}
