/*
 * Records which pages use which asset and holds the asset while a page does. Marking loads through
 * ResourceMgr, adds the size to the cache's total and enters the page's id; unmarking only takes
 * the id away, and the cache lets go of the asset when a collection next runs. Icons and dynamic
 * loads need a scope, opened by pageBeginUseIconGlobal, which remembers the paths that
 * pageEndUseIconGlobal has to unmark. Queued loads are served by Update, which runs only while the
 * component is enabled.
 */
#include "framework/resources/tex_cache.h"

#include <stdexcept>
#include <thread>

#include "engine/core/app.h"
#include "framework/utils/text.h"
#include "framework/utils/utils.h"

namespace {
constexpr int firstIcon = 600000, iconsPerPack = 36, mostParts = 100;

std::invalid_argument misuse(std::string_view what, std::string_view problem) {
	return std::invalid_argument(fmt::format("{}{}", what, problem));
}

// Ids 600000 to 600036 map to atlas 01, and each later atlas takes 36 more: 600036 gives 35 / 36 +
// 1 = 1, 600037 gives 36 / 36 + 1 = 2. The first id needs its own case because its remainder is
// 600000 itself, which would give atlas 16667.
std::string atlasOf(int gsid) {
	int pack = gsid == firstIcon ? 1 : gsid % (firstIcon + 1) / iconsPerPack + 1;
	return fmt::format("game_res/Sprites/icon_global/qz_icon_global_{:02}", pack);
}

// Keeps everything up to the last underscore, so "atlas_" and "atlas_00" both give "atlas_".
std::string partPrefix(std::string_view path) {
	size_t cut = path.rfind('_');
	if (cut == path.npos) throw misuse("multiPackTexPath not end with _:", path);
	return std::string(path.substr(0, cut + 1));
}

// Set by create and compared in loadResAsync, so create has to run first, on the main thread.
std::thread::id mainThread;
}  // namespace

TexCache& TexCache::create() {
	mainThread = std::this_thread::get_id();
	auto& cache = App::instance().root().addChild("TexCache").add<TexCache>();
	cache.setEnabled(false);
	return cache;
}

// --- marking ---

void TexCache::retain(TexCacheItem& item, AssetPtr<Asset> asset) {
	// Call only for an item that holds nothing, or its bytes count twice. The size is measured
	// once and kept after a release, so what a release subtracts is what was added here.
	item.m_retainObject = std::move(asset);
	if (item.m_memBytes < 1) item.m_memBytes = int64_t(item.m_retainObject->bytes);
	m_cacheCommon.m_nowBytes += item.m_memBytes;
}

// None when there is no such resource; the next mark tries again.
TexCacheItem* TexCache::markUseRes(std::string_view path, Loader load) {
	// The entry is made before the load and stays, empty, when that fails.
	TexCacheItem& item = m_cacheCommon.findOrAdd(path);
	if (!item.m_retainObject) {
		auto asset = load(path);
		if (!asset) return nullptr;
		retain(item, std::move(asset));
	}
	m_cacheCommon.increaseMarkData(item);
	return &item;
}

bool TexCache::markPageUse(std::string_view instanceID, std::string_view path, Loader load) {
	TexCacheItem* item = markUseRes(path, load);
	if (!item) return false;
	if (!item->m_retainPages.emplace(instanceID).second)
		throw misuse(path, fmt::format(" has marked by this page: {}", instanceID));
	return true;
}

bool TexCache::markPageUseTex(std::string_view instanceID, std::string_view texPath) {
	return markPageUse(instanceID, texPath, &load<Sprite>);
}

bool TexCache::markPageUsePrefab(std::string_view instanceID, std::string_view path) {
	return markPageUse(instanceID, path, &load<Template>);
}

void TexCache::unmarkPageUse(std::string_view instanceID, std::string_view path) {
	m_cacheCommon.unmarkPageUse(instanceID, path);
}

void TexCache::markPageUseMultiPack(std::string_view instanceID, std::string_view multiPackTexPath, int startIDX) {
	std::string prefix = partPrefix(multiPackTexPath);
	for (int i = startIDX; i < mostParts; ++i)
		if (!markPageUseTex(instanceID, fmt::format("{}{:02}", prefix, i))) return;
}

