/*
 * Builds a one-off burst and a steady stream of particles from a page template, then checks their
 * counts over time and what drawing them costs.
 */
#include "engine/motion/particles.h"

#include <gtest/gtest.h>

#include "engine/assets/assets.h"
#include "engine/canvas/screen.h"
#include "engine/core/app.h"
#include "tests/picture.h"

namespace {

TEST(Particles, AreBornFlyAndFade) {
	App app;
	Screen screen({640, 360});
	Object& canvas = app.root().addChild("canvas");
	canvas.add<Canvas>();
	auto page = Assets::parseTemplate(R"(<page>
		<object name="burst" at="-300,0" size="20" class="Particles" burst="60" speed="60,320" life="1,1.6"
			width="14,40" gravity="0,-200" color="#FFD65C" fadeTo="#FF5522"/>
		<object name="stars" at="300,0" size="300,200" class="Particles" picture="coin" rate="40" direction="90" spread="40"/>
	</page>)");
	Object& made = instantiate(*page->root, &canvas);
	auto& burst = made.at<Particles>("burst");
	auto& stars = made.at<Particles>("stars");
	EXPECT_EQ(burst.count(), 60u);
	app.run(0.5);
	EXPECT_EQ(burst.count(), 60u);
	// 40 a second for half a second makes 20, give or take one at the frame edges.
	EXPECT_NEAR(double(stars.count()), 20, 1);
	screen.draw();
	// Throws away the counts of the first draw, so that only the second one is measured below.
	screen.takeCounts();
	app.run(0.1);
	screen.draw();
	EXPECT_EQ(screen.takeCounts().atlasDraws, 0) << "painted once for all sizes";
	savePicture(screen, "particles");
	// 2.6 seconds in all, past the longest life of 1.6 in the burst.
	app.run(2);
	EXPECT_EQ(burst.count(), 0u);
	EXPECT_GT(stars.count(), 20u);
}

}  // namespace
