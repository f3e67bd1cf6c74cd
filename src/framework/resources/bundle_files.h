#pragma once

#include <string>

// The bundles that updates put on this device. They have a folder of their own, so that none of them can take the
// place of what belongs to the player.
struct BundleFiles {
	static std::string folder();  // made when missing
	static std::string pathOf(const std::string& name) { return folder() + "/" + name; }
	// False for a file that is missing, was cut off, has a damaged block, or is something else: a sign-in page of a
	// hotel, say. Looks at every byte, which may take some frames.
	static bool isWhole(const std::string& file);
	static std::string arriving() { return pathOf("download.part"); }  // where a file is written as it comes in
};
