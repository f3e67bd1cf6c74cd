/*
 * Hashes bytes with OpenSSL's MD5 and spells the digest as lowercase hex, two digits a byte.
 */
#include "hash.h"

#include <fmt/format.h>
#include <openssl/evp.h>

std::string md5(std::string_view bytes) {
	unsigned char digest[EVP_MAX_MD_SIZE];
	unsigned length = 0;
	EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_md5(), nullptr);
	std::string out;
	for (unsigned i = 0; i < length; ++i) out += fmt::format("{:02x}", digest[i]);
	return out;
}
