#pragma once

#include <optional>
#include <string>
#include <string_view>

// The cipher that the game shares with its servers. API traffic itself travels plain (inside https); patches and
// tools use it for single values. Key and start vector are the settings "crypt.key" (24 characters) and "crypt.iv"
// (16); without them, as for damaged text, the answer is none.
struct CryptUtils {
	using Result = std::optional<std::string>;

	static Result Encrypt(std::string_view bytes);  // Triple-DES
	static Result Decrypt(std::string_view bytes);
	static Result EncryptText(std::string_view text);  // to and from Base64
	static Result DecryptText(std::string_view base64);
	static Result AESDecrypt(std::string_view bytes);
};
