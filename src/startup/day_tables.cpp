/*
 * Refreshes the event tables while the game runs. Watch looks every 30 seconds for a new day of
 * the month and then awaits Fetch, which compares the published manifest with the local one,
 * downloads the data bundle if it alone has changed, and lets Read swap the rows. The member day
 * moves on only at the end of Fetch.
 */
#include "startup/day_tables.h"

#include <deque>

#include "engine/core/background.h"
#include "engine/platform/paths.h"
#include "engine/platform/web_request.h"
#include "framework/framework.h"
#include "framework/resources/bundle_files.h"
#include "net/server_address.h"
#include "startup/update_manifest.h"
#include "tables/global_configure_table.h"
#include "widgets/catch_up.h"

namespace {

constexpr const char* tables = "data";

// Open pages may still point at the old rows, so those are kept. They are few.
template <class Dictionary, class Row>
void replace(Dictionary& dictionary, std::vector<Row> rows) {
	// Each pair of types has its own store. A deque leaves its elements in place as it grows,
	// which a vector would not.
	static std::deque<Dictionary> old;
	old.push_back(std::move(dictionary));
	dictionary = {};
	dictionary.assign(std::move(rows));
}

}  // namespace

void DayTables::Awake() {
	day = TimeUtils::dayOfMonth();
	start(Watch());
}

Routine DayTables::Watch() {
	for (;;) {
		co_await seconds(30);
		// An empty dictionary means that there are no tables yet to be replaced.
		if (TimeUtils::dayOfMonth() == day || GlobalConfigureTable::ActivityDic.empty()) continue;
		co_await seconds(5);  // the servers need a moment for it, too
		co_await Fetch();
	}
}

Routine DayTables::Fetch() {
	PATCHABLE_ROUTINE(DayTables::Fetch, this);
	// Taken before the downloads: should midnight pass meanwhile, day gets the older value and
	// Watch fetches again.
	int today = TimeUtils::dayOfMonth();
	auto request = WebRequest::get(ServerAddress::updateUrl() + UpdateManifest::fileName);
	co_await until([&] { return request->isDone(); });
	UpdateManifest published(request->ok() ? request->body() : "");
	if (!published) co_return;  // the next try may do better
	UpdateManifest local(Paths::readWhole(BundleFiles::pathOf(UpdateManifest::fileName)));
	auto compared = published.changedSince(local);
	co_await finished(compared);
	auto changed = compared.get();
	if (changed.size() == 1 && changed[0].name == tables) {
		request = WebRequest::start(ServerAddress::updateUrl() + tables, {.toFile = BundleFiles::arriving()});
		co_await until([&] { return request->isDone(); });
		// Leaving early keeps the old day, so Watch tries again after 30 and 5 more seconds.
		if (!request->ok()) co_return;
		auto stored = local.store(changed[0]);
		co_await finished(stored);
		if (!stored.get()) co_return;
		Read();
	}
	day = today;
	CatchUp::Begin();
}

void DayTables::Read() {
	PATCHABLE(DayTables::Read, this);
	ABManager::UnloadABTrue(tables);
	ABManager::LoadAB(tables);
	// Both tables are read before either is replaced, so an exception from the second would leave
	// the old pair in use.
	auto events = GlobalConfigureTable::LoadResource<ValActivity>("val_activity");
	auto posters = GlobalConfigureTable::LoadResource<ValActivityAds>("val_activity_ads");
	replace(GlobalConfigureTable::ActivityDic, std::move(events));
	replace(GlobalConfigureTable::ActivityAdsDic, std::move(posters));
}
