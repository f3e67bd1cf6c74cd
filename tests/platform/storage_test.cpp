/*
 * Checks what the engine keeps on disk and takes from its surroundings: preferences, files and
 * their owners, settings, the device's identity and the opening of links. Most tests work on real
 * files below Paths::persistentData(), so they share that folder and the process's environment. A
 * test that redirects the folder, standard error or PATH puts it back at its end, for the tests
 * after it.
 */
#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <cstdlib>
#include <filesystem>

#include "engine/core/log.h"
#include "engine/platform/device.h"
#include "engine/platform/paths.h"
#include "engine/platform/preferences.h"
#include "engine/platform/settings.h"

namespace fs = std::filesystem;

namespace {

// Gives the permission bits alone, or -1 if the file can't be asked, which equals no mode and so
// fails a comparison with 0600.
int modeOf(const std::string& file) {
	struct stat facts {};
	return stat(file.c_str(), &facts) == 0 ? facts.st_mode & 0777 : -1;
}

TEST(Preferences, OutliveARunInAFileOfTheOwnerAlone) {
	Preferences::removeAll();
	Preferences::setInt("first", -3);
	Preferences::setFloat("music", 0.7f);
	Preferences::setText("name", "魔法师 \"x\"\n");
	// The byte 0xff can't occur in UTF-8. Such a text must not keep the others from being saved.
	Preferences::setText("torn", "a\xff");
	ASSERT_TRUE(Preferences::save());
	Preferences::setInt("first", 9);  // never saved
	Preferences::reload();

	EXPECT_EQ(Preferences::getInt("first"), -3);
	EXPECT_EQ(Preferences::getFloat("music"), 0.7f);
	EXPECT_EQ(Preferences::getText("name"), "魔法师 \"x\"\n");
	EXPECT_TRUE(Preferences::has("torn"));
	EXPECT_EQ(Preferences::getInt("name", 5), 5) << "of another type";

	size_t files = 0;
	for (auto& entry : fs::directory_iterator(Paths::persistentData())) {
		if (!entry.path().filename().string().starts_with("preferences")) continue;
		++files;
		EXPECT_EQ(modeOf(entry.path()), 0600);
	}
	EXPECT_EQ(files, 1u) << "no temporary file stays";

	Preferences::remove("first");
	EXPECT_FALSE(Preferences::has("first"));
}

TEST(Preferences, ADamagedFileStartsEmptyAndAFailedSaveIsTold) {
	Preferences::setInt("x", 1);
	ASSERT_TRUE(Preferences::save());
	std::string folder = Paths::persistentData();
	// Half a JSON object goes into every file of the folder, so the test needn't know which one
	// holds the preferences.
	for (auto& entry : fs::directory_iterator(folder)) Paths::writeWhole(entry.path(), "{\"x\":");
	Preferences::reload();
	EXPECT_FALSE(Preferences::has("x"));

	fs::path other = folder + "/other";
	Paths::setPersistentData(other);
	Preferences::setInt("x", 1);
	// The folder goes after it was made the current one, so that save has nowhere to write.
	fs::remove_all(other);
	EXPECT_FALSE(Preferences::save());
	Paths::setPersistentData(folder);
}

TEST(Paths, AWriterThatWasKilledLeavesNothingForGood) {
	std::string file = Paths::persistentData() + "/preferences.json";
	// Reload clears away a leftover with the ending of a temporary file, but has to keep a
	// neighbour with another ending. The remove below returns true just if that one was still
	// there.
	for (auto end : {".part-aB3xYz", ".before"}) Paths::writeWhole(file + end, "{");
	Preferences::reload();
	EXPECT_FALSE(fs::exists(file + ".part-aB3xYz"));
	EXPECT_TRUE(fs::remove(file + ".before")) << "somebody's own";
}

TEST(Paths, OnlyWhatAnybodyMayReadReplacesALinkToNowhere) {
	std::string link = Paths::persistentData() + "/link";
	fs::create_symlink("no disk/file", link);
	// With true as its third argument the write is refused and the link stays. Without it the same
	// path can be written and read back.
	EXPECT_FALSE(Paths::writeWhole(link, "a new guest", true));
	EXPECT_TRUE(fs::is_symlink(link));
	EXPECT_TRUE(Paths::writeWhole(link, "a bundle"));
	EXPECT_EQ(Paths::readWhole(link), "a bundle");
	fs::remove(link);
}

TEST(Paths, RootLeavesFilesToTheOwnerOfTheirFolder) {
	if (geteuid() != 0) GTEST_SKIP() << "others can't give files away";
	constexpr uid_t somebody = 1234;
	std::string home = Paths::persistentData() + "/owned", folder = home + "/new/game", file = folder + "/players.json";
	Paths::makeFolder(home);
	ASSERT_EQ(chown(home.c_str(), somebody, somebody), 0);
	Paths::makeFolder(folder);
	// The first round creates the file. The second overwrites one that the chown below has given
	// to root, and it has to come back to the folder's owner.
	for (bool isNew : {true, false}) {
		Paths::writeWhole(file, "[]", true);
		struct stat facts {};
		EXPECT_EQ(stat(file.c_str(), &facts), 0);
		EXPECT_EQ(facts.st_uid, somebody) << isNew;
		EXPECT_EQ(chown(file.c_str(), 0, 0), 0) << "as it once was";
	}
	fs::remove_all(home);
}

TEST(Log, AFullDiskEndsNothing) {
	// Each write to /dev/full fails for lack of space. The copy of standard error is kept to undo
	// the redirection.
	int errors = dup(STDERR_FILENO), full = open("/dev/full", O_WRONLY);
	dup2(full, STDERR_FILENO);
	EXPECT_NO_THROW(logInfo("the disk is full"));
	dup2(errors, STDERR_FILENO);
	close(full);
	close(errors);
}

TEST(Settings, CommandLineBeatsEnvironmentBeatsFileBeatsDefault) {
	std::string file = Paths::persistentData() + "/settings.conf";
	// Blanks and the carriage return around a value are dropped, and the first equals sign ends
	// the key, so the address keeps its own. "12x" is no whole number and yields the caller's
	// default, 7.
	Paths::writeWhole(file, "# servers\n api.base = http://a/b=c \r\ngate.port=3007\nnonsense\nswitch=on\nbad=12x\n");
	Settings::load(file);
	EXPECT_EQ(Settings::get("api.base", "x"), "http://a/b=c");
	EXPECT_EQ(Settings::getInt("gate.port"), 3007);
	EXPECT_TRUE(Settings::getBool("switch"));
	EXPECT_EQ(Settings::getInt("bad", 7), 7);
	EXPECT_EQ(Settings::get("none", "default"), "default");
	// The key api.base is looked up as ARENA_API_BASE. It is set after the file was loaded and
	// read, and still wins.
	setenv("ARENA_API_BASE", "http://env", 1);
	EXPECT_EQ(Settings::get("api.base"), "http://env");
	Settings::set("api.base", "http://run");
	EXPECT_EQ(Settings::get("api.base"), "http://run");
}

TEST(Paths, PlainNamesStayInTheirFolder) {
	for (auto good : {"data", "audio-function", "luatxt.lua", "..x", "skill_dragon'sBreath"})
		EXPECT_TRUE(Paths::isPlainName(good)) << good;
	for (auto bad : {"", ".", "..", "a/b", "../x", "a\\b", "a\nb"}) EXPECT_FALSE(Paths::isPlainName(bad)) << bad;
	// The length is given because the text would otherwise end at the zero byte and pass as the
	// good name "a".
	EXPECT_FALSE(Paths::isPlainName({"a\0b", 3}));
}

TEST(Device, KeepsItsIdentityButNotInSight) {
	std::string id = Device::id();
	EXPECT_GE(id.size(), 32u);
	EXPECT_EQ(Device::id(), id);
	EXPECT_EQ(modeOf(Paths::persistentData() + "/device"), 0600);
	EXPECT_GT(Device::memoryMegabytes(), 100);
	EXPECT_FALSE(Device::model().empty());
}

// Stands in for the desktop's opener and writes down the arguments it got.
TEST(Device, OpensOnlyWebLinksAsOneArgument) {
	std::string folder = Paths::persistentData(), seen = folder + "/seen";
	// The script moves its finished notes into place, so the loop below can't read them half
	// written.
	Paths::writeWhole(folder + "/xdg-open", "#!/bin/sh\nprintf '%s|%s' \"$#\" \"$1\" > '" + seen + ".part'\nmv '" +
	                                            seen + ".part' '" + seen + "'\n");
	chmod((folder + "/xdg-open").c_str(), 0755);
	std::string path = std::getenv("PATH");
	// Our folder comes first in PATH, so that this xdg-open is found before a real one.
	setenv("PATH", (folder + ":" + path).c_str(), 1);

	for (auto bad : {"file:///etc/passwd", "javascript:alert(1)", "--help", "http://", "https://a b", "http://a\n", ""})
		EXPECT_FALSE(Device::openLink(bad)) << bad;
	EXPECT_TRUE(Device::openLink("HTTPS://example.org/?a=$(id)&b='x';y"));
	// The script may still be running when openLink returns; this waits up to 500 times 10 ms, 5
	// seconds.
	for (int i = 0; i < 500 && !fs::exists(seen); ++i) usleep(10'000);
	// One argument, with $(id), quotes and semicolon as they were: no shell has interpreted the
	// link.
	EXPECT_EQ(Paths::readWhole(seen), "1|HTTPS://example.org/?a=$(id)&b='x';y");
	setenv("PATH", path.c_str(), 1);
}

}  // namespace
