/*
 * Answers questions about the machine from /sys, /proc and system calls, and hands links and
 * notices to desktop programs run as child processes. The network state comes from a forced value
 * first, then from a setting, then from the interfaces themselves. The identity lives in a file of
 * the data folder, so it follows that folder when it moves. What is remembered between calls sits
 * in static variables without a lock.
 */
#include "engine/platform/device.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <openssl/rand.h>
#include <spawn.h>
#include <sys/sysinfo.h>
#include <sys/utsname.h>
#include <sys/wait.h>

#include <chrono>
#include <filesystem>
#include <optional>
#include <thread>
#include <vector>

#include "engine/core/app.h"
#include "engine/core/log.h"
#include "engine/platform/paths.h"
#include "engine/platform/settings.h"

extern char** environ;

namespace {

// Device-tree entries end in a NUL, so the cut is at a newline or a NUL; the explicit length 2
// keeps the NUL in the set. With neither found, npos loses against the size and the text stays
// whole.
std::string firstLine(const std::string& file) {
	std::string text = Paths::readWhole(file);
	text.resize(std::min(text.size(), text.find_first_of(std::string_view("\n\0", 2))));
	return text;
}

// Runs a program of the desktop with these exact arguments, without waiting for it.
bool launch(std::vector<std::string> words) {
	std::vector<char*> args;
	for (auto& w : words) args.push_back(w.data());
	args.push_back(nullptr);
	pid_t pid = 0;
	if (posix_spawnp(&pid, args[0], nullptr, nullptr, args.data(), environ) != 0) return false;
	// Reaps the child when it ends, or it would stay a zombie. True therefore means started, not
	// succeeded.
	std::thread([pid] { waitpid(pid, nullptr, 0); }).detach();
	return true;
}

// The order None < Carrier < Local lets std::max choose: with wwan0 and eth0 both working, the
// answer is Local.
Device::Network lookAtInterfaces() {
	ifaddrs* all = nullptr;
	if (getifaddrs(&all) != 0) return Device::Network::None;
	auto best = Device::Network::None;
	for (ifaddrs* i = all; i; i = i->ifa_next) {
		constexpr unsigned working = IFF_UP | IFF_RUNNING;
		// An interface may be listed without an address, so the null test has to come before the
		// family is read.
		if (!i->ifa_addr || (i->ifa_flags & working) != working || (i->ifa_flags & IFF_LOOPBACK)) continue;
		if (i->ifa_addr->sa_family != AF_INET && i->ifa_addr->sa_family != AF_INET6) continue;
		std::string_view name = i->ifa_name;
		bool carrier = name.starts_with("ww") || name.starts_with("ppp");
		best = std::max(best, carrier ? Device::Network::Carrier : Device::Network::Local);
	}
	freeifaddrs(all);
	return best;
}

std::optional<Device::Network> forced;
int quality = 5;  // until the player has chosen

}  // namespace

namespace Device {

Network reachability() {
	if (forced) return *forced;
	// Any other text, the empty default included, falls through to the interfaces.
	auto name = Settings::get("device.network");
	if (name == "none") return Network::None;
	if (name == "carrier") return Network::Carrier;
	if (name == "local") return Network::Local;

	// Pages ask every frame; the machine is asked once a second.
	using Time = std::chrono::steady_clock;
	static Time::time_point next;
	static Network seen = Network::None;
	if (Time::now() >= next) {
		seen = lookAtInterfaces();
		next = Time::now() + std::chrono::seconds(1);
	}
	return seen;
}

void setReachability(Network network) {
	forced = network;
}

int memoryMegabytes() {
	struct sysinfo info {};
	if (sysinfo(&info) != 0) return 0;
	// Widened to 64 bits before multiplying: 8589934592 units of 1 byte, shifted by 20, give 8192.
	return int(uint64_t(info.totalram) * info.mem_unit >> 20);
}

std::string model() {
	for (auto file : {"/sys/class/dmi/id/product_name", "/proc/device-tree/model"})
		if (auto name = firstLine(file); !name.empty()) return name;
	utsname name {};
	return uname(&name) == 0 ? std::string(name.machine) : std::string("unknown");
}

std::string id() {
	static std::string file, known;
	// The known identity belongs to one path; another data folder means reading again.
	if (auto now = Paths::persistentData() + "/device"; now != file) {
		file = std::move(now);
		known = firstLine(file);
	}
	if (!known.empty()) return known;
	unsigned char bytes[16];
	if (RAND_bytes(bytes, sizeof(bytes)) != 1) throw std::runtime_error("no random numbers for the device's identity");
	for (unsigned char b : bytes) known += fmt::format("{:02x}", b);
	Paths::writeWhole(file, known, true);
	return known;
}

float battery() {
	std::error_code error;
	for (auto& supply : std::filesystem::directory_iterator("/sys/class/power_supply", error)) {
		auto fact = [&](const char* name) { return firstLine(supply.path() / name); };
		if (fact("type") != "Battery" || fact("scope") == "Device") continue;  // a mouse has one too
		// The first battery with a capacity decides: "87" gives 0.87.
		if (auto charge = fact("capacity"); !charge.empty()) return float(std::atoi(charge.c_str())) / 100.f;
	}
	return -1;
}

Location location() {
	return {};
}

int qualityLevel() {
	return quality;
}
void setQualityLevel(int level) {
	quality = level;
}

bool openLink(const std::string& url) {
	// Without "://", npos + 3 wraps round to 2, so "mailto:x" yields "ma" and is refused below.
	std::string scheme = url.substr(0, url.find("://") + 3);
	for (char& c : scheme) c = char(std::tolower(static_cast<unsigned char>(c)));
	bool plain = std::none_of(url.begin(), url.end(), [](unsigned char c) { return c <= ' ' || c == 0x7f; });
	if ((scheme != "http://" && scheme != "https://") || url.size() == scheme.size() || !plain) {
		logWarning("only web links are opened");
		return false;
	}
	return launch({"xdg-open", url});
}

void vibrate() {}  // a desktop can't

void notifyLater(const std::string& title, const std::string& text, double afterSeconds) {
	if (!App::exists()) return;
	// The texts are copied because the call runs later; "--" keeps a title with a leading dash
	// from being read as an option.
	App::instance().root().delay(afterSeconds, [title, text] { launch({"notify-send", "--", title, text}); });
}

void quit() {
	if (App::exists()) App::instance().quit();
}

}  // namespace Device
