#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct IoUtils {
	static void EnsureDir(const std::string& dirAbsPath);  // with its parents
	static void EnsureFile(const std::string& fileAbsPath);
	static std::string ReadStrFromFile(const std::string& fileAbsPath);  // throws when there is no such file
	static void DeleteFile(const std::string& absFilePath);
	// Puts every file of the archive below the folder; entries that would land outside are skipped. False when the
	// archive or a file of it couldn't be read or written; what was extracted until then stays.
	static bool unZip(const std::string& zipFilePath, const std::string& unZipDirPath);
};

struct FileUtil {
	static void CreateFile(std::string_view info);  // a line for the log file "Log.txt"
	static std::optional<std::vector<std::string>> LoadFile(const std::string& path, const std::string& name);
};
