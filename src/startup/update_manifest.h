#pragma once

#include <future>
#include <string>
#include <string_view>
#include <vector>

// "MD5.txt": the update files there are, and a key for each that changes with its content. The program comes with
// one, the server publishes one, and one beside the files on this device tells what is there.
class UpdateManifest {
public:
	static constexpr const char* fileName = "MD5.txt";

	struct File {
		std::string key, name;
	};

	UpdateManifest() = default;
	explicit UpdateManifest(std::string_view text);  // lines that name no file, or one of another folder, are left out
	std::string text() const;

	explicit operator bool() const { return !all.empty() && !version().empty(); }
	std::string version() const;  // as players see it
	const std::vector<File>& files() const { return all; }

	// Those of this manifest that a device lacks whose files are described by `local`, or are torn. On a thread of its
	// own, since it reads them all.
	std::future<std::vector<File>> changedSince(const UpdateManifest& local) const;
	// From here on the files are of no one release: the next comparison looks at every key.
	void leaveRelease() { head = "between releases"; }
	void set(const File& file);  // in place of what has its name
	// Puts the file that has arrived in its place, if it is whole, and notes it in the list on this device: a start
	// after a sudden end doesn't fetch it again.
	std::future<bool> store(const File& file) const;

private:
	std::string head;  // the first line; it changes with every release
	std::vector<File> all;
};
