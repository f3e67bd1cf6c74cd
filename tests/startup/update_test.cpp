/*
 * Checks that an update leaves the device with whole files of one release, whatever happens on the
 * way. Each test starts from a small folder of shipped bundles, publishes a manifest and files on
 * the local server, launches the client and compares the device's copies byte for byte. Failures
 * come from scripted answers, from damaged files, or from end() in the middle of a download. The
 * client's dialog is the point where a test repairs the cause and taps to go on.
 */
#include <zip.h>

#include <random>

#include "devserver/clock.h"
#include "devserver/menus/calendar.h"
#include "startup_fixture.h"
#include "tables/global_configure_table.h"

namespace {

namespace fs = std::filesystem;

std::string bundleOf(const std::string& text) {
	std::string path = Paths::persistentData() + "-bundle.zip";
	zip_t* zip = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
	// The text isn't copied, so it has to stay alive until zip_close, which reads it.
	zip_file_add(zip, "words.txt", zip_source_buffer(zip, text.data(), text.size(), 0), 0);
	zip_close(zip);
	std::string bytes = Paths::readWhole(path);
	fs::remove(path);
	return bytes;
}

// Updates of a few small files beside the tables.
class UpdateTest : public StartupTest {
protected:
	UpdateTest() {
		fs::create_directories(small);
		// The real tables are needed for the client to get as far as the Movie scene.
		for (auto name : {"data", "StreamingAssets"}) fs::copy(shipped + "/" + name, small + "/" + name);
		for (auto name : names) Paths::writeWhole(small + "/" + name, old);
		Paths::writeWhole(small + "/MD5.txt", manifest("1", "old"));
		Paths::setShippedBundles(small);
	}
	// The base class sets the shipped folder back afterwards, in its own destructor.
	~UpdateTest() override { fs::remove_all(small); }

	// One line of key and file name for each bundle. With "1" and "old" the third bundle gets the
	// line "oldthree:three". Changing the key to "new" changes the five small files, while data
	// and StreamingAssets keep theirs.
	std::string manifest(const std::string& version, const std::string& key, const std::string& more = {}) {
		std::string text = "version:" + version + "\r\nd:data\r\ns:StreamingAssets\r\n";
		for (std::string name : names) text += key + name + ":" + name + "\r\n";
		return text + more;
	}
	void publishNew(const std::string& more = {}) {
		server.http.publish("MD5.txt", manifest("2", "new", more));
		for (auto name : names) server.http.publish(name, fresh);
	}
	std::string contentOf(const std::string& name) { return Paths::readWhole(device + "/bundles/" + name); }
	int howMany(const std::string& content) {
		return int(std::count_if(names.begin(), names.end(), [&](auto& name) { return contentOf(name) == content; }));
	}

