/*
 * Checks the helpers for times, hashes, numbers, configuration, versions, room members and
 * archives, largely as tables of input and expected result. Tests that need files make a folder
 * below the persistent data and remove it at the end. The clock offset, the content folder and the
 * player are global, so the tests that set them also reset them for those that follow.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <zip.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

#include "engine/platform/paths.h"
#include "framework/state/match_flags.h"
#include "framework/utils/app_utils.h"
#include "framework/utils/hash_utils.h"
#include "framework/utils/io_utils.h"
#include "framework/utils/text.h"
#include "stage.h"

namespace fs = std::filesystem;

namespace {

TEST(TimeUtils, WritesTimesAndFollowsTheServersClock) {
	struct Case {
		int seconds, type;
		const char* text;
	};
	// Type 1 writes minutes and seconds and lets the minutes grow past 59; type 2 puts hours in
	// front, so 3725 = 3600 + 2 * 60 + 5 becomes 01:02:05. An unknown type gives zeros whatever
	// the time.
	for (auto [seconds, type, text] : {Case {5, 1, "00:05"},
	                                   {599, 1, "09:59"},
	                                   {3600, 1, "60:00"},
	                                   {6000, 1, "100:00"},
	                                   {3725, 2, "01:02:05"},
	                                   {360000, 2, "100:00:00"},
	                                   {9, 7, "00:00:00"}})
		EXPECT_EQ(TimeUtils::FormatTime(seconds, type), text);
	// Ticks last 100 nanoseconds and count from the year 1, so one millisecond adds 10000 to the
	// ticks of 1970.
	EXPECT_EQ(TimeUtils::utcMsToUtcTicks(1), 621355968000010000);

	constexpr Milliseconds summerEnds = 1'806'768'000'000;
	// Starts one second before the change and later moves on by two. What GetUtcTime() returns
	// falls back across it, yet the server's time must go on by exactly 2000 ms.
	Clock::useManual(summerEnds - 1000);
	MatchFlags::timeDeffer = 2500;
	EXPECT_EQ(TimeUtils::GetServerTime(), TimeUtils::GetUtcTime() - 2500);
	auto before = TimeUtils::GetServerTime(), local = TimeUtils::GetUtcTime();
	Clock::advance(2);
	EXPECT_LT(TimeUtils::GetUtcTime(), local);
	EXPECT_EQ(TimeUtils::GetServerTime(), before + 2000);
	MatchFlags::timeDeffer = {};
}

TEST(Md5, IsUpperCaseForFilesAndLowerCaseForPasswords) {
	EXPECT_EQ(Md5Util::GetMd5FromStr(""), "d41d8cd98f00b204e9800998ecf8427e");
	EXPECT_EQ(HashUtils::getHash("魔法"), "66BFDEFFB082B2AD144868B99216983D");
	std::istringstream stream("skipabc");
	// Hashing starts where the stream stands, so this is the hash of "abc" alone.
	stream.seekg(4);
	EXPECT_EQ(HashUtils::getStreamHash(stream), "900150983CD24FB0D6963F7D28E17F72");
	EXPECT_THROW(HashUtils::getFileHashOrThrow("/no/such/file"), std::runtime_error);
}

TEST(Text, NumbersAreWholeOrNone) {
	EXPECT_EQ(parseInt(" +12\r"), 12);
	EXPECT_EQ(parseInt("-3"), -3);
	// The whole text has to be a number that fits an int; 99999999999 doesn't and gives none
	// instead of a cut-off value.
	for (auto text : {"", "1.5", "12a", "99999999999"}) EXPECT_FALSE(parseInt(text)) << text;
	EXPECT_THAT(splitText("1::3", ':'), testing::ElementsAre("1", "", "3"));
	// Text that is no number gives the fallback passed in.
	EXPECT_EQ(PageData("x").number(4), 4);
	EXPECT_EQ(PageData("33").number(), 33);
}

TEST(AppUtils, ReadsConfigurationLines) {
	Config config;
	// Spaces and carriage returns are trimmed, lines with # or without = are skipped, and a value
	// starts after the first =, so uid is "a=b". Any number but 0 switches a flag on, while "yes"
	// doesn't. For a repeated key the first line wins.
	AppUtils::parseConfig(" server=2\r\n#fps=1\nfps\ndevLog=0\nnoGuide=5\nnoUpdate=yes\nuid=a=b\nserver=3\n", config);
	EXPECT_EQ(config.m_serverType, 2);
	EXPECT_FALSE(config.m_fps || config.m_devLog || config.m_noUpdate);
	EXPECT_TRUE(config.m_noGuide);
	EXPECT_EQ(config.m_uid, "a=b");
}

TEST(AppUtils, NamesRequestsAndTheVersion) {
	EXPECT_THAT(AppUtils::apiCheckID("/getdata"), testing::MatchesRegex("/getdata_[0-9a-f]{32}"));
	EXPECT_NE(Utils::uuid(), Utils::uuid());

	Stage stage;
	Screen screen({1080, 1920});
	EXPECT_EQ(AppUtils::screenPosToCanvasPos(540, 960), (Vec2 {640, 360}));

	std::string before = Assets::contentFolder();
	fs::path folder = fs::path(Paths::persistentData()) / "version";
	fs::create_directories(folder / "resources/game_Data/data");
	Assets::setContentFolder(folder.string());
	// Without a version file the text is merely empty, while the strict parser throws.
	EXPECT_EQ(AppUtils::GetVerStr(), "");
	EXPECT_THROW(AppUtils::parseVersionFileOrThrow(), std::runtime_error);
	struct Case {
		const char *file, *text;
	};
	SavedContext::s_config.m_serverType = 1;
	// The text joins verName, resVer and the server's name. In the second case the fields can't be
	// read, so "unknown" replaces both numbers.
	for (auto [file, text] : {Case {"verName=1.2\nverCode=7\nresVer=9\n", "1.2-9-测试外网-devLog"},
	                          {"verName=1.2\nverCode=x\nresVer=\n", "unknown-测试外网-devLog"}}) {
		std::ofstream(folder / "resources/game_Data/data/Version.txt") << file;
		Assets::setContentFolder(folder.string());  // looks again at what there is
		// A file read once stays cached, and the second case would get the text of the first.
		ResourceMgr::Instance().forgetAll();
		EXPECT_EQ(AppUtils::GetVerStr(), text);
	}
	Assets::setContentFolder(before);
	fs::remove_all(folder);
}

TEST(Utils, SizesAreReadable) {
	struct Case {
		int64_t bytes;
		const char* text;
	};
	// The unit changes at 1024, not before. PB is the last one, so 2^62 bytes are 2^62 / 2^50 =
	// 4096 of them.
	for (auto [bytes, text] : {Case {1023, "1023.00B"},
	                           {1024, "1.00KB"},
	                           {1536, "1.50KB"},
	                           {1 << 20, "1.00MB"},
	                           {int64_t(1) << 62, "4096.00PB"}})
		EXPECT_EQ(Utils::bytesToReadableUnit(bytes), text);
}

TEST(Utils, ThePlayerAsARoomMember) {
	SavedData::s_instance = std::make_unique<SavedData>();
	auto& player = *SavedData::s_instance;
	player.m_user.m_uid = "u1";
	// The entry with flag 1 is the one in use, so the member gets its sid 7 as skin and its pet 2,
	// not those of the first entry.
	player.lineupDatas = {{.sid = 5, .pet = 1}, {.sid = 7, .magicBook = 3, .pet = 2, .flag = 1}};
	TeamUser member = Utils::InitTeamUser(true);
	EXPECT_EQ(member.uid, "u1");
	EXPECT_EQ(member.skin, 7);
	EXPECT_EQ(member.pet, 2);
	EXPECT_EQ(member.isMaster + member.isReady, 2);
	SavedData::s_instance = nullptr;
}

TEST(Utils, ARoomMemberFromTheServer) {
	// Numbers and texts are both accepted where they can be converted: uid 17 becomes "17" and mmr
	// "1500" becomes 1500.
	auto message = nlohmann::json::parse(R"({"uid":17,"nickname":"Pip","head":"3","headframe":1,"skin":2,"pet":0,
		"magicBook":0,"attackSkin":0,"awakeSkills":1,"mmr":"1500","isMaster":1})");
	auto member = Utils::InitTeamUser(message);
	ASSERT_TRUE(member);
	EXPECT_EQ(member->uid, "17");
	EXPECT_EQ(member->mmr, 1500);
	EXPECT_EQ(member->order, "");

	// An order is valid only along with a group, but both may be missing, as above.
	message["order"] = "4";
	EXPECT_FALSE(Utils::InitTeamUser(message)) << "a seat without a team";
	message["group"] = 2;
	EXPECT_EQ(Utils::InitTeamUser(message)->group, 2);
	message["skin"] = "red";
	EXPECT_FALSE(Utils::InitTeamUser(message));
	EXPECT_FALSE(Utils::InitTeamUser(nlohmann::json::array()));
}

TEST(IoUtils, ExtractsArchivesAndNothingOutsideTheFolder) {
	fs::path base = fs::path(Paths::persistentData()) / "unzip";
	fs::create_directories(base);
	std::string archive = (base / "a.zip").string();
	zip_t* zip = zip_open(archive.c_str(), ZIP_CREATE, nullptr);
	// The two entries that lead out of the folder stand before "last.txt", which shows that they
	// are skipped and the rest is still extracted.
	for (auto name : {"a/b.txt", "../out.txt", "/tmp/arena-absolute.txt", "last.txt"})
		zip_file_add(zip, name, zip_source_buffer(zip, "text", 4, 0), ZIP_FL_ENC_UTF_8);
	zip_dir_add(zip, "empty", 0);
	// libzip writes the archive only when it is closed.
	ASSERT_EQ(zip_close(zip), 0);

	std::string to = (base / "to").string();
	EXPECT_TRUE(IoUtils::unZip(archive, to));
	EXPECT_EQ(IoUtils::ReadStrFromFile(to + "/a/b.txt"), "text");
	EXPECT_TRUE(fs::exists(to + "/last.txt") && fs::is_directory(to + "/empty"));
	EXPECT_FALSE(fs::exists(base / "out.txt") || fs::exists("/tmp/arena-absolute.txt"));

	EXPECT_FALSE(IoUtils::unZip(archive + ".none", to));
	std::string bytes = IoUtils::ReadStrFromFile(archive);
	// Four bytes are too short to shrink, so they lie in the archive as they are and can be found.
	// Changing one breaks the checksum of its entry.
	bytes[bytes.find("text")] = 'T';  // no longer what the archive promises
	std::ofstream(archive, std::ios::binary) << bytes;
	EXPECT_FALSE(IoUtils::unZip(archive, to));
	EXPECT_THROW(IoUtils::ReadStrFromFile(to + "/none"), std::runtime_error);
	fs::remove_all(base);
}

}  // namespace
