/*
 * Drives the whole client against the local servers, from the first frame to the login page and
 * through starts that meet a patch script, a closed service or no network. A test sets up the
 * server and the settings first, then calls launch() and goes on by waiting for objects in the
 * scene tree and tapping them. publishPatch() prepares the update that the client will find. A
 * second launch() keeps the device folder, so it starts from what the first one left there.
 */
#include <zip.h>

#include "engine/platform/signature.h"
#include "engine/script/script.h"
#include "framework/state/pref_val_set.h"
#include "startup_fixture.h"

namespace {

std::string bundleOf(const std::vector<std::pair<std::string, std::string>>& files) {
	std::string path = Paths::persistentData() + "-bundle.zip";
	zip_t* zip = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
	for (auto& [name, text] : files)
		zip_file_add(zip, name.c_str(), zip_source_buffer(zip, text.data(), text.size(), 0), 0);
	// libzip reads the buffers here, not when they are added. The last 0 of zip_source_buffer
	// leaves them with the caller, so the texts have to live until this call.
	zip_close(zip);
	std::string bytes = Paths::readWhole(path);
	std::filesystem::remove(path);
	return bytes;
}

class RoadTest : public StartupTest {
protected:
	// Runs before the base class ends the app. Patches are kept by Script, outside this fixture,
	// and could otherwise carry over into the next test.
	~RoadTest() override { Script::clearPatches(); }

	// The server's files are those that come with the program, but for a patch script.
	void publishPatch(const std::string& script, const std::string& signature) {
		std::string manifest = Paths::readWhole(shipped + "/MD5.txt");
		// Replaces the first line up to its carriage return, so the line break itself stays.
		manifest.replace(0, manifest.find('\r'), "version:9.9.9:another");
		// The position of the last character of the key of luatxt. Another digit there makes the
		// entry differ from the shipped one: a key that ends in 0 then ends in 1, one that ends in
		// f ends in 0. The shipped manifest has to list luatxt, or there is no such position.
		size_t key = manifest.find(":luatxt\r") - 1;
		manifest[key] = manifest[key] == '0' ? '1' : '0';
		server.http.publish("MD5.txt", manifest);
		server.http.publish("luatxt", bundleOf({{"luatxt.lua", script}, {"luatxt.sig.txt", signature}}));
	}
	void tapAnywhere() {
		// Press and release get a frame each, so that the app sees both states.
		screen->press({0, 0});
		app->step(1 / 60.0);
		screen->release({0, 0});
		app->step(1 / 60.0);
	}

	SigningKey key {before + "/patch_key.pem"};
	// Answers for one key and passes the others on to the replaced function, so the remaining
	// texts stay as they are.
	const std::string patch = R"(
		patch("GlobalConfigureTable::GetLanguageValue", function(key)
			if key == "StartUIPanel_welcomeby" then return "Mended overnight" end
			return original("GlobalConfigureTable::GetLanguageValue", key)
		end))";
};

TEST_F(RoadTest, FromTheFirstStartToTheLoginPage) {
	Settings::set("patch.public_key", key.publicKey());
	publishPatch(patch, key.sign(patch));
	launch();
	app->run(0.95);
	EXPECT_EQ(server.http.count("/maintain"), 0);
	save("01_logo");

	const std::string update = "UpdateTable/PatchingUIPage(Clone)/img_patching/";
	// Waiting for a certain count gives the same picture in each run.
	ASSERT_TRUE(waitFor([&] { return isShown(update) && textAt(update + "text_num").starts_with("20/"); }));
	save("02_unpacking");
	ASSERT_TRUE(waitForScene("Movie"));
	save("03_loading");
	EXPECT_EQ(UpdatatableSceneController::version, "9.9.9");
	EXPECT_EQ(server.http.count("data"), 0) << "it came with the program";

	for (std::string scene : {"a", "b", "c"}) {
		const std::string tapMarker = "Movie/openning_main_caozuo(Clone)/tap";
		app->run(5);
		EXPECT_FALSE(isShown(tapMarker));
		tapAnywhere();
		save("04_story_" + scene + "1");
		ASSERT_TRUE(waitFor([&] { return isShown(tapMarker); })) << "a tap before it asks for one changes nothing";
		save("04_story_" + scene + "2");
		tapAnywhere();
		EXPECT_FALSE(isShown(tapMarker));
	}

	ASSERT_TRUE(waitForScene("Tuning"));
	app->run(1);
	const std::string choice = "Tuning/set_huazhixuanze(Clone)/";
	EXPECT_TRUE(screen->tap(choice + "bt_lc_Off"));
	EXPECT_EQ(Device::qualityLevel(), 0);
	EXPECT_TRUE(screen->tap(choice + "bt_jx_Off"));
	EXPECT_EQ(Device::qualityLevel(), 5);
	// The choice is stored, not just applied.
	EXPECT_EQ(PrefValSet::gethuazhi(), 5);
	app->step(1 / 60.0);
	save("05_graphics");
	EXPECT_TRUE(screen->tap(choice + "Button"));
	app->run(1);
	save("06_policy");
	EXPECT_TRUE(screen->tap("Login/StartUIPage(Clone)/PolicyPanel/btn_uidlogin"));
	app->run(1);
	save("07_login");
	EXPECT_EQ(textAt("Login/StartUIPage(Clone)/Tourist_landingPanel/bg/login_text_zhuce (3)"), "Mended overnight");

	// Another day: nothing to fetch, nothing to choose.
	launch();
	ASSERT_TRUE(waitForScene("Movie"));
	app->run(1);
	EXPECT_TRUE(screen->tap("Movie/openning_main_caozuo(Clone)/skip"));
	EXPECT_FALSE(isShown("Tuning/set_huazhixuanze(Clone)"));
	EXPECT_FALSE(isShown("Movie/openning_main_caozuo(Clone)"));
}

