#include <gmock/gmock.h>

#include "devserver/clock.h"
#include "framework/state/match_flags.h"
#include "growth/astrology_ui_page2.h"
#include "shop/shop.h"
#include "tests/growth/growth_fixture.h"
#include "widgets/own_player.h"

namespace {

constexpr int pine = 100175, hour = 60 * 60 * 1000;

class StarBoxTest : public GrowthTest {
protected:
	StarBoxTest() { registerShop(); }
	~StarBoxTest() override { forward(0); }

	// The servers' clock; the client learns of it as it does from the lobby.
	static void forward(double hours) {
		ServerClock::setAhead(int64_t(hours * hour));
		MatchFlags::timeDeffer = -Milliseconds(hours * hour);
	}
	static json boxes(int pines, int golden = 0) {
		return {{{"surface", 1}, {"gsid", pine}, {"num", pines}}, {{"surface", 1}, {"gsid", 100177}, {"num", golden}}};
	}
	Object& openPage() {
		Object& page = show("AstrologyUIPage2", "AstrologyUIMain", "/astrology");
		wait([&] { return !text(page, first + "text").empty(); });
		return page;
	}
	int points() {
		return onServer([](Player& player) { return player.notes("starBoxes")["week"].value("points", 0); });
	}
	const std::string first = "BoxChangeSwitch/box_01/", second = "BoxChangeSwitch/box_02/";
	static constexpr const char* total = "horoscopeUIReword/value/total/num";
	static constexpr const char* one = "btn_jiesuokaixiang";
	static constexpr const char* ready = "btn_lijikaixiang";
};

TEST_F(StarBoxTest, ABoxIsOpenedUpToItsChest) {
	has({{"fragment", boxes(6)}});
	onServer([](Player& player) { return player.notes("starBoxes")["week"] = nullptr, 0; });
	Object& page = openPage();
	save("star_boxes");
	tap(page, first + "ban");
	save("star_boxes_chosen");
	tap(page, first + "btn_jiesuokaixiang5");
	ASSERT_TRUE(wait([&] { return shows(page, first + "btn_goumai5"); }));
	EXPECT_EQ(text(page, first + "boxnum"), "+1");
	EXPECT_EQ(text(page, first + "jindutiao/time"), "Left: 4 hours");
	save("star_boxes_opening");
}

}  // namespace
