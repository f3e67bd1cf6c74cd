#pragma once

#include <string>

// Facts of the machine and the few things it does for the game.
namespace Device {
enum class Network { None, Carrier, Local };
Network reachability();
void setReachability(Network network);  // tests; the setting "device.network" does the same

int memoryMegabytes();
std::string model();
std::string id();  // stable for this installation. It alone signs a guest in: never log it.
float battery();   // 0 to 1, -1 when unknown

struct Location {
	bool allowed = false;
	float altitude = 0, horizontalAccuracy = 0, verticalAccuracy = 0, latitude = 0, longitude = 0;
	double timestamp = 0;
};
Location location();  // a desktop has none: not allowed

int qualityLevel();
void setQualityLevel(int level);
// http and https only, handed to the desktop's opener as one argument, without a shell.
bool openLink(const std::string& url);
void vibrate();
void notifyLater(const std::string& title, const std::string& text, double afterSeconds);
void quit();
}  // namespace Device
