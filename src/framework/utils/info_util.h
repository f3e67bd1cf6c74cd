#pragma once

#include <string>

#include "framework/state/player_records.h"

// Facts of the device that some requests carry.
struct InfoUtil {
	static std::string GetMemorySize();  // megabytes
	static void GetGPS(GPSVal& gps);
	static float GetBettery();    // 0 to 1
	static std::string GetMac();  // never log it
};
