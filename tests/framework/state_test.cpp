/*
 * Checks what the client remembers: the login and recent avatars in the preferences, the external
 * folder with its texture cache, and the item counts and mail timer of SavedData. The preferences
 * are shared, so the tests that use them clear them first.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/platform/preferences.h"
#include "framework/state/pref_val_set.h"
#include "stage.h"

namespace {

TEST(PrefValSet, AFreshDeviceRemembersNothingAndALoginUntilItIsCleared) {
	PrefValSet::clear();
	EXPECT_FALSE(PrefValSet::isLogin());
	EXPECT_EQ(PrefValSet::getfirst() + PrefValSet::gethuazhi() + PrefValSet::getHero() + PrefValSet::getLiveness(), 0);

	PrefValSet::saveUid("pip");
	PrefValSet::savePasswd("tallow");
	PrefValUpdate::saveFileModifyData("monday", "tag");
	// Reads the preferences back, so the values below must really have been saved.
	Preferences::reload();
	EXPECT_TRUE(PrefValSet::isLogin());
	EXPECT_EQ(PrefValSet::getPasswd(), "tallow");
	EXPECT_EQ(PrefValUpdate::getETag(), "tag");
	EXPECT_FALSE(Preferences::has("pref_val_passwd")) << "passwords stay out of the plain file";
	PrefValSet::clearUid();
	EXPECT_FALSE(PrefValSet::isLogin());
	EXPECT_EQ(PrefValSet::getPasswd(), "");
}

TEST(PrefValSet, TheLastThreeAvatarsFormARing) {
	PrefValSet::clear();
	// Writing starts at place 1: 11 goes to 1, 12 to 2, 13 to 0, and 14 replaces 11 at 1.
	for (int icon : {11, 12, 13, 14}) PrefValSet::saveHeadID(icon);
	EXPECT_EQ(PrefValSet::getHeadID(0), 13);
	EXPECT_EQ(PrefValSet::getHeadID(1), 14);
	EXPECT_EQ(PrefValSet::getHeadID(2), 12);
	EXPECT_EQ(PrefValSet::getHeadID(3) + PrefValSet::getHeadID(-1), 0);
}

TEST(SavedContext, IsSetUpOnceBelowItsChannelFolder) {
	Stage stage;
	SavedContext::setup("drelk");
	EXPECT_TRUE(SavedContext::s_externalPath.ends_with("/drelk/"));
	auto* cache = SavedContext::s_texCache.get();
	// Has no effect: the cache and the folder "drelk" stay.
	SavedContext::setup("other");
	EXPECT_EQ(SavedContext::s_texCache.get(), cache);
	EXPECT_EQ(SavedContext::getExternalPath("/map"), SavedContext::getExternalPath("map"));
	// A single leading slash is dropped, so of two one remains.
	EXPECT_TRUE(SavedContext::getExternalPath("//map").ends_with("drelk//map"));
}

TEST(SavedData, CountsItemsAndKnowsWhenMailIsDue) {
	SavedData data;
	data.m_gsidNum = {{9, 5}, {3, 1}};
	EXPECT_EQ(data.somethingEnough(9, 5), 0);
	// Owned minus needed: an unknown item counts as 0, and 0 - 5 gives -5.
	EXPECT_EQ(data.somethingEnough(8, 5), -5);
	std::vector<int> ids {77};
	data.getSortedMyGsidList(ids);
	EXPECT_THAT(ids, testing::ElementsAre(3, 9));

	Clock::useManual(1'700'000'000'000);
	data.m_email.reloadOk();
	Clock::advance(179.999);
	EXPECT_TRUE(data.m_email.checkNeedReload());
	// The flag tells when mail is due, not the returned value. It is set at 180 seconds exactly.
	EXPECT_FALSE(data.m_email.m_needReload);
	Clock::advance(0.001);
	data.m_email.checkNeedReload();
	EXPECT_TRUE(data.m_email.m_needReload);
}

}  // namespace
