#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "devserver/clock.h"
#include "engine/platform/device.h"
#include "engine/platform/paths.h"
#include "engine/platform/preferences.h"
#include "engine/platform/secret_store.h"

// Linked into every test program: no test reads or writes the player's own files and passwords, needs a display
// or a sound device, or sees what another one left behind. For all of them it is the same morning, whenever and
// wherever they run.
namespace {

class Isolation : public testing::Environment {
	std::string folder;

	void SetUp() override {
		settleClocks();
		setenv("SDL_VIDEODRIVER", "dummy", 0);  // "offscreen" loads a graphics driver, which leaks
		setenv("SDL_AUDIODRIVER", "dummy", 0);
		char name[] = "/tmp/arena-test-XXXXXX";
		folder = mkdtemp(name);
		Paths::setPersistentData(folder);
		SecretStore::useMemory();
		Device::setReachability(Device::Network::Local);
	}
	// Wednesday, 18 November 2026, 9:10 in Sydney. In UTC it is still Tuesday: who mixes up the two is found out.
	static void settleClocks() {
		constexpr int64_t morning = 1'794'953'400'000;
		setenv("TZ", "AEST-10AEDT,M10.1.0,M4.1.0/3", 1);
		tzset();
		Clock::setUtc(morning);
		ServerClock::set(morning);
	}
	void TearDown() override {
		Preferences::save();  // ends what is still being written
		std::filesystem::remove_all(folder);
	}
};

[[maybe_unused]] auto* isolation = testing::AddGlobalTestEnvironment(new Isolation);

}  // namespace
