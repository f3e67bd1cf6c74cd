/*
 * Enters a map with one or two players and checks how buildings, boxes, spell stages and a trap
 * behave there. What the server would tell is pushed into the lists of MapDataContent, and step()
 * lets the game work through them. A test then looks at the objects, or at the actions this client
 * sent. Boxes are found by their number in game->boxList, for hits as well as for drops.
 */
#include "tests/map/map_fixture.h"

namespace {

class Buildings : public MapTest {
protected:
	// Places a building as the server's map would and sorts it in among the others. x and y count
	// cells of 90 units, so 20, 10 stands at 1800, 900.
	Object& build(int buildId, int x, int y, int id, int hp = 0) {
		BuildMapEntity placement;
		placement.id = id;
		placement.buildId = buildId;
		placement.x = x;
		placement.y = y;
		placement.hp = hp;
		auto& type = *GlobalConfigureTable::builds.find(buildId);
		Object& made = *game->GetBuildController().BuildClone(placement, type);
		game->GetBuildController().SetTransIndex(made);
		return made;
	}
	void clearMap() { game->buildPanel->destroyChildren(); }
	bool isBehind(const Object& a, const Object& b) { return a.siblingIndex() < b.siblingIndex(); }
};

TEST_F(Buildings, StandInPaintersOrderWithTheRolesAmongThem) {
	// The distance is the table's number plus .75: of the four entries the two for 100102 with a
	// value add .5 and .25. The 9 belongs to another number, and the last entry has no value and
	// adds nothing.
	enter({mage(1001, "me", 1, {900, 900}, {{"genius", "100102:1:0.5;100101:1:9;100102:2:0.25;100102:3"}}),
	       mage(1002, "you", 2, {1000, 900})});
	EXPECT_EQ(MapDataContent::flashDist, float(GlobalConfigureTable::NumDic.find(26)->num) + .75f);

	Object &me = role(1001).object(), &you = role(1002).object();
	// Walks through the children in the order in which they are drawn. Whatever comes later must
	// not stand higher than the one before it, since what is lower on the map is nearer and covers
	// the rest.
	auto inOrder = [&](std::vector<float> heights) {
		me.setLocalPosition({900, heights[0]});
		you.setLocalPosition({1000, heights[1]});
		step(8);
		float last = 1e9f;
		size_t same = 0;
		for (Object* o : game->buildPanel->children()) {
			same += o->localPosition().y <= last;
			last = o->localPosition().y;
		}
		return same == game->buildPanel->childCount();
	};
	EXPECT_TRUE(inOrder({1000, 1010}));
	EXPECT_TRUE(inOrder({1010, 1000}));
	EXPECT_TRUE(inOrder({5000, 5010})) << "above every building";
	EXPECT_TRUE(inOrder({1, 2})) << "below every building";
}

TEST_F(Buildings, LetThePlayerSeeHisOwnLifeBar) {
	enter({mage(1001, "me", 1, {900, 900}), mage(1002, "you", 2, {978, 1000})});
	constexpr int longHedge = 122;
	auto* leaves = build(longHedge, 10, 10, 3000).getInChildren<Image>();
	// The hedge stands at 900, 900 and fades to .4 when it would cover the player. The other one
	// stays at 978, 1000, ten units from the first place, and yet the hedge is opaque for the
	// second: his position doesn't count.
	for (auto [place, alpha] :
	     {std::pair {Vec2 {978, 990}, .4f}, {Vec2 {905, 860}, 1.f}, {Vec2 {832, 930}, .4f}, {Vec2 {905, 1110}, 1.f}}) {
		role(1001).object().setLocalPosition(place);
		step(30);
		EXPECT_NEAR(leaves->alpha(), alpha, .01) << place.x << ", " << place.y;
	}
}

TEST_F(Buildings, ARoleThatComesAgainReplacesTheFirst) {
	enter({mage(1001, "me", 1, {900, 900}), mage(1002, "you", 2, {1000, 900})});
	Ref<Object> first = role(1002).object();
	// A copy, so that the last lines can tell by the address whose data the role has.
	auto again = std::make_shared<PlayerData>(*MapDataContent::players[1]);
	again->skin = 424242;  // clothes that this client doesn't have
	game->GetBuildController().RoleClone(again);
	step();
	EXPECT_FALSE(first);
	EXPECT_EQ(&role(1002).GetData(), again.get());
	EXPECT_TRUE(role(1002).GetRole());
}

TEST_F(Buildings, NobodyTakesTheLocalPlayersRole) {
	enter({mage(1001, "me", 1, {900, 900})});
	auto& thief = MapDataContent::addPlayerList.append();
	// The number is the local player's, but the uid is not; the newcomer must not replace the role
	// that the player controls.
	thief.id = 1001, thief.uid = "thief";
	step(2);
	ASSERT_TRUE(game->mainController && game->mainPlayer);
	EXPECT_EQ(role(1001).GetData().uid, "me");
}

TEST_F(Buildings, BoxesShowTheirHitsAndBreak) {
	enter({mage(1001, "me", 1, {900, 900})});
	Object& box = build(1, 20, 10, 70, 100);
	game->boxList[70] = box;
	Ref<Object> there = box;
	EXPECT_EQ(box.localPosition(), (Vec2 {1800, 900}));
	auto hit = [&](float left) { MapDataContent::boxHurtList.push({{1001}, 70, left}); };

	Object& bar = box.at("maps_dh_baoxiang_rolebar");
	hit(50);
	step();
	EXPECT_TRUE(bar.isActive());
	// Half of the hits are left, and the bar is half of 93 wide.
	EXPECT_EQ(bar.at("ban_hongxue").size(), (Vec2 {46.5f, 20}));
	step(20);
	hit(25);
	step(20);
	EXPECT_TRUE(bar.isActive()) << "the second hit begins the time anew";
	// By now 41 frames have passed since the first hit and 20 since the second. After 15 more the
	// bar is gone, 35 after the second, so without a new start it would have gone before this
	// check.
	step(15);
	EXPECT_FALSE(bar.isActive());

	hit(0);
	step(3);
	// A broken box stops nobody from the first moment, but stays to be seen for a while before it
	// is destroyed.
	EXPECT_TRUE(there && !box.get<BoxCollider>());
	tellCrystals(fallen(3, 70, 3, 300));
	MapDataContent::newBoxDownList.push({{70}, 5, 1, 31, 2, 1});
	MapDataContent::newBoxDownList.push({{70}, 104, 2, 32, 1, 1});
	step(2);
	EXPECT_TRUE(crystal(301) && crystal(303));
	auto items = app->findAllByTag("items");
	ASSERT_EQ(items.size(), 2u);
	EXPECT_EQ(items[0]->at<Text>("num").text(), "+2");
	step(60);
	EXPECT_FALSE(there);

	// The player picks up item 31, and a drop from a box that no longer exists makes no item. Of
	// the two only 32 is left.
	MapDataContent::newBoxDownList.push({{1001}, 0, 31, 0, 0, 2});
	MapDataContent::newBoxDownList.push({{70}, 5, 1, 33, 1, 1});  // the box is gone
	step(2);
	EXPECT_EQ(app->findAllByTag("items").size(), 1u);
	// The message is put together only when the check fails, so an empty list is never indexed.
	EXPECT_TRUE(errors.empty()) << errors[0];
}

TEST_F(Buildings, ABoxThatComesAgainReplacesTheFirst) {
	enter({mage(1001, "me", 1, {900, 900})});
	auto comes = [&](int x) {
		BuildMapEntity placement;
		placement.id = 3000;
		placement.buildId = 2;
		placement.x = x;
		placement.y = 10;
		MapDataContent::newBoxRefreshList.push(placement);
		step();
		// Read after the step, when the box that came has taken its number in the list.
		return game->boxList[3000];
	};
	Ref<Object> first = comes(20), second = comes(24);
	EXPECT_FALSE(first);
	ASSERT_TRUE(second);
	EXPECT_EQ(second->localPosition(), (Vec2 {2160, 900}));
}

TEST_F(Buildings, BoxesOfTheLessonsHaveTheirOwnLoads) {
	// The state of the lesson is set before the map is entered, and the buildings that came with
	// it are cleared away to leave room for the test's own.
	MapDataContent::isGuide = true;
	GlobalVariables::currentguide = GlobalVariables::Attack;
	GlobalVariables::num = 0;
	enter({mage(1001, "me", 1, {900, 900})});
	clearMap();
	// Plays a spell with a bare collider tagged as one. The offset of 45 is half a cell and puts
	// it on the middle of the box, and 60 frames give the box time to break.
	auto strike = [&](Object& box) {
		Object& spell = game->skillPanel->addChild("spell");
		spell.setTag("skill");
		spell.setSize({40, 40});
		spell.add<BoxCollider>();
		spell.setLocalPosition(box.localPosition() + Vec2 {45, 45});
		spell.destroyAfter(.1);
		step(60);
	};
	struct Case {
		int buildId, boxId, first;
	};
	int place = 0;
	// The first two boxes are of the same kind, yet the second has other crystals: the load
	// depends on how many were broken, too.
	for (auto& c : {Case {13, 1, 112}, Case {13, 2, 116}, Case {14, 5, 100}, Case {16, 3, 104}}) {
		Object& box = build(c.buildId, 5 + 4 * place, 3, 80 + place, 1);
		game->boxList[80 + place++] = box;
		strike(box);
		EXPECT_EQ(GlobalVariables::boxId, c.boxId);
		EXPECT_TRUE(crystal(c.first) && crystal(c.first + 3)) << c.boxId;
		EXPECT_FALSE(crystal(c.first + 4) && c.first != 112 && c.first != 100) << c.boxId;
	}
}

TEST_F(Buildings, StagesHoldOneSpellAtATime) {
	enter({mage(1001, "me", 1, {900, 900})},
	      {{"magicList",
	        {{{"id", 900}, {"buildId", 8}, {"x", 5}, {"y", 5}}, {{"id", 901}, {"buildId", 8}, {"x", 8}, {"y", 5}}}},
	       {"magicStage", {{"900", 2}}}});
	auto spells = [&] {
		std::vector<std::string> found;
		for (Object* item : app->findAllByTag("mofatai")) found.push_back(item->name());
		std::sort(found.begin(), found.end());
		return found;
	};
	EXPECT_EQ(spells(), std::vector<std::string> {"stage_whistle(Clone)"});
	MapDataContent::addMagic.push("nonsense");
	// Stage 900 holds a spell already and is offered another, but there is still one on it. Stage
	// 4711 doesn't exist and is passed over, as is the line before, which isn't JSON.
	MapDataContent::addMagic.push(R"({"900": 3, "901": 14, "4711": 3})");
	step(2);
	EXPECT_EQ(spells(), (std::vector<std::string> {"stage_comet(Clone)", "stage_whistle(Clone)"}));
	MapDataContent::magicList.push("{}");
	MapDataContent::magicList.push(R"({"magic": 900, "uid": "me", "hp": 77, "v": 350, "spirit": 12})");
	step(2);
	// The spell taken was that of stage 900, so the comet is on 901. The same message sets the
	// values of the player who took it.
	EXPECT_EQ(spells(), std::vector<std::string> {"stage_comet(Clone)"});
	auto& me = role(1001).GetData();
	EXPECT_EQ(std::tuple(me.hp, me.v, me.spirit), std::tuple(77, 350, 12));
}

TEST_F(Buildings, TheFlowerSnapsAtEveryFootAndTellsOfItsOwn) {
	enter({mage(1001, "me", 1, {900, 900}), mage(1002, "you", 2, {1500, 900})});
	BuildMapEntity placement;
	placement.id = 66;
	placement.x = 3;
	placement.y = -2;
	Object& flower = *game->GetTrapController().BuildClone(placement, *GlobalConfigureTable::builds.find(53));
	EXPECT_EQ(flower.localPosition(), (Vec2 {270, -180}));
	auto walk = [&](int id, Vec2 to) {
		// Old actions are dropped first, so what is returned was caused by this walk.
		client().actions.clear();
		role(id).object().setLocalPosition(to);
		step(3);
		return client().take(KeyNum::Trap);
	};
	EXPECT_FALSE(walk(1001, {290, -150}).empty());
	EXPECT_TRUE(flower.get<Animator>()->isIn("snap"));
	EXPECT_FALSE(walk(1001, {900, 900}).empty()) << "he tells that he is out";
	EXPECT_TRUE(walk(1002, {290, -150}).empty()) << "another client does that";
}

}  // namespace
