#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/assets.h"
#include "engine/core/component.h"
#include "framework/resources/cache_common.h"
#include "framework/resources/resource_mgr.h"

struct TexCacheItem : CacheItem {
	AssetPtr<Asset> m_retainObject;

	void releaseRetain() override { m_retainObject = nullptr; }
	bool noPageRetain() const override { return m_retainObject && m_retainPages.empty(); }
};

// Keeps textures and templates for the pages that need them, and lets go of them when no page does and there are
// too many. A page names itself by its m_pageID; marking a path twice for one page is a mistake and throws, as
// does everything else that a caller can get wrong here.
class TexCache : public Component {
public:
	// Called with none when there is no such resource; not at all when its owner has gone.
	using OnResLoadDone = Delegate<TexCache&, const std::string&, const AssetPtr<Asset>&>;

	static TexCache& create();  // on an object of its own that stays for the whole run

	// Loads and marks it without keeping it for anyone. None when there is no such resource.
	template <class T>
	TexCacheItem* markUseRes(std::string_view path) {
		return markUseRes(path, &load<T>);
	}
	// Each answers whether the resource exists.
	template <class T>
	bool markPageUseRes(std::string_view instanceID, std::string_view path) {
		return markPageUse(instanceID, path, &load<T>);
	}
	bool markPageUseTex(std::string_view instanceID, std::string_view texPath);
	bool markPageUsePrefab(std::string_view instanceID, std::string_view path);
	void unmarkPageUse(std::string_view instanceID, std::string_view path);
	// A texture kept in parts: "atlas_" for atlas_00, atlas_01 and on, up to the first that is missing.
	void markPageUseMultiPack(std::string_view instanceID, std::string_view multiPackTexPath, int startIDX);
	void unmarkPageUseMultiPack(std::string_view instanceID, std::string_view multiPackTexPath, int startIDX);

	// A sprite of a texture that is already marked and loaded.
	SpritePtr getSprite(std::string_view texPath, std::string_view spName);

	// Between these two a page takes icons and other resources without marking each; the end releases them all.
	void pageBeginUseIconGlobal(std::string_view instanceID);
	void pageEndUseIconGlobal(std::string_view instanceID);
	// The icon of an item, 600000 or above; the common fallback icon when it has none of its own.
	SpritePtr getIconSprite(std::string_view instanceID, int gsid);
	SpritePtr getIconSprite(std::string_view instanceID, std::string_view iconName);
	SpritePtr getIconSprite(std::string_view instanceID, std::string_view iconName, int gsidHint);
	template <class T>
	AssetPtr<T> dynamicLoadOrNull(std::string_view instanceID, std::string_view path) {
		return std::dynamic_pointer_cast<T>(dynamicLoad(instanceID, path, &load<T>));
	}

	void loadResAsync(std::string_view path, OnResLoadDone done);

	void checkDoQuickGc() { m_cacheCommon.checkDoQuickGc(); }
	void quickGc() { m_cacheCommon.quickGc(); }
	void fullGc() { m_cacheCommon.fullGc(); }
	CacheCommon<TexCacheItem>& core() { return m_cacheCommon; }

private:
	using Loader = AssetPtr<Asset> (*)(std::string_view path);
	template <class T>
	static AssetPtr<Asset> load(std::string_view path) {
		return ResourceMgr::Instance().Load<T>(path);
	}
	struct Pending {
		std::string path;
		OnResLoadDone done;
	};

	void Update() override;  // only while something is to be loaded
	TexCacheItem* markUseRes(std::string_view path, Loader load);
	bool markPageUse(std::string_view instanceID, std::string_view path, Loader load);
	AssetPtr<Asset> dynamicLoad(std::string_view instanceID, std::string_view path, Loader load);
	void retain(TexCacheItem& item, AssetPtr<Asset> asset);
	void markInScope(std::string_view instanceID, std::string_view path, Loader load);

	CacheCommon<TexCacheItem> m_cacheCommon;
	std::map<std::string, std::set<std::string, std::less<>>, std::less<>> m_pageMarkedResPathList;
	std::vector<Pending> m_resLoadList;
};
