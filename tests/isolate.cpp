#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/platform/settings.h"

// Linked into every test program: no test reads or writes the player's own files and passwords, needs a display
// or a sound device, or sees what another one left behind.
namespace {

class Isolation : public testing::Environment {
	std::string folder;

	void SetUp() override {
		setenv("SDL_VIDEODRIVER", "dummy", 0);  // "offscreen" loads a graphics driver, which leaks
		setenv("SDL_AUDIODRIVER", "dummy", 0);
		char name[] = "/tmp/arena-test-XXXXXX";
		folder = mkdtemp(name);
		Paths::setPersistentData(folder);
		SecretStore::useMemory();
		Device::setReachability(Device::Network::Local);
	}
	void TearDown() override { std::filesystem::remove_all(folder); }
};

[[maybe_unused]] auto* isolation = testing::AddGlobalTestEnvironment(new Isolation);

}  // namespace
