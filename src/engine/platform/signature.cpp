/*
 * Checks and makes Ed25519 signatures with OpenSSL and converts keys and signatures to and from
 * hexadecimal text. Checking answers false for malformed input, while SigningKey throws when it
 * can't load, make or use its key. What publicKey and sign return fits isSignedWith as it is.
 */
#include "engine/platform/signature.h"

#include <openssl/evp.h>
#include <openssl/pem.h>

#include <memory>
#include <optional>
#include <stdexcept>

#include "engine/platform/paths.h"

namespace {

using Octets = std::basic_string<unsigned char>;
using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Digest = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;
using Stream = std::unique_ptr<BIO, decltype(&BIO_free)>;

const unsigned char* bytesOf(std::string_view text) {
	return reinterpret_cast<const unsigned char*>(text.data());
}

std::string toHex(const Octets& bytes) {
	constexpr char digits[] = "0123456789abcdef";
	std::string out;
	// The high half comes first: 0x3f gives '3', then 'f'.
	for (auto b : bytes) out += {digits[b >> 4], digits[b & 15]};
	return out;
}

std::optional<Octets> fromHex(std::string_view text) {
	while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
	// The loop takes digits in pairs, so an odd count has to be refused before it. Blanks at the
	// end are gone by now, which lets a key read with its line end pass.
	if (text.size() % 2) return {};
	Octets out;
	for (size_t i = 0; i < text.size(); i += 2) {
		int high = OPENSSL_hexchar2int(bytesOf(text)[i]), low = OPENSSL_hexchar2int(bytesOf(text)[i + 1]);
		if (high < 0 || low < 0) return {};
		out += static_cast<unsigned char>(high << 4 | low);
	}
	return out;
}

}  // namespace

bool isSignedWith(std::string_view publicKey, std::string_view text, std::string_view signature) {
	auto raw = fromHex(publicKey), signedWith = fromHex(signature);
	if (!raw || !signedWith) return false;
	// Null when the key hasn't the 32 bytes of Ed25519, hence the test of `key` before it is used.
	Key key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, raw->data(), raw->size()), &EVP_PKEY_free);
	Digest digest(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
	// Ed25519 does its own hashing: no digest is named, and the whole text goes in with one call.
	return key && EVP_DigestVerifyInit(digest.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
	       EVP_DigestVerify(digest.get(), signedWith->data(), signedWith->size(), bytesOf(text), text.size()) == 1;
}

SigningKey::SigningKey(const std::string& file) {
	std::string pem = Paths::readWhole(file);
	// An unreadable file looks empty here too, but writeWhole refuses to replace it, so its key
	// survives and the constructor throws.
	if (!pem.empty()) {
		Stream in(BIO_new_mem_buf(pem.data(), int(pem.size())), &BIO_free);
		key = PEM_read_bio_PrivateKey(in.get(), nullptr, nullptr, nullptr);
	} else if ((key = EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"))) {
		Stream out(BIO_new(BIO_s_mem()), &BIO_free);
		PEM_write_bio_PrivateKey(out.get(), key, nullptr, nullptr, 0, nullptr, nullptr);
		char* text = nullptr;
		// Points into memory that `out` owns, so the file is written before `out` goes.
		long length = BIO_get_mem_data(out.get(), &text);
		if (!Paths::writeWhole(file, {text, size_t(length)}, true)) throw std::runtime_error("can't write " + file);
	}
	if (!key) throw std::runtime_error(file + " holds no key");
}

SigningKey::~SigningKey() {
	EVP_PKEY_free(key);
}

std::string SigningKey::publicKey() const {
	Octets raw(32, 0);
	size_t length = raw.size();
	// Kinds of key without a raw form, such as RSA, load without complaint and fail only here.
	if (EVP_PKEY_get_raw_public_key(key, raw.data(), &length) != 1) throw std::runtime_error("not an Ed25519 key");
	return toHex(raw);
}

std::string SigningKey::sign(std::string_view text) const {
	// A signature has 64 bytes, so the result has 128 digits.
	Octets signature(64, 0);
	size_t length = signature.size();
	Digest digest(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
	if (EVP_DigestSignInit(digest.get(), nullptr, nullptr, nullptr, key) != 1 ||
	    EVP_DigestSign(digest.get(), signature.data(), &length, bytesOf(text), text.size()) != 1)
		throw std::runtime_error("signing failed");
	return toHex(signature);
}
