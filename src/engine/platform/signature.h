#pragma once

#include <string>
#include <string_view>

// Detached Ed25519 signatures. Keys and signatures are written in hexadecimal digits.

// False for a wrong signature as for anything that isn't one.
bool isSignedWith(std::string_view publicKey, std::string_view text, std::string_view signature);

// The private key in a PEM file; a new one is made when there is no such file. Only its owner can read it.
// For the tools that publish content.
class SigningKey {
public:
	explicit SigningKey(const std::string& file);  // throws when it can be neither read nor made
	~SigningKey();
	SigningKey(const SigningKey&) = delete;
	std::string publicKey() const;
	std::string sign(std::string_view text) const;

private:
	struct evp_pkey_st* key = nullptr;
};
