#include "net/socket_package.h"

#include <stdexcept>
#include <utility>

void Package::pastTheEnd() {
	throw std::out_of_range("a package ends before its content");
}

namespace PackageProtocol {

std::string encode(PackageType type, std::string_view body) {
	if (body.size() > MaxBody) throw std::length_error("a package is too long");
	std::string out;
	out.reserve(HeadLength + body.size());
	out += char(type);
	for (int shift : {16, 8, 0}) out += char(body.size() >> shift);
	return out.append(body);
}

Package decode(std::string_view bytes) {
	return {PackageType(bytes.at(0)), bytes.substr(HeadLength)};
}

}  // namespace PackageProtocol

namespace {
// Of the whole package that begins here; 0 while its header isn't complete.
size_t packageLength(std::string_view bytes) {
	if (bytes.size() < PackageProtocol::HeadLength) return 0;
	auto byte = [&](size_t i) { return size_t(uint8_t(bytes[i])); };
	return PackageProtocol::HeadLength + (byte(1) << 16 | byte(2) << 8 | byte(3));
}
}  // namespace

void PackageCutter::processBytes(std::string_view bytes) {
	while (!bytes.empty()) {
		if (pending.empty()) {  // the usual case: whole packages, read where they lie
			size_t length = packageLength(bytes);
			if (length && length <= bytes.size()) {
				processer(PackageProtocol::decode(bytes.substr(0, length)));
				bytes.remove_prefix(length);
				continue;
			}
		}
		size_t whole = packageLength(pending);
		size_t wanted = (whole ? whole : PackageProtocol::HeadLength) - pending.size();
		size_t part = std::min(wanted, bytes.size());
		pending.append(bytes.substr(0, part));  // grows with what arrives, not with what the header promises
		bytes.remove_prefix(part);
		if (pending.size() < PackageProtocol::HeadLength || pending.size() < packageLength(pending)) continue;
		std::string done = std::exchange(pending, {});
		processer(PackageProtocol::decode(done));
	}
}
