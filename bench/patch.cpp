/*
 * Compares three calls of nearly the same work: a plain method, one with an empty patch slot, and
 * one whose slot leads to a script function. Patches are global, so the last benchmark clears them
 * when it is done, and the slot is empty again for whoever calls it next.
 */
#include "engine/core/patch.h"

#include <benchmark/benchmark.h>

#include "engine/script/script.h"

namespace {

struct Bag : Trackable {
	int count = 3;
	// Kept out of line like Plain, so that both measure a real call.
	__attribute__((noinline)) int Count(int more) {
		PATCHABLE(Bag::Count, this, more);
		return count + more;
	}
	__attribute__((noinline)) int Plain(int more) { return count + more; }
};

void PlainMethod(benchmark::State& state) {
	Bag bag;
	for (auto _ : state) benchmark::DoNotOptimize(bag.Plain(1));
}
BENCHMARK(PlainMethod);

void EmptySlot(benchmark::State& state) {
	Bag bag;
	for (auto _ : state) benchmark::DoNotOptimize(bag.Count(1));
}
BENCHMARK(EmptySlot);

void PatchedMethod(benchmark::State& state) {
	Bag bag;
	auto chunk = Script::chunk();
	Script::run(*chunk, "patch('Bag::Count', function(self, more) return more end)", "bench");
	for (auto _ : state) benchmark::DoNotOptimize(bag.Count(1));
	Script::clearPatches();
}
BENCHMARK(PatchedMethod);

}  // namespace