// Stops at the first part without an entry. With parts 00 and 01, marking from 0 also left an
// empty entry for 02, so this finds nothing to take away at 02 and ends at 03.
void TexCache::unmarkPageUseMultiPack(std::string_view instanceID, std::string_view multiPackTexPath, int startIDX) {
	std::string prefix = partPrefix(multiPackTexPath);
	for (int i = startIDX; i < mostParts; ++i)
		if (m_cacheCommon.unmarkPageUse(instanceID, fmt::format("{}{:02}", prefix, i))) return;
}

SpritePtr TexCache::getSprite(std::string_view texPath, std::string_view spName) {
	TexCacheItem* item = m_cacheCommon.find(texPath);
	if (!item) throw misuse(texPath, " not cached and not loaded!");
	if (!item->m_retainObject) throw misuse(texPath, " not loaded!");
	return Utils::loadSprite(texPath, spName);
}

// --- icons and other resources between begin and end ---

void TexCache::pageBeginUseIconGlobal(std::string_view instanceID) {
	if (!m_pageMarkedResPathList.try_emplace(std::string(instanceID)).second)
		throw misuse(instanceID, " has called: pageBeginUseIconGlobal!");
}

void TexCache::pageEndUseIconGlobal(std::string_view instanceID) {
	auto scope = m_pageMarkedResPathList.find(instanceID);
	if (scope == m_pageMarkedResPathList.end()) throw misuse(instanceID, " not call: pageBeginUseIconGlobal!");
	for (auto& path : scope->second) m_cacheCommon.unmarkPageUse(instanceID, path);
	m_pageMarkedResPathList.erase(scope);
}

void TexCache::markInScope(std::string_view instanceID, std::string_view path, Loader load) {
	auto scope = m_pageMarkedResPathList.find(instanceID);
	if (scope == m_pageMarkedResPathList.end()) throw misuse("pageBeginUseIconGlobal not called!", "");
	// Without this, a second icon from the same atlas would throw as a double mark.
	if (scope->second.contains(path)) return;
	markPageUse(instanceID, path, load);  // throws when the page has marked it itself: then it isn't the scope's
	scope->second.emplace(path);
}

SpritePtr TexCache::getIconSprite(std::string_view instanceID, int gsid) {
	return getIconSprite(instanceID, fmt::format("icon_{}", gsid), gsid);
}

SpritePtr TexCache::getIconSprite(std::string_view instanceID, std::string_view iconName) {
	constexpr std::string_view prefix = "icon_";
	// "icon_600037" gives 600037; "icon_x" gives 0, which the next overload rejects; a name
	// without the prefix is looked up in the first atlas.
	int hint = iconName.starts_with(prefix) ? parseInt(iconName.substr(prefix.size())).value_or(0) : firstIcon;
	return getIconSprite(instanceID, iconName, hint);
}

SpritePtr TexCache::getIconSprite(std::string_view instanceID, std::string_view iconName, int gsidHint) {
	if (gsidHint < firstIcon) throw misuse("gsid must >= 600000: ", std::to_string(gsidHint));
	std::string atlas = atlasOf(gsidHint);
	markInScope(instanceID, atlas, &load<Sprite>);
	if (auto icon = Utils::loadSprite(atlas, iconName)) return icon;
	// Recurses once at most: when the fallback icon itself isn't found, the answer is none.
	std::string fallback = fmt::format("icon_{}", firstIcon);
	return iconName == fallback ? nullptr : getIconSprite(instanceID, fallback, firstIcon);
}

AssetPtr<Asset> TexCache::dynamicLoad(std::string_view instanceID, std::string_view path, Loader load) {
	markInScope(instanceID, path, load);
	// The entry exists here even if the load failed, so a missing resource gives none.
	return m_cacheCommon.find(path)->m_retainObject;
}

// --- later ---

void TexCache::loadResAsync(std::string_view path, OnResLoadDone done) {
	if (std::this_thread::get_id() != mainThread) throw misuse("call this on mainThread!", "");
	m_resLoadList.push_back({std::string(path), std::move(done)});
	setEnabled(true);
}

// One a frame, so that the page that waits keeps drawing.
void TexCache::Update() {
	if (m_resLoadList.empty()) return setEnabled(false);
	Pending next = std::move(m_resLoadList.front());
	// Taken off before the callback runs, since that may call loadResAsync and change the list.
	m_resLoadList.erase(m_resLoadList.begin());
	auto asset = ResourceMgr::Instance().Load<Asset>(next.path);
	// Not marked by anyone: it goes before everything that was.
	if (auto& item = m_cacheCommon.findOrAdd(next.path); asset && !item.m_retainObject) retain(item, asset);
	next.done(*this, next.path, asset);
}
