/*
 * Checks how Players reads and writes its file, without a server around it: damaged contents, a
 * file that has vanished, a link in its place, and the numbering after somebody was taken out. The
 * tests work below persistentData and remove their files at the end.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "devserver/players.h"
#include "engine/platform/paths.h"

namespace {

namespace fs = std::filesystem;

int countOf(Players& players) {
	int count = 0;
	players.each([&](auto&) { ++count; });
	return count;
}

TEST(PlayersFile, ADamagedOneIsKeptBesideTheNew) {
	fs::path folder = Paths::persistentData() + "/players";
	fs::create_directories(folder);
	std::string file = folder / "players.json";
	Players first;
	first.load(file);
	EXPECT_EQ(countOf(first), 0) << "nobody has played yet";
	first.create();
	first.save(file);
	const std::string good = Paths::readWhole(file);
	// Half a file, an empty one, and two that are valid JSON but no list of players.
	for (auto& damaged : {good.substr(0, good.size() / 2), std::string(), std::string("null"), std::string("[7]")}) {
		Paths::writeWhole(file, damaged);
		Players players;
		players.load(file);
		EXPECT_EQ(countOf(players), 0) << damaged;
		players.create();
		players.save(file);
		Players again;
		again.load(file);
		EXPECT_EQ(countOf(again), 1) << damaged;
		int kept = 0;
		for (auto& entry : fs::directory_iterator(folder))
			kept += entry.path() != file && Paths::readWhole(entry.path()) == damaged;
		EXPECT_EQ(kept, 1) << damaged;
	}
	fs::remove_all(folder);
}

TEST(PlayersFile, IsWrittenAnewWhenItIsGoneButNoLinkIsReplaced) {
	fs::path folder = Paths::persistentData() + "/players", disk = folder / "disk";
	fs::create_directories(folder);
	std::string file = folder / "players.json";
	Players players;
	players.create();
	players.save(file);
	ASSERT_TRUE(fs::remove(file));
	players.save(file);
	EXPECT_TRUE(fs::remove(file));

	// The link's folder is never created, so it points nowhere. Replacing it would put the players
	// in a place that nobody chose.
	fs::create_symlink(disk / "players.json", file);
	players.create();
	players.save(file);
	EXPECT_TRUE(players.cantSave);
	EXPECT_THROW(Players().load(file), std::runtime_error);
	EXPECT_TRUE(fs::is_symlink(file));
	fs::remove_all(folder);
}

TEST(PlayersFile, WhoeverIsTakenOutLeavesHisNumberToNobody) {
	std::string file = Paths::persistentData() + "/players.json";
	Players before, after;
	for (int i = 0; i < 3; ++i) before.create();
	before.save(file);
	auto saved = nlohmann::json::parse(Paths::readWhole(file));
	saved.erase(0);
	Paths::writeWhole(file, saved.dump());
	after.load(file);
	// Three were created and two are left. Counting those would give 10003 again, which the last
	// of them has.
	EXPECT_EQ(after.create().uid, "10004");
	fs::remove(file);
}

}  // namespace
