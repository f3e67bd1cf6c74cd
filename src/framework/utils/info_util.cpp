#include "framework/utils/info_util.h"

#include <net/if.h>

#include <algorithm>

#include "engine/core/patch.h"
#include "engine/platform/device.h"
#include "engine/platform/paths.h"

std::string InfoUtil::GetMemorySize() {
	PATCHABLE(InfoUtil::GetMemorySize);
	return std::to_string(Device::memoryMegabytes());
}

void InfoUtil::GetGPS(GPSVal& gps) {
	auto here = Device::location();
	gps = {here.allowed,  here.altitude,  here.horizontalAccuracy, here.verticalAccuracy,
	       here.latitude, here.longitude, here.timestamp};
}

float InfoUtil::GetBettery() {
	PATCHABLE(InfoUtil::GetBettery);
	return Device::battery();
}

std::string InfoUtil::GetMac() {
	std::string address;
	auto* all = if_nameindex();
	for (auto* network = all; network && network->if_name; ++network) {
		address = Paths::readWhole(std::string("/sys/class/net/") + network->if_name + "/address");
		std::erase_if(address, [](char c) { return c == ':' || c == '\n' || c == '\r'; });
		if (address.find_first_not_of('0') == address.npos) address.clear();  // the loopback has none
		if (!address.empty() && std::string_view(network->if_name) != "en0") break;
	}
	if (all) if_freenameindex(all);
	return address;
}
