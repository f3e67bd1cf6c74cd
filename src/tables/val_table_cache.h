#pragma once

#include <memory>
#include <string_view>

#include "framework/resources/cache_common.h"
#include "framework/state/data_errors.h"
#include "framework/utils/utils.h"
#include "tables/val_loader.h"
#include "tables/val_utils.h"

// Keeps table files for the pages that need them, and lets go of them when no page does and there are too many.
// A page names itself by its m_pageID and marks a file before it uses it.
class ValTableCache {
public:
	struct ValCacheItem : CacheItem {
		std::shared_ptr<const void> m_retainObject;  // a TableFile
		std::shared_ptr<ValLoader> loader;

		void releaseRetain() override {
			m_retainObject = nullptr;
			loader->unloadTable(m_path);
		}
		bool noPageRetain() const override { return m_retainObject && m_retainPages.empty(); }
	};

	explicit ValTableCache(std::shared_ptr<ValLoader> loader) : m_initedValLoader(std::move(loader)) {}

	// Loads the file when needed; throws when it can't be read. Marking it again changes nothing.
	template <class Row>
	void markPageUseOrThrow(std::string_view instanceID, std::string_view valFileName) {
		auto& item = getCacheItemOrThrow<Row>(valFileName);
		m_cacheCommon.increaseMarkData(item);
		item.m_retainPages.emplace(instanceID);
	}
	void unmarkPageUse(std::string_view instanceID, std::string_view valFileName) {
		m_cacheCommon.unmarkPageUse(instanceID, valFileName);
	}

	// Of a file that the page has marked; throws for any other.
	template <class Row>
	TableFile<Row> getValListInPageScopeOrThrow(std::string_view instanceID, std::string_view valFileName) const {
		auto* item = m_cacheCommon.find(valFileName);
		if (!item || !item->m_retainPages.contains(instanceID))
			throw std::invalid_argument(fmt::format("markPageUse not called: {}", instanceID));
		return m_initedValLoader->getValList<Row>(valFileName);
	}
	template <class Row>
	const Row& getValBySidInPageScopeOrThrow(std::string_view instanceID, std::string_view valFileName, int sid) const {
		return ValUtils::getValByKeyOrThrow(*getValListInPageScopeOrThrow<Row>(instanceID, valFileName), sid);
	}
	// For those that are no page. The next collection may let go of it.
	template <class Row>
	TableFile<Row> getValListOutPageScopeOrThrow(std::string_view valFileName) {
		getCacheItemOrThrow<Row>(valFileName);
		return m_initedValLoader->getValList<Row>(valFileName);
	}

	void checkDoQuickGc() { m_cacheCommon.checkDoQuickGc(); }
	void quickGc() { m_cacheCommon.quickGc(); }
	void fullGc() { m_cacheCommon.fullGc(); }
	CacheCommon<ValCacheItem>& core() { return m_cacheCommon; }

private:
	template <class Row>
	ValCacheItem& getCacheItemOrThrow(std::string_view valFileName) {
		ValCacheItem& item = m_cacheCommon.findOrAdd(valFileName);
		if (item.m_retainObject) return item;
		auto rows = m_initedValLoader->loadValListOrThrow<Row>(valFileName);
		if (!rows) throw DataCorruptException(fmt::format("table file {} can't be read", valFileName));
		if (item.m_memBytes < 1)
			for (auto& row : *rows) item.m_memBytes += Utils::memoryBytes(row);
		m_cacheCommon.m_nowBytes += item.m_memBytes;
		item.m_retainObject = std::move(rows);
		item.loader = m_initedValLoader;
		return item;
	}

	std::shared_ptr<ValLoader> m_initedValLoader;
	CacheCommon<ValCacheItem> m_cacheCommon;
};
