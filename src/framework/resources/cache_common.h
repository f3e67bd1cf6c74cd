#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/clock.h"

// An entry of a cache: what it holds, how large that is and who still needs it. It stays in its cache for ever;
// only what it holds comes and goes.
class CacheItem {
public:
	virtual ~CacheItem() = default;
	virtual void releaseRetain() {}
	virtual bool noPageRetain() const { return false; }  // whether a collection may release it
	virtual void increaseMarkCnt(Milliseconds now) { (void)now; }

	std::set<std::string, std::less<>> m_retainPages;  // ids of those who need it: a page's, or "music"
	Milliseconds m_lastMarkMs = 0;
	int64_t m_memBytes = 0;  // 0 until measured
	std::string m_path;      // its key
};

// The core of every cache. Entries that nobody retains are released, least valuable first, once the total is over
// the budget; only when the cache's user asks for a collection.
template <class Item>
class CacheCommon {
public:
	// True when the first is worth more and goes later.
	using Comparer = bool (*)(const Item&, const Item&);
	static bool lastMarkedFirst(const Item& a, const Item& b) { return a.m_lastMarkMs > b.m_lastMarkMs; }

	explicit CacheCommon(Comparer comparer = &lastMarkedFirst) : m_comparer(comparer) {}

	std::map<std::string, std::unique_ptr<Item>, std::less<>> m_dict;
	int64_t m_gcBytes = 10 * 1024 * 1024;
	int64_t m_nowBytes = 0;  // of everything held now
	Milliseconds m_lastGcMs = 0, m_minGcInterval = 10'000;

	Item* find(std::string_view key) const {
		auto at = m_dict.find(key);
		return at == m_dict.end() ? nullptr : at->second.get();
	}
	Item& findOrAdd(std::string_view key) {
		auto at = m_dict.find(key);
		if (at == m_dict.end()) {
			at = m_dict.emplace(key, std::make_unique<Item>()).first;
			at->second->m_path = key;
		}
		return *at->second;
	}
	void increaseMarkData(Item& item) {
		item.m_lastMarkMs = Clock::utcMs();
		item.increaseMarkCnt(item.m_lastMarkMs);
	}
	// True when there is no such entry.
	bool unmarkPageUse(std::string_view instanceID, std::string_view key) {
		Item* item = find(key);
		if (!item) return true;
		if (auto at = item->m_retainPages.find(instanceID); at != item->m_retainPages.end())
			item->m_retainPages.erase(at);
		return false;
	}

	void checkDoQuickGc() {
		Milliseconds now = Clock::utcMs();
		if (now - m_lastGcMs < m_minGcInterval) return;
		quickGc();
		m_lastGcMs = now;
	}
	void quickGc() {  // until the total is within the budget
		if (m_gcBytes >= m_nowBytes) return;
		auto items = findNoPageRetainItems();
		for (; !items.empty() && m_nowBytes > m_gcBytes; items.pop_back()) release(*items.back());
	}
	void fullGc() {
		for (Item* item : findNoPageRetainItems()) release(*item);
	}
	std::vector<Item*> findNoPageRetainItems() const {
		std::vector<Item*> found;
		for (auto& [key, item] : m_dict)
			if (item->noPageRetain()) found.push_back(item.get());
		std::stable_sort(found.begin(), found.end(), [&](Item* a, Item* b) { return m_comparer(*a, *b); });
		return found;
	}

private:
	void release(Item& item) {
		m_nowBytes -= item.m_memBytes;
		item.releaseRetain();
	}
	Comparer m_comparer;
};
