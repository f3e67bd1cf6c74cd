/*
 * Checks how loose resources and zip bundles are looked up, typed and refused. The fixture points
 * the static settings of Assets and Paths at a folder of its own; a case then writes plain files
 * or packs archives into it and asks Assets for them by path or bundle. Afterwards the folder is
 * deleted and the settings are changed again, so one case leaves no files for the next.
 */
#include <gtest/gtest.h>
#include <zip.h>

#include <filesystem>
#include <fstream>

#include "engine/assets/assets.h"
#include "engine/canvas/sprite_table.h"
#include "engine/platform/paths.h"

namespace {

namespace fs = std::filesystem;

// A content folder of its own, with what a case puts into it.
class AssetsTest : public testing::Test {
protected:
	void SetUp() override {
		SpriteTable::has("");  // read once from the packed content, before that is hidden
		Assets::setContentFolder(folder);
		Paths::setShippedBundles(folder + "/bundles");
		fs::create_directories(folder + "/bundles");
	}
	void TearDown() override {
		fs::remove_all(folder);
		Assets::setContentFolder("");
		Paths::setShippedBundles(bundlesBefore);
	}
	void write(const std::string& path, const std::string& text) {
		fs::create_directories(fs::path(folder + "/" + path).parent_path());
		std::ofstream(folder + "/" + path) << text;
	}
	// Packs the entries into an archive below bundles and returns its path, ready for openBundle.
	// ZIP_TRUNCATE drops what an archive of that name held before.
	std::string zip(const std::string& name, const std::vector<std::pair<std::string, std::string>>& entries) {
		std::string file = folder + "/bundles/" + name;
		int error;
		zip_t* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
		for (auto& [entry, text] : entries)
			zip_file_add(archive, entry.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), 0);
		// The archive is written only here. The sources point into entries without a copy, so the
		// texts have to live until this call.
		zip_close(archive);
		return file;
	}
	std::string folder = Paths::persistentData() + "/content";
	// Initialised with the fixture, before SetUp sets another path, so it holds the one to go back
	// to.
	std::string bundlesBefore = Paths::shippedBundles();
};

TEST_F(AssetsTest, ResourcesAreFoundByPathWhateverTheCase) {
	write("resources/NoHotFix/Prefabs/Shop.xml", "<object/>");
	write("resources/game/Version.txt", "verName=1");
	// Exists on disk, beside resources and not in it, so "../secret" below is refused for its path
	// and not for want of a file.
	write("secret.txt", "no resource");
	auto shop = Assets::resource<Template>("nohotfix/prefabs/shop");
	ASSERT_TRUE(shop);
	// The name has the spelling of the file, not that of the lower-case request.
	EXPECT_EQ(shop->root->name(), "Shop");
	EXPECT_EQ(Assets::resource<TextAsset>("game/Version")->text, "verName=1");
	EXPECT_EQ(Assets::resource<Sprite>("NoHotFix/images/share_ui/ban_5")->name, "ban_5");
	EXPECT_FALSE(Assets::resource<Template>("game/Version")) << "of another kind";
	for (auto gone : {"game/None", "../secret", "game/../game/Version", ""})
		EXPECT_FALSE(Assets::loadResource(gone)) << gone;
}

TEST_F(AssetsTest, OneNameInABundleMayStandForSeveralKinds) {
	auto bundle = Assets::openBundle(
	    zip("roles", {{"1001.xml", "<object name='mage'/>"}, {"1001.txt", "a mage"}, {"broken.xml", "<object"}}));
	ASSERT_TRUE(bundle);
	// Two entries are called 1001; the type asked for picks the xml here and the txt in the next
	// line.
	auto model = bundle->load<Template>("1001");
	EXPECT_EQ(bundle->load<TextAsset>("1001")->text, "a mage");
	EXPECT_FALSE(bundle->load<Template>("broken"));
	EXPECT_FALSE(bundle->load<Template>("1002"));
	bundle.reset();
	EXPECT_EQ(model->root->name(), "mage") << "outlives its bundle";
}

TEST_F(AssetsTest, TemplatesUseThoseOfOtherBundles) {
	zip("parts", {{"cell.xml", "<object name='cell'/>"}});
	// The case never opens "parts" itself: loading shop has to find that bundle by the first half
	// of the path, and cell.xml although it is written "Cell".
	auto bundle = Assets::openBundle(zip("storeui", {{"shop.xml", "<object><use template='parts/Cell'/></object>"}}));
	auto shop = bundle->load<Template>("shop");
	ASSERT_TRUE(shop);
	EXPECT_TRUE(shop->root->find("cell"));
}

TEST_F(AssetsTest, AMissingOrDamagedBundleIsNone) {
	EXPECT_FALSE(Assets::openBundle(folder + "/bundles/none"));
	write("bundles/torn", "PK and nothing more");
	EXPECT_FALSE(Assets::openBundle(folder + "/bundles/torn"));
	std::string file = zip("data", {{"val_code.json", std::string(2000, 'x')}});
	// A zip entry starts with 30 bytes of header and its name, 13 bytes here. Offset 45 therefore
	// lies behind the name, which stays readable.
	std::fstream(file, std::ios::in | std::ios::out).seekp(45).write("????", 4);
	auto bundle = Assets::openBundle(file);
	// The damage may show when the bundle is opened or only when the entry is read; both count as
	// noticed.
	EXPECT_TRUE(!bundle || !bundle->load<TextAsset>("val_code"));
}

}  // namespace
