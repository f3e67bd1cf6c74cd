/*
 * Encrypts and decrypts short values with OpenSSL under the key and start vector from the
 * settings. The public functions pick a cipher and a direction for run(), and the text forms add
 * Base64 around it: after encrypting, before decrypting. Any failure on the way comes back as
 * none.
 */
#include "net/crypt_utils.h"

#include <openssl/evp.h>

#include <memory>

#include "engine/platform/settings.h"

namespace {

const unsigned char* raw(std::string_view text) {
	return reinterpret_cast<const unsigned char*>(text.data());
}

CryptUtils::Result run(const EVP_CIPHER* cipher, bool encrypt, std::string_view bytes) {
	std::string key = Settings::get("crypt.key"), start = Settings::get("crypt.iv");
	// OpenSSL isn't told how long the key is and reads as much as the cipher needs. Both ciphers
	// here need 24 bytes.
	if (int(key.size()) != EVP_CIPHER_key_length(cipher)) return std::nullopt;
	// A longer start vector is accepted and its surplus ignored. ECB uses none, so there the
	// length asked for is 0.
	if (int(start.size()) < EVP_CIPHER_iv_length(cipher)) return std::nullopt;
	std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
	// Padding adds up to one block: 16 bytes become 24 with Triple-DES.
	std::string out(bytes.size() + EVP_MAX_BLOCK_LENGTH, '\0');
	auto* to = reinterpret_cast<unsigned char*>(out.data());
	int length = 0, rest = 0;
	if (!EVP_CipherInit_ex(context.get(), cipher, nullptr, raw(key), raw(start), encrypt) ||
	    !EVP_CipherUpdate(context.get(), to, &length, raw(bytes), int(bytes.size())) ||
	    !EVP_CipherFinal_ex(context.get(), to + length, &rest))
		return std::nullopt;
	out.resize(size_t(length + rest));
	return out;
}

}  // namespace

CryptUtils::Result CryptUtils::Encrypt(std::string_view bytes) {
	return run(EVP_des_ede3_ecb(), true, bytes);
}

CryptUtils::Result CryptUtils::Decrypt(std::string_view bytes) {
	return run(EVP_des_ede3_ecb(), false, bytes);
}

CryptUtils::Result CryptUtils::AESDecrypt(std::string_view bytes) {
	return run(EVP_aes_192_cbc(), false, bytes);
}

CryptUtils::Result CryptUtils::EncryptText(std::string_view text) {
	auto bytes = Encrypt(text);
	if (!bytes) return std::nullopt;
	// Four characters for every three bytes begun, and one for the closing zero that
	// EVP_EncodeBlock writes: 8 bytes take 12 + 1.
	std::string out((bytes->size() + 2) / 3 * 4 + 1, '\0');
	int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(out.data()), raw(*bytes), int(bytes->size()));
	out.resize(size_t(length));
	return out;
}

CryptUtils::Result CryptUtils::DecryptText(std::string_view base64) {
	std::string out(base64.size() / 4 * 3 + 3, '\0');
	int length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(out.data()), raw(base64), int(base64.size()));
	if (length < 0) return std::nullopt;
	// The decoder counts the bytes that only fill up the last group.
	if (base64.ends_with("==")) --length;
	// Both tests hold for "==", which takes off two. Twelve characters with a single "=" decode to
	// 9 bytes, of which 8 count.
	if (base64.ends_with('=')) --length;
	out.resize(size_t(std::max(length, 0)));
	return Decrypt(out);
}
