#include <benchmark/benchmark.h>

#include "engine/canvas/painter.h"
#include "engine/canvas/scene_view.h"
#include "engine/canvas/text_layout.h"
#include "engine/engine.h"

// A menu page of 400 widgets drawn again with nothing changed: the tree is walked and turned into triangles, without
// what a graphics card then does.
static void redrawPage(benchmark::State& state) {
	App app;
	Object& canvas = app.root().addChild("canvas");
	canvas.add<Canvas>();
	auto cell = Assets::parseTemplate(R"(
		<button name="cell" style="card" size="60,70">
			<image sprite="icon_100043" size="40,40" at="0,8"/>
			<text fontSize="16" at="0,-22" size="56,20">{n}x</text>
			<image style="badge" size="20,18" at="24,28"/>
		</button>)");
	for (int i = 0; i < 100; ++i)
		instantiate(*cell->root, &canvas).setPosition({float(i % 20) * 63 - 600, float(i / 20) * 75 - 200});
	app.step(.02);
	Atlas atlas;
	Painter painter(atlas);
	drawTree(app.root(), Canvas::reference, {}, painter);
	TextLayout::takeCount(), atlas.takePaintCount();
	for (auto _ : state) drawTree(app.root(), Canvas::reference, {}, painter);
	state.counters["layouts"] = TextLayout::takeCount();
	state.counters["paintings"] = atlas.takePaintCount();
	state.counters["batches"] = double(painter.batches().size());
}
BENCHMARK(redrawPage)->Unit(benchmark::kMicrosecond);

// The main page's scene, painted when it is first seen.
static void paintScene(benchmark::State& state) {
	App app;
	Object& scene = app.root().addChild("scene");
	scene.add<Canvas>();
	scene.add<Image>().setSprite(Assets::resource<Sprite>("any/images/bg_wickmoor"));
	for (auto _ : state) {
		Atlas atlas;
		Painter painter(atlas);
		drawTree(app.root(), Canvas::reference, {}, painter);
	}
}
BENCHMARK(paintScene)->Unit(benchmark::kMillisecond);
