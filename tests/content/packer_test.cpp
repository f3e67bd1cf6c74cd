/*
 * Runs the real pack_content program on a small source tree and judges it by its output, its exit
 * status and the manifest it writes. SetUp writes the tree, pack() runs the program on it, and
 * manifest() and keyOf() read the result from disk at each call. A test therefore has to copy an
 * earlier manifest or key before it packs again. Source and packed folders share one parent, which
 * TearDown removes.
 */
#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/assets/assets.h"
#include "engine/platform/paths.h"

// The packer as the build runs it, on a small content folder of its own.
namespace {

namespace fs = std::filesystem;

class PackerTest : public testing::Test {
protected:
	void SetUp() override {
		fs::create_directories(source / "sounds");
		fs::copy(Assets::contentFolder() + "/theme", source / "theme", fs::copy_options::recursive);
		write("bundles/bundles.xml",
		      "<bundles><bundle name='parts'/><bundle name='storeui'/><bundle name='data'/></bundles>");
		write("bundles/parts/more/cell.xml", "<object/>");
		write("bundles/storeui/shop.xml", "<object>\n<use template='common/row'/></object>");
		write("resources/common/row.xml", "<object>\n<use template='parts/cell'/></object>");
		write("resources/game_Data/data/Version.txt", "verName=2.1\nresVer=7\n");
	}
	void TearDown() override { fs::remove_all(source.parent_path()); }
	void write(const std::string& path, const std::string& text) {
		fs::create_directories((source / path).parent_path());
		std::ofstream(source / path) << text;
	}
	// What it says; empty when all went well and nothing was new.
	std::string pack() {
		// Errors go into the same pipe as ordinary output, so a test can look for both in what
		// pack() returns.
		std::string command = fs::path(Assets::contentFolder()).parent_path().string() + "/pack_content " +
		                      source.string() + " " + packed.string() + " 2>&1",
		            said;
		FILE* run = popen(command.c_str(), "r");
		// An int keeps EOF apart from a byte of value 255.
		for (int c; (c = std::fgetc(run)) != EOF;) said += char(c);
		succeeded = pclose(run) == 0;
		return said;
	}
	std::string manifest() { return Paths::readWhole(packed / "bundles/MD5.txt"); }
	std::string keyOf(const std::string& bundle) {
		std::string all = manifest();
		// The colon before and the line end after make the whole name match, not a part of a
		// longer one. The 32 characters in front of that colon are the key.
		size_t at = all.find(":" + bundle + "\r\n");
		return at == all.npos ? "" : all.substr(at - 32, 32);
	}

	fs::path source = Paths::persistentData() + "/packer/content", packed = Paths::persistentData() + "/packer/packed";
	bool succeeded = false;
};

TEST_F(PackerTest, PacksWhatChangedAndTellsClients) {
	EXPECT_EQ(pack(), "bundles packed: 4\n");
	std::string first = manifest(), parts = keyOf("parts"), store = keyOf("storeui");
	EXPECT_TRUE(first.starts_with("version:2.1.7:"));
	EXPECT_NE(keyOf("data"), parts);
	auto needs = Assets::openBundle(packed / "bundles/StreamingAssets")->dependencies();
	// shop.xml uses common/row, which lies in resources and not in a bundle, and that one uses
	// parts/cell. The dependency on parts must be found by following both steps.
	EXPECT_EQ(needs["storeui"], std::vector<std::string> {"parts"}) << "through a built-in template";
	EXPECT_TRUE(needs["parts"].empty());

	EXPECT_EQ(pack(), "");
	EXPECT_EQ(manifest(), first);

	write("bundles/parts/more/cell.xml", "<object><object/></object>");
	EXPECT_EQ(pack(), "bundles packed: 1\n");
	EXPECT_NE(keyOf("parts"), parts);
	EXPECT_EQ(keyOf("storeui"), store);
	// The first line of the manifest changes with any repacked bundle, while storeui keeps its key
	// although it depends on parts.
	EXPECT_NE(manifest().substr(0, manifest().find('\r')), first.substr(0, first.find('\r')));
}

TEST_F(PackerTest, MistakesEndTheBuildWithFileAndLine) {
	write("resources/common/row.xml", "<object>\n<objct/></object>");
	write("bundles/data/val_code.json", "[\n{\"id\":1},\n{\"id\":}]");
	write("bundles/unlisted/x.xml", "<object/>");
	std::string said = pack();
	EXPECT_FALSE(succeeded);
	for (auto mistake :
	     {"/common/row.xml:2: <objct> isn't known", "/val_code.json:3: ", "bundles.xml:1: unlisted isn't listed"})
		EXPECT_NE(said.find(mistake), said.npos) << said;
}

}  // namespace
