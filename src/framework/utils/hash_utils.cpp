#include "framework/utils/hash_utils.h"

#include <openssl/evp.h>

#include <array>
#include <fstream>
#include <memory>
#include <stdexcept>

#include "engine/platform/paths.h"

namespace {
std::string hexOf(std::string_view bytes, const char* digits) {
	std::string hex;
	for (unsigned char byte : bytes) (hex += digits[byte >> 4]) += digits[byte & 15];
	return hex;
}
constexpr auto lower = "0123456789abcdef", upper = "0123456789ABCDEF";

class Md5 {
public:
	Md5() {
		if (!context || !EVP_DigestInit_ex(context.get(), EVP_md5(), nullptr)) throw std::runtime_error("no MD5");
	}
	void add(std::string_view bytes) { EVP_DigestUpdate(context.get(), bytes.data(), bytes.size()); }
	void add(std::istream& stream) {
		std::array<char, 65536> part;
		do {
			stream.read(part.data(), part.size());
			add({part.data(), size_t(stream.gcount())});
		} while (stream);
		if (stream.bad()) throw std::runtime_error("can't read what is to be hashed");
	}
	std::string finish() {
		std::string digest(16, '\0');
		EVP_DigestFinal_ex(context.get(), reinterpret_cast<unsigned char*>(digest.data()), nullptr);
		return digest;
	}

private:
	std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context {EVP_MD_CTX_new(), &EVP_MD_CTX_free};
};

template <class Source>
std::string digestOf(Source&& source) {
	Md5 md5;
	md5.add(source);
	return md5.finish();
}
}  // namespace

std::string HashUtils::getHash(std::string_view bytes) {
	return hexOf(digestOf(bytes), upper);
}

std::string HashUtils::getStreamHash(std::istream& stream) {
	return hexOf(digestOf(stream), upper);
}

std::string HashUtils::getFileHashOrThrow(const std::string& path) {
	std::ifstream file(path, std::ios::binary);
	if (!file) throw std::runtime_error("can't open " + path);
	return getStreamHash(file);
}

std::string HashUtils::bytesToHexString(std::string_view bytes) {
	return hexOf(bytes, upper);
}

std::string Md5Util::GetMd5FromStr(std::string_view passwd) {
	return hexOf(digestOf(passwd), lower);
}

std::string Md5Util::GetMd5FromBytes(std::string_view data) {
	return hexOf(digestOf(data), lower);
}

std::string Md5Util::GetMd5FromStream(std::istream& stream) {
	return hexOf(digestOf(stream), lower);
}

void Md5Util::PaseFile(const std::string& fileName) {
	std::string folder = Paths::shippedBundles() + "/";
	std::ifstream file(folder + fileName, std::ios::binary);
	if (Paths::isPlainName(fileName) && file) Paths::writeWhole(folder + "md5_" + fileName, GetMd5FromStream(file));
}
