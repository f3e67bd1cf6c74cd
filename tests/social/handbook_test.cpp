/*
 * Opens the handbook at a given place, turns to a chapter and clicks through the help of the
 * friends page. What is on show is read from the texts in the object tree, so the wording of the
 * content is part of the checks.
 */
#include "social/help_ui_page.h"
#include "tests/social/social_fixture.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class HandbookTest : public SocialPages<LobbyTest> {};

TEST_F(HandbookTest, OpensWhereAPageWantsItAndTurnsToAnotherChapter) {
	Object& page = show("HelpUIPage", std::string("6;2"));
	auto title = [&] {
		return page.at<Text>("common_ban_haoyouliebiao/common_ban_wanjiaOn/help_ban_biaoti/Text").text();
	};
	// Gathers the lines whose mark is on. A line may have no such mark, so the result of find() is
	// checked for null first.
	auto lit = [&] {
		std::vector<std::string> all;
		std::vector<UIHelpItem*> lines;
		page.collect(lines);
		for (auto* line : lines)
			if (Object* on = line->object().find("item/on"); on && on->isActiveInTree())
				all.push_back(line->object().at<Text>("item/Text").text());
		return all;
	};
	EXPECT_EQ(title(), "What does an orb change?");
	EXPECT_THAT(lit(), ElementsAre(title()));
	EXPECT_THAT(texts(page, "Content"), Contains(HasSubstr("The bump is the same")));
	save("handbook");
	std::vector<Text*> lines;
	page.at("panel").collect(lines);
	auto heroes = std::ranges::find_if(
	    lines, [](auto* line) { return line->text() == "Heroes" && line->object().isActiveInTree(); });
	ASSERT_NE(heroes, lines.end());
	(*heroes)->object().parent()->parent()->get<Button>()->click();
	app->run(.1);
	EXPECT_EQ(title(), "Heroes");
	// The chapter is open as a whole, so no single line may stay lit.
	EXPECT_THAT(lit(), IsEmpty());
	save("handbook_chapter");
}

TEST_F(HandbookTest, TheHelpOfTheFriendsPageLightsWhatItIsAbout) {
	Object& page = show("FriendUIPage");
	page.at<Button>("btn_help").click();
	Object& help = page.at("friends(Clone)");
	// Each click goes one step on, and the third closes the help.
	for (int step = 1; step <= 3; ++step) {
		ASSERT_TRUE(help.isActive());
		save(fmt::format("friends_help_{}", step));
		help.at<Button>("button").click();
	}
	EXPECT_FALSE(help.isActive());
}

}  // namespace