TEST_F(RoadTest, OnlyATrustedPatchScriptRuns) {
	SigningKey stranger(before + "/another_key.pem");
	struct Case {
		std::string what, trusted, script, signature;
	};
	// The loop below takes this name again for its own variable, but the list of cases still
	// refers to this one.
	const std::string signature = key.sign(patch);
	for (auto& [what, trusted, script, signature] : {
	         // One more space at the end is enough for the signature not to fit.
	         Case {"changed on its way", key.publicKey(), patch + " ", signature},
	         {"somebody else's", key.publicKey(), patch, stranger.sign(patch)},
	         {"no signature", key.publicKey(), patch, ""},
	         {"no key in the settings", "", patch, signature},
	         {"broken, but signed", key.publicKey(), "this isn't Lua", key.sign("this isn't Lua")},
	     }) {
		SCOPED_TRACE(what);
		Settings::set("patch.public_key", trusted);
		publishPatch(script, signature);
		// Needed in each round, because the end of the round before emptied the folder and
		// reloaded the preferences.
		PrefValSet::savefirst(1);
		launch();
		ASSERT_TRUE(waitForScene("Movie"));
		app->run(1);
		EXPECT_TRUE(screen->tap("Movie/openning_main_caozuo(Clone)/skip"));
		app->run(1);
		EXPECT_EQ(textOf("StartUIPanel_welcomeby"), "Quarrels settled nightly");
		// The next round has to begin with an empty device, not with the bundles and preferences
		// of this one.
		std::filesystem::remove_all(device);
		Paths::setPersistentData(device);
		Preferences::reload();
	}
}

// The panel shows the text from the server's answer, and its button quits the program.
TEST_F(RoadTest, ClosedForRepairs) {
	server.http.script("/maintain",
	                   {.answer = {{"code", 2077}, {"content", "The Lamp is being polished. We open at nine."}}});
	launch();
	ASSERT_TRUE(waitFor([&] { return isShown("Logo/MaintainPanel(Clone)"); }));
	app->run(1);
	save("11_closed");
	EXPECT_EQ(textAt("Logo/MaintainPanel(Clone)/bg/text"), "The Lamp is being polished. We open at nine.");
	EXPECT_TRUE(screen->tap("Logo/MaintainPanel(Clone)/btn_uidlogin"));
	EXPECT_TRUE(app->isQuitting());
}

TEST_F(RoadTest, AStartWithoutNetworkGoesOnOnceItIsBack) {
	// In this dialog btn_cancel is the button that tries again.
	const std::string tryAgain = "DisconnectedUIPage(Clone)/content/btn_cancel";
	Device::setReachability(Device::Network::None);
	Settings::set("api.base", "http://127.0.0.1:1/android/main");
	launch();
	ASSERT_TRUE(waitFor([&] { return isShown("Logo/" + tryAgain); }));
	app->run(1);
	save("12_offline");
	EXPECT_TRUE(screen->tap("Logo/" + tryAgain));
	app->run(1);
	EXPECT_TRUE(isShown("Logo/" + tryAgain)) << "it asks again";

	Device::setReachability(Device::Network::Local);
	Settings::set("api.base", server.http.apiBase());
	// Fails once, so the dialog now comes up in UpdateTable, and the request after the tap gets
	// the manifest.
	server.http.script("MD5.txt", {.status = 503, .times = 1});
	EXPECT_TRUE(screen->tap("Logo/" + tryAgain));
	ASSERT_TRUE(waitFor([&] { return isShown("UpdateTable/" + tryAgain); })) << "no manifest";
	EXPECT_TRUE(screen->tap("UpdateTable/" + tryAgain));
	EXPECT_TRUE(waitForScene("Movie"));
}

}  // namespace
