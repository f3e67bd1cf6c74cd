#include "engine/canvas/look_folder.h"

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/platform/settings.h"

namespace {

namespace fs = std::filesystem;

TEST(LookFolderTest, WhatTookLongIsPaintedOnceAndADamagedFileAnew) {
	const std::string parent = Paths::persistentData() + "/looks-of-test";
	int painted = 0;
	auto paint = [&] {
		++painted;
		std::this_thread::sleep_for(std::chrono::milliseconds(5));
		Bitmap out(3, 2);
		out.bytes.assign(out.bytes.size(), 77);
		out.offset = {4, 5};
		return out;
	};
	for (int start = 0; start < 2; ++start) {
		Bitmap seen = LookFolder(parent).get("moon|3|2", paint);
		EXPECT_EQ(seen.width, 3);
		EXPECT_EQ(seen.bytes, std::vector<uint8_t>(24, 77));
		EXPECT_EQ(seen.offset, Vec2(4, 5));
	}
	EXPECT_EQ(painted, 1);
	for (auto& file : fs::recursive_directory_iterator(parent))
		if (file.is_regular_file()) fs::resize_file(file, file.file_size() - 1);
	EXPECT_EQ(LookFolder(parent).get("moon|3|2", paint).bytes[23], 77);
	EXPECT_EQ(painted, 2);
}

}  // namespace
