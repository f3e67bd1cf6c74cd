/*
 * Checks what surrounds the start page on a phone: analytics, notifications, the network log, the
 * expansion file, the opening notice and the fetching of a new package. Phone services are swapped
 * through Replace for forms that note what they are asked to do, and Updater does the same with
 * the messages of the splash controller. Downloads come from the fixture's local server, files go
 * below persistentData, and scene changes end up in `switched`.
 */
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <sstream>

#include "framework/utils/hash_utils.h"
#include "phone/analytics.h"
#include "phone/net_log.h"
#include "phone/notifications.h"
#include "startup/expansion.h"
#include "startup/splash_controller.h"
#include "tests/account/account_fixture.h"

namespace {

// Puts another form of a phone's service in place for one test.
template <class Service, class Form>
struct Replace {
	// The service owns the form from the reset on, and this pointer only looks at it. The
	// destructor puts an ordinary Service in its place, which deletes the form.
	Form* form = new Form;
	Replace() { Service::service.reset(form); }
	~Replace() { Service::service = std::make_unique<Service>(); }
	Form* operator->() const { return form; }
};

struct Events : Analytics {
	std::vector<std::string> seen;
	void event(std::string_view name, const std::map<std::string, std::string>& values) override {
		auto id = values.find("tutorial_id");
		// A tutorial_id is added after a space, so a report for chapter 5 reads
		// "tutorial_completion 5"; events without one are noted by name alone.
		seen.push_back(std::string(name) + (id == values.end() ? "" : " " + id->second));
	}
};

TEST_F(AccountTest, TheLastFinishedChapterIsReported) {
	Replace<Analytics, Events> events;
	auto& manager = canvas->add<PlatformManager>();
	// The test adds no reporter: it comes with the PlatformManager.
	auto* reporter = canvas->get<AnalyticsReporter>();
	ASSERT_TRUE(reporter);
	reporter->Logins();
	int chapter = GlobalConfigureTable::valguides[0].guide;
	// The last number of a list counts, and only if the table knows it as a chapter. The first two
	// lists are therefore reported, while 999 and the empty list give nothing.
	for (auto& list : {fmt::format("1,2,{}", chapter), std::to_string(chapter), std::string("1,999"), std::string()})
		reporter->SetCourse(list);
	std::string report = fmt::format("tutorial_completion {}", chapter);
	EXPECT_EQ(events->seen, (std::vector<std::string> {"login", report, report}));
	// Setting the platform later must not add the components a second time.
	size_t before = canvas->components().size();
	manager.SetPlatform(2);
	EXPECT_EQ(canvas->components().size(), before);
}

struct Plans : Notificator {
	std::vector<std::string> made;
	void askDeviceId(std::function<void(const std::string&)> answer) override { answer("1234"); }
	void show(const std::string& title, const std::string& text, int seconds, int id) override {
		made.push_back(fmt::format("{} {} {} {}", id, title, text, seconds));
	}
};

TEST_F(AccountTest, TheServersNotificationsArePlanned) {
	Replace<Notificator, Plans> plans;
	auto& push = canvas->add<LoadPushMsg>();
	EXPECT_EQ(GlobalVariables::IEMI, "") << "too short for a device";
	// The first id that is long enough stays; a later one doesn't replace it.
	canvas->get<JARTest>()->DeBugJava("a device");
	canvas->get<JARTest>()->DeBugJava("another device");
	EXPECT_EQ(GlobalVariables::IEMI, "a device");

	Clock::useManual(1'000'000);
	// A month is 2'592'000'000 milliseconds, more than a signed 32-bit number holds, so this also
	// checks that Schedule reads the time in a wider type.
	constexpr Milliseconds hour = 3'600'000, month = 30 * 24 * hour;
	push.Schedule(
	    fmt::format("Past:gone:999999;Tea:is ready:{};broken;Moon:is full:{}", 1'000'000 + hour, 1'000'000 + month));
	Clock::useSystem();
	// An id is the entry's place in the list, with skipped entries counted: Past is 0 and broken
	// is 2, so Tea has 1 and Moon 3. Times become seconds from now: 3'600'000 / 1000 = 3600.
	EXPECT_EQ(plans->made, (std::vector<std::string> {"1 Tea is ready 3600", "3 Moon is full 2592000"}));
}

TEST_F(AccountTest, TheNetworkLogSendsWritesAndShowsLines) {
	int collector = socket(AF_INET, SOCK_DGRAM, 0);
	sockaddr_in here {.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
	socklen_t size = sizeof(here);
	// The port is still 0, so the system picks a free one, and getsockname() reads back which.
	bind(collector, reinterpret_cast<sockaddr*>(&here), size);
	getsockname(collector, reinterpret_cast<sockaddr*>(&here), &size);
	Settings::set("netlog.port", std::to_string(ntohs(here.sin_port)));
	// Left by an earlier run. The check of the file's beginning below shows that a new log doesn't
	// append to it.
	Paths::writeWhole(Paths::persistentData() + "/outLog.txt", "of the last run");

	auto& log = NetLog::Instance();
	log.isInputLogOnScreen = true;
	for (int i = 0; i < 10; ++i) logError("line {}", i);
	logWarning("not on the screen");
	app->step(0.01);
	char datagram[100];
	// Doesn't wait: if nothing has arrived, recv() gives -1, which becomes an empty text, and the
	// test fails instead of hanging. One call reads one datagram, so only the first line is
	// compared.
	ssize_t length = recv(collector, datagram, sizeof(datagram), MSG_DONTWAIT);
	close(collector);
	EXPECT_EQ(std::string(datagram, size_t(std::max<ssize_t>(length, 0))), "1,Error,line 0\n");
	std::string file = Paths::readWhole(Paths::persistentData() + "/outLog.txt");
	EXPECT_TRUE(file.starts_with("line 0\nline 1\n") && file.ends_with("not on the screen\n")) << file;
	std::string shown = canvas->at<Text>("NetLog").text();
	// The newest line comes first and the warning is left out. Of ten errors the last eight
	// remain, 9 down to 2.
	EXPECT_TRUE(shown.starts_with("line 9\n") && shown.ends_with("line 2\n")) << shown;
}

TEST_F(AccountTest, TheExpansionFileIsThereOnlyWhenItIsComplete) {
	std::string folder = Paths::persistentData() + "/obb", file = folder + "/main.6.com.zorbi.games.womwom.obb";
	std::filesystem::create_directories(folder);
	Settings::set("expansion.folder", folder);
	// No server of the test listens on this port, so the download started below fails.
	Settings::set("expansion.host", "http://127.0.0.1:1");
	auto screen = Assets::parseTemplate(R"(
		<object class="DownObbForPro" scrollbar="bar" textMsg="size" downPlane="offer" downOK="done" downIng="running">
			<slider name="bar"/><text name="size"/>
			<object name="offer" hidden="true"/><object name="done" hidden="true"/><object name="running" hidden="true"/>
		</object>)");
	Object& shown = instantiate(*screen->root, canvas);
	auto& download = *shown.get<DownObbForPro>();
	EXPECT_TRUE(shown.at("offer").isActive());
	download.StartDown();
	EXPECT_TRUE(shown.at("running").isActive() && !shown.at("offer").isActive());
	download.QuitGame();
	EXPECT_FALSE(app->isQuitting()) << "while it runs";
	ASSERT_TRUE(wait([&] { return shown.at("offer").isActive(); })) << "offered again after a failure";
	EXPECT_TRUE(std::filesystem::is_empty(folder));

	server().publish("expansion", std::string(3'600'000, 'x'));
	// The second address doesn't exist on the server, whose answer must count as an error and
	// leave neither the file nor its ".part" behind.
	Downloader whole(server().updateBase() + "expansion", file), missing(server().updateBase() + "nothing", file + "2");
	ASSERT_TRUE(wait([&] { return whole.isDone() && missing.isDone(); }));
	EXPECT_EQ(whole.error(), "");
	EXPECT_NE(missing.error(), "") << "a page that says so isn't the file";
	EXPECT_EQ(std::filesystem::file_size(file), 3'600'000);
	EXPECT_FALSE(std::filesystem::exists(file + "2") || std::filesystem::exists(file + "2.part"));
}

TEST_F(AccountTest, TheNoticeLeadsToTheSplashPageAndOn) {
	for (auto root : {"Home", "UpdateTable"}) canvas->addChild(root).stretch();
	canvas->add<UIRoot>().InitRoot();
	UIPage::ShowPage("LoadNoticeUIPage");
	// Nothing happens up to 5.5 seconds; the change of scene has to come within the second after
	// that.
	app->run(5.5, 0.1);
	EXPECT_EQ(switched, std::pair(0, 0));
	app->run(1, 0.1);
	EXPECT_EQ(switched, std::pair(int(SceneSwitch::UpdateTable), int(SceneSwitch::Movie)));
}

struct Updater : SplashController {
	std::vector<int> told;
	// Takes the place of the controller's own handling, so a message is only noted and the test
	// itself decides on the next step.
	void handleMessage(HandlerMessage& msg) override { told.push_back(msg.m_what); }
};

TEST_F(AccountTest, ANewPackageIsFetchedCheckedAndKept) {
	SavedContext::s_externalPath = Paths::persistentData() + "/external/";
	std::string package = "a package", folder = SavedContext::s_externalPath + "apk_update";
	auto publish = [&](std::string name, std::string hash) {
		server().publish("package", package);
		// Two lines with numbers, then name, hash, size and address parted by " ; ", and after
		// them the text that ends up in m_log.
		server().publish("package.txt", fmt::format("1\n7\n{} ; {} ; {} ; {}\nnew: moths\n", name, hash, package.size(),
		                                            server().updateBase() + "package"));
	};
	Settings::set("package.hash", server().updateBase() + "package.txt");
	Updater updater;
	// Forgets the earlier messages when it is made, so it has to be made before the call whose
	// message it waits for.
	auto ends = [&](int what) {
		updater.told.clear();
		return [&updater, what] { return !updater.told.empty() && updater.told.back() == what; };
	};
	struct Case {
		const char *name, *hash;
		int failure;
	};
	std::string good = HashUtils::getHash(package);
	// A name that leads out of the folder fails before the download, a wrong hash after it, and
	// the last case succeeds. INIT stands for no failure and has to be 0, since the code below
	// tests it as a condition.
	for (auto c : {Case {"../game.apk", good.c_str(), update::DOWN_DIR_CREATE},
	               Case {"game.apk", "0", update::MD5_VERIFY}, Case {"game.apk", good.c_str(), update::INIT}}) {
		publish(c.name, c.hash);
		auto found = ends(Updater::MSG_FIND_NEW_APK);
		updater.checkHasNewApk();
		ASSERT_TRUE(wait(found));
		EXPECT_EQ(updater.m_todownApkHash.m_log, "new: moths\n");
		auto ended = ends(c.failure ? Updater::MSG_ERR : Updater::MSG_INSTALL_APK);
		updater.downApk();
		ASSERT_TRUE(wait(ended)) << c.name;
		EXPECT_EQ(updater.m_errCode, c.failure);
		// After a failure the whole folder is gone, so no unverified package remains in it.
		EXPECT_EQ(std::filesystem::exists(folder), c.failure == 0);
	}
	EXPECT_EQ(Paths::readWhole(folder + "/game.apk"), package);
	updater.installApk();
	EXPECT_EQ(updater.m_errCode, update::INSTALL_APK) << "a desktop has no installer";

	// In turn: no number at all, a second line that isn't one, a missing address, and a size that
	// isn't a number.
	for (auto broken : {"x", "1\nx", "1\n2\nname ; hash ; 3", "1\n2\nname ; hash ; x ; url"}) {
		std::istringstream text(broken);
		EXPECT_THROW(SplashController::parseVersionApkHash(text), std::runtime_error) << broken;
	}
}

}  // namespace
