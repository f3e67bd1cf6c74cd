#pragma once

#include <string_view>

#include "engine/assets/asset.h"
#include "framework/resources/cache_common.h"

struct AudioCacheItem : CacheItem {
	AssetPtr<AudioClip> m_retainObject;
	int m_totalUseCnt = 0, m_recentUseCnt = 0;
	Milliseconds m_lastUseMs = 0;

	void releaseRetain() override { m_retainObject = nullptr; }
	bool noPageRetain() const override { return m_retainObject && m_retainPages.empty(); }
	const AssetPtr<AudioClip>& use();  // counts it: clips used often stay longest
};

// The sound clips in memory, by name. During a match they come from the bundle "audio", otherwise from
// "audio-function"; a clip that is still here is used wherever it came from.
class AudioCache {
public:
	AudioCache();

	AudioCacheItem* getCacheItem(std::string_view audioPath);  // loaded; none when there is no such clip
	void markPageUse(std::string_view instanceID, std::string_view audioPath);  // throws when marked already
	void unmarkPageUse(std::string_view instanceID, std::string_view audioPath);
	AssetPtr<AudioClip> usePageScopeAudio(std::string_view instanceID, std::string_view audioPath);
	AssetPtr<AudioClip> useGlobalSound(std::string_view audioPath);

	void checkDoQuickGc() { m_cacheCommon.checkDoQuickGc(); }
	void quickGc() { m_cacheCommon.quickGc(); }
	void fullGc() { m_cacheCommon.fullGc(); }
	CacheCommon<AudioCacheItem>& core() { return m_cacheCommon; }

private:
	CacheCommon<AudioCacheItem> m_cacheCommon;
};
