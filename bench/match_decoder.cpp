/*
 * Measures how fast decodeMatch turns a large package into queued records, together with the
 * emptying of those queues. The global new and delete are replaced at the end to count
 * allocations. One uncounted round comes first, so that the result shows what decoding costs once
 * the queues have been used.
 */
#include "net/match_decoder.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "match_state/map_data_content.h"

namespace {

size_t allocations = 0;

// The role takes two bytes, high byte first, then comes one byte of command. The payload repeats
// the digits 0, 7, 4, 1, 8 and so on, which keeps its values below 10.
std::string record(int role, KeyNum command, size_t payload) {
	std::string out {char(role >> 8), char(role), char(command)};
	for (size_t i = 0; i < payload; ++i) out += char(i * 7 % 10);
	return out;
}

// What a busy second of a twelve-player fight brings, mostly moves.
std::string busyPackage() {
	// Each role adds 13 records of 217 bytes together in a round, so 120 turns make 1,560 records
	// in 26,040 bytes.
	std::string body;
	for (int round = 0; round < 10; ++round)
		for (int role = 1; role <= 12; ++role) {
			for (int i = 0; i < 6; ++i) body += record(role, KeyNum::MoveKey, 18);
			body += record(role, KeyNum::Attack, 8) + record(role, KeyNum::Skill, 20) + record(role, KeyNum::Hurt, 6);
			body += record(role, KeyNum::Buffer, 13) + record(role, KeyNum::SyncAttr, 9);
			body += record(role, KeyNum::Invisible, 1) + record(role, KeyNum::Mount, 13);
		}
	return body;
}

void matchRecords(benchmark::State& state) {
	// The ids match the roles 1 to 12 that busyPackage writes.
	for (int id = 1; id <= 12; ++id) MapDataContent::players.emplace_back(std::make_shared<PlayerData>())->id = id;
	std::string body = busyPackage();
	size_t records = 0, before = 0;
	auto drain = [&](auto& queue) {
		for (; !queue.empty(); ++records) benchmark::DoNotOptimize(queue.take());
	};
	auto frame = [&] {
		decodeMatch({PackageType::PKG_GAME, body}, 0);
		// Queues left full would grow with every iteration.
		for (auto& [role, queue] : MapDataContent::moveList) drain(queue);
		for (auto& [role, queue] : MapDataContent::aiList) drain(queue);
		drain(MapDataContent::playerHurtList);
		drain(MapDataContent::boxHurtList);
		drain(MapDataContent::bufferList);
		drain(MapDataContent::somethingDataList);
		drain(MapDataContent::statusAttributeList);
	};
	frame();
	records = 0;
	before = allocations;
	for (auto _ : state) frame();
	state.SetItemsProcessed(int64_t(records));
	state.counters["allocations"] = double(allocations - before);
}
BENCHMARK(matchRecords);

}  // namespace

void* operator new(size_t size) {
	++allocations;
	if (void* memory = std::malloc(size)) return memory;
	throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
	std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
	std::free(memory);
}
