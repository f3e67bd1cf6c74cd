/*
 * Shifts the dates of events to the run around today and publishes tables that say so.
 * activities() does the shifting on a copy of the table; advertisements(), activity() and
 * publish() build on its rows, and runOf(), isOpen() and isLastDay() judge a single row. publish()
 * packs both changed tables into the bundle and marks the manifest with the day.
 */
#include "devserver/menus/calendar.h"

#include <zip.h>

#include <cstdlib>
#include <fstream>
#include <memory>
#include <stdexcept>

#include "devserver/clock.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

constexpr int cycle = 5;  // days from one run to the next
constexpr auto* midnight = " 00:00:00";

// Start times of one character, "0" and "1", are signs that isOpen() explains, not dates, and must
// not be shifted.
bool hasDates(const json& row) {
	return row.value("startTime", "").size() > 1;
}

std::string read(const std::string& file) {
	std::ifstream in(file, std::ios::binary);
	return {std::istreambuf_iterator<char>(in), {}};
}

// The bundle with other tables in place of some of its own. In memory: no full disk gets in the way.
std::string repacked(const std::string& bundle, const std::map<std::string, json>& tables) {
	std::unique_ptr<zip_source_t, decltype(&zip_source_free)> file(
	    zip_source_buffer_create(bundle.data(), bundle.size(), 0, nullptr), &zip_source_free);
	zip_t* zip = zip_open_from_source(file.get(), 0, nullptr);
	if (!zip) throw std::runtime_error("the tables can't be opened");
	// Opening hands the source over to the archive, and closing that would free it. The extra
	// reference keeps it alive for reading the result; it is taken only after a successful
	// opening, since a failed one leaves the source with us.
	zip_source_keep(file.get());
	std::vector<std::string> texts;
	// libzip reads these buffers only in zip_close() and makes no copy, so the texts must neither
	// go nor move until then. Without the reserve, a growing vector could move them.
	texts.reserve(tables.size());
	for (auto& [name, rows] : tables) {
		auto& text = texts.emplace_back(rows.dump());
		auto index = zip_file_add(zip, (name + ".json").c_str(), zip_source_buffer(zip, text.data(), text.size(), 0),
		                          ZIP_FL_OVERWRITE);
		// A fixed time keeps the moment of packing out of the bundle.
		zip_file_set_mtime(zip, zip_uint64_t(index), 1577836800, 0);
	}
	zip_stat_t about;
	// Closing writes the archive back into the source, so its new size can be asked only
	// afterwards.
	if (zip_close(zip) != 0 || zip_source_open(file.get()) != 0 || zip_source_stat(file.get(), &about) != 0)
		throw std::runtime_error("the tables can't be packed");
	std::string bytes(about.size, '\0');
	zip_source_read(file.get(), bytes.data(), bytes.size());
	zip_source_close(file.get());
	return bytes;
}

}  // namespace

json Calendar::activities() {
	json rows = designTable("val_activity");
	for (auto& row : rows) {
		if (!hasDates(row)) continue;
		int64_t from = ServerClock::dayNumber(row["startTime"]), to = ServerClock::dayNumber(row["endTime"]);
		// The latest start that isn't after today, a whole number of cycles from the table's. With
		// from = 100 and today = 112 it is 110. The second modulo is for tables that begin later:
		// today = 98 gives a remainder of -2, made 3, and a start of 95.
		int64_t today = ServerClock::dayNumber(), start = today - ((today - from) % cycle + cycle) % cycle;
		row["startTime"] = ServerClock::date(start) + midnight;
		row["endTime"] = ServerClock::date(start + to - from) + midnight;
	}
	return rows;
}

json Calendar::advertisements() {
	json rows = designTable("val_activity_ads");
	for (auto& row : rows)
		if (json event = activity(row["activityId"]); hasDates(event))
			for (auto key : {"startTime", "endTime"}) row[key] = event[key];
	return rows;
}

json Calendar::activity(int id) {
	for (auto& row : activities())
		if (row["id"] == id) return row;
	return nullptr;
}

int64_t Calendar::runOf(const json& activity) {
	return hasDates(activity) ? ServerClock::dayNumber(activity["startTime"]) : 0;
}

bool Calendar::isOpen(const json& activity, const std::string& createDate) {
	constexpr const char *always = "0", *forNewcomers = "1";
	if (activity["startTime"] == always) return true;
	std::string now = ServerClock::text(ServerClock::now());
	if (activity["startTime"] != forNewcomers)
		return activity["startTime"] < now && now < activity["endTime"].get<std::string>();
	// For newcomers endTime is a number of days, counted to the very second: with "3", someone
	// created on 2026-12-25 18:30:00 has until 18:30:00 on the 28th.
	int days = std::atoi(activity["endTime"].get<std::string>().c_str());
	int64_t age = ServerClock::dayNumber() - ServerClock::dayNumber(createDate);
	return age < days || (age == days && now.substr(10) < createDate.substr(10));
}

bool Calendar::isLastDay(const json& activity) {
	// An event ends at midnight as its end date begins, so the day before that date is its last.
	return hasDates(activity) && ServerClock::dayNumber() + 1 >= ServerClock::dayNumber(activity["endTime"]);
}

// Clients fetch what has another key than the last time.
void Calendar::publish(HttpServer& http, const std::string& bundles) {
	// The date goes in before the first ":data" that ends a line, and at the end of the first
	// line. Either place is left alone if the manifest lacks it.
	std::string manifest = read(bundles + "/MD5.txt"), mark = "-" + ServerClock::today();
	for (std::string_view end : {":data\r\n", "\r\n"})
		if (auto at = manifest.find(end); at != manifest.npos) manifest.insert(at, mark);
	// The bundle goes first: if packing throws, the old manifest stays with the old bundle, and no
	// client sees a new key before the new data is there.
	http.publish("data", repacked(read(bundles + "/data"),
	                              {{"val_activity", activities()}, {"val_activity_ads", advertisements()}}));
	http.publish("MD5.txt", manifest);
}