	const std::vector<std::string> names {"one", "two", "three", "four", "five"};
	const std::string old = bundleOf("old"), fresh = bundleOf("new");
	// Long enough for the byte in the middle to lie in the packed content and not in the zip's
	// directory.
	const std::string large = bundleOf(std::string(100, 'x') + Paths::readWhole("/proc/self/exe").substr(0, 10'000));
	const std::string small = before + "/small";
};

TEST_F(UpdateTest, AStartAfterASuddenEndFetchesOnlyTheRest) {
	publishNew();
	// The delay holds the update at the third file, so that end() comes when just two have
	// arrived.
	server.http.script("three", {.delay = 0.3});
	launch();
	ASSERT_TRUE(waitFor([&] { return howMany(fresh) == 2; }));
	end();
	// Each file is either the old or the new one, to the last byte.
	EXPECT_EQ(howMany(fresh) + howMany(old), 5) << "no cut file";

	std::vector<int> before;
	for (auto& name : names) before.push_back(server.http.count(name));
	server.http.clearScripts();
	launch();
	ASSERT_TRUE(waitForScene("Movie"));
	EXPECT_EQ(howMany(fresh), 5);
	// The first two are done and not requested again; the other three are.
	for (size_t i = 0; i < names.size(); ++i) EXPECT_EQ(server.http.count(names[i]) > before[i], i >= 2) << names[i];
	EXPECT_EQ(contentOf("MD5.txt"), manifest("2", "new"));
}

TEST_F(UpdateTest, AFileThatFailsIsTriedAgainAndTheOldOneKept) {
	publishNew();
	server.http.script("three", {.status = 404});
	launch();
	ASSERT_TRUE(waitFor([&] { return isShown("UpdateTable/DisconnectedUIPage(Clone)"); })) << "after a few attempts";
	EXPECT_EQ(contentOf("three"), old);
	EXPECT_EQ(textAt("UpdateTable/PatchingUIPage(Clone)/img_patching/text_num"), "1/3");
	// Retrying "three" doesn't fetch the finished "two" once more.
	EXPECT_EQ(server.http.count("two"), 2) << "for its size and for itself";

	// Two dropped answers are fewer than it takes to bring the dialog back, so one tap is enough.
	server.http.script("three", {.drop = true, .times = 2});
	EXPECT_TRUE(screen->tap("UpdateTable/DisconnectedUIPage(Clone)/content/btn_cancel"));
	ASSERT_TRUE(waitForScene("Movie"));
	EXPECT_EQ(howMany(fresh), 5);
}

TEST_F(UpdateTest, AReleaseThatIsTakenBackLeavesNoMix) {
	launch();
	ASSERT_TRUE(waitForScene("Movie"));
	publishNew();
	server.http.script("three", {.delay = 0.3});
	launch();
	ASSERT_TRUE(waitFor([&] { return howMany(fresh) == 2; }));
	end();
	server.http.clearScripts();
	// This is the manifest of the shipped files again, while two files on the device are already
	// new. Comparing it with the shipped one would show no difference, yet both files have to be
	// replaced.
	server.http.publish("MD5.txt", manifest("1", "old"));
	for (auto name : names) server.http.publish(name, old);
	launch();
	ASSERT_TRUE(waitForScene("Movie"));
	EXPECT_EQ(howMany(old), 5);
}

TEST_F(UpdateTest, WhatIsNoBundleReplacesNoneAndATornOneIsFetchedAgain) {
	// Inverts one byte and keeps the length, so a comparison of sizes can't notice the damage.
	auto withHoleInTheMiddle = [](std::string bytes) {
		return bytes.replace(bytes.size() / 2, 1, 1, ~bytes[bytes.size() / 2]);
	};
	publishNew();
	for (auto& torn : {std::string("<html>Welcome to the Grand Hotel"), withHoleInTheMiddle(large)}) {
		server.http.publish("three", torn);
		launch();
		ASSERT_TRUE(waitFor([&] { return isShown("UpdateTable/DisconnectedUIPage(Clone)"); }));
		EXPECT_EQ(contentOf("three"), old);
	}
	server.http.publish("three", large);
	EXPECT_TRUE(screen->tap("UpdateTable/DisconnectedUIPage(Clone)/content/btn_cancel"));
	ASSERT_TRUE(waitForScene("Movie"));

	// Now the copy on the device is damaged, by half its length or by one byte. The manifest
	// hasn't changed, so the launch has to look at the file itself.
	for (auto& torn : {large.substr(0, large.size() / 2), withHoleInTheMiddle(large)}) {
		Paths::writeWhole(device + "/bundles/three", torn);
		launch();
		ASSERT_TRUE(waitForScene("Movie"));
		// Not EXPECT_EQ, which would print both binary texts when it fails.
		EXPECT_TRUE(contentOf("three") == large);
	}
}

TEST_F(UpdateTest, TablesThatCantBeReadAreFetchedAgain) {
	std::string good = Paths::readWhole(small + "/data");
	// The added line gives data another key, which makes it count as changed, while the small
	// files keep theirs.
	server.http.publish("MD5.txt", manifest("2", "old", "d2:data\r\n"));
	server.http.publish("data", fresh);  // a bundle, but without tables
	launch();
	const std::string dialog = "UpdateTable/DisconnectedUIPage(Clone)/content";
	ASSERT_TRUE(waitFor([&] { return isShown(dialog); }));
	EXPECT_EQ(textAt(dialog + "/tx_title"), "A torn page");
	app->run(1);
	save("15_torn");
	// The manifest stays the same: data has to be fetched again under the key it already had.
	server.http.publish("data", good);
	EXPECT_TRUE(screen->tap(dialog + "/btn_cancel"));
	ASSERT_TRUE(waitForScene("Movie"));
	EXPECT_EQ(contentOf("data"), good);
}

// The second attempt has to ask Paths for the folder again instead of keeping the one from the
// first.
TEST_F(UpdateTest, AFolderThatCantBeWrittenIsNamed) {
	Paths::setPersistentData("/proc/arena");  // not even for root
	launch();
	const std::string dialog = "UpdateTable/DisconnectedUIPage(Clone)/content";
	ASSERT_TRUE(waitFor([&] { return isShown(dialog); }));
	EXPECT_NE(textAt(dialog + "/tx_desc").find("/proc/arena"), std::string::npos);
	app->run(1);
	save("15_no_writing");
	Paths::setPersistentData(device);  // as if it was allowed now
	EXPECT_TRUE(screen->tap(dialog + "/btn_cancel"));
	ASSERT_TRUE(waitForScene("Movie"));
}

TEST_F(UpdateTest, EventsHaveNewDatesAfterMidnight) {
	constexpr int64_t days = 5 * 86'400'000LL;  // when they come again
	Calendar::publish(server.http, small);
	launch();
	ASSERT_TRUE(waitForScene("Movie"));
	SavedData::s_instance = std::make_unique<SavedData>();  // as after signing in
	auto raceBegins = [] { return GlobalConfigureTable::ActivityDic.find(6)->startTime; };
	// Points to the row itself, where raceBegins() looks it up anew. After the reload the two
	// differ, and the old row must still be readable.
	auto* row = GlobalConfigureTable::ActivityDic.find(6);
	std::string before = raceBegins();
	ServerClock::setAhead(days);
	{
		// Let go at the end of the block, before the client runs on and talks to the server.
		std::lock_guard hold(server.players.lock);
		SavedData::s_instance->m_user.m_token = server.players.newToken(server.players.create());
	}
	Calendar::publish(server.http, small);
	Clock::useManual(Clock::utcMs() + days);
	EXPECT_TRUE(waitFor([&] { return raceBegins() > before; }));
	EXPECT_EQ(row->startTime, before) << "an open page may still show it";
	EXPECT_TRUE(waitFor([&] { return server.http.count("/getdata") > 0; })) << "and catches up";
	// This setting belongs to no fixture and would shift the dates in later tests.
	ServerClock::setAhead(0);
}

// Both manifests are the same here, so it is the missing file alone that leads to the download.
TEST_F(UpdateTest, AFileThatTheProgramCameWithoutIsFetched) {
	fs::remove(small + "/three");
	server.http.publish("MD5.txt", manifest("1", "old"));
	server.http.publish("three", fresh);
	launch();
	ASSERT_TRUE(waitForScene("Movie"));
	EXPECT_EQ(contentOf("three"), fresh);
	EXPECT_EQ(howMany(old), 4);
}

TEST_F(UpdateTest, AManifestReachesNoOtherFolder) {
	// Names that lead upwards, to an absolute path or into a subfolder, a line without a key, and
	// the name of the player's own file. From the bundles folder, "../outside" would end up in the
	// device folder. The five proper entries must still be updated.
	publishNew("x1:../outside\r\nx2:/tmp/outside\r\nx3:sub/file\r\nx4:..\r\nnonsense\r\nx5:preferences.json\r\n");
	server.http.publish("preferences.json", fresh);
	server.http.publish("outside", "x");
	launch();
	ASSERT_TRUE(waitForScene("Movie"));
	EXPECT_EQ(howMany(fresh), 5);
	EXPECT_FALSE(fs::exists(before + "/outside") || fs::exists("/tmp/outside") || fs::exists(device + "/outside"));
	EXPECT_NE(Paths::readWhole(device + "/preferences.json"), fresh) << "what is the player's stays";
}

TEST_F(UpdateTest, AsksBeforeItUsesTheCarriersNetwork) {
	publishNew();
	std::string noise(1'299'700, ' ');
	// Starts from a fixed seed, so the noise is the same in each run. Noise hardly gets smaller in
	// a zip, which keeps the size predictable: 1,299,700 bytes and a little overhead, divided by
	// 1,048,576, give 1.24.
	std::minstd_rand dice;
	for (char& c : noise) c = char(dice() >> 8);
	server.http.publish("five", bundleOf(noise));
	Device::setReachability(Device::Network::Carrier);
	launch();
	const std::string question = "UpdateTable/DisconnectedUIPage(Clone)/content";
	ASSERT_TRUE(waitFor([&] { return isShown(question); }));
	EXPECT_EQ(textAt(question + "/tx_desc"), "There is something new to download: 1.24 MB. Download it now?");
	app->run(1);
	save("13_carrier");
	// After a second nothing has been replaced, because the question is still open.
	EXPECT_EQ(howMany(old), 5);
	EXPECT_TRUE(screen->tap(question + "/btn_cancel"));
	// Keeps the last file on its way long enough for "5/5" to be seen.
	server.http.script("five", {.delay = 0.2});
	ASSERT_TRUE(waitFor([&] { return textAt("UpdateTable/PatchingUIPage(Clone)/img_patching/text_num") == "5/5"; }));
	save("14_fetching");
	EXPECT_TRUE(waitForScene("Movie"));
}

}  // namespace
