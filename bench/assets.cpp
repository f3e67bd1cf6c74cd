/*
 * Measures the two halves of making a page from a template: reading its text, and copying the
 * finished tree under a running app. The copying benchmark reads the template once before its loop
 * and removes each copy with the clock stopped, so pages don't pile up in the tree.
 */
#include "engine/assets/assets.h"

#include <benchmark/benchmark.h>

#include "engine/core/app.h"

// A page of 30 objects, as pages are: panels, pictures, texts, buttons.
static const char* page = R"(<page>
	<image name="panel" style="panel" size="900,600">
		<text name="title" at="0,240" text="A title" fontSize="40"/>
		<object name="row_{n}" repeat="9" step="0,-50">
			<image name="icon" sprite="icon_star" at="-300,0"/>
			<text name="words" text="Some words of a row"/>
		</object>
	</image>
</page>)";

static void CopyATemplate(benchmark::State& state) {
	App app;
	auto made = Assets::parseTemplate(page, "page");
	for (auto _ : state) {
		Object& copy = instantiate(*made->root, &app.root());
		benchmark::DoNotOptimize(copy);
		state.PauseTiming();
		copy.destroy();
		app.step(0.001);
		state.ResumeTiming();
	}
}
BENCHMARK(CopyATemplate)->Unit(benchmark::kMicrosecond);

static void ReadATemplate(benchmark::State& state) {
	for (auto _ : state) benchmark::DoNotOptimize(Assets::parseTemplate(page, "page"));
}
BENCHMARK(ReadATemplate)->Unit(benchmark::kMicrosecond);
