/*
 * Checks that a LookFolder gives back the bitmaps kept in it, refuses damaged files and makes room
 * by deleting those unused the longest. The folder is emptied before each case, and the cases also
 * reach into its files to damage or age them.
 */
#include "engine/canvas/look_folder.h"

#include <chrono>
#include <filesystem>
#include <random>

#include "engine/platform/paths.h"

namespace {

namespace fs = std::filesystem;

class LookFolderTest : public testing::Test {
protected:
	LookFolderTest() { fs::remove_all(folder); }
	static Bitmap picture(uint8_t first, int side = 3) {
		Bitmap out(side, side);
		// Seeded with the number given, so a second call with it returns equal bytes to compare
		// with.
		std::minstd_rand dice(first);  // packs badly
		for (auto& byte : out.bytes) byte = uint8_t(dice() >> 8);
		out.offset = {4, 5};
		return out;
	}
	std::vector<fs::path> files() const {
		std::vector<fs::path> out;
		for (auto& file : fs::directory_iterator(folder)) out.push_back(file.path());
		return out;
	}
	const std::string folder = Paths::persistentData() + "/looks-of-test";
};

TEST_F(LookFolderTest, GivesBackWhatWasKeptUnlessItIsDamaged) {
	// Each call uses a new LookFolder, so what is found has to come from the disk.
	LookFolder(folder).keep("moon", picture(7));
	Bitmap seen = LookFolder(folder).find("moon");
	EXPECT_EQ(seen.bytes, picture(7).bytes);
	EXPECT_EQ(seen.offset, (Vec2 {4, 5}));
	EXPECT_EQ(LookFolder(folder).find("sun").width, 0);

	ASSERT_EQ(files().size(), 1u);
	fs::resize_file(files()[0], fs::file_size(files()[0]) - 1);
	EXPECT_EQ(LookFolder(folder).find("moon").width, 0);
	// A damaged file must not stand in the way of keeping the same name again.
	LookFolder(folder).keep("moon", picture(8));
	EXPECT_EQ(LookFolder(folder).find("moon").bytes, picture(8).bytes);
}

TEST_F(LookFolderTest, OnlyTheLongestUnusedGo) {
	LookFolder looks(folder, 40'000);
	for (int i = 0; i < 20; ++i) {
		looks.keep(std::to_string(i), picture(uint8_t(i), 40));
		// Makes all files an hour older, so their times differ without waiting. Only a use, as of
		// "0" in the next line, can make one young again.
		for (auto& file : files()) fs::last_write_time(file, fs::last_write_time(file) - std::chrono::hours(1));
		EXPECT_EQ(looks.find("0").width, 40) << "used all the time, after " << i;
	}
	uintmax_t sum = 0;
	for (auto& file : files()) sum += fs::file_size(file);
	// Leaves room above the limit of 40,000, which needn't be met to the byte.
	EXPECT_LT(sum, 50'000u);
	EXPECT_EQ(looks.find("19").width, 40);
	EXPECT_EQ(looks.find("1").width, 0);
}

}  // namespace
