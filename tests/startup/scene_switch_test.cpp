/*
 * Checks how SceneSwitch::Load hands over from one scene to the next. The scene that is left is
 * emptied at once, while the new one is built some time later, so the tests run frames between
 * their checks. A scene counts as up as soon as its root has children.
 */
#include "framework/scene_switch.h"

#include <gtest/gtest.h>

#include "framework/framework.h"
#include "framework/scene_controller.h"
#include "match_state/map_data_content.h"
#include "startup/load_scene_controller.h"
#include "startup/start_cs.h"
#include "startup/startup.h"

namespace {

// Stand for the lobby and the matches, which live in libraries above.
struct CountingScene : SceneController {
	// Shared by the three scene classes below, as a static member of their base, so it counts the
	// starts of all of them together.
	static inline int starts = 0;
	void LoadMain() override {
		++starts;
		object().addChild("screen").addChild("UIPanel");
	}
};
struct HomeSceneController : CountingScene {};
struct GameSceneContorller : CountingScene {};
struct GuideGameSceneContorller : CountingScene {};

class SceneSwitchTest : public testing::Test {
protected:
	SceneSwitchTest() {
		registerStartup();
		REGISTER_COMPONENT(HomeSceneController);
		REGISTER_COMPONENT(GameSceneContorller);
		REGISTER_COMPONENT(GuideGameSceneContorller);
		CountingScene::starts = 0;
		start = &StartCS::Launch();
	}
	~SceneSwitchTest() override { resetFramework(); }

	bool isUp(int scene) { return start->root(scene)->childCount() > 0; }

	App app;
	StartCS* start;
};

TEST_F(SceneSwitchTest, LobbyAndMatchesStartAfterTheirBundles) {
	SceneSwitch::Load(SceneSwitch::Connecting, SceneSwitch::Home);
	app.run(0.1);
	EXPECT_FALSE(isUp(SceneSwitch::Home));
	app.run(1.4);
	EXPECT_TRUE(isUp(SceneSwitch::Home));

	UIRoot::Instance->popupRoot->addChild("question");
	SceneSwitch::Load(SceneSwitch::Home, SceneSwitch::GuideGame);
	// No frame has run since the switch: the old scene and its popups go within Load itself.
	EXPECT_FALSE(isUp(SceneSwitch::Home));
	EXPECT_EQ(UIRoot::Instance->popupRoot->childCount(), 0u);
	app.run(1.7);
	ASSERT_TRUE(isUp(SceneSwitch::GuideGame));
	EXPECT_EQ(start->cam->parent()->name(), "UIPanel");

	MapDataContent::isGame = true;
	SceneSwitch::Load(SceneSwitch::GuideGame, SceneSwitch::Home);
	// The camera hung below the UIPanel of the match and has to be taken out before that scene
	// goes.
	EXPECT_EQ(start->cam->parent(), &start->object());
	EXPECT_FALSE(MapDataContent::isGame);
}

TEST_F(SceneSwitchTest, ALaterSwitchTakesOver) {
	SceneSwitch::Load(SceneSwitch::Connecting, SceneSwitch::Home);
	app.run(0.1);
	SceneSwitch::Load(SceneSwitch::Connecting, SceneSwitch::Game);
	app.run(0.1);
	// A switch to the scene that is already on its way must not start it twice.
	SceneSwitch::Load(SceneSwitch::Game, SceneSwitch::Game);
	app.run(3);
	EXPECT_EQ(CountingScene::starts, 1);
	EXPECT_TRUE(isUp(SceneSwitch::Game));
	EXPECT_FALSE(isUp(SceneSwitch::Home));
}

}  // namespace
