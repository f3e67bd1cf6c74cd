/*
 * Drives the roles of a fight by counted physics steps and reads back what they do. Tests feed
 * them in three ways: keys for the player here, queues such as moveList for what the server says,
 * and direct calls. What the client sends is kept in two lists, commands as bytes in actions and
 * requests in asked, and a test answers the requests itself. Most begin with duel, which clears
 * the field and the commands; the others set up a fight of their own.
 */
#include "engine/contacts/collider.h"
#include "match/buff_controller.h"
#include "match/build_data_controller.h"
#include "match/magic_item_controller.h"
#include "match/role_bar_body_controller.h"
#include "match/role_bar_controller_guide.h"
#include "match/role_bar_foot_controller.h"
#include "match/role_controller.h"
#include "tests/match/fight_fixture.h"

namespace {

using Match = MapDataContent;

// Two mages on an empty field, with helpers to place things, to step and to count commands.
struct RolesTest : FightTest {
	void duel(JsonObject mine = {}, JsonObject theirs = {}) {
		fight({mage(1, "me", 1, {900, 900}, std::move(mine)), mage(2, "you", 2, {1200, 900}, std::move(theirs))});
		for (Object* build : game->buildPanel->children())  // an empty field
			if (build->get<BuildDataController>()) build->destroy();
		// With no range nobody is locked on by itself; a test that wants a target sets the range
		// or the target.
		Match::lockRang = 0;
		for (int id : {1, 2}) {
			role(id).GetRole()->getOrAdd<RoleController>();
			role(id).object().at("foot").getOrAdd<RoleBarFootController>();
			role(id).object().at("body").getOrAdd<RoleBarBodyController>();
		}
		// One step with everything in place, after which the commands of the setup are thrown away
		// so that tests count from zero.
		physics(1);
		client().actions.clear();
	}
	void physics(int steps) {
		for (; steps > 0; --steps) app->step(App::physicsStep);
	}
	// The kind of a command is its byte 9, so anything shorter than ten bytes is passed over.
	int told(KeyNum command) {
		return int(
		    std::ranges::count_if(client().actions, [&](auto& a) { return a.size() > 9 && a[9] == char(command); }));
	}
	// Cells are 90 wide and the pivot is the lower left corner: cell (8, 12) covers x 720 to 810
	// and y 1080 to 1170. The placement takes whole cells, while the box keeps a fraction such as
	// 9.2, which puts it at 828.
	Object& wall(Vec2 cell, Vec2 cells = {1, 1}) {
		Object& box = game->buildPanel->addChild("wall");
		box.setPivot({0, 0});
		box.setSize(cells * 90);
		box.setLocalPosition(cell * 90);
		box.setLayer("buildMask");
		box.add<BoxCollider>();
		static const BuildEntity type = [] {
			BuildEntity t;
			t.w = t.h = 90;
			return t;
		}();
		BuildMapEntity placement;
		placement.x = int(cell.x);
		placement.y = int(cell.y);
		box.add<BuildDataController>().SetData(placement, type);
		return box;
	}
	// Something on the ground that notices feet or bodies.
	Object& ground(std::string tag, Vec2 at, int id) {
		Object& thing = game->trapPanel->addChild(tag);
		thing.setTag(tag);
		thing.setSize({60, 60});
		thing.setLocalPosition(at);
		BuildMapEntity placement;
		placement.id = id;
		thing.add<BuildDataController>().SetData(placement, {});
		// A trigger notices whoever enters and doesn't stop them.
		thing.add<BoxCollider>().setTrigger(true);
		return thing;
	}
	// Position and direction as the server would send them; a zero way means standing.
	static MoveData move(int id, Vec2 at, Vec2 way) {
		MoveData m;
		m.rId = id;
		m.mx = at.x, m.my = at.y;
		m.dx = way.x, m.dy = way.y;
		return m;
	}
	Vec2 place(int id) { return role(id).object().localPosition(); }
	// Bars are scaled, so this is the filled part: 40 of 100 hit points show as 0.4.
	float shown(int id, const char* bar) { return role(id).object().at(bar).scale().x; }
};

// --- moving ---

TEST_F(RolesTest, TellTheServerOnlyWhatIsNew) {
	duel();
	Keys::set(Keys::Right, true);
	Keys::set(Keys::Up, true);
	for (int i = 0; i < 50; ++i) {
		// The wire rounds: the echo of a diagonal is never quite what was sent.
		if (i == 10) Match::moveList[1].push(move(1, {900, 900}, {.707f, .707f}));
		physics(1);
	}
	// Fifty steps with the same keys make one command, though the echo differs a little from the
	// direction held. At 6 a step they cover 300.
	EXPECT_EQ(told(KeyNum::MoveKey), 1);
	EXPECT_NEAR((place(1) - Vec2 {900, 900}).length(), 300, 1) << "at full speed from the first step on";
	Keys::releaseAll();
	physics(5);
	EXPECT_EQ(told(KeyNum::MoveKey), 2);
	Vec2 end = place(1);
	physics(5);
	EXPECT_EQ(place(1), end);

	// An attack stands still until it is over.
	Keys::set(Keys::Left, true);
	physics(2);
	client().actions.clear();
	role(1).Attack(1);
	// The second attack falls into the first and mustn't be sent.
	role(1).Attack(1);
	physics(2);
	end = place(1);
	physics(10);
	EXPECT_EQ(place(1), end);
	EXPECT_EQ(told(KeyNum::Attack), 1);
	// Walking had been told before the list was cleared, so this command belongs to the halt for
	// the attack. The one after it, further down, tells that he walks on with the key still held.
	EXPECT_EQ(told(KeyNum::MoveKey), 1);
	physics(12);
	EXPECT_LT(place(1).x, end.x);
	EXPECT_EQ(told(KeyNum::MoveKey), 2);
}

TEST_F(RolesTest, RunAlongWallsAndNeverIntoThem) {
	duel();
	// Sixteen boxes side by side make one wall from x 720 to 2160, whose seams mustn't catch
	// anybody.
	for (int x = 8; x < 24; ++x) wall({float(x), 12});  // their upper edge is at 1170
	for (Vec2 way : {Vec2 {1, -1}, Vec2 {-1, -1}, Vec2 {1, -.2f}, Vec2 {1, -5}}) {
		role(1).object().setLocalPosition({1300, 1200});
		way = way.normalized();
		for (int i = 0; i < 60; ++i) {
			app->step(App::physicsStep);
			// Taken after the step, so that the difference below is the work of this one Move.
			Vec2 before = place(1);
			role(1).Move(way.x, way.y);
			// The first rounds bring the role down to the wall. From then on the part along the
			// wall must stay whole: for (1, -1) that is 0.707 * 6 = 4.24 a step.
			if (i > 10) {
				ASSERT_NEAR(place(1).x - before.x, way.x * 6, .01) << "held at " << before.x;
			}
			// The middle of the role lies 50 above its position and must keep more than 20 from
			// the wall, so the position stays above 1140.
			ASSERT_GT(place(1).y + 50, 1170 + 20);
		}
	}
	// Straight at one it stops, and leaves again.
	role(1).object().setLocalPosition({1300, 1300});
	for (int i = 0; i < 60; ++i) role(1).Move(0, -1);
	float stopped = place(1).y;
	// Sixty steps would lead 360 down. It has to end with its middle about 30 from the edge, at
	// 1143 to 1157; the tolerance is a little more than one step of 6.
	EXPECT_NEAR(stopped + 50, 1170 + 30, 7);
	role(1).Move(0, 1);
	EXPECT_GT(place(1).y, stopped);
}

TEST_F(RolesTest, KeepTheirTargetWhateverComesBack) {
	duel();
	// The other one stands 300 away and so comes within range.
	Match::lockRang = 450;
	physics(1);
	EXPECT_EQ(role(1).GetData().lookAtId, 2);
	// The command ends with the target's id in two bytes, the high one first. The length is given
	// because the text begins with a zero byte.
	EXPECT_EQ(client().take(KeyNum::MoveKey).substr(19), std::string("\0\2", 2));
	// The echo names no target. It mustn't clear the lock, nor cause another command.
	Match::moveList[1].push(move(1, {900, 900}, {}));
	physics(3);
	EXPECT_EQ(role(1).GetData().lookAtId, 2);
	EXPECT_EQ(told(KeyNum::MoveKey), 0);
	EXPECT_TRUE(facesRight(*role(1).GetRole()));
	EXPECT_EQ(role(2).GetData().lookAtId, 0) << "only who plays here locks";

	// A target without hit points is let go in the next step.
	role(2).GetData().hp = 0;
	physics(1);
	EXPECT_EQ(role(1).GetData().lookAtId, 0);
}

TEST_F(RolesTest, FollowWhatTheServerSaw) {
	duel();
	// It runs to the left from a little further on, and stops.
	Match::moveList[2].push(move(2, {1180, 900}, {-1, 0}));
	float last = 1200;
	for (int i = 0; i < 50; ++i) {
		physics(1);
		// The usual pace is 6. Being 20 behind the server's position has to be spread over several
		// steps, which the limit of 8 leaves room for.
		float step = last - place(2).x;
		EXPECT_GT(step, 0);
		EXPECT_LT(step, 8) << "no jumps";
		last = place(2).x;
	}
	EXPECT_TRUE(role(2).GetAnim()->getBool("move"));
	Match::moveList[2].push(move(2, {last, 900}, {}));
	physics(10);
	EXPECT_NEAR(place(2).x, last, 5.1);
	EXPECT_FALSE(role(2).GetAnim()->getBool("move"));

	// More than a thousand away now, unlike the 20 at the start, so the role is set there at once.
	Match::moveList[2].push(move(2, {2000, 900}, {}));
	physics(1);
	EXPECT_NEAR(place(2).x, 2000, 1) << "too far to walk";
}

TEST_F(RolesTest, ArePushedAndHeld) {
	duel();
	BufferData push;
	push.otherId = 1;
	push.buffer = 13;
	push.bufferLv = 1;
	push.dx = 3;
	// Far enough ahead that the push doesn't run out during the steps below.
	push.overTime = TimeUtils::GetServerTime() + 10'000;
	role(1).BufferData(push);
	ASSERT_TRUE(role(1).isIn(RoleState::REPEL)) << "buff 13 pushes";
	EXPECT_FALSE(role(1).IsCanAttack());
	EXPECT_TRUE(role(1).IsCanMove());
	auto* row = Match::GetBuffUpByBuff(13, 1);
	physics(10);
	// The table's number counts thousands a second, and ten steps are 0.2 s: 0.5 would give 0.5 *
	// 1000 * 0.2 = 100. The 3 in dx gives the direction and doesn't lengthen the way.
	EXPECT_NEAR(place(1).x - 900, std::atof(row->num.c_str()) * 1000 * .2, 1);
	role(1).UnDebuffer();
	EXPECT_TRUE(role(1).IsCanAttack());

	// Each state is taken off before the next is set, so that it has to hold the role by itself.
	for (int state : {RoleState::FROZEN, RoleState::BIND, RoleState::FLASH}) {
		role(1).SetRoleState(state);
		client().actions.clear();
		Vec2 before = place(1);
		Keys::set(Keys::Right, true);
		physics(3);
		role(1).Attack(1);
		role(1).UseSkill();
		EXPECT_EQ(place(1), before) << state;
		EXPECT_EQ(told(KeyNum::Attack) + told(KeyNum::Skill), 0) << state;
		Keys::releaseAll();
		role(1).RemoveRoleState(state);
	}
}

// --- acting ---

TEST_F(RolesTest, AimAtTheirTarget) {
	duel({{"magicSkill", Match::tornado}, {"magicCount", 2}});
	// Reads the direction out of the last attack. A component is a sign byte, not zero for
	// positive, and three bytes of thousandths, the high one first: 1, 0, 3, 232 is (3 * 256 +
	// 232) / 1000 = 1. A command that is too short gives a zero vector before anything is read
	// from it.
	auto aim = [&] {
		auto sent = client().take(KeyNum::Attack);
		auto part = [&](size_t at) {
			int n = uint8_t(sent[at + 1]) << 16 | uint8_t(sent[at + 2]) << 8 | uint8_t(sent[at + 3]);
			return float(sent[at] ? n : -n) / 1000;
		};
		return sent.size() < 11 ? Vec2 {} : Vec2 {part(3), part(7)};
	};
	role(1).Attack(1);
	EXPECT_EQ(aim(), (Vec2 {1, 0})) << "where it looks at first";
	role(1).UseSkill();
	// Lets the attack end, so that the second try is refused for want of a target and not because
	// he is busy.
	physics(25);
	role(1).UseSkill();
	EXPECT_EQ(told(KeyNum::Skill), 0) << "a tornado needs somebody";

	role(1).GetData().lookAtId = 2;
	role(2).object().setLocalPosition({900, 1200});
	role(1).Attack(1);
	// From (80, 40) beside the own position to the middle of the other one, (40, 50) beside his.
	// The way (-40, 310) becomes about (-0.128, 0.992); the tolerance covers the rounding to
	// thousandths.
	Vec2 wanted = (Vec2 {940, 1250} - Vec2 {980, 940}).normalized();
	EXPECT_NEAR((aim() - wanted).length(), 0, .002);
	physics(1);
	// Ends the attack by hand, and the target is set again because a step has passed since.
	role(1).GetAnim()->setBool("attack", false);
	role(1).GetData().lookAtId = 2;
	role(1).UseSkill();
	EXPECT_EQ(told(KeyNum::Skill), 1);
	EXPECT_EQ(role(1).GetData().magicCount, 1);
}

TEST_F(RolesTest, FlashWithinTheMapAndBeforeWalls) {
	duel();
	wall({14, 10});
	wall({15, 10});
	wall({19, 9.2f});
	wall({20, 10});
	// A flash goes 300 far, as from (900, 300) to (900, 600), unless something shortens it. From
	// (100, 50) along (-0.6, -0.8) the lower edge is met after 62.5, which leaves x at 100 - 37.5
	// = 62.5. From 1080 to the right it would end at 1380, within the second box, and falls back
	// to 1210, which is 50 before the first.
	struct {
		Vec2 from, way, to;
	} cases[] = {
	    {{100, 300}, {-1, 0}, {0, 300}},     {{100, 50}, {-.6f, -.8f}, {62.5f, 0}},
	    {{900, 300}, {0, 1}, {900, 600}},    {{3500, 1000}, {1, 0}, {3580, 1000}},
	    {{1080, 900}, {1, 0}, {1210, 900}},                                                // back over both boxes
	    {{1540, 900}, {-1, 0}, {1440, 900}}, {{1780, 606}, {.2f, .98f}, {1759, 776.8f}}};  // not into the one beside it
	for (auto& c : cases) {
		auto& me = role(1);
		me.object().setLocalPosition(c.from);
		app->step(0);
		// Gives the role its direction. It also walks a step by that, so the position is put back
		// afterwards.
		me.Move(c.way.x, c.way.y);
		me.object().setLocalPosition(c.from);
		client().actions.clear();
		me.Flash();
		app->step(0);
		auto sent = client().take(KeyNum::Flash);
		ASSERT_GE(sent.size(), 11u);
		// Four bytes, the high one first, read as a signed number of hundredths: 121000 stands for
		// 1210.
		auto part = [&](size_t at) {
			uint32_t n = 0;
			for (int i = 0; i < 4; ++i) n = n << 8 | uint8_t(sent[at + size_t(i)]);
			return float(int32_t(n)) / 100;
		};
		EXPECT_NEAR(part(3), c.to.x, .1) << c.from.x;
		EXPECT_NEAR(part(7), c.to.y, .1) << c.from.x;
		EXPECT_FALSE(me.IsCanMove()) << "until the server has moved it";
		// No server answers in this test, so the state that waits for it is taken off by hand.
		me.RemoveRoleState(RoleState::FLASH);
	}
	// One short of the price: there has to be a tip for the player and no command.
	role(1).GetData().spirit = Match::spCost - 1;
	role(1).Flash();
	ASSERT_EQ(Match::tips.size(), 1u);
	EXPECT_FALSE(Match::tips[0].data.empty());
	app->step(0);
	EXPECT_EQ(told(KeyNum::Flash), 0);
}

TEST_F(RolesTest, PayForPaintWhenTheServerAgrees) {
	duel({{"footprint", 5}});
	auto& me = role(1).GetData();
	// An answer without a spirit of its own takes the price off, with or without a code. One that
	// names a spirit decides it, even with code 500, and numbers may come as text.
	struct {
		JsonObject answer;
		int spirit;
	} cases[] = {{{{"code", "200"}}, 100 - Match::paintCost},
	             {JsonObject::object(), 100 - Match::paintCost},
	             {{{"code", 500}, {"spirit", "12"}, {"maxSpirit", "110"}}, 12}};
	for (auto& c : cases) {
		me.spirit = 100;
		client().asked.clear();
		role(1).Footprint();
		ASSERT_EQ(client().asked.size(), 1u);
		EXPECT_EQ(client().asked[0].message["roomNum"], "123456");
		client().asked[0].answer(c.answer);
		EXPECT_EQ(me.spirit, c.spirit);
	}
	EXPECT_EQ(me.maxSpirit, 110);
	// The last case left 12, which doesn't pay for another, so the one request from before stays
	// the only one.
	role(1).Footprint();
	EXPECT_EQ(client().asked.size(), 1u) << "too little spirit";
}

// --- living ---

TEST_F(RolesTest, DieAndComeBackWhenTheServerSaysSo) {
	duel();
	auto& you = role(2);
	HurtData hurt;
	// What is left after the hit, not what is lost: 40 of 100.
	hurt.surHold = 40;
	you.HurtData(hurt);
	EXPECT_FLOAT_EQ(shown(2, "Info_bar/img_hp_01"), .4f);
	physics(1);
	EXPECT_EQ(you.GetAnim()->state(), "hit");
	hurt.surHold = 0;
	you.HurtData(hurt);
	EXPECT_FALSE(you.isIn(RoleState::DIE)) << "hit points alone kill nobody";
	you.UpdateHp(0, 50);
	EXPECT_EQ(you.GetData().hp, 0);

	// Queued before the death and far away, so that a dead role that still followed the server
	// would be seen moving.
	Match::moveList[2].push(move(2, {100, 100}, {}));
	you.Death();
	physics(30);
	EXPECT_TRUE(you.GetAnim()->isIn("death"));
	EXPECT_EQ(place(2), (Vec2 {1200, 900}));

	// A level won in the last moment wakes nobody.
	Match::crystalList.push(R"({"crystal":"","uid":"you","score":500,"maxHp":100})");
	// The score raises the level and the message brings a maximum of 100, yet the hit points have
	// to stay at 0.
	physics(2);
	EXPECT_EQ(you.GetData().level, GlobalConfigureTable::GetLevel(500));
	EXPECT_EQ(you.GetData().hp, 0);

	Match::moveList[2].push(move(2, {1500, 900}, {}));
	physics(3);
	// Revive takes hundredths, unlike the moves in the queue: 70050 becomes 700.5. The move queued
	// before it waits and is walked afterwards.
	you.Revive(move(2, {70050, 80000}, {}));
	EXPECT_EQ(place(2), (Vec2 {700.5f, 800}));
	EXPECT_EQ(you.GetData().hp, 100);
	EXPECT_TRUE(you.GetData().state.empty());
	physics(2);
	EXPECT_FALSE(you.GetAnim()->isIn("death"));
	EXPECT_GT(place(2).x, 700.5f) << "what came meanwhile holds";
}

// Whoever fell while he walked, and whose key is still held.
TEST_F(RolesTest, RiseStanding) {
	duel();
	// Role 2 is walking by the server's word and role 1 by a key when both fall.
	Match::moveList[2].push(move(2, {1200, 900}, {1, 0}));
	Keys::set(Keys::Right, true);
	physics(5);
	client().actions.clear();
	for (int id : {1, 2}) {
		role(id).UpdateHp(0, 0);
		role(id).Death();
		role(id).Revive(move(id, {90000, 90000}, {}));
	}
	physics(5);
	// The direction from before the fall must be forgotten; one step of it would already break
	// this.
	EXPECT_EQ(place(2), (Vec2 {900, 900}));
	EXPECT_GT(told(KeyNum::MoveKey), 0) << "the server thinks that he stands, too";
}

TEST_F(RolesTest, ShowWhatTheyAre) {
	// Makes the first mage the player's own, which decides the mark and the white name.
	SavedData::s_instance->m_user.m_uid = "me";
	fight({mage(1, "me", 1, {900, 900}, {{"hp", 40}}),
	       mage(2, "friend", 1, {900, 900}, {{"nickname", "<color=#FF0000>A</color>"}}),
	       mage(3, "foe", 2, {900, 900}, {{"magicBook", 12}, {"maxHp", 0}, {"level", 0}})});
	// The name tells the player himself, friends and foes apart; the bar knows only the two sides.
	struct {
		int id;
		Color name, bar;
		bool own;
	} cases[] = {{1, {1, 1, 1}, {22 / 255.f, 1, 8 / 255.f}, true},
	             {2, {0, 1, 0}, {22 / 255.f, 1, 8 / 255.f}, false},
	             {3, {1, .62f, .6f}, {1, 0, 0}, false}};
	for (auto& c : cases) {
		Object& bar = role(c.id).object();
		EXPECT_EQ(bar.at<Text>("Info_bar/tx_name").color(), c.name);
		EXPECT_EQ(bar.at<Image>("Info_bar/img_hp_01").color(), c.bar);
		EXPECT_EQ(bar.at("own").isActive(), c.own);
	}
	EXPECT_EQ(role(1).GetData().hp, 100) << "a new match starts full";
	// With a maximum of 0 the bar has to be empty, not the outcome of a division by zero.
	EXPECT_EQ(shown(3, "Info_bar/img_hp_01"), 0);

	// How much is seen: half hidden, hidden, and what no code means.
	for (auto [code, alpha] : {std::pair(2, .46f), {3, 0.f}, {5, 0.f}, {4, .2f}, {1, 1.f}}) {
		role(2).GetData().invisible = code;
		role(2).SyncInvisible();
		EXPECT_FLOAT_EQ(role(2).GetRole()->at<Image>("body").alpha(), alpha);
		EXPECT_FLOAT_EQ(role(2).object().at<Text>("Info_bar/tx_name").alpha(), alpha);
	}

	// The level's ring.
	auto& levels = GlobalConfigureTable::valRoleBattles;
	// The ring shows how far the score has come from one level's threshold to the next. For level
	// 2, thresholds of 100 and 300 and a score of 200 would give 0.5. The last level has no next
	// one and is full; level 0 is empty.
	auto ring = [&](int level, int score) {
		role(1).GetData().level = level;
		role(1).GetData().score = score;
		role(1).ShowLevel();
		return role(1).object().at<Image>("Info_bar/img_exp").fillAmount();
	};
	EXPECT_FLOAT_EQ(ring(2, (levels[1].res + levels[2].res) / 2), .5f);
	EXPECT_EQ(ring(int(levels.size()), 1 << 20), 1);
	EXPECT_EQ(ring(0, 0), 0);
}

TEST_F(RolesTest, KeepTheirWoundsWhenThePlayerComesBack) {
	SavedData::s_instance->room.type = 1;
	std::vector<JsonObject> players {mage(1, "me", 1, {900, 900}, {{"hp", 40}}),
	                                 mage(2, "you", 2, {1200, 900}, {{"hp", 0}}),
	                                 mage(3, "hidden", 2, {1800, 900}, {{"invisible", 3}})};
	// The true at the end makes this a return: the 40 hit points stay, where a new match would
	// have filled them up, and whoever has 0 lies dead.
	enterFight({{"map", "me001"},
	            {"endTime", TimeUtils::GetServerTime() + 300'000},
	            {"roomNum", "123456"},
	            {"playerInfo", JsonObject(players)}},
	           true);
	EXPECT_FLOAT_EQ(shown(1, "Info_bar/img_hp_01"), .4f);
	physics(40);
	EXPECT_TRUE(role(2).GetAnim()->isIn("death"));
	EXPECT_EQ(role(3).GetRole()->at<Image>("body").alpha(), 0);
}

TEST_F(RolesTest, TurnStrongAndBack) {
	duel();
	auto& me = role(1);
	Object& strong = me.object().at("role/99999_role");
	// Turns him left first, so that the strong figure can't face the right way by mere default.
	me.Move(-1, 0);
	me.SetStrong();
	EXPECT_TRUE(strong.isActive());
	EXPECT_FALSE(facesRight(strong)) << "looks where the other one did";
	EXPECT_TRUE(me.object().at("kuangbao_dh_bianshen_on").isActive());
	physics(60);
	EXPECT_FALSE(me.object().at("kuangbao_dh_bianshen_on").isActive());
	me.SetNormal();
	EXPECT_FALSE(strong.isActive());
	// Somebody without hit points can't be turned.
	me.GetData().hp = 0;
	me.SetStrong();
	EXPECT_FALSE(strong.isActive());

	// The strongest gets up again as such.
	me.GetData().hp = 100;
	// Being named here is what brings the strong figure back after Revive.
	Match::strongUid = "me";
	me.SetStrong();
	me.UpdateHp(0, 0);
	me.Death();
	physics(30);
	ASSERT_TRUE(me.GetAnim()->isIn("death"));
	me.Revive(move(1, {90000, 90000}, {}));
	physics(2);
	EXPECT_TRUE(strong.isActive());
	EXPECT_FALSE(me.GetAnim()->isIn("death"));
}

// --- what they touch ---

TEST_F(RolesTest, TellOfGrassAndTraps) {
	duel();
	// All three pieces lie over one another at the feet, 32 and 8 beside the role's position.
	Vec2 feet {932, 908};
	Object &one = ground("xianjing", feet, 11), &two = ground("xianjing", feet, 12), &grass = ground("cao", feet, 13);
	physics(2);
	EXPECT_EQ(told(KeyNum::Trap), 2);
	// The id in two bytes, 0x0d being 13, and a 1 for having entered.
	EXPECT_EQ(client().take(KeyNum::Invisible).substr(3), std::string("\0\x0d\1", 3));
	// The figure blinks, so a single look could fall between two flashes; twenty steps are watched
	// for a bright one.
	auto flashes = [&] {
		bool bright = false;
		for (int i = 0; i < 20; ++i) {
			physics(1);
			bright |= role(1).GetRole()->at<Image>("body").material().name == "additive";
		}
		return bright;
	};
	EXPECT_TRUE(flashes());
	// Leaving one trap mustn't end the blinking while the feet are still in the second.
	one.destroy();
	physics(2);
	EXPECT_TRUE(flashes()) << "still in the other one";
	two.setLocalPosition({0, 0});
	physics(2);
	EXPECT_FALSE(flashes());
	EXPECT_EQ(told(KeyNum::Trap), 2);

	// Others show it and say nothing, unless this client runs them.
	grass.destroy();
	physics(1);
	client().actions.clear();
	// Under the feet of role 2, which stands at 1200.
	ground("cao", {1232, 908}, 14);
	physics(2);
	EXPECT_EQ(told(KeyNum::Invisible), 0);
	// From now on this client speaks for role 2. A new piece of grass is needed, because he
	// already stands in the last one.
	Match::AiIDList.push_back(2);
	ground("cao", {1232, 908}, 15);
	physics(2);
	EXPECT_EQ(told(KeyNum::Invisible), 1);
}

TEST_F(RolesTest, TakeSkillsAndItems) {
	duel();
	// At the middle of the body, 40 and 50 beside the position. The item is taken by a command,
	// the stage by a request that waits for its answer.
	Object &stage = ground("mofatai", {940, 950}, 1), &item = ground("items", {940, 950}, 2);
	stage.add<MagicItemController>().SetBuildId(7);
	item.add<MagicItemController>().SetBuildId(9);
	client().asked.clear();
	physics(2);
	EXPECT_EQ(told(KeyNum::EatBoxDropOut), 1);
	ASSERT_EQ(client().asked.size(), 1u);
	EXPECT_EQ(client().asked[0].message["magicStage"], "7");
	// The numbers come as text and have to arrive as numbers.
	client().asked[0].answer({{"code", "200"}, {"magicSkill", "4"}, {"magicCount", "2"}});
	EXPECT_EQ(role(1).GetData().magicSkill, 4);
	EXPECT_EQ(role(1).GetData().magicCount, 2);
}

// The least that can be collected: an id and nothing else.
struct Crystal : Component, Collectable {
	const std::string& GetId() const override { return id; }
	std::string id = "17";
};

TEST_F(RolesTest, CallCrystalsOnceASecond) {
	duel();
	Object& crystal = game->expPanel->addChild("17");
	crystal.setLocalPosition({1000, 950});
	crystal.setLayer("expMask");
	crystal.add<Crystal>();
	crystal.add<CircleCollider>();
	client().asked.clear();
	// 45 steps are 0.9 s, enough for one call. With 25 more it is 1.4 s, and the second has gone
	// out although the crystal was called before.
	physics(45);
	ASSERT_EQ(client().asked.size(), 1u);
	EXPECT_EQ(client().asked[0].message["me"], "17");
	physics(25);
	EXPECT_EQ(client().asked.size(), 2u);
}

// --- seen from the screen ---

TEST_F(RolesTest, GlideBetweenTheSteps) {
	std::vector<float> drawn;  // as by the screen, which is there before the fight
	app->onPhase(Phase::Draw, [&] {
		// The callback is there before the fight, so frames without a game are passed over.
		if (game) drawn.push_back(place(1).x);
	});
	duel();
	drawn.clear();
	Keys::set(Keys::Right, true);
	step(60);
	float most = 0, least = 100;
	// The first frames are left out, as walking has yet to settle.
	for (size_t i = 20; i < drawn.size(); ++i) {
		most = std::max(most, drawn[i] - drawn[i - 1]);
		least = std::min(least, drawn[i] - drawn[i - 1]);
	}
	// 6 a step at fifty steps a second is 300, or 5 for each of sixty frames. Drawn without
	// gliding, the frames would differ by 6 and now and then by 0.
	EXPECT_NEAR(most, 5, .1);
	EXPECT_NEAR(least, 5, .1);
}

// --- lessons ---

struct Lesson {
	// To be made before the fight, which chooses the kind of its roles by these flags. They are
	// static, so the destructor puts them back for the next test, along with guidefirst, which the
	// fight itself may set.
	explicit Lesson(int chapter) {
		MapDataContent::isGuide = true;
		GlobalVariables::currentguide = chapter;
	}
	~Lesson() {
		MapDataContent::isGuide = false;
		GlobalVariables::currentguide = 0;
		GlobalVariables::guidefirst = false;
	}
};

TEST_F(RolesTest, OfALessonDecideForThemselves) {
	Lesson lesson(GlobalVariables::Spells);
	fight({mage(1000, "me", 1, {900, 900}, {{"magicSkill", 2}, {"magicCount", 3}}),
	       mage(1001, "2", 2, {1200, 900}, {{"hp", 150}, {"maxHp", 150}})});
	ASSERT_TRUE(dynamic_cast<RoleBarControllerGuide*>(&role(1000)));
	game->uiPanel->at("GuideUI(Clone)").destroy();  // no script runs
	auto& me = role(1000);
	auto& foe = role(1001);
	client().actions.clear();
	me.GetData().lookAtId = 1001;
	me.Attack(1);
	// The blow takes 20 and the spell 100, at once and without a server; further down no command
	// may have been sent.
	EXPECT_EQ(foe.GetData().hp, 130);
	physics(25);
	me.GetData().lookAtId = 1001;
	me.UseSkill();
	EXPECT_EQ(foe.GetData().hp, 30);
	EXPECT_EQ(me.GetData().magicCount, 2);
	EXPECT_EQ(told(KeyNum::Attack) + told(KeyNum::Skill) + told(KeyNum::MoveKey), 0);

	foe.GetData().lookAtId = 1000;
	// As much as the blow above took, so a hit that counted would have brought him to 0.
	me.GetData().hp = 20;
	foe.Attack(1);
	EXPECT_EQ(me.GetData().hp, 20) << "nobody loses a lesson";

	// Reaching 0 is enough to die here, whereas in a match Death has to be called as well.
	foe.UpdateHp(0, 0);
	physics(20);
	EXPECT_TRUE(foe.GetAnim()->isIn("death"));
	physics(40);
	// Sixty steps after the fall the panel has moved close to the foe. Another sixty later he is
	// gone and the lesson is marked.
	EXPECT_LT((game->uiPanel->localPosition() - foe.object().localPosition()).length(), 150) << "it is seen falling";
	physics(60);
	EXPECT_FALSE(foe.object().isActive());
	EXPECT_TRUE(GlobalVariables::guidefirst);
}

TEST_F(RolesTest, AnOpponentWalksAroundCrates) {
	Lesson lesson(GlobalVariables::Strength);
	fight({mage(1000, "me", 1, {1500, 2160}), mage(1001, "3", 2, {2500, 2170}, {{"v", 3}})}, "me003");
	game->uiPanel->at("GuideUI(Clone)").destroy();
	auto& foe = role(1001).object();
	foe.add("GuideAIController");
	for (int i = 0; i < 600; ++i) {
		step();
		// The middle of the body, as in the aiming above.
		Vec2 middle = foe.localPosition() + Vec2 {40, 50};
		for (auto& [id, box] : game->boxList) {
			Vec2 at = box->localPosition();
			// A crate fills 90 by 90, beginning 45 above its position. The middle of the foe
			// mustn't enter one in any of the 600 steps.
			ASSERT_FALSE((Rect {at + Vec2 {0, 45}, at + Vec2 {90, 135}}).contains(middle))
			    << middle.x << ", " << middle.y;
		}
	}
	// They start about 1000 apart, so he can't have merely stood still to keep clear of the
	// crates.
	EXPECT_LT((foe.localPosition() - role(1000).object().localPosition()).length(), 320);
}

}  // namespace
