#pragma once

#include <istream>
#include <string>
#include <string_view>

// MD5 as 32 upper-case hexadecimal digits: what downloaded packages are compared by.
struct HashUtils {
	static std::string getHash(std::string_view bytes);
	static std::string getStreamHash(std::istream& stream);  // from where it stands to its end
	static std::string getFileHashOrThrow(const std::string& path);
	static std::string bytesToHexString(std::string_view bytes);
};

// The same in lower case: how account passwords leave the device.
struct Md5Util {
	static std::string GetMd5FromStr(std::string_view passwd);
	static std::string GetMd5FromBytes(std::string_view data);
	static std::string GetMd5FromStream(std::istream& stream);
	// Writes the digest of a file that comes with the program beside it, as "md5_" and its name.
	static void PaseFile(const std::string& fileName);
};
