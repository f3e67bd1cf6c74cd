/*
 * Takes pictures of the guide at two window widths and checks that the control in the spotlight
 * can really be hit. It goes from the start through the first lesson and the training page to a
 * later lesson, setting the guide's step by hand in between. There it obeys the guide up to step 4
 * and asks the screen what lies at the middle of the lit control.
 */
#include "framework/scene_switch.h"
#include "tests/tutorial/tutorial_fixture.h"
#include "widgets/spotlight.h"

namespace {

struct Widths : TutorialTest, testing::WithParamInterface<int> {};

// For looking at, on narrow and wide screens.
TEST_P(Widths, TheLightFallsOnTheControl) {
	pictures = false;
	// The width has to stand before arrive(), so that all pages are laid out for it.
	window.width = GetParam();
	arrive();
	// The width in the name keeps the pictures of both runs apart, as in "yard_960" and
	// "yard_1680".
	auto keep = [&](const std::string& name) { save(fmt::format("{}_{}", name, GetParam())); };
	keep("choice");
	GlobalVariables::guide = 1;
	startLesson("RoomUIFirstStart", "btn_move");
	client->app.run(.5);
	ASSERT_TRUE(Spotlight::current());
	keep("lesson_stick");
	GlobalVariables::guide = 3;
	MapDataContent::isGame = false;
	SceneSwitch::Load(SceneSwitch::GuideGame, SceneSwitch::Home);
	ASSERT_TRUE(arrivesInLobby());
	UIPage::ShowPage("RoomUITraining");
	client->app.run(1);
	keep("yard");
	startLesson("RoomUIFirstStart", "btn_magic");
	// Obeys row after row until step 4 is the current one. The limit of 4000 rounds of 0.1 s, 400
	// s of play, ends the loop if the guide gets stuck.
	for (int i = 0; i < 4000 && !(layer().get<GuideUIController>()->current() &&
	                              layer().get<GuideUIController>()->current()->step == 4);
	     ++i) {
		if (auto* row = layer().get<GuideUIController>()->current()) obey(*row);
		client->app.run(.1);
	}
	client->app.run(.5);
	Object* lit = Spotlight::current() ? Spotlight::current()->target() : nullptr;
	ASSERT_TRUE(lit);
	Vec2 at = client->screen.worldToCanvas(lit->toWorld(lit->localRect().center()));
	// The hit may be a picture or text inside the control, so its parents are searched too. Ending
	// at null means that something else took the tap.
	Object* hit = client->screen.hit(at);
	while (hit && hit != lit) hit = hit->parent();
	EXPECT_TRUE(hit) << "something lies over what he shall tap";
	keep("lesson_cast");
}

INSTANTIATE_TEST_SUITE_P(Screens, Widths, testing::Values(960, 1680));

}  // namespace
