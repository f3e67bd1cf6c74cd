/*
 * Measures loading all design tables against bare JSON parsing of the same bytes, and looking up
 * single rows. The tables are made up from the record types and put into a bundle in memory, which
 * has to be registered before InitTable runs. Both benchmarks see to that by going through data()
 * first, one of them by way of parseAll.
 */
#include <benchmark/benchmark.h>
#include <simdjson.h>

#include <chrono>

#include "tables/global_configure_table.h"
#include "tests/tables/memory_bundle.h"

// All tables together hold 10 MB here. Loading them may take three times what the JSON parser alone needs for the
// same bytes: see times_parser.

namespace {

constexpr size_t totalBytes = 10'000'000;

struct TableShape {
	std::string asset;
	const RecordType& row;
};
// The list of collections is included with macros that keep just the asset's name and the row's
// type; dictionaries and lists need no distinction here.
const TableShape shapes[] = {
#define DICTIONARY(name, asset, Row, ...) {asset, Row::recordType()},
#define LIST DICTIONARY
#include "tables/collections.inc"
#undef DICTIONARY
#undef LIST
};

// Keys are numbered to differ from row to row; other texts go round the six samples, the empty one
// included.
std::string words(int seed, std::string_view field) {
	if (field == "key") return "key_" + std::to_string(seed);
	static const char* const samples[] = {"",
	                                      "icon_100042",
	                                      "1:100043:500;3:8:1",
	                                      "The winner buys the tea.",
	                                      "Sleeps in the ink pot and comes out in a temper, or in italics.",
	                                      "0"};
	return samples[seed % std::size(samples)];
}

// Adds whole rows until the size is reached, so the text ends up to a row longer than asked. Ids
// count from 1 without gaps, which LookUpItem relies on.
std::string table(const RecordType& type, size_t bytes) {
	std::string text = "[";
	for (int id = 1; text.size() < bytes; ++id) {
		text += id > 1 ? ",\n{" : "{";
		// Moves on with each text field, so neighbouring texts of a row differ. In row 1 the first
		// text gets seed 2, the next one 3.
		int seed = id;
		for (auto& field : type.fields) {
			if (&field != &type.fields[0]) text += ", ";
			text += fmt::format("\"{}\": ", field.name);
			if (field.kind == FieldKind::Text)
				text += '"' + words(++seed, field.name) + '"';
			else
				text += std::to_string(id);
		}
		text += "}";
	}
	return text + "]";
}

// The same tables for every benchmark, in the bundle "data".
MemoryBundle& data() {
	static auto bundle = [] {
		auto made = std::make_shared<MemoryBundle>();
		size_t share = totalBytes / 85;
		for (auto& shape : shapes)
			if (!made->texts.count(shape.asset)) made->set(shape.asset, table(shape.row, share));
		std::string& nums = made->texts["val_num"]->text;
		// Blanks out the closing bracket, so that rows with the named keys can follow before the
		// array is closed again.
		nums.back() = ' ';
		for (const char* key :
		     {"fenShu_SJ1", "fenShu_SJ2", "fenShu_SJ3", "xiaoHao_SX", "pengQi_xiaoHao", "ciXi", "lingDi", "lianJi"})
			nums += fmt::format(",{{\"key\":\"{}\"}}", key);
		nums += "]";
		// Every buff level has its buff.
		made->set("val_buff_up", table(ValBuffUp::recordType(), share / 2));
		ABManager::NameToAB["data"] = made;
		return made;
	}();
	return *bundle;
}

size_t parseAll() {
	// Kept between calls, so its buffers are reused and the comparison isn't burdened with
	// allocating them anew.
	static simdjson::dom::parser parser;
	size_t bytes = 0;
	for (auto& [name, asset] : data().texts) {
		benchmark::DoNotOptimize(parser.parse(asset->text).error());
		bytes += asset->text.size();
	}
	return bytes;
}

// A load at start finds no old rows to clear away.
void forgetTables() {
#define DICTIONARY(name, asset, Row, ...) GlobalConfigureTable::name.assign({});
#define LIST DICTIONARY
#include "tables/collections.inc"
#undef DICTIONARY
#undef LIST
}

template <class Work>
double secondsOf(Work work) {
	auto start = std::chrono::steady_clock::now();
	work();
	return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void LoadAllTables(benchmark::State& state) {
	// Both sides run once before the timing, so neither pays for its first use inside the loop.
	size_t bytes = parseAll();
	GlobalConfigureTable::InitTable();
	double parser = 0, tables = 0;
	for (auto _ : state) {
		forgetTables();
		parser += secondsOf(parseAll);
		double loading = secondsOf(GlobalConfigureTable::InitTable);
		tables += loading;
		// Reports the loading alone; clearing the tables and parsing for comparison stay out of
		// the benchmark's time.
		state.SetIterationTime(loading);
	}
	state.counters["times_parser"] = tables / parser;
	state.counters["MB"] = double(bytes) / 1e6;
}
BENCHMARK(LoadAllTables)->UseManualTime()->Unit(benchmark::kMillisecond);

void LookUpItem(benchmark::State& state) {
	data();
	if (GlobalConfigureTable::collects.empty()) GlobalConfigureTable::InitTable();
	int id = 0, count = int(GlobalConfigureTable::collects.size());
	// Stays within 1 to count and jumps about, so that successive lookups don't hit neighbouring
	// rows. With 1,000 rows the ids go 920, 840, 760.
	for (auto _ : state) benchmark::DoNotOptimize(GlobalConfigureTable::GetGlobalById(4, id = (id + 7919) % count + 1));
}
BENCHMARK(LookUpItem);

}  // namespace
